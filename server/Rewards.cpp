#include "server/Rewards.h"

#include <algorithm>
#include <stdexcept>

#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Player.h"
#include "server/Stamina.h"

namespace duskvale::server {
namespace {

// The kinds of reward items, by their numbers in the tables.
enum RewardType {
    Stamina = 2,
    MemoryFragment = 4,
    MonsterSoul = 5,
    Rune = 6,
    Border = 12,
    Role = 10002,
};

void AddRune(Player& player, const engine::Json& item) {
    int highest = 0;
    for (const auto& [key, rune] : player.All(Block::Runes).items()) highest = std::max(highest, std::stoi(key));
    const engine::Json& quality = MemberOf(item, "att");
    player.Set(Block::Runes, highest + 1,
               {{"id", highest + 1},
                {"roleId", 0},
                {"index", -1},
                {"type", IntOf(item, "id")},
                {"quality", quality.is_string() ? std::atoi(quality.get<std::string>().c_str()) : 0},
                {"star", 0},
                {"property", engine::Json::object()}});
}

void AddRole(Player& player, int role) {
    if (player.Get(Block::Roles, role).is_null()) {
        player.Set(Block::Roles, role, {{"roleId", role}, {"lv", 1}, {"exp", 0}, {"ss", 1}});
    }
}

}  // namespace

void Grant(Call& call, const engine::Json& items) {
    Player& player = *call.player;
    for (const engine::Json& item : items) {
        const int type = IntOf(item, "type");
        const int id = IntOf(item, "id");
        const int num = IntOf(item, "num");
        if (type == Stamina) {
            AddStamina(player, call.catalogue, call.now, num);
        } else if (type == MemoryFragment) {
            player.Set(Block::Fragments, id, 1);
        } else if (type == MonsterSoul) {
            player.Set(Block::Monsters, id, player.Number(Block::Monsters, id) | soulFlag);
        } else if (type == Rune) {
            for (int i = 0; i < num; ++i) AddRune(player, item);
        } else if (type == Role) {
            AddRole(player, id);
        } else if (type >= 1 && type <= Border) {
            player.AddGoods(id, num);
        } else {
            throw std::runtime_error("rewards of type " + std::to_string(type) + " cannot be given yet");
        }
    }
}

}  // namespace duskvale::server
