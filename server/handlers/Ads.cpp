#include "server/handlers/Ads.h"

#include <algorithm>

#include "game/protocol/AdRewardType.h"
#include "game/protocol/Codes.h"
#include "game/protocol/Counters.h"
#include "game/protocol/Requests.h"
#include "server/Calendar.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Count.h"
#include "server/Luck.h"
#include "server/Periods.h"
#include "server/Rewards.h"
#include "server/Stamina.h"
#include "server/store/Player.h"
#include "server/store/Sql.h"

namespace duskvale::server {
namespace {

using engine::Json;

namespace Codes = Constants::ReceiveEventCode;

constexpr const char* claimsKey = "claims";
constexpr const char* lastRunKey = "lastRun";
constexpr const char* lastGoodsKey = "lastGoods";

Json Item(GoodsType type, int goods, int count) {
    return {{"type", type}, {"id", goods}, {"num", count}};
}

// True the first time. A claim comes again when its answer was lost.
bool IsNewClaim(Player& player, const std::string& busNo) {
    constexpr std::size_t most = 100;
    Json claims = player.Get(Block::Ads, claimsKey);
    if (std::find(claims.begin(), claims.end(), busNo) != claims.end()) return false;
    claims.push_back(busNo);
    if (claims.size() > most) claims.erase(0);
    player.Set(Block::Ads, claimsKey, claims);
    return true;
}

void CountToday(Call& call, AdRewardType type, int most) {
    if (AdsToday(*call.player, type, call.now) >= most) throw BadRequest("今日观看次数已达上限");
    Json entry = call.player->Get(Block::Ads, static_cast<int>(type));
    AddTo(entry, DayOf(call.now));
    call.player->Set(Block::Ads, static_cast<int>(type), entry);
}

Json Diamonds(Call& call) {
    constexpr int subType = 2;
    CountToday(call, AdRewardType::ZuanShi, call.catalogue.Rules().settings.adLimit);
    // The shop's level decides.
    const int count = IntOf(call.player->All(Block::User), "diamond", 1);
    Count(call, Counters::AdDiamonds, count);
    return {Item(GoodsType::Currency, call.catalogue.GoodsId(GoodsType::Currency, subType), count)};
}

Json Stamina(Call& call) {
    const DuskvaleGameConfig& settings = call.catalogue.Rules().settings;
    CountToday(call, AdRewardType::HunHuo, settings.hunhuoFreeCount);
    const int goods = call.catalogue.GoodsId(GoodsType::Stamina, 0);
    return {Item(GoodsType::Stamina, goods, settings.hunHuoAdRewardCount)};
}

// Once for a run that the server has settled, also after another device has had those of a later one. Now and then they
// are many.
Json OtherworldCards(Call& call, int run) {
    const Json& last = call.player->Get(Block::Ads, lastRunKey);  // in files of earlier versions
    Statement due = call.database.Prepare(
        "SELECT 1 FROM runs WHERE id = ? AND player = ? AND result IS NOT NULL"
        " AND json_extract(result, '$.hasAdCards') IS NULL",
        run, call.player->Id());
    if (!due.Step() || (last.is_number() && last >= run)) throw BadRequest("本局奖励已经领取");
    call.database.Run("UPDATE runs SET result = json_set(result, '$.hasAdCards', 1) WHERE id = ?", run);
    const std::vector<int>& counts = call.catalogue.Rules().adCards;
    if (counts.empty()) return Json::array();
    Json item = Item(GoodsType::Currency, call.catalogue.GoodsId(GoodsType::Currency, 0),
                     counts[static_cast<std::size_t>(Luck(static_cast<int>(counts.size())))]);
    item["isEx"] = 1;
    return {item};
}

int Number(const Requests::AdReward& request, const char* name) {
    const auto text = request.texts.find(name);
    if (text == request.texts.end()) throw BadRequest("请求无法识别");
    try {
        return std::stoi(text->second);
    } catch (const std::exception&) {
        throw BadRequest("请求无法识别");
    }
}

}  // namespace

int AdsToday(const Player& player, AdRewardType type, std::int64_t now) {
    return CountIn(player.Get(Block::Ads, static_cast<int>(type)), DayOf(now));
}

// Both are told for statistics alone, which this server does not keep.
void Answer(Call&, const Requests::AdClick&) {}
void Answer(Call&, const Requests::AdShow&) {}

void Answer(Call& call, const Requests::AdReward& request) {
    const auto type = static_cast<AdRewardType>(Number(request, "type"));
    const auto busNo = request.texts.find("busNo");
    if (busNo == request.texts.end() || busNo->second.empty()) throw BadRequest("请求无法识别");
    if (!IsNewClaim(*call.player, busNo->second)) {
        call.player->SendStale(call.reply, SaveDataVersion());
        // With the answer he has lost the sight of what he got.
        const Json& last = call.player->Get(Block::Ads, lastGoodsKey);
        if (MemberOf(last, "busNo") == busNo->second) call.reply.Add(Codes::RewardResult, last["items"]);
    } else {
        Json items = Json::array();
        if (type == AdRewardType::ZuanShi) items = Diamonds(call);
        if (type == AdRewardType::HunHuo) items = Stamina(call);
        if (type == AdRewardType::Settlement) items = OtherworldCards(call, Number(request, "gameId"));
        if (!items.empty()) {
            Grant(call, items);
            call.player->SendChanges(call.reply);
            call.reply.Add(Codes::RewardResult, items);
            call.player->Set(Block::Ads, lastGoodsKey, {{"busNo", busNo->second}, {"items", items}});
        }
        Count(call, Counters::Ads);
    }
    call.reply.Add(Codes::HunHuoData, engine::ToJson(StaminaRecord(*call.player, call.catalogue, call.now)));
    // What else is to be had lies in the run; the game gives it.
    call.reply.Add(Codes::AdCheckResult, type);
}

}  // namespace duskvale::server
