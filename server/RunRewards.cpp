#include "server/RunRewards.h"

#include <algorithm>

#include "game/data/config/CardVo.h"
#include "game/data/config/ChapterCfg.h"
#include "game/data/config/GoodsManager.h"
#include "game/framework/base/Tools.h"
#include "game/protocol/records/RunEnd.h"
#include "game/protocol/records/RunStart.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Rewards.h"
#include "server/store/Player.h"

namespace duskvale::server {
namespace {

using engine::Json;

// The counters that the game reports in its packed map, each as text.
Json CountersOf(const GameOverReq& report) {
    if (report.gameData.empty()) return Json::object();
    try {
        return Json::parse(Tools::DecodeStringData(report.gameData));
    } catch (const std::exception&) {
        throw BadRequest("请求无法识别");
    }
}

// Otherworld cards that runes won during the run.
int CardsWonByRunes(const GameOverReq& report) {
    const Json counters = CountersOf(report);
    const Json& count = MemberOf(counters, "fwac");
    try {
        return count.is_string() ? std::stoi(count.get<std::string>()) : 0;
    } catch (const std::exception&) {
        throw BadRequest("请求无法识别");
    }
}

// A list of rewards, each of goods that the tables have.
struct Rewards {
    const Catalogue& catalogue;
    Json items = Json::array();

    void Add(GoodsType type, int subType, int count) {
        const int id = catalogue.GoodsId(type, subType);
        if (id != 0 && count > 0) items.push_back({{"type", type}, {"id", id}, {"num", count}});
    }
    // Whatever the mode, a run brings these.
    void AddFinds(const GameOverReq& report, int cards) {
        const RunRules& rules = catalogue.Rules().run;
        const int byRunes = std::clamp(CardsWonByRunes(report), 0, rules.maxCardsByRunes);
        Add(GoodsType::Currency, 0, cards + byRunes);
        Add(GoodsType::UpgradeMaterial, 0, std::clamp(report.exp, 0, rules.maxExperience));
    }
};

// Otherworld cards or material: what a master of an endless run can carry besides coins.
bool IsLoot(const GoodsCfg& goods) {
    return goods.goodsType == GoodsType::Currency ? goods.subType == 0
                                                  : goods.goodsType == GoodsType::UpgradeMaterial && goods.subType > 0;
}

// A master comes every so many steps, and carries more each time.
int MostLoot(int chapter, int steps, int stepsForMaster) {
    int most = 0;
    for (int master = 1; stepsForMaster > 0 && master <= steps / stepsForMaster; ++master)
        most += 2 * (2 * chapter + master + 1);
    return most;
}

void AddLoot(Rewards& rewards, const GameOverReq& report, int most) {
    const Json counters = CountersOf(report);
    const Json& text = MemberOf(counters, "mr");
    if (!text.is_string()) return;
    const Json loot = Json::parse(text.get<std::string>(), nullptr, false);
    if (!loot.is_array()) throw BadRequest("请求无法识别");
    for (const Json& item : loot) {
        const int count = std::clamp(IntOf(item, "num"), 0, most);
        const auto& goods = rewards.catalogue.Row<GoodsCfg>(IntOf(item, "id"));
        if (count == 0 || !IsLoot(goods) || IntOf(item, "type") != static_cast<int>(goods.goodsType)) continue;
        most -= count;
        rewards.items.push_back({{"type", goods.goodsType}, {"id", goods.id}, {"num", count}});
    }
}

// One of the deck that can still grow, else another of the player's cards; 0 when all are at their height. The run's
// seed draws it.
int GrowingCard(const Call& call, const GameStartResult& start) {
    std::vector<int> growing;
    const auto add = [&](int card) {
        const int level = call.player->Number(Block::Cards, card);
        if (level > 0 && call.catalogue.PriceOf(Upgrade::Card, card, level)) growing.push_back(card);
    };
    for (const int card : start.cardIds) add(card);
    if (growing.empty())
        for (const auto& [card, level] : call.player->All(Block::Cards).items()) add(std::stoi(card));
    if (growing.empty()) return 0;
    return growing[static_cast<std::size_t>(start.seed & 0x7fffffff) % growing.size()];
}

}  // namespace

Json ChapterRunRewards(const Call& call, const GameStartResult& start, const GameOverReq& report, int passed,
                       int levels) {
    const Catalogue& catalogue = call.catalogue;
    const RunRules& rules = catalogue.Rules().run;
    Rewards rewards{catalogue};
    rewards.AddFinds(report, passed * rules.cardsPerLevel);

    // Dearer chapters and higher difficulties are worth more.
    const int cost = catalogue.Row<ChapterInfoCfg>(start.chapter).cost;
    const int worth = cost * (2 + static_cast<int>(start.difficult)) * passed / std::max(levels, 1);
    if (const int card = GrowingCard(call, start)) {
        const int fragments = worth * rules.fragmentsPer100 / 100;
        rewards.Add(GoodsType::CardFragment, card, fragments);
        // The dust of a kind of cards has the kind's number.
        rewards.Add(GoodsType::UpgradeMaterial, static_cast<int>(catalogue.Row<CardVo>(card).cardType),
                    fragments * rules.dustPerFragment);
    }
    constexpr int won = 1;
    if (report.overType == won && !start.roleInfos.empty())
        rewards.Add(GoodsType::RoleFragment, start.roleInfos.front().roleId, rules.roleFragments);
    return rewards.items;
}

EndlessResult EndlessRunResult(const Call& call, const GameStartResult& start, const GameOverReq& report) {
    const Catalogue& catalogue = call.catalogue;
    const EndlessCfg& floor = OrBlank(At(catalogue.Row<ChapterInfoCfg>(start.chapter).endless, start.mapNo - 1));
    EndlessResult run;
    run.steps = std::clamp(report.stepCount, 0, catalogue.Rules().run.maxEndlessSteps);
    Rewards rewards{catalogue};
    for (const int steps : floor.starConfig) {
        if (run.steps < steps) break;
        for (const Json& item : Written(OrBlank(At(floor.rewards, run.stars)))) rewards.items.push_back(item);
        ++run.stars;
    }
    AddLoot(rewards, report, MostLoot(start.chapter, run.steps, floor.superMonsterStep));
    rewards.AddFinds(report, 0);
    run.rewards = std::move(rewards.items);
    return run;
}

}  // namespace duskvale::server
