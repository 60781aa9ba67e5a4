#include "server/handlers/Mall.h"

#include <algorithm>

#include "game/data/config/CfgManager.h"
#include "game/protocol/Codes.h"
#include "game/protocol/Counters.h"
#include "game/protocol/MallKinds.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/PlayerRecords.h"
#include "server/Calendar.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Count.h"
#include "server/Luck.h"
#include "server/Periods.h"
#include "server/Rewards.h"
#include "server/Stamina.h"
#include "server/handlers/Mail.h"
#include "server/handlers/Tasks.h"
#include "server/store/Player.h"

namespace duskvale::server {
namespace {

using engine::Json;

namespace Codes = Constants::ReceiveEventCode;

constexpr const char* stockKey = "stock";

MallType ShopOf(const MallGoodVo& offer) {
    return static_cast<MallType>(offer.mallType);
}

// ---- The shop's level ----------------------------------------------------------------------------------------------

int Level(const Player& player) {
    return IntOf(player.All(Block::User), "mallLv", 1);
}

// Every unit that the player pays is a point. What costs him nothing raises nothing.
void AddExperience(Call& call, int points) {
    Player& player = *call.player;
    const int highest = call.catalogue.Rules().settings.mallMaxLevel;
    const auto needed = [&](int level) { return call.catalogue.Row<MallLvCfg>(level).exp; };
    int level = Level(player);
    int experience = IntOf(player.All(Block::User), "mallExp") + points;
    while (level < highest && needed(level) > 0 && experience >= needed(level)) experience -= needed(level++);
    if (level != Level(player)) {
        player.Set(Block::User, "mallLv", level);
        player.Set(Block::User, "needExp", needed(level));
        player.Set(Block::User, "diamond", call.catalogue.Row<MallLvCfg>(level).diamond);
    }
    player.Set(Block::User, "mallExp", experience);
}

// ---- Offers --------------------------------------------------------------------------------------------------------

std::vector<const MallGoodVo*> Offers(const Call& call, MallType shop) {
    std::vector<const MallGoodVo*> offers;
    for (const auto& [id, offer] : call.catalogue.Table<MallGoodVo>())
        if (ShopOf(offer) == shop) offers.push_back(&offer);
    return offers;
}

// The mystery shop shows its free gifts and some of its other offers, others every few hours and for a fee.
std::vector<int> DrawStock(const Call& call) {
    const auto places = static_cast<std::size_t>(call.catalogue.Rules().mall.places);
    std::vector<int> stock, others;
    for (const MallGoodVo* offer : Offers(call, MallType::ShenMi))
        (offer->GetNowPrice() <= 0 ? stock : others).push_back(offer->id);
    while (stock.size() < places && !others.empty()) {
        const auto drawn = others.begin() + Luck(static_cast<int>(others.size()));
        stock.push_back(*drawn);
        others.erase(drawn);
    }
    return stock;
}

void RenewStock(Call& call, bool isPaid = false) {
    const std::int64_t periodMs = std::int64_t{3600000} * call.catalogue.Rules().mall.hours;
    const Json& held = call.player->Get(Block::Purchases, stockKey);
    const std::int64_t period = call.now / periodMs;
    if (!isPaid && !held.is_null() && held["period"] == period) return;
    call.player->Set(Block::Purchases, stockKey,
                     {{"no", IntOf(held, "no") + 1},
                      {"period", period},
                      {"until", (period + 1) * periodMs / 1000},
                      {"offers", DrawStock(call)}});
}

bool IsOffered(const Player& player, const MallGoodVo& offer) {
    if (ShopOf(offer) != MallType::ShenMi) return true;
    const Json& stock = player.Get(Block::Purchases, stockKey)["offers"];
    return std::find(stock.begin(), stock.end(), offer.id) != stock.end();
}

// Within which the offer's limit counts.
int PeriodOf(const Player& player, const MallGoodVo& offer, std::int64_t now) {
    if (offer.IsOfStock()) return IntOf(player.Get(Block::Purchases, stockKey), "no");
    switch (static_cast<LimitsType>(offer.limitsType)) {
        case LimitsType::Day:
            return DayOf(now);
        case LimitsType::Week:
            return WeekOf(now);
        case LimitsType::Month:
            return MonthOf(now);
        default:
            return 0;
    }
}

// ---- Answers -------------------------------------------------------------------------------------------------------

// It differs whenever the game must learn the offers anew: those of the free gift change with the shop's level.
int Version(const Call& call) {
    std::uint32_t sum = 2166136261u;
    for (const char letter : call.catalogue.SentOffers().dump()) {
        sum = (sum ^ static_cast<unsigned char>(letter)) * 16777619u;
    }
    return static_cast<int>((sum & 0xffffff) * 100) + Level(*call.player) % 100;
}

void SendOffers(Call& call, int heldVersion) {
    const int version = Version(call);
    if (heldVersion == version) return;
    call.reply.Add(Codes::MallChange,
                   {{"remove", Json::array()}, {"data", call.catalogue.SentOffers()}, {"version", version}});
}

void SendPurchases(Call& call, MallType shop) {
    const int code = shop == MallType::ShenMi    ? Codes::UserShenMiMallChange
                     : shop == MallType::HuanShi ? Codes::UserHuanShiMallChange
                     : shop == MallType::LiBao   ? Codes::UserLiBaoMallChange
                                                 : 0;
    if (code == 0) return;
    std::vector<UserMallVo> list;
    for (const MallGoodVo* offer : Offers(call, shop)) {
        if (IsOffered(*call.player, *offer))
            list.push_back({offer->id, Bought(*call.player, *offer, call.now), offer->GetNowPrice()});
    }
    call.reply.Add(code, engine::ToJson(list));
}

void SendRefreshTime(Call& call) {
    call.reply.Add(Codes::MTimeChange, call.player->Get(Block::Purchases, stockKey)["until"]);
}

// ---- Offers that come in daily shares ------------------------------------------------------------------------------

constexpr int shareDays = 30;
constexpr const char* shareKey = "share";

// Another purchase before the last share makes the row longer.
void BeginShares(Call& call, const MallGoodVo& offer) {
    Json entry = call.player->Get(Block::Purchases, offer.id);
    const int left = IntOf(entry, "shares") - IntOf(entry, "given");
    if (left <= 0) {
        entry["first"] = DayOf(call.now);
        entry["given"] = entry["shares"] = 0;
    }
    entry["shares"] = IntOf(entry, "shares") + shareDays;
    entry[shareKey] = Written(offer.items);
    call.player->Set(Block::Purchases, offer.id, entry);
}

// What each day brings. The purchase says it, since the offer may be gone by then. Those of former days do not.
std::vector<RewardItemVo> ShareOf(const Call& call, const std::string& offerId, const Json& purchase) {
    const Json& share = MemberOf(purchase, shareKey);
    if (!share.is_null()) return engine::FromJson<std::vector<RewardItemVo>>(share);
    const MallGoodVo* offer = call.catalogue.Table<MallGoodVo>().Get(std::stoi(offerId));
    return offer ? offer->items : call.catalogue.Rules().mall.formerShare;
}

// Null when the player may have the offer.
const char* Refusal(const Call& call, const MallGoodVo& offer) {
    if (!IsOffered(*call.player, offer)) return "商品已下架";
    const bool isLimited = offer.limitsType != static_cast<int>(LimitsType::None);
    return isLimited && Bought(*call.player, offer, call.now) >= offer.limitsNum ? offer.SoldOutText() : nullptr;
}

}  // namespace

int Bought(const Player& player, const MallGoodVo& offer, std::int64_t now) {
    return CountIn(player.Get(Block::Purchases, offer.id), PeriodOf(player, offer, now));
}

// Also those of days on which the player stayed away.
std::vector<std::vector<RewardItemVo>> TakeDueShares(Call& call) {
    std::vector<std::vector<RewardItemVo>> due;
    const Json purchases = call.player->All(Block::Purchases);
    for (const auto& [id, purchase] : purchases.items()) {
        Json entry = purchase;
        const int today = DayOf(call.now), given = IntOf(entry, "given");
        // Bought while the calendar was ahead: the next one comes today.
        if (IntOf(entry, "first") > today) entry["first"] = today - given;
        const int days = std::min(IntOf(entry, "shares"), today - IntOf(entry, "first") + 1);
        const int count = days - given;
        if (count <= 0) continue;
        entry["given"] = days;
        call.player->Set(Block::Purchases, id, entry);
        due.insert(due.end(), static_cast<std::size_t>(count), ShareOf(call, id, entry));
    }
    return due;
}

void Answer(Call& call, const Requests::GetMallData& request) {
    RenewStock(call);
    SendOffers(call, request.version);
    SendRefreshTime(call);
    SendPurchases(call, static_cast<MallType>(request.mallType));
}

void Answer(Call& call, const Requests::RefreshMall& request) {
    const DuskvaleGameConfig& settings = call.catalogue.Rules().settings;
    if (!call.player->Pay({{settings.mallRefreshCostGoodId, settings.mallRefreshCost}}))
        return call.reply.Fail(Codes::MTimeChange, Constants::ReplyStatus::GoodsMissing, "物品数量不足");
    RenewStock(call, true);
    call.player->SendChanges(call.reply);
    SendOffers(call, request.version);
    SendRefreshTime(call);
    SendPurchases(call, MallType::ShenMi);
}

void Answer(Call& call, const Requests::BuyGoods& request) {
    Player& player = *call.player;
    if (!call.catalogue.Has<MallGoodVo>(request.mallGoodsId)) throw BadRequest("商品不存在");
    const auto& offer = call.catalogue.Row<MallGoodVo>(request.mallGoodsId);
    RenewStock(call);
    const auto refuse = [&](int status, const char* why) {
        call.reply.Fail(Codes::BuyGoodsResult, status, why);
        SendPurchases(call, ShopOf(offer));
    };
    if (const char* why = Refusal(call, offer)) return refuse(Constants::ReplyStatus::Refused, why);

    // There is no payment here. What would cost money is a present, and no purchase that counts for the shop's level.
    constexpr int money = 3;
    const int level = Level(player), price = offer.GetNowPrice();
    if (price > 0 && offer.goodId != call.catalogue.GoodsId(GoodsType::Currency, money)) {
        if (!player.Pay({{offer.goodId, price}})) return refuse(Constants::ReplyStatus::GoodsMissing, "物品数量不足");
        AddExperience(call, price);
    }
    Json entry = player.Get(Block::Purchases, offer.id);
    AddTo(entry, PeriodOf(player, offer, call.now));
    player.Set(Block::Purchases, offer.id, entry);

    if (offer.deliveryType == static_cast<int>(DeliveryType::SupplyPass)) OpenSupplyPass(call);
    if (offer.deliveryType == static_cast<int>(DeliveryType::Daily)) {
        BeginShares(call, offer);
        player.SendChanges(call.reply);
        SendLetters(call);
    } else if (offer.deliveryType == static_cast<int>(DeliveryType::FreeGift)) {
        Give(call, Written(call.catalogue.Row<MallLvCfg>(Level(player)).rewards));
    } else {
        Give(call, Written(offer.items));
    }
    Count(call, Counters::Purchases);
    if (Level(player) != level) SendOffers(call, 0);
    SendPurchases(call, ShopOf(offer));
    call.reply.Add(Codes::BuyGoodsResult, offer.id);
}

}  // namespace duskvale::server
