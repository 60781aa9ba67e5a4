#include "game/framework/assets/RM.h"

#include <algorithm>
#include <map>
#include <vector>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "engine/scene/Scene.h"
#include "game/framework/base/OrderedMap.h"
#include "game/framework/base/Session.h"
#include "game/framework/widget/Extends.h"

namespace duskvale {

using engine::Object;
using engine::Ref;
using engine::SpritePtr;

namespace {

struct NamedSprite {
    SpritePtr sprite;
    std::string atlas;
};

struct State {
    Ref<Object> cacheCon;
    OrderedMap<std::string, RM::BundlePtr> _atlas, _abs;
    std::map<std::string, NamedSprite> _sprites;
    std::map<std::string, std::vector<Ref<Object>>> _cache;   // the last one is handed out first
    std::map<std::string, std::vector<std::string>> _objMap;  // the templates that were made, by bundle
};

PerGame<State> state;

State& Now() {
    return *state;
}

}  // namespace

// --- Bundles

void RM::AddBundle(BundlePtr bundle) {
    if (bundle) Now()._abs.insert_or_assign(bundle->name(), bundle);
}

RM::BundlePtr RM::GetBundle(const std::string& name) {
    const BundlePtr* found = Now()._abs.Get(name);
    return found ? *found : nullptr;
}

void RM::RemoveBundle(const std::string& name) {
    State& now = Now();
    if (!now._abs.contains(name)) return;
    for (const std::string& made : now._objMap[name]) {
        const std::vector<Ref<Object>> waiting = std::move(now._cache[made]);
        now._cache.erase(made);
        for (const Ref<Object>& instance : waiting)
            if (instance) instance->Destroy();
    }
    now._objMap.erase(name);
    now._abs.erase(name);
}

// --- Sprites

void RM::AddAtlas(BundlePtr atlas, bool cloneAll) {
    if (!atlas) return;
    if (!cloneAll) return void(Now()._atlas.insert_or_assign(atlas->name(), atlas));
    for (const std::string& sprite : atlas->SpriteNames()) AddSprite(sprite, atlas->name(), atlas->FindSprite(sprite));
}

void RM::RemoveAtlas(const std::string& name, bool removeSprite) {
    Now()._atlas.erase(name);
    if (removeSprite) RemoveSprite(name);
}

void RM::AddSprite(const std::string& name, const std::string& atlasName, SpritePtr sprite) {
    if (!sprite) return;
    if (Now()._sprites.contains(name)) engine::Log::Warning("sprite名字重复 " + name);
    Now()._sprites[name] = {std::move(sprite), atlasName};
}

void RM::RemoveSprite(const std::string& atlasName) {
    std::erase_if(Now()._sprites, [&](const auto& each) { return each.second.atlas == atlasName; });
}

SpritePtr RM::GetSprite(const std::string& name) {
    if (name.empty()) return nullptr;
    if (const auto known = Now()._sprites.find(name); known != Now()._sprites.end()) return known->second.sprite;
    for (const auto& [atlasName, atlas] : Now()._atlas) {
        if (SpritePtr sprite = atlas->FindSprite(name)) {
            AddSprite(name, atlasName, sprite);
            return sprite;
        }
    }
    engine::Log::Warning(name + " sprite null");
    return nullptr;
}

// --- Instances of templates

Object& RM::cacheCon() {
    Ref<Object>& holder = Now().cacheCon;
    if (!holder) {
        holder = engine::Engine::Get().scene().root().AddChild("cache");
        holder->SetActive(false);
    }
    return *holder;
}

Object* RM::GetByCache(const std::string& name) {
    const auto pool = Now()._cache.find(name);
    if (pool == Now()._cache.end()) return nullptr;
    while (!pool->second.empty()) {
        const Ref<Object> last = pool->second.back();
        pool->second.pop_back();
        if (last) return last.Get();
    }
    return nullptr;
}

Object* RM::GetRes(const std::string& name, const std::string& bundleName) {
    if (Object* waiting = GetByCache(name)) return waiting;
    for (const auto& [key, bundle] : Now()._abs) {
        if (!bundleName.empty() && key != bundleName) continue;
        std::unique_ptr<Object> made = bundle->MakeTemplate(name);
        if (!made) continue;
        std::vector<std::string>& names = Now()._objMap[key];
        if (std::find(names.begin(), names.end(), name) == names.end()) names.push_back(name);
        return &cacheCon().AddChild(std::move(made));
    }
    return nullptr;
}

void RM::BackToCache(const std::string& name, Object& instance) {
    if (instance.IsDestroyed()) return;
    std::vector<Ref<Object>>& pool = Now()._cache[name];
    // Given back twice it would soon belong to two.
    if (std::find(pool.begin(), pool.end(), &instance) != pool.end()) return;
    const Ref<Object> returned = instance;
    Extends::SetParentInSpriteGroup(instance, cacheCon());
    if (!returned) return;
    instance.ExpireHandles();  // whoever still holds it must not touch its next life
    Now()._cache[name].push_back(instance);
}

void RM::CreateCache(const std::string& name, int count) {
    std::vector<Object*> made;
    for (int i = 0; i < count; ++i)
        if (Object* instance = GetPrefab(name)) made.push_back(instance);
    for (Object* instance : made) BackToCache(name, *instance);
}

// --- Sounds and texts

std::shared_ptr<engine::SoundClip> RM::GetAudio(const std::string& name) {
    for (const auto& [key, bundle] : Now()._abs)
        if (auto clip = bundle->FindSound(name)) return clip;
    return nullptr;
}

const std::string* RM::GetText(const std::string& name) {
    for (const char* group : {"configs", "boot"}) {
        const BundlePtr bundle = GetBundle(group);
        if (const std::string* text = bundle ? bundle->FindText(name) : nullptr) return text;
    }
    return nullptr;
}

}  // namespace duskvale
