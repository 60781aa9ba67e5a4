#include "server/RunRewards.h"

#include <algorithm>

#include "game/framework/base/Tools.h"
#include "game/protocol/records/RunEnd.h"
#include "game/protocol/records/RunStart.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Player.h"

namespace duskvale::server {
namespace {

using engine::Json;

// Otherworld cards that runes won during the run; the game reports them in its packed map.
int CardsWonByRunes(const GameOverReq& report) {
    if (report.gameData.empty()) return 0;
    try {
        const Json data = Json::parse(Tools::DecodeStringData(report.gameData));
        const Json& count = MemberOf(data, "fwac");
        return count.is_string() ? std::stoi(count.get<std::string>()) : 0;
    } catch (const std::exception&) {
        throw BadRequest("请求无法识别");
    }
}

// One of the deck that can still grow; 0 when all are at their height. The run's seed draws it.
int GrowingCard(const Call& call, const GameStartResult& start) {
    std::vector<int> growing;
    for (const int card : start.cardIds) {
        const int level = call.player->Number(Block::Cards, card);
        if (!call.catalogue.Cost("cardUpgrade", card, level).is_null()) growing.push_back(card);
    }
    if (growing.empty()) return 0;
    return growing[static_cast<std::size_t>(start.seed & 0x7fffffff) % growing.size()];
}

}  // namespace

Json ChapterRunRewards(const Call& call, const GameStartResult& start, const GameOverReq& report, int passed,
                       int levels) {
    const Catalogue& catalogue = call.catalogue;
    const Json& rules = MemberOf(catalogue.Rules(), "run");
    Json rewards = Json::array();
    const auto add = [&](GoodsType type, int subType, int count) {
        const int id = catalogue.GoodsId(type, subType);
        if (id != 0 && count > 0) rewards.push_back({{"type", type}, {"id", id}, {"num", count}});
    };
    const int byRunes = std::clamp(CardsWonByRunes(report), 0, IntOf(rules, "maxCardsByRunes", 100));
    add(GoodsType::Currency, 0, passed * IntOf(rules, "cardsPerLevel") + byRunes);
    add(GoodsType::UpgradeMaterial, 0, std::clamp(report.exp, 0, IntOf(rules, "maxExperience", 100000)));

    // Dearer chapters and higher difficulties are worth more.
    const int cost = IntOf(catalogue.Row("chapterCfg", start.chapter), "cost");
    const int worth = cost * (2 + static_cast<int>(start.difficult)) * passed / std::max(levels, 1);
    if (const int card = GrowingCard(call, start)) {
        const int fragments = worth * IntOf(rules, "fragmentsPer100") / 100;
        add(GoodsType::CardFragment, card, fragments);
        // The dust of a kind of cards has the kind's number.
        add(GoodsType::UpgradeMaterial, IntOf(catalogue.Row("card", card), "cardType"),
            fragments * IntOf(rules, "dustPerFragment"));
    }
    constexpr int won = 1;
    if (report.overType == won && !start.roleInfos.empty())
        add(GoodsType::RoleFragment, start.roleInfos.front().roleId, IntOf(rules, "roleFragments"));
    return rewards;
}

}  // namespace duskvale::server
