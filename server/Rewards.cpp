#include "server/Rewards.h"

#include <algorithm>
#include <stdexcept>

#include "game/protocol/Codes.h"
#include "game/protocol/Counters.h"
#include "game/protocol/records/PlayerRecords.h"
#include "game/protocol/records/RewardItemVo.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Count.h"
#include "server/Luck.h"
#include "server/Stamina.h"
#include "server/store/Player.h"

namespace duskvale::server {
namespace {

namespace Codes = Constants::ReceiveEventCode;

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

// For all of the player's roles.
void AddAttribute(Player& player, const RewardItemVo& item) {
    constexpr const char* attributes[] = {"maxHp", "armor", "handCardCount"};
    if (item.id < 1 || item.id > 3) throw std::runtime_error("there is no attribute " + std::to_string(item.id));
    const char* name = attributes[item.id - 1];
    player.Set(Block::User, name, IntOf(player.All(Block::User), name) + item.num);
}

// One of the rewards that the rules list for the group, by its weight. One that names several ids is any of them.
engine::Json DrawFrom(const Catalogue& catalogue, int group) {
    const engine::Json* written = catalogue.Rules().rewardGroups.Get(group);
    const auto choices = engine::FromJson<std::vector<RewardChoice>>(written ? *written : engine::Json());
    int sum = 0;
    for (const RewardChoice& choice : choices) sum += choice.score;
    if (sum <= 0) throw std::runtime_error("nothing is in the reward group " + std::to_string(group));
    std::size_t drawn = 0;
    for (int luck = Luck(sum); (luck -= choices[drawn].score) >= 0;) ++drawn;
    engine::Json reward = (*written)[drawn];
    if (const std::vector<int>& ids = choices[drawn].ids; !ids.empty())
        reward["id"] = ids[static_cast<std::size_t>(Luck(static_cast<int>(ids.size())))];
    return reward;
}

bool IsOwnedAdornment(const Player& player, const RewardItemVo& item) {
    const bool isAdornment =
        item.type == RewardType::Avatar || item.type == RewardType::Border || item.type == RewardType::RoleBorder;
    return isAdornment && player.Number(Block::Goods, item.id) > 0;
}

}  // namespace

engine::Json Written(const std::vector<RewardItemVo>& items) {
    engine::Json list = engine::Json::array();
    for (const RewardItemVo& item : items) {
        engine::Json& written = list.emplace_back(engine::ToJson(item));
        if (!item.isPre) written.erase("isPre");
        if (item.att.empty()) written.erase("att");
        if (item.isEx == 0) written.erase("isEx");
    }
    return list;
}

std::vector<RewardItemVo> WithoutOwnedAdornments(const Player& player, std::vector<RewardItemVo> items) {
    std::erase_if(items, [&player](const RewardItemVo& item) { return IsOwnedAdornment(player, item); });
    return items;
}

engine::Json Grant(Call& call, const engine::Json& items) {
    Player& player = *call.player;
    engine::Json given = engine::Json::array();
    for (const engine::Json& record : items) {
        const auto item = engine::FromJson<RewardItemVo>(record);
        if (IsOwnedAdornment(player, item)) continue;
        if (item.type == RewardType::Group) {
            for (int i = 0; i < item.num; ++i) {
                for (engine::Json& drawn : Grant(call, engine::Json::array({DrawFrom(call.catalogue, item.id)})))
                    given.push_back(std::move(drawn));
            }
            continue;
        }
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
        } else if (item.type == RewardType::UserAttr) {
            AddAttribute(player, item);
        } else if (item.type == RewardType::TaskScore) {
            Count(call, Counters::Activity, item.num);
        } else if (item.type > RewardType::None && item.type <= RewardType::RoleBorder) {
            player.AddGoods(item.id, item.num);
        } else {
            throw std::runtime_error("there are no rewards of type " + std::to_string(static_cast<int>(item.type)));
        }
        given.push_back(record);
    }
    return given;
}

void Give(Call& call, const engine::Json& items) {
    const engine::Json given = Grant(call, items);
    call.player->SendChanges(call.reply);
    call.reply.Add(Codes::HunHuoData, engine::ToJson(StaminaRecord(*call.player, call.catalogue, call.now)));
    call.reply.Add(Codes::RewardResult, given);
}

}  // namespace duskvale::server
