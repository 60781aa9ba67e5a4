/*
 * Runs the loot box of an endless run, which is shut, opening, open or closing. Open refills the
 * list from the run's data and grows the panel out of the box; Close shrinks it back and ends in
 * Reset, the shut state. _inAnimation bars both while the panel moves, and the active flag of the
 * panel's own object tells open from shut. Beside that, PlayEndlessRewardFLy sends icons to the
 * box button, each landing stretches the box, and a timer shuts it after the last one.
 */
#include "game/ui/endless/GameRewardPanel.h"

#include "engine/assets/Fields.h"
#include "engine/scene/PartOf.h"
#include "engine/ui/ScrollView.h"
#include "game/board/effects/CardEffectParticles.h"
#include "game/board/effects/EffectLayers.h"
#include "game/board/effects/Ending.h"
#include "game/data/TutorialCues.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/EM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/Confirm.h"
#include "game/framework/window/UIM.h"
#include "game/rules/modes/EndLessMapData.h"
#include "game/ui/RewardItem.h"
#include "game/ui/run/GameWindow.h"
#include "game/ui/run/RewardPanel.h"

namespace duskvale {

using engine::Ease;
using engine::Vec2;

namespace {

constexpr const char* itemTemplate = "rewardItem_smaple";
constexpr const char* flyingTemplate = "iconRewardFly";
constexpr float seconds = 0.3f;

void SetCanTouch(bool can) {
    if (auto* run = UIM::Get<GameWindow>()) run->SetCanTouch(can);
}

}  // namespace

void GameRewardPanel::Describe(engine::Fields& fields) {
    fields("lootMask", mask)("lootBody", content)("lootItems", items)("noneYet", noneYet)("midCenter", midCenter);
    fields("lootClose", close)("jieSuanBtn", jieSuanBtn)("boxBtn", boxBtn)("box", box);
}

void GameRewardPanel::OnLoaded() {
    close->SetClick([this] { Close(); });
    Extends::AddClick(
        *mask, [this] { Close(); }, false)
        .leadsBack = true;
    jieSuanBtn->SetClick([this] { AskToSettle(); });
    // The panel's object stays active until the closing tween has ended, so a tap during either
    // movement leads to Close, which drops it because of _inAnimation.
    boxBtn->SetClick([this] { object().activeSelf() ? Close() : Open(); });
}

void GameRewardPanel::Reset(bool hasBox) {
    // A reset may come while the panel is still moving. The content's tweens are stopped first,
    // and the flag is cleared by hand below, or Open and Close would stay barred.
    Tweens().Stop(*content);
    Clear();
    _inAnimation = false;
    object().SetActive(false);
    boxBtn->object().SetActive(hasBox);
    if (hasBox) SetBox("box");
    Stretch(1);
}

// --- Looking into the box

void GameRewardPanel::Open() {
    if (_inAnimation || EndLessMapData::Instance()->IsOver()) return;
    _inAnimation = true;
    // Touch on the game window stays off while the panel is up. Close gives it back at its start,
    // before the shrinking has ended.
    SetCanTouch(false);
    SetBox("box_open");
    PlaySound(SoundConfig::Effect::boxOpen);
    object().SetActive(true);
    Fill();
    object().SetAlpha(0);
    // The content starts at size zero on the box and travels to midCenter, so it seems to come out
    // of the box. Close runs the same way backwards.
    content->SetScale(0.0f);
    content->SetWorldPosition(box->object().worldPosition());
    Tweens().Fade(object(), 1, seconds).SetEase(Ease::OutCubic);
    Tweens().Scale(*content, 1, seconds).SetEase(Ease::OutCubic);
    // Only the movement carries the end callback. All three tweens last 0.3 seconds, so its end
    // stands for the end of them all.
    Tweens().MoveWorld(*content, midCenter->worldPosition(), seconds).SetEase(Ease::OutCubic).OnEnd([this] {
        _inAnimation = false;
        EM::Send(TutorialCues::EndlessRewardsOpened);
    });
}

void GameRewardPanel::Close() {
    if (_inAnimation) return;
    _inAnimation = true;
    SetCanTouch(true);
    Tweens().Fade(object(), 0, seconds).SetEase(Ease::OutCubic);
    Tweens().Scale(*content, 0.0f, seconds).SetEase(Ease::OutCubic);
    Tweens().MoveWorld(*content, box->object().worldPosition(), seconds).SetEase(Ease::OutCubic).OnEnd([this] {
        // Hides the panel, hands the items back to the cache and keeps the box button on show.
        Reset(true);
    });
}

void GameRewardPanel::Fill() {
    Clear();
    RewardPanel::Goods goods;
    for (const RewardItemVo& reward : EndLessMapData::Instance()->GetAllRewardList())
        goods.push_back(GameGoods::Create(reward));
    for (const GameGoods& each : RewardPanel::GetGoodsShowList(goods)) {
        auto* item = RM::GetPrefab<RewardItem>(itemTemplate);
        if (!item) return;
        Extends::SetParentInSpriteGroup(item->object(), *items);
        item->object().SetActive(true);
        item->SetData(each);
        _items.push_back(item);
    }
    noneYet->SetActive(_items.empty());
    if (auto* scroll = items->GetAbove<engine::ScrollView>()) scroll->JumpToStart();
}

void GameRewardPanel::Clear() {
    // _items is emptied before the loop runs, so a second call finds nothing to hand back twice.
    // References that have become empty are passed over.
    for (const auto& item : std::exchange(_items, {}))
        if (item) RM::BackToCache(itemTemplate, item->object());
}

void GameRewardPanel::AskToSettle() {
    // The answer may come much later than the question. The panel is therefore held by a Ref, and
    // both it and the running game are checked again before anything ends.
    Confirm::Open(
        "tips.endless.ex",
        [self = engine::Ref(*this)](bool isOk) {
            if (!isOk || !self || !BaseMapData::isGaming) return;
            self->Close();
            EndLessMapData::Instance()->GameOver();
        },
        true);
}

// --- Filling it

void GameRewardPanel::PlayEndlessRewardFLy(Vec2 from, const std::vector<RewardItemVo>& rewards) {
    // Icons leave 0.25 seconds apart and fly for 0.5. Three rewards start at 0, 0.25 and 0.5 and
    // land at 0.5, 0.75 and 1. The loop leaves delay at 0.75, so the timer below fires at 0.75 +
    // 0.5 - 0.25 + 0.25 = 1.25, a quarter second after the last landing.
    constexpr float between = 0.25f, flight = 0.5f, stay = 0.25f;
    if (rewards.empty()) return;
    float delay = 0;
    for (const RewardItemVo& reward : rewards) {
        engine::Object* icon = TakeEffect(flyingTemplate, 1, from);
        if (!icon) return;
        engine::PartOf<engine::Image>(*icon, "icon").sprite = RM::GetSprite(GameGoods::Create(reward).res);
        PlaySound(SoundConfig::Effect::magicTail, delay);
        const engine::Tween way =
            Tweens().MoveWorld(*icon, boxBtn->object().worldPosition(), flight).SetEase(Ease::OutCubic).SetDelay(delay);
        // Icon and panel are tested separately, so the icon is returned even when the panel is
        // gone.
        Ending(way, [self = engine::Ref(*this), flying = engine::Ref(*icon)] {
            if (flying) Return(flyingTemplate, *flying);
            if (self) self->Arrive();
        });
        delay += between;
    }
    After(boxBtn->object(), delay + flight - between + stay, [self = engine::Ref(*this)] {
        // While the panel is open the box keeps its open picture; Reset shuts it when the panel
        // closes.
        if (!self || self->object().activeSelf()) return;
        PlaySound(SoundConfig::Effect::boxOpen);
        self->SetBox("box");
        self->Stretch(1);
    });
}

void GameRewardPanel::Arrive() {
    constexpr float more = 0.075f;
    PlaySound(SoundConfig::Effect::diamond2);
    SetBox("box_open");
    // Landings add up from the target height, not from the scale reached so far, so a stretch
    // still under way loses nothing: three icons take the box from 1 to 1.225.
    Stretch(height + more);
    CardEffectParticles::Play("particleEndlessRewardGain", boxBtn->object().worldPosition(), 1, 250);
}

void GameRewardPanel::SetBox(const char* sprite) {
    box->sprite = RM::GetSprite(sprite);
}

void GameRewardPanel::Stretch(float to) {
    height = to;
    Tweens().Scale(box->object(), Vec2{1, height}, 0.25f).SetEase(Ease::OutBack);
}

}  // namespace duskvale
