#include "tools/balance/Journey.h"

#include <algorithm>

#include "game/data/config/CardTables.h"
#include "game/data/config/ChapterCfg.h"
#include "game/data/config/GoodsManager.h"
#include "game/protocol/Codes.h"
#include "game/protocol/MallKinds.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/MallGoodVo.h"
#include "server/Catalogue.h"
#include "server/Chapters.h"
#include "server/RoleLevels.h"
#include "server/ranks/Ranks.h"
#include "tools/balance/Account.h"
#include "tools/balance/Errands.h"
#include "tools/balance/PlayedRun.h"

namespace duskvale::balance {
namespace {

using engine::Json;
using server::Block;

constexpr int difficulties = 2;

class Traveller {
  public:
    explicit Traveller(const server::Catalogue& catalogue)
        : catalogue(catalogue), places(AllPlaces(catalogue)), account(catalogue) {}

    void Day() {
        constexpr int runsAtATime = 8;
        constexpr std::int64_t halfADay = 12 * 3600 * 1000;
        ++day;
        for (int session = 0; session < 2; ++session) {
            TakeRewards(account);
            Prepare();
            for (int i = 0; i < runsAtATime && Run(); ++i) Spend();
            TakeRewards(account);
            Prepare();
            account.now += halfADay;
        }
        journey.evenings.push_back(Evening());
    }

    void End() {
        if (const auto start = account.StartRun(1, 1, 0, BestRole()))
            journey.owned = {start->roleInfos.front(), start->cardIds, start->player.cardLevels};
        journey.results = server::ResultsOf(Data(), catalogue);
    }

    Journey journey;

  private:
    const server::Player& Data() const { return account.Data(); }
    OrderedMap<int, UserRoleDataVo> Roles() const {
        return engine::FromJson<OrderedMap<int, UserRoleDataVo>>(Data().All(Block::Roles));
    }

    static server::NodeKey KeyOf(const Place& place) { return {place.chapter, place.node, place.difficulty}; }

    // The farthest that is open at that difficulty and not yet won; none when all are.
    const Place* Next(int difficulty) const {
        for (const Place& place : places) {
            if (place.difficulty != difficulty || server::IsNodeCleared(Data(), KeyOf(place))) continue;
            return server::IsNodeOpen(Data(), KeyOf(place)) ? &place : nullptr;
        }
        return nullptr;
    }

    // Who loses again and again tries another difficulty for a change.
    Place Choose() const {
        const Place* best = nullptr;
        for (int difficulty = 0; difficulty < difficulties; ++difficulty) {
            const Place* next = Next(difficulty);
            if (next && (!best || LossesAt(*next) + 2 < LossesAt(*best))) best = next;
        }
        return best ? *best : lastWon;
    }
    int LossesAt(const Place& place) const {
        const auto stop =
            std::find_if(journey.stops.begin(), journey.stops.end(), [&](const Stop& s) { return s.place == place; });
        return stop == journey.stops.end() ? 0 : stop->tries;
    }

    int BestRole() const {
        int best = 1, level = 0;
        for (const auto& [id, role] : Roles()) {
            if (role.lv <= level) continue;
            best = id;
            level = role.lv;
        }
        return best;
    }
    // Where all is won, one that needs the fragments.
    int RoleFor(const Place& place) const {
        if (!server::IsNodeCleared(Data(), KeyOf(place))) return BestRole();
        for (const auto& [id, role] : Roles())
            if (IsShortOfFragments(id)) return id;
        return BestRole();
    }

    // False when the stamina is spent.
    bool Run() {
        const Place place = Choose();
        const auto start = account.StartRun(place.chapter, place.node, place.difficulty, RoleFor(place));
        if (!start) return false;
        const PlayedRun run = Play(*start, Mind::Usual);
        account.Report(*start, run);
        ++runs;
        constexpr double secondsPerStep = 0.55, secondsPerThought = 2;
        minutes += (run.steps * secondsPerStep + run.decisions * secondsPerThought) / 60;

        auto stop =
            std::find_if(journey.stops.begin(), journey.stops.end(), [&](const Stop& s) { return s.place == place; });
        if (stop == journey.stops.end()) {
            journey.stops.push_back(
                {place, day, 0, false, {start->roleInfos.front(), start->cardIds, start->player.cardLevels}});
            stop = journey.stops.end() - 1;
        }
        if (stop->isWon) return true;
        ++stop->tries;
        if (run.end != PlayedRun::Won) return true;
        stop->isWon = true;
        lastWon = place;
        Requests::ChapterNodeReward reward;
        reward.chapter = place.chapter;
        reward.node = place.node;
        reward.difficult = place.difficulty;
        account.Ask(reward);
        return true;
    }

