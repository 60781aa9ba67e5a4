#include "game/ui/run/RewardPanel.h"

#include <algorithm>
#include <deque>

#include "engine/assets/Fields.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "game/data/TutorialCues.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/UIM.h"
#include "game/net/NetEvents.h"
#include "game/protocol/Requests.h"
#include "game/ui/RewardItem.h"

namespace duskvale {

using engine::Ease;
using engine::Vec2;

namespace {

constexpr const char* itemTemplate = "rewardPanelItem";
constexpr float seconds = 0.4f;

struct WaitShowNode {
    RewardPanel::Goods goods;
    std::function<void()> closed;
    MoreBtnType moreBtnType;
    RewardPanel::ClickMore clickMore;
};
std::deque<WaitShowNode> _waitShow;
const ResetWithPlayer reset(_waitShow);

}  // namespace

RewardPanel::Goods RewardPanel::GetGoodsShowList(const Goods& goods) {
    constexpr int runCoins = 1, firstReward = 2;
    Goods merged;
    for (const GameGoods& each : goods) {
        if (each.type == GoodsType::Currency && each.subType == runCoins) continue;
        const auto same = std::find_if(merged.begin(), merged.end(), [&each](const GameGoods& held) {
            return held.type == each.type && held.goodsId == each.goodsId;
        });
        if (same == merged.end())
            merged.push_back(each);
        else
            same->count += each.count;
    }
    // Each group moves to the front one by one, and so turns round.
    const auto toFront = [&merged](auto belongs) {
        for (std::size_t i = 0; i < merged.size(); ++i)
            if (belongs(merged[i]))
                std::rotate(merged.begin(), merged.begin() + static_cast<std::ptrdiff_t>(i),
                            merged.begin() + static_cast<std::ptrdiff_t>(i) + 1);
    };
    toFront([](const GameGoods& each) { return each.type != GoodsType::Rune; });
    toFront([](const GameGoods& each) { return each.isEx == firstReward; });
    return merged;
}

void RewardPanel::Open(Goods goods, std::function<void()> closed, MoreBtnType moreBtnType, ClickMore clickMore) {
    auto* panel = UIM::Get<RewardPanel>();
    const bool isExtra = std::all_of(goods.begin(), goods.end(), [](const GameGoods& each) { return each.isEx > 0; });
    // Whoever waits for the end of a popup gets one of its own.
    if (isExtra && !closed && panel && !panel->isLeaving) {
        panel->Add(GetGoodsShowList(goods));
        return panel->moreBtn->object().SetActive(false);
    }
    _waitShow.push_back({std::move(goods), std::move(closed), moreBtnType, std::move(clickMore)});
    UIM::Open<RewardPanel>();
}

void RewardPanel::Describe(engine::Fields& fields) {
    fields("conText", conText)("lightEffect", lightEffect)("items", items)("buttons", buttons);
    fields("moreBtn", moreBtn)("okBtn", okBtn);
}

void RewardPanel::OnCreated() {
    Extends::AddClick(
        mask->object(),
        [this] {
            if (conText->object().activeSelf() && isWayOutThere) HideWindow();
        },
        false);
    okBtn->SetClick([this] {
        if (isWayOutThere) HideWindow();
    });
    okBtn->leadsBack = okBtn->closesForGood = true;
    moreBtn->SetClick([this] {
        if (isWayOutThere && _clickMore && _clickMore(*this)) moreBtn->object().SetActive(false);
    });
}

void RewardPanel::OnOpen() {
    if (_waitShow.empty()) return;
    WaitShowNode node = std::move(_waitShow.front());
    _waitShow.pop_front();
    _closeCall = std::move(node.closed);
    _clickMore = std::move(node.clickMore);
    const bool hasButtons = node.moreBtnType != MoreBtnType::None;
    conText->object().SetActive(!hasButtons);
    mask->object().Get<UIButton>()->leadsBack = !hasButtons;
    buttons->SetActive(hasButtons);
    moreBtn->object().SetActive(_clickMore != nullptr);
    moreBtn->image()->sprite =
        RM::GetSprite(node.moreBtnType == MoreBtnType::Double ? "btn_fanbeijiangli" : "btn_ewaijiangli");
    isLeaving = false;
    // What was watched for comes once the server is back, and another advertisement would bring nothing more.
    Listen<RequestFailed>([this](const RequestFailed& request) {
        if (request.at == &Requests::AdReward::at) moreBtn->object().SetActive(false);
    });
    if (auto* scroll = items->GetAbove<engine::ScrollView>()) scroll->JumpToStart();
    ShowWindow();
    Add(GetGoodsShowList(node.goods));
}

void RewardPanel::Add(const Goods& goods) {
    constexpr float first = 0.25f, between = 0.09f;
    float delay = first;
    for (const GameGoods& each : goods) {
        auto* item = RM::GetPrefab<RewardItem>(itemTemplate);
        if (!item) return;
        Extends::SetParentInSpriteGroup(item->object(), *items);
        item->object().SetActive(true);
        item->SetData(each);
        shown.push_back(item);
        item->object().SetScale(0.0f);
        Tweens().Scale(item->object(), 1, 0.35f).SetEase(Ease::OutBack).SetDelay(delay);
        PlaySound(SoundConfig::Effect::flash3, delay);
        delay += between;
    }
    FitBanner();
}

// The banner is as high as its goods need. Where the screen has no room for that, the rest is scrolled to.
void RewardPanel::FitBanner() {
    constexpr float kept = 360;  // for the ribbon above it and the buttons below
    engine::Relayout(*items);
    const float around = window->size().y - items->parent()->size().y;
    window->SetSize({window->size().x, std::min(items->size().y + around, object().size().y - kept)});
}

void RewardPanel::ShowWindow() {
    Tweens().Stop(*window);
    window->SetScale(Vec2{1, 0});
    window->SetAlpha(0);
    for (engine::Object* wayOut : {buttons.Get(), &conText->object()}) {
        Tweens().Stop(*wayOut, true);
        wayOut->SetAlpha(0);
    }
    isWayOutThere = false;
    Tweens().Scale(*window, 1, seconds).SetEase(Ease::OutBack).OnEnd([this] {
        if (conText->object().activeSelf())
            ShowHint();
        else
            RaiseButtons();
    });
    Tweens().Fade(*window, 1, seconds / 2);
    lightEffect->SetActive(true);
    PlaySound(SoundConfig::Effect::light2);
}

void RewardPanel::ShowHint() {
    Tweens().Fade(conText->object(), 1, seconds / 2).OnEnd([this] { isWayOutThere = true; });
}

void RewardPanel::RaiseButtons() {
    constexpr float rise = 30, time = 0.5f;
    // Below the banner, which may grow meanwhile.
    const Vec2 home = buttons->anchoredPosition();
    buttons->SetAnchoredPosition(home - Vec2{0, rise});
    Tweens().Fade(*buttons, 1, time);
    Tweens().MoveAnchored(*buttons, home, time).SetEase(Ease::OutCubic).OnEnd([this] { isWayOutThere = true; });
}

void RewardPanel::HideWindow() {
    if (std::exchange(isLeaving, true)) return;
    lightEffect->SetActive(false);
    Tweens().Fade(*window, 0, seconds);
    Tweens().Scale(*window, Vec2{1, 0}, seconds).SetEase(Ease::InCubic).OnEnd([this] {
        UIM::Close(*this);
        EM::Send(TutorialCues::RewardsClosed);
    });
}

void RewardPanel::OnClosed() {
    for (const auto& item : std::exchange(shown, {}))
        if (item) RM::BackToCache(itemTemplate, item->object());
    _clickMore = nullptr;
    // It may ask for the next popup, which cannot open before this one has gone.
    if (const auto call = std::exchange(_closeCall, nullptr)) call();
    // Unless the player leaves meanwhile, with all that waits.
    if (_waitShow.empty()) return;
    FM::Nextframe([] {
        if (!_waitShow.empty()) UIM::Open<RewardPanel>();
    });
}

}  // namespace duskvale
