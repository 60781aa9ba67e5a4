/*
 * Lets the player of an endless run pick one of up to four buffs. Open returns a countdown of one
 * to its caller and hands the same one to the panel. Each draw fills the items; a click on one
 * lights it up, shrinks the list, applies the buff to the run and then ends the countdown. One
 * redraw per opening can be had for an advertisement. Two flags guard the clicks, and the delayed
 * steps hang on the lifetime of the opening, so that closing the panel drops them.
 */
#include "game/ui/endless/EndlessBuffPanel.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "engine/particles/Particles.h"
#include "game/board/effects/Ending.h"
#include "game/data/LangTools.h"
#include "game/data/TutorialCues.h"
#include "game/data/config/CardTables.h"
#include "game/data/goods/GameGoods.h"
#include "game/framework/assets/AssetModule.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/UIM.h"
#include "game/net/ads/AdOffer.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/modes/EndLessMapData.h"

namespace duskvale {

using engine::Ease;

namespace {

struct Tier {
    const char* border;
    engine::Color glow;
};

// Levels 1 to 3 take entries 0 to 2. Any other level, such as 0 or 4, falls back to entry 0, so
// the index stays inside the table.
const Tier& TierOf(int lv) {
    static constexpr Tier tiers[] = {
        {"shaders/materials/MTLightEndlessBuff_3", {0, 0.50980395f, 0.99215686f, 1}},
        {"shaders/materials/MTLightEndlessBuff_2", {0.72156864f, 0.078431375f, 0.9529412f, 1}},
        {"shaders/materials/MTLightEndlessBuff_1", {1, 0.627451f, 0, 1}},
    };
    return tiers[lv >= 1 && lv <= 3 ? lv - 1 : 0];
}

// What the buff makes of the card.
std::string RaisedCard(const EndlessBuffVo& offer) {
    // A card at level 2 in this run with an offer of 1 is described as it is at level 3.
    const int level = EndLessMapData::Instance()->GetCardLv(offer.cId) + offer.num;
    // Without a card the text is empty, and SetData then hides the second line.
    const NormalCardPtr card = CardManager::CreateCard(offer.cId, level);
    return card ? LangTools::GetLocalSkillRemark(*card) : "";
}

}  // namespace

// --- An offer

void EndlessBuffItem::Describe(engine::Fields& fields) {
    fields("title", title)("remark", remark)("icon", icon)("border", border)("effect", effect)("Glow", sparks);
}

UIButton& EndlessBuffItem::button() const {
    return *object().Get<UIButton>();
}

void EndlessBuffItem::SetData(const EndlessBuffVo& offer) {
    // Types other than card and rune keep the picture of the buff's own config and have no
    // details.
    std::string picture = offer.Cfg()->res, details;
    if (offer.type == EndlessBuffType::CardLv) {
        picture = CardTables::GetCard(offer.cId).res;
        details = RaisedCard(offer);
    } else if (offer.type == EndlessBuffType::Rune) {
        const int quality = EndlessBuffLogic::RuneQuality(offer.fuWenCfgId) + offer.num;
        const GameGoods goods = GameGoods::CreateByFuWenId(offer.fuWenCfgId, quality, 1);
        picture = goods.res;
        details = goods.remark;
    }
    title->SetText(offer.GetRemark());
    remark->SetText(details);
    remark->object().SetActive(!details.empty());
    // A lone line stands in the middle.
    constexpr float above = 34;
    // Set in both cases because the item is used again by the next draw, which may need the other
    // position.
    title->object().SetAnchoredPosition({title->object().anchoredPosition().x, details.empty() ? 0 : above});
    icon->sprite = AssetModule::GetSprite(picture);
    const Tier& tier = TierOf(offer.lv);
    border->material = AssetModule::GetMaterial(tier.border);
    effect->color = sparks->startColor = tier.glow;
    // Undoes what an earlier choice left behind: its highlight, and the hiding of the items that
    // were not taken.
    effect->object().SetActive(false);
    object().SetActive(true);
}

// The fade takes a third of the 0.7 seconds, so the item stays fully lit for nearly half a second
// before the returned countdown lets the next step begin.
CountDown EndlessBuffItem::ShowSelected() {
    constexpr float seconds = 0.7f;
    effect->object().SetActive(true);
    effect->object().SetAlpha(0);
    Tweens().Fade(effect->object(), 1, seconds / 3);
    PlaySound(SoundConfig::Effect::flash6);
    return After(object(), seconds);
}

// --- The panel

CountDown EndlessBuffPanel::Open() {
    const CountDown chosen = CountDown::Start(1);
    UIM::Open<EndlessBuffPanel>([chosen](EndlessBuffPanel& panel) { panel.cd = chosen; });
    return chosen;
}

void EndlessBuffPanel::Describe(engine::Fields& fields) {
    fields("item1", buffItems[0])("item2", buffItems[1])("item3", buffItems[2])("item4", buffItems[3]);
    fields("itemListBox", itemListBox)("refreshButton", refreshButton);
}

void EndlessBuffPanel::OnCreated() {
    // The handlers capture the place and not the offer, so they need no change after a redraw.
    for (std::size_t place = 0; place < buffItems.size(); ++place)
        buffItems[place]->button().SetClick([this, place] { ClickBuff(place); });
    refreshButton->SetClick([this] { OnClickRefresh(); });
}

void EndlessBuffPanel::OnOpen() {
    constexpr float seconds = 0.35f;
    // Counts the draws of this opening: 1 after the first, 2 after a redraw. TakeBuff receives it
    // with the choice.
    draws = 0;
    _canRefresh = true;
    refreshButton->object().SetActive(true);
    Refresh();
    // ClickBuff leaves the list at scale zero, so each opening has to grow it again.
    itemListBox->SetScale(0.0f);
    Tweens().Scale(*itemListBox, 1, seconds).SetEase(Ease::OutBack);
    AdOffer::Prepare();
}

void EndlessBuffPanel::Refresh() {
    // So that nobody takes what he has not seen.
    constexpr float pause = 0.5f;
    _touchEnable = false;
    _buffVos = EndlessBuffLogic::RandomBuff();
    ++draws;
    for (std::size_t place = 0; place < buffItems.size(); ++place) {
        if (_buffVos[place])
            buffItems[place]->SetData(*_buffVos[place]);
        else
            buffItems[place]->object().SetActive(false);
    }
    TimeUtil::Delay(opening, pause).Call([this] {
        _touchEnable = true;
        EM::Send(TutorialCues::EndlessBuffsOpened);
        // With no offer at all there is nothing to click, so the panel leaves by itself and the
        // caller is not kept waiting.
        if (std::ranges::none_of(_buffVos, [](const auto& offer) { return offer.has_value(); })) Leave();
    });
}

void EndlessBuffPanel::OnClickRefresh() {
    if (!_touchEnable || !_canRefresh) return;
    // The click does not use up the redraw. DoRefresh does, once the reward arrives.
    AdOffer::Watch(AdRewardType::EndlessBuffRefresh, {opening, [this] { DoRefresh(); }});
}

void EndlessBuffPanel::DoRefresh() {
    // The player may have taken one meanwhile.
    if (!std::exchange(_canRefresh, false)) return;
    refreshButton->object().SetActive(false);
    Refresh();
}

void EndlessBuffPanel::ClickBuff(std::size_t place) {
    if (!_touchEnable || !_buffVos[place]) return;
    // Both fall before the animation starts: a second click or a late reward must not replace
    // _buffVos, which the last step still reads by place.
    _touchEnable = _canRefresh = false;
    refreshButton->object().SetActive(false);
    for (const auto& item : buffItems) item->object().SetActive(item == buffItems[place]);
    const auto shrink = [this] {
        constexpr float seconds = 0.3f;
        return Ending(Tweens().Scale(*itemListBox, 0.0f, seconds).SetEase(Ease::InBack));
    };
    // The buff is taken about a second after the click, 0.7 for the light and 0.3 for the
    // shrinking. If the panel closes before that, the run gets nothing.
    buffItems[place]->ShowSelected().End(shrink).End([this, place, alive = WeakOwner(opening)] {
        if (!alive.IsAlive()) return;
        EndLessMapData::Instance()->TakeBuff(*_buffVos[place], draws);
        Leave();
    });
}

void EndlessBuffPanel::Leave() {
    // Taken out before Close, because OnClosed empties cd. Next comes last, so the caller goes on
    // only after the panel has been told to close.
    const CountDown chosen = std::exchange(cd, {});
    UIM::Close(*this);
    chosen.Next();
}

void EndlessBuffPanel::OnClosed() {
    // Ends the pending delay, the reward callback and the chain of a choice under way.
    opening.Renew();
    // Whoever leaves in the middle of the choice leaves the run: nobody waits for it any more.
    cd = {};
    EM::Send(TutorialCues::EndlessBuffsClosed);
}

}  // namespace duskvale