    void Prepare() {
        Spend();
        Shop();
        Summon();
        Spend();
        runeStars += TendRunes(account);
    }

    // The free draws of the day, and all that he has tickets for.
    void Summon() {
        for (const bool isFree : {true, false}) {
            while (
                !account.Ask(Requests::ChouKa{1, 1, isFree}, Constants::ReceiveEventCode::ChouKaReceived).is_null()) {
            }
        }
    }

    // The gifts, what the next upgrades lack, and tickets for the diamonds that are left.
    void Shop() {
        for (const auto& [id, offer] : catalogue.Table<MallGoodVo>()) {
            if (offer.mallType != static_cast<int>(MallType::ShenMi) &&
                offer.goodId == catalogue.GoodsId(GoodsType::Currency, money)) {
                while (Buy(id)) {
                }
            }
        }
        const Json offers = account.Ask(Requests::GetMallData{0, static_cast<int>(MallType::ShenMi)},
                                        Constants::ReceiveEventCode::UserShenMiMallChange);
        for (const auto& [id, bought, price] : engine::FromJson<std::vector<UserMallVo>>(offers)) {
            const auto& row = catalogue.Row<MallGoodVo>(id);
            while ((price <= 0 || (CanSpare(row.goodId, price) && IsWanted(row.items.front()))) && Buy(id))
                if (price > 0) ++purchases;
        }
        constexpr int fiveTickets = 3;
        while (CanSpare(diamonds, catalogue.Row<MallGoodVo>(fiveTickets).promotion) && Buy(fiveTickets)) ++purchases;
    }
    bool Buy(int offer) {
        return !account.Ask(Requests::BuyGoods{offer}, Constants::ReceiveEventCode::BuyGoodsResult).is_null();
    }
    // Otherworld cards are kept for upgrades, unless there are plenty.
    bool CanSpare(int goods, int price) const {
        constexpr int plenty = 10;
        return Data().Number(Block::Goods, goods) >= price * (goods == diamonds ? 1 : plenty);
    }
    // Fragments of a card or a role that can still grow, and materials that run low.
    bool IsWanted(const RewardItemVo& item) const {
        const int subject = catalogue.Row<GoodsCfg>(item.id).subType;
        if (item.type == RewardType::RoleFragment) return PriceOfRole(subject);
        if (item.type == RewardType::CardFragment) return PriceOfCard(subject);
        constexpr int low = 5;
        return Data().Number(Block::Goods, item.id) < low * item.num;
    }

    void Spend() {
        for (const auto& [role, row] : catalogue.Table<RoleVo>())
            if (Data().Get(Block::Roles, role).is_null()) account.Ask(Requests::UnlockRole{role});
        RaiseRoles();
        while (RaiseCard()) ++cardSteps;
    }
    // The highest first; the others get what it cannot use.
    void RaiseRoles() {
        std::vector<std::pair<int, int>> roles;
        for (const auto& [id, role] : Roles()) roles.emplace_back(-role.lv, id);
        std::sort(roles.begin(), roles.end());
        for (const auto& [level, role] : roles) {
            while (Raise(role)) ++roleSteps;
            if (PriceOfRole(role) && !IsShortOfFragments(role)) return;
        }
    }
    const OrderedMap<int, int>* PriceOfRole(int role) const {
        const auto roles = Roles();
        const UserRoleDataVo* owned = roles.Get(role);
        return catalogue.PriceOf(server::Upgrade::Role, role, owned ? owned->lv - 1 : 0);
    }
    const OrderedMap<int, int>* PriceOfCard(int card) const {
        return catalogue.PriceOf(server::Upgrade::Card, card, Data().Number(Block::Cards, card));
    }
    bool Raise(int role) {
        const auto next = server::NextLevelOf(catalogue, *Roles().Get(role));
        if (!next || !account.CanPay(&next->price)) return false;
        account.Ask(Requests::RoleUpgrade{role});
        return true;
    }
    bool IsShortOfFragments(int role) const {
        const int fragment = catalogue.GoodsId(GoodsType::RoleFragment, role);
        return Data().Number(Block::Goods, fragment) <
               server::OrBlank(server::OrBlank(PriceOfRole(role)).Get(fragment));
    }

