#include "game/rules/run/RunStore.h"

#include <optional>
#include <utility>
#include <vector>

#include "game/data/config/GoodsManager.h"
#include "game/data/config/JiYiCfgManager.h"
#include "game/data/ids/AchieveIds.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/framework/base/EM.h"
#include "game/protocol/records/DuskvaleGameConfig.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/run/BaseCardGenerator.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/RandomTools.h"

namespace duskvale {
namespace {

// How the log notes what the player does. The numbers below are the places of what he buys.
constexpr int refreshes = 3, leaves = 4;
// Added to the place of what an advertisement has paid.
constexpr int forAd = 5;

bool Refuse(const char* why) {
    RunScreen::Now().ShowTip(why);
    return false;
}

}  // namespace

RunStore::RunStore() {
    const auto seal = [] { Run().Seal(BaseMapData::Undo::Store); };
    seal();
    // Cards of the hand that are played in here begin steps of their own.
    EM::Add<HandCardChangeData>(isOpen, seal);
    if (const auto& settings = DuskvaleGameConfig::Now) refreshCost = settings->storeRefreshBaseCost;
    Fill();
}

int RunStore::OtherworldCards() {
    return UserGoodsData::GetGoodsNum(GoodsManager::YiJieKa());
}

bool RunStore::CanPay() {
    return RoleCard::Me->coins >= price;
}

void RunStore::Fill() {
    // For each site the drawn one of its cards, then the fragment and the price in force.
    const std::size_t part = offers.size(), cost = part + 1, size = cost + 1;
    const std::optional<Choice> record = Run().actions.Answer(size);
    Choice fill = record ? *record : Run().cardGenerator->DrawStore();
    fill.resize(size);
    const std::vector<NormalCardPtr> cards = Run().cardGenerator->GetStoreCard(fill);
    for (std::size_t i = 0; i < offers.size(); ++i) offers[i] = {cards[i]};
    if (BaseMapData::InChapter()) {
        const int luck = Run().Random.Next(100);
        if (!record) fill[part] = DrawPart(luck);
    }
    if (fill[part] != 0) offers.back() = {nullptr, fill[part]};
    if (record) refreshCost = fill[cost];
    fill[cost] = refreshCost;
    Run().actions.Note(std::move(fill));
    if (refreshCost <= 0) return;
    ++refreshCount;
    GameData::RefreshStore();
}

// One that the player misses, ever more likely with each fill; 0 for none.
int RunStore::DrawPart(int luck) const {
    constexpr int chanceOfEach = 20;
    if (refreshCount * chanceOfEach <= luck) return 0;
    std::vector<const JiYiPartCfg*> missing =
        JiYiCfgManager::GetStorePart(Run().chapterId, Run().nodeNo, Run().mapLevel);
    std::erase_if(missing, [](const JiYiPartCfg* each) { return Run().player.fragments.contains(each->id); });
    const JiYiPartCfg* drawn = RandomTools::RandomOne(missing);
    return drawn ? drawn->id : 0;
}

bool RunStore::MayTake(std::size_t place) const {
    const RolePtr me = RoleCard::Me;
    const Offer& offer = offers.at(place);
    if (offer.IsEmpty()) return false;
    // Cards that find no room burn.
    if (offer.card && !Run().HasRoomInHand(*me)) return Refuse("您的手牌已满");
    return true;
}

bool RunStore::Buy(std::size_t place, bool isForAd) {
    const RolePtr me = RoleCard::Me;
    if (!MayTake(place)) return false;
    if (!isForAd && !CanPay()) return Refuse("金币不足");
    const Offer bought = std::exchange(offers[place], {});
    Run().actions.Note({static_cast<int>(place) + (isForAd ? forAd : 0)});
    if (!isForAd) me->AddCoins(-price);
    Show().PlaySound("coin1");
    if (!bought.card) {
        Run().FoundFragment(bought.partId);
        return true;
    }
    Board().AddHandCard(me, bought.card, Board().GetSpareView(bought.card));
    GameData::BuyCard();
    constexpr int many = 3;
    if (++buyCount > many) Finds::Now().Achievement(AchieveIds::FourCardsAtOneStall);
    return true;
}

void RunStore::Refresh() {
    Run().actions.Note({refreshes});
    Fill();
}

void RunStore::RefreshResult(bool suc, int nextCost) {
    // The new offers still count at the price that was paid.
    if (suc) Refresh();
    refreshCost = nextCost;
}

void RunStore::Leave() {
    Run().actions.Note({leaves});
    isOpen.Renew();
}

void RunStore::Replay() {
    while (true) {
        const std::size_t next = Run().actions.AnswerOr(leaves);
        if (next == leaves) return Leave();
        if (next == refreshes)
            Refresh();
        else if (next >= forAd)
            Buy(next - forAd, true);
        else
            Buy(next);
    }
}

}  // namespace duskvale
