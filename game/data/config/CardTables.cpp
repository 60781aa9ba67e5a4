#include "game/data/config/CardTables.h"

#include "engine/base/Log.h"
#include "game/data/config/FromBundle.h"

namespace duskvale {
namespace {

FromBundle<OrderedMap<int, CardVo>> cards("card");
FromBundle<OrderedMap<int, RoleVo>> roles("role");
FromBundle<OrderedMap<std::string, TagVo>> tags("tag");
FromBundle<OrderedMap<int, MonsterGroupVo>> groups("monsterGroup");

FromBundle<OrderedMap<int, MonsterVo>> monsters(
    [](OrderedMap<int, MonsterVo>& table) {
        table = GameConfig::LoadKeyed<int, MonsterVo>("monster");
        for (auto& [id, monster] : table) {
            if (monster.groupId <= 0) continue;
            monster.monsterGroup = groups.Get().Get(monster.groupId);
            if (!monster.monsterGroup) engine::Log::Error("无效怪物分组:" + std::to_string(monster.groupId));
        }
    },
    "monster");

}  // namespace

const OrderedMap<int, CardVo>& CardTables::AllCards() {
    return cards.Get();
}

const CardVo& CardTables::GetCard(int id) {
    if (const CardVo* card = AllCards().Get(id)) return *card;
    engine::Log::Error("未知的卡片id:" + std::to_string(id));
    static const CardVo blank = [] {
        CardVo card;
        card.res = "cardbg_floor_guolushi";
        card.lvConfig.text = "{}";
        return card;
    }();
    return blank;
}

const OrderedMap<int, MonsterVo>& CardTables::AllMonsters() {
    return monsters.Get();
}
const MonsterVo* CardTables::GetMonster(int id) {
    return AllMonsters().Get(id);
}
const OrderedMap<int, RoleVo>& CardTables::AllRoles() {
    return roles.Get();
}
const RoleVo* CardTables::GetRole(int id) {
    return AllRoles().Get(id);
}
const OrderedMap<std::string, TagVo>& CardTables::AllTags() {
    return tags.Get();
}
const TagVo* CardTables::GetTag(const std::string& tagId) {
    return AllTags().Get(tagId);
}

}  // namespace duskvale
