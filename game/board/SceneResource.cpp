/*
 * Collects the sprites a run will show, packs them into one atlas and serves them by name. After
 * Clear, the Add methods queue sprites from the game_cards bundle; Merge adds the common ones and
 * builds the atlas. GetSprite looks there first and falls back to the bundle, so that a picture
 * outside the atlas is still found. Queueing and lookup share one set of names that have been
 * reported as left out.
 */
#include "game/board/SceneResource.h"

#include <algorithm>
#include <optional>
#include <set>
#include <stdexcept>
#include <string_view>

#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "engine/draw/Image.h"
#include "engine/scene/Object.h"
#include "game/data/config/CardTables.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/config/JiYiCfgManager.h"
#include "game/data/ids/MonsterIds.h"
#include "game/framework/assets/MergeAtlas.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/Session.h"
#include "game/protocol/records/RunStart.h"

namespace duskvale {
namespace {

using engine::Log;
using engine::SpritePtr;

struct State {
    // Empty until Merge, and still empty after it when packing has failed.
    std::optional<MergeAtlas> atlas;
    std::vector<SpritePtr> waiting;  // for the next one
    std::set<std::string> missed;    // what is shown without being in it
};
PerGame<State> state;

// The index of a character is the number in its sprite's name: '+' stands at 10, so its picture is
// cardtext_10. A new character belongs at the end, or the names of those behind it shift.
constexpr std::string_view glyphs = "0123456789+-.=&*/?";

std::string GlyphName(std::size_t place) {
    return "cardtext_" + std::to_string(place);
}

// What any card may wear.
constexpr const char* always[] = {
    "cardbg_monster",   "cardbg_jingying",  "cardbg_boss",      "cardbg_role",      "cardbg_equip",
    "cardbg_food",      "cardbg_prop",      "cardbg_magic",     "cardbg_special",   "cardbg_monster_1",
    "cardbg_equip_1",   "cardbg_food_1",    "cardbg_prop_1",    "cardbg_magic_1",   "icon_xiyoudu_lv1",
    "icon_xiyoudu_lv2", "icon_xiyoudu_lv3", "icon_xiyoudu_lv4", "icon_xiyoudu_lv5", "icon_atk",
    "icon_atk_arrow",   "icon_hujia_big",   "crystal_frame",    "maskbg",           "cardeffect_border",
    "group_red",        "group_blue",       "icon_teamred",     "icon_teamblue"};

SpritePtr InBundle(const std::string& name) {
    const RM::BundlePtr cards = RM::GetBundle("game_cards");
    return cards ? cards->FindSprite(name) : nullptr;
}

// False when it was named before.
bool AddTexture(const std::string& name) {
    const SpritePtr picture = InBundle(name);
    if (!picture) {
        // A missing name counts as new the first time, so AddMonster still follows what that
        // monster brings with it. The second time it is neither logged nor new.
        const bool isNew = state->missed.insert(name).second;
        if (isNew) Log::Error("addTexture res = null " + name);
        return isNew;
    }
    std::vector<SpritePtr>& waiting = state->waiting;
    // Compared by sprite: a picture shared by several cards is packed once.
    if (std::find(waiting.begin(), waiting.end(), picture) != waiting.end()) return false;
    waiting.push_back(picture);
    return true;
}

void AddCard(int id) {
    const CardVo& card = CardTables::GetCard(id);
    AddTexture(card.res);
    if (card.cardType == CardType::Food)
        if (const auto& roast = card.GetTypeCfg<FoodCardVo>().roastRes) AddTexture(*roast);
    // One card whose picture begins like this brings five fixed variants along. If its own picture
    // is among them, the queue drops the duplicate.
    const std::string mountain = "cardbg_floor_huoshan_";
    if (card.res.starts_with(mountain))
        for (const char* mood : {"b", "c", "a_1", "b_1", "c_1"}) AddTexture(mountain + mood);
}

// With those that come from it.
void AddMonster(int id) {
    const MonsterVo* monster = CardTables::GetMonster(id);
    // This also ends the recursion below: when two monsters call each other, the first one's
    // picture is already known as it comes up again, and the walk stops.
    if (!monster || !AddTexture(monster->res)) return;
    // Those that divide have a picture for each size.
    for (int size = 1; InBundle(monster->res + std::to_string(size)); ++size)
        AddTexture(monster->res + std::to_string(size));
    if (id == MonsterIds::Furnace)
        for (const char* orb : {"danluqiu1", "danluqiu2", "danluqiu3", "danluqiu4"}) AddTexture(orb);
    // An attribute of 0 names nobody, and nothing is added for it. The same holds for the cards
    // below.
    for (const char* next : {"growId", "mId"})
        if (const int called = monster->GetIntAttr(1, next)) AddMonster(called);
    for (const char* left : {"cardId", "applyCardId"})
        if (const int card = monster->GetIntAttr(1, left)) AddCard(card);
}

}  // namespace

void SceneResource::Clear() {
    state->atlas.reset();
    state->waiting.clear();
    state->missed.clear();
}

void SceneResource::Add(const std::vector<int>& cards, const std::vector<int>& monsters) {
    std::for_each(monsters.begin(), monsters.end(), AddMonster);
    std::for_each(cards.begin(), cards.end(), AddCard);
}

void SceneResource::AddRole(const StartRoleInfo& role) {
    if (const RoleVo* kind = CardTables::GetRole(role.roleId)) AddTexture(kind->res);
    if (const GoodsCfg* border = GoodsManager::GetGameGoods(role.roleBorder)) AddTexture(border->res);
}

void SceneResource::AddLevelRes(const std::vector<const JiYiPartCfg*>& fragments) {
    for (const JiYiPartCfg* fragment : fragments) AddTexture(fragment->res);
}

void SceneResource::Merge() {
    for (std::size_t i = 0; i < glyphs.size(); ++i) AddTexture(GlyphName(i));
    for (const char* name : always) AddTexture(name);
    for (const auto& [id, tag] : CardTables::AllTags()) AddTexture(tag.res);
    // Takes the weapons from the whole card table, not just those among the run's cards.
    for (const auto& [id, card] : CardTables::AllCards())
        if (card.cardType == CardType::Equip && card.subType == static_cast<int>(EquipType::Weapon))
            AddTexture("w_" + card.res);
    constexpr int size = 2048, gap = 4;
    try {
        // When this throws, the optional stays empty. GetSprite then serves everything from the
        // bundle, and Adopt changes nothing.
        state->atlas.emplace(size, state->waiting, gap);
    } catch (const std::exception& e) {
        // The run can be played all the same.
        Log::Error(e.what());
    }
    // Packing is over, so the queue lets go of its sprites. Whatever is added later has no effect
    // before another Merge.
    state->waiting.clear();
}

SpritePtr SceneResource::GetSprite(const std::string& name) {
    if (name.empty()) return nullptr;
    const std::optional<MergeAtlas>& atlas = state->atlas;
    if (SpritePtr packed = atlas ? atlas->GetSprite(name) : nullptr) return packed;
    SpritePtr sprite = InBundle(name);
    const std::string text = "MergeAtlas Sprite null " + name;
    // An unknown name is logged at every call. One that only the bundle has is logged once until
    // the next Clear, and not at all without an atlas, since then every sprite comes from there.
    if (!sprite)
        Log::Error(text);
    else if (atlas && state->missed.insert(name).second)
        Log::Warning(text);
    return sprite;
}

void SceneResource::Adopt(engine::Object& made) {
    if (!state->atlas) return;
    for (engine::Image* image : made.GetAllBelow<engine::Image>()) {
        // Matched by name. An image without a sprite, or with one that was not packed, keeps what
        // it has.
        const SpritePtr packed = image->sprite ? state->atlas->GetSprite(image->sprite->name) : nullptr;
        if (packed) image->sprite = packed;
    }
}

SpritePtr SceneResource::GetGlyph(char character) {
    const std::size_t place = glyphs.find(character);
    // '7' becomes cardtext_7. A character outside the list is looked up under itself, so 'x' asks
    // for a sprite named "x" and gives none if there is no such picture.
    return GetSprite(place == std::string_view::npos ? std::string(1, character) : GlyphName(place));
}

}  // namespace duskvale
