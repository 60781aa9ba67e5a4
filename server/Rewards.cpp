#include "server/Rewards.h"

#include <algorithm>
#include <stdexcept>

#include "game/protocol/records/PlayerRecords.h"
#include "game/protocol/records/RewardItemVo.h"
#include "server/Call.h"
#include "server/Player.h"
#include "server/Stamina.h"

namespace duskvale::server {
namespace {

void AddRune(Player& player, const RewardItemVo& item) {
    int highest = 0;
    for (const auto& [key, rune] : player.All(Block::Runes).items()) highest = std::max(highest, std::stoi(key));
    UserRuneVo rune;
    rune.id = highest + 1;
    rune.index = -1;
    rune.type = item.id;
    rune.quality = std::atoi(item.att.c_str());
    player.Set(Block::Runes, rune.id, engine::ToJson(rune));
}

void AddRole(Player& player, int role) {
    if (!player.Get(Block::Roles, role).is_null()) return;
    UserRoleDataVo record;
    record.roleId = role;
    record.lv = 1;
    record.slotCount = 1;
    player.Set(Block::Roles, role, engine::ToJson(record));
}

}  // namespace

void Grant(Call& call, const engine::Json& items) {
    Player& player = *call.player;
    for (const auto& item : engine::FromJson<std::vector<RewardItemVo>>(items)) {
        if (item.type == RewardType::Stamina) {
            AddStamina(player, call.catalogue, call.now, item.num);
        } else if (item.type == RewardType::MemoryFragment) {
            player.Set(Block::Fragments, item.id, 1);
        } else if (item.type == RewardType::MonsterSoul) {
            player.Set(Block::Monsters, item.id, player.Number(Block::Monsters, item.id) | soulFlag);
        } else if (item.type == RewardType::Rune) {
            for (int i = 0; i < item.num; ++i) AddRune(player, item);
        } else if (item.type == RewardType::Role) {
            AddRole(player, item.id);
        } else if (item.type > RewardType::None && item.type <= RewardType::RoleBorder) {
            player.AddGoods(item.id, item.num);
        } else {
            const int type = static_cast<int>(item.type);
            throw std::runtime_error("rewards of type " + std::to_string(type) + " cannot be given yet");
        }
    }
}

}  // namespace duskvale::server
