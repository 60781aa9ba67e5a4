#include "game/rules/tags/BoardTags.h"

#include <algorithm>

#include "game/rules/cards/BaseData.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/EatFilters.h"
#include "game/rules/run/EventHandlerProxy.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {
namespace {

// All cards that carry a rally, told when an action and all that it has set going are over. The redraws before that
// come when their pictures have ended, and the other cards would meet now the raised monsters, now the others.
EventHandlerProxy<OperatorData>& Rallies() {
    static EventHandlerProxy<OperatorData> proxy(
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

void GuWuTag::Raise(std::vector<int> now) {
    const std::vector<int> before = std::exchange(boosted, now);
    const auto change = [this](const std::vector<int>& ids, const std::vector<int>& except, int val) {
        for (int id : ids) {
            if (std::find(except.begin(), except.end(), id) != except.end()) continue;
            const CardPtr card = Run().GetCardByDataId(id);
            if (!card) continue;
            // Past what its kind is immune to or takes doubly, so that it gets and loses the same.
            const ValChangeInfo info(nullptr, val, Owner(), ChangeType::Soul, NatureType::None, ChangeWay::Space);
            Run().Follow(card->BaseData::DoValChange(info).cd);
        }
    };
    change(before, now, -addVal);
    change(now, before, addVal);
}

void GuWuTag::RefreshVal() {
    std::vector<int> near;
    for (const MonsterPtr& monster : Run().GetMonsters()) {
        if (Distance(*monster, *Owner()) == 1) near.push_back(monster->dataId);
    }
    Raise(std::move(near));
}

void GuWuTag::Leave() {
    Raise({});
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
