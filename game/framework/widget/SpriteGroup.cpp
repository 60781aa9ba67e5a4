#include "game/framework/widget/SpriteGroup.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/Fields.h"
#include "engine/draw/Graphic.h"
#include "engine/scene/Object.h"
#include "game/framework/widget/Extends.h"

namespace duskvale {

using engine::Graphic;
using engine::MaterialPtr;
using engine::Object;

void SpriteGroup::Describe(engine::Fields& fields) {
    fields("alpha", alpha);
}

void SpriteGroup::Init() {
    if (inited) return;
    inited = true;
    lastAlpha = alpha;
    object().Walk([this](Object& each) { Join(each); });
}

// What is shown by members that are there already stays as it is: somebody may have changed it since.
void SpriteGroup::Join(Object& added) {
    Graphic* sprite = Extends::SpriteOf(added);
    children.push_back({added, sprite ? sprite->material : nullptr});
    if (!sprite) return;
    sprite->color.a = alpha;
    sprite->material = MaterialOf(children.back());
}

void SpriteGroup::Alpha(float value) {
    Init();
    alpha = value;
    if (std::abs(alpha - lastAlpha) >= 0.0001f) ApplyAlpha();
}

void SpriteGroup::ApplyAlpha() {
    lastAlpha = alpha;
    for (const Member& child : children)
        if (Graphic* sprite = child.object ? Extends::SpriteOf(*child.object) : nullptr) sprite->color.a = alpha;
}

void SpriteGroup::AddSortLayer(int offset) {
    object().orderShift = offset;
}

void SpriteGroup::AddMaterial(const MaterialPtr& material) {
    if (!material || std::find(materials.begin(), materials.end(), material) != materials.end()) return;
    Init();
    materials.push_back(material);
    ApplyMaterials();
}

void SpriteGroup::RemoveMaterial(const MaterialPtr& material) {
    if (std::erase(materials, material) > 0) ApplyMaterials();
}

void SpriteGroup::AddDefaultMaterial(const std::string& name, MaterialPtr material) {
    defaultMaterial[name] = std::move(material);
}

MaterialPtr SpriteGroup::MaterialOf(const Member& member) const {
    return materials.empty() ? DefaultMaterialOf(member) : materials.back();
}

MaterialPtr SpriteGroup::DefaultMaterialOf(const Member& member) const {
    const auto found = defaultMaterial.find(member.object->name);
    return found == defaultMaterial.end() ? member.own : found->second;
}

void SpriteGroup::ApplyMaterials() {
    for (const Member& child : children)
        if (Graphic* sprite = child.object ? Extends::SpriteOf(*child.object) : nullptr)
            sprite->material = MaterialOf(child);
}

void SpriteGroup::ChildAdded(Object& added) {
    Init();
    added.Walk([this](Object& each) {
        const auto is = [&](const Member& child) { return child.object == &each; };
        if (std::none_of(children.begin(), children.end(), is)) Join(each);
    });
}

void SpriteGroup::ChildRemoved(Object& removed) {
    std::erase_if(children, [&](const Member& child) {
        if (!child.object) return true;
        if (!child.object->IsBelow(removed)) return false;
        if (Graphic* sprite = Extends::SpriteOf(*child.object)) {
            sprite->color.a = 1;
            sprite->material = DefaultMaterialOf(child);
        }
        return true;
    });
}

}  // namespace duskvale
