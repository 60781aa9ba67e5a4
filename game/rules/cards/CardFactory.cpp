/*
 * Turns an id into a playable card in two stages. The managers look up the table row, find the
 * class it names in the class lists and build the bare object, which is also what reading from
 * JSON starts from. CardFactory then readies it for play with Init and, depending on the kind, a
 * level, a number in the run and the first tags. An unknown class is logged and answered with
 * null, which callers must check.
 */
#include "game/rules/cards/CardFactory.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "game/data/config/CardTables.h"
#include "game/data/config/UpgradeCostManager.h"
#include "game/data/stores/UserCardsData.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/rules/cards/CardClasses.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/BaseMapData.h"

namespace duskvale {
namespace {

// The answer points into the list itself, so the list must outlive its use.
template <class Class>
const Class* FindClass(const std::vector<Class>& classes, std::string_view name) {
    const auto found = std::find_if(classes.begin(), classes.end(), [name](const Class& c) { return c.name == name; });
    return found == classes.end() ? nullptr : &*found;
}

void GiveDataId(BaseData& card) {
    if (BaseMapData::isGaming) card.dataId = BaseMapData::NextIdOrNone();
}

}  // namespace

NormalCardPtr CardManager::CreateCard(int id, int lv) {
    const CardVo& cfg = CardTables::GetCard(id);
    const NormalCardClass* type = FindClass(GenericCardClasses(), cfg.className);
    // A name that stood in both lists would get the generic class.
    if (!type) type = FindClass(ItemClasses(), cfg.className);
    if (!type) {
        engine::Log::Error("不存在的卡片类:" + cfg.className);
        return nullptr;
    }
    NormalCardPtr card = type->make(cfg);
    // The table caps the level: 5 asked with a maxLv of 3 gives 3. Nothing lifts a low one.
    card->baseLv = std::min(lv, cfg.maxLv);
    return card;
}

std::vector<const CardVo*> CardManager::GetCanUpgradeCard(int limit) {
    std::vector<const CardVo*> found;
    for (const auto& [id, cfg] : CardTables::AllCards()) {
        if (cfg.evaluate <= 0) continue;
        const int level = UserCardsData::GetUserCardLv(id);
        if (level >= cfg.maxLv) continue;
        const UpgradeCostManager::Cost* cost = UpgradeCostManager::GetCardUpgradeCost(id, level);
        // Each card is priced alone against what the player owns now, so paying for one of those
        // found can put another out of reach.
        if (!cost || !UserGoodsData::CanPay(*cost)) continue;
        found.push_back(&cfg);
        if (static_cast<int>(found.size()) >= limit) break;
    }
    return found;
}

MonsterPtr MonsterManager::CreateMonster(int id) {
    const MonsterVo* cfg = CardTables::GetMonster(id);
    if (!cfg) {
        engine::Log::Error("未知的怪物id:" + std::to_string(id));
        return nullptr;
    }
    if (const MonsterClass* type = FindClass(MonsterClasses(), cfg->className)) return type->make(*cfg);
    engine::Log::Error("不存在的怪物类:" + cfg->className);
    return nullptr;
}

int MonsterManager::GetSoulCount() {
    const auto& all = CardTables::AllMonsters();
    return static_cast<int>(std::count_if(all.begin(), all.end(), [](const auto& row) { return row.second.hasSoul; }));
}

NormalCardPtr CardFactory::CreateCard(int id, int lv, const std::vector<int>& initData) {
    NormalCardPtr card = CardManager::CreateCard(id, lv);
    if (!card) return nullptr;
    // Init and the number come before the tags, so a tag's OnAdd meets a card that is set up and
    // can be told apart in the run.
    card->Init(initData);
    GiveDataId(*card);
    for (const InitTagVo& tag : card->cfg->InitTags()) {
        // Asked before each tag, so the rest are skipped once the card no longer takes any.
        if (!card->TagEnable()) break;
        card->AddTag(tag.tagId, tag.tagTurn, tag.addNow, tag.InitParam());
    }
    return card;
}

MonsterPtr CardFactory::CreateMonster(int id, int lv, const std::vector<int>& initData) {
    MonsterPtr monster = MonsterManager::CreateMonster(id);
    if (!monster) return nullptr;
    // Set before Init, which can then rely on a level of at least 1.
    monster->lv = std::max(lv, 1);
    monster->Init(initData);
    return monster;
}

RolePtr CardFactory::CreateRole(RoleVo cfg, const std::vector<int>& initData) {
    const RoleClass* type = FindClass(RoleClasses(), cfg.className);
    if (!type) {
        engine::Log::Error("不存在的角色实现类:" + cfg.className);
        return nullptr;
    }
    // The role shares a constant configuration of its own. The move empties cfg, so className has
    // to be read before it.
    RolePtr role = type->make(std::make_shared<const RoleVo>(std::move(cfg)));
    role->Init(initData);
    GiveDataId(*role);
    return role;
}

RolePtr CardFactory::CreateRole(int id, const std::vector<int>& initData) {
    const RoleVo* cfg = CardTables::GetRole(id);
    // Passes a copy of the table's row, so the table is not tied to the role.
    if (cfg) return CreateRole(*cfg, initData);
    engine::Log::Error("未知的角色id:" + std::to_string(id));
    return nullptr;
}

}  // namespace duskvale