    // The lowest card of all that can be paid, those of the deck first.
    bool RaiseCard() {
        const Json& deck = Data().Get(Block::CardSets, 1)["cardId"];
        int best = 0, bestRank = 0;
        for (const auto& [card, row] : CardTables::AllCards()) {
            if (!account.CanPay(PriceOfCard(card))) continue;
            constexpr int later = 10;
            const bool isInDeck = std::find(deck.begin(), deck.end(), card) != deck.end();
            const int rank = Data().Number(Block::Cards, card) + (isInDeck ? 0 : later);
            if (best != 0 && rank >= bestRank) continue;
            best = card;
            bestRank = rank;
        }
        if (best == 0) return false;
        const int before = Data().Number(Block::Cards, best);
        account.Ask(Requests::CardUpgrade{best, before});
        return Data().Number(Block::Cards, best) > before;
    }

    balance::Evening Evening() {
        balance::Evening evening;
        evening.runs = runs;
        evening.purchases = purchases;
        evening.cardSteps = cardSteps;
        evening.roleSteps = roleSteps;
        evening.runeStars = runeStars;
        evening.minutes = minutes;
        for (const Stop& stop : journey.stops)
            evening.won[static_cast<std::size_t>(stop.place.difficulty)] += stop.isWon;
        for (const auto& [id, role] : Roles()) evening.roleLevels.push_back(role.lv);
        std::sort(evening.roleLevels.rbegin(), evening.roleLevels.rend());
        evening.cards = static_cast<int>(Data().All(Block::Cards).size());
        const Json& deck = Data().Get(Block::CardSets, 1)["cardId"];
        for (const Json& card : deck) {
            evening.cardLevel += static_cast<double>(Data().Number(Block::Cards, card.get<int>())) / deck.size();
        }
        for (const auto& [goods, count] : Data().All(Block::Goods).items()) evening.goods[std::stoi(goods)] = count;
        return evening;
    }

    static constexpr int money = 3;  // a kind of currency
    const server::Catalogue& catalogue;
    const int diamonds = catalogue.GoodsId(GoodsType::Currency, 2);
    const std::vector<Place> places;
    Account account;
    Place lastWon;
    int day = 0, runs = 0, purchases = 0, cardSteps = 0, roleSteps = 0, runeStars = 0;
    double minutes = 0;
};

}  // namespace

std::vector<Place> AllPlaces(const server::Catalogue& catalogue) {
    std::vector<Place> places;
    for (int difficulty = 0; difficulty < 3; ++difficulty) {
        for (const auto& [id, chapter] : catalogue.Table<ChapterInfoCfg>())
            for (int node = 1; node <= std::ssize(chapter.nodes); ++node) places.push_back({id, node, difficulty});
    }
    return places;
}

GameStartResult Belongings::Start(const Place& place, int seed) const {
    GameStartResult start;
    start.gameId = 1;
    start.roleInfos = {role};
    start.seed = seed;
    start.chapter = place.chapter;
    start.mapNo = place.node;
    start.difficult = static_cast<LevelDifficultyMode>(place.difficulty);
    start.gameMode = GameMode::Level;
    start.cardIds = deck;
    start.player.cardLevels = cardLevels;
    start.player.roleLevels = {{role.roleId, role.lv}};
    return start;
}

Journey Travel(const server::Catalogue& catalogue, int days) {
    Traveller traveller(catalogue);
    for (int day = 0; day < days; ++day) traveller.Day();
    traveller.End();
    return std::move(traveller.journey);
}

}  // namespace duskvale::balance
