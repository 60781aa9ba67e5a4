#include "server/Rules.h"

#include <regex>
#include <stdexcept>
#include <string>

#include "game/data/config/CardVo.h"
#include "game/data/config/CfgManager.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/config/RoleVo.h"
#include "game/protocol/records/CardSetNode.h"
#include "server/Catalogue.h"

namespace duskvale::server {
namespace {

[[noreturn]] void Refuse(const std::string& what) {
    throw std::runtime_error("the server's rules: " + what);
}

// From "00:00" to "24:00".
void CheckHour(const char* name, const std::string& text) {
    static const std::regex hour("([01][0-9]|2[0-3]):[0-5][0-9]|24:00");
    if (!std::regex_match(text, hour))
        Refuse(std::string("settings.") + name + " is \"" + text + "\" and must be a time like \"08:30\"");
}

// Collects what the rules name and the tables lack.
struct Missing {
    const Catalogue& catalogue;
    std::string names;

    void Add(const char* kind, const std::string& id) { names += std::string(" ") + kind + " " + id; }
    template <class Record>
    void Need(const char* kind, int id) {
        if (!catalogue.Has<Record>(id)) Add(kind, std::to_string(id));
    }
    // The keys of an object.
    template <class Record>
    void NeedAll(const char* kind, const engine::Json& owned) {
        for (const auto& [id, value] : owned.items()) Need<Record>(kind, std::stoi(id));
    }
    void NeedReward(RewardType type, int id) {
        if (type == RewardType::Rune) return Need<RuneCfg>("rune", id);
        if (type != RewardType::Group) return Need<GoodsCfg>("goods", id);
        if (!catalogue.Rules().rewardGroups.contains(id)) Add("reward group", std::to_string(id));
    }
    void NeedRewards(const std::vector<RewardItemVo>& rewards) {
        for (const RewardItemVo& reward : rewards) NeedReward(reward.type, reward.id);
    }
};

}  // namespace

void CheckRules(const Catalogue& catalogue) {
    const ServerRules& rules = catalogue.Rules();
    if (rules.zones.empty()) Refuse("zones are missing");
    if (rules.newPlayer.user.empty()) Refuse("newPlayer is missing");
    CheckHour("pvpOpenStart", rules.settings.pvpOpenStart);
    CheckHour("pvpOpenEnd", rules.settings.pvpOpenEnd);

    Missing missing{catalogue, ""};
    const NewPlayer& start = rules.newPlayer;
    missing.NeedAll<GoodsCfg>("goods", start.goods);
    missing.NeedAll<CardVo>("card", start.cards);
    missing.NeedAll<RoleVo>("role", start.roles);
    missing.NeedAll<ChapterInfoCfg>("chapter", start.chapters);
    for (const engine::Json& deck : start.cardSets) {
        for (const int card : engine::FromJson<CardSetNode>(deck).cardId)
            if (!start.cards.contains(std::to_string(card))) missing.Add("owned card", std::to_string(card));
    }
    for (const auto* products : {&rules.souls.bosses, &rules.souls.others})
        for (const SoulProduct& product : *products) missing.Need<GoodsCfg>("goods", product.id);
    for (const auto& [group, choices] : rules.rewardGroups) {
        for (const auto& choice : engine::FromJson<std::vector<RewardChoice>>(choices)) {
            if (choice.type == RewardType::Group)
                Refuse("the reward group " + std::to_string(group) + " holds another");
            if (choice.ids.empty()) missing.NeedReward(choice.type, choice.id);
            for (const int id : choice.ids) missing.NeedReward(choice.type, id);
        }
    }
    missing.NeedRewards(rules.mall.formerShare);
    for (const auto& [id, letter] : rules.letters) {
        missing.NeedRewards(letter.goods);
        if (letter.after && !catalogue.Node(letter.after->chapter, letter.after->node))
            missing.Add("node", std::to_string(letter.after->chapter) + "-" + std::to_string(letter.after->node));
    }
    for (const auto* prizes :
         {&rules.endlessWeek, &rules.matchTiers, &rules.matchWeek, &rules.strengthDay, &rules.endlessDay})
        for (const Prize& prize : *prizes) missing.NeedRewards(prize.goods);
    for (const ComputerRule& computer : rules.matches.computers)
        for (const auto& deck : computer.decks)
            for (const int card : deck) missing.Need<CardVo>("card", card);
    for (const int offer : {rules.settings.hunhuoMallId, rules.settings.zh1MallId, rules.settings.zh5MallId})
        if (offer != 0) missing.Need<MallGoodVo>("offer", offer);
    if (!missing.names.empty()) Refuse("they name what the tables lack:" + missing.names);
}

}  // namespace duskvale::server
