#include "game/rules/tags/BoardTags.h"

#include "game/framework/base/EM.h"
#include "game/rules/FlatMap.h"
#include "game/rules/cards/BaseData.h"
#include "game/rules/cards/CardEvents.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/Board.h"
#include "game/rules/run/EatFilters.h"
#include "game/rules/run/EventHandlerProxy.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {
namespace {

// All cards that carry a rally, told of every change of the board.
EventHandlerProxy<BoardRedrawn>& Rallies() {
    static EventHandlerProxy<BoardRedrawn> proxy(
        [](const CardPtr& card) {
            if (const auto tag = card->GetTag<GuWuTag>(TagIds::GuWu)) tag->RefreshVal();
        },
        false);
    return proxy;
}

}  // namespace

void GiantTag::Init(const std::vector<int>& /*initParam*/) {
    JuWuTagFilter::AddFilter();
}

ColorTexts GiantTag::GetRemark_ZH_CN() const {
    return {"弹回玩家并造成", {backHurt, RemarkTextColor::Nerf}, "点伤害"};
}

void HandCardTag::Init(const std::vector<int>& /*initParam*/) {
    ShouPaiTagFilter::AddFilter();
}

ColorTexts HandCardTag::GetRemark_ZH_CN() const {
    return {"游戏场上卡牌并非直接使用而是加入手牌"};
}

CountDown GuWuTag::Append(int tagTurnCount, const std::vector<int>& /*initParam*/) {
    turnCount = tagTurnCount;
    return {};
}

CountDown GuWuTag::OnAdd() {
    Rallies().AddCard(Owner());
    return {};
}

void GuWuTag::Boost(const CardPtr& card, int val) const {
    card->ValChange({nullptr, val, Owner(), ChangeType::Soul, NatureType::None, ChangeWay::Space});
}

void GuWuTag::RefreshVal() {
    struct Change {
        CardPtr card;
        int before, after;
    };
    FlatMap<int, Change> changes;
    auto boost = [&](const CardPtr& card, int val) {
        if (!changes.contains(card->dataId)) changes[card->dataId] = {card, card->extraVal, card->extraVal};
        Boost(card, val);
        changes[card->dataId].after = card->extraVal;
    };

    const BaseMapData& map = *BaseMapData::Instance;
    for (int id : std::exchange(boosted, {})) {
        if (const CardPtr card = map.GetCardByDataId(id)) boost(card, -addVal);
    }
    for (const ViewPtr& view : Board().GetAroundCards(Owner())) {
        const CardPtr card = view->c;
        if (!card->IsMonster() || card->isDead) continue;
        boosted.push_back(card->dataId);
        boost(card, addVal);
    }
    for (const auto& [id, change] : changes) {
        if (change.before == change.after || !map.GetCardByDataId(id)) continue;
        ValChangeResult sum;
        sum.before = change.before;
        sum.changeVal = change.after - change.before;
        // Each boost has been credited already.
        EM::Send(CardValChangeData{change.card, sum, {nullptr, sum.changeVal}});
    }
}

void GuWuTag::Leave() {
    for (int id : std::exchange(boosted, {})) {
        if (const CardPtr card = BaseMapData::Instance->GetCardByDataId(id)) Boost(card, -addVal);
    }
    Rallies().RemoveCard(Owner());
}

CountDown GuWuTag::OnDie(const ValChangeInfo& /*source*/) {
    Leave();
    return {};
}

ColorTexts GuWuTag::GetRemark_ZH_CN() const {
    return {"使周围的怪物牌的攻击力增加", {addVal, RemarkTextColor::Buff}, "点"};
}

}  // namespace duskvale
