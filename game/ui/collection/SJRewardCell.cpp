#include "game/ui/collection/SJRewardCell.h"

#include "engine/assets/Fields.h"
#include "game/data/config/CollectionCfgManager.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/net/SendEventLogic.h"
#include "game/ui/ItemTips.h"
#include "game/ui/RewardItem.h"

namespace duskvale {
namespace {

const char* SpriteOf(int type) {
    if (type == CollectionCfg::Achievements) return "icon_chengjiutubiao";
    return type == CollectionCfg::Monsters ? "daoju_guanwuzhihun" : "daoju_jiyisuipian";
}

}  // namespace

void SJRewardCell::Describe(engine::Fields& fields) {
    fields("num", num)("nameTxt", nameTxt)("icon2", icon2)("item", item)("complete", complete)("red", red);
}

void SJRewardCell::OnLoaded() {
    Extends::AddClick(object(), [this] { OnClick(); });
}

bool SJRewardCell::IsClaimable() const {
    return red->activeSelf();
}

void SJRewardCell::RefreshData(const ScrollData& data, int index) {
    IScrollCell::RefreshData(data, index);
    const auto* milestone = data.As<Milestone>();
    if (!milestone) return;
    const CollectionCfg& cfg = *milestone->cfg;
    SetThreshold(std::to_string(cfg.num), SpriteOf(cfg.type));
    if (milestone->state == State::Claimable) {
        SetData(milestone->state, cfg.reward, [id = cfg.id] { SendEventLogic::CollectReward({id}); });
    } else {
        SetData(milestone->state, cfg.reward);
    }
    const bool isOther = shown != &cfg;
    shown = &cfg;
    constexpr float between = 0.02f;
    if (index != -1 && isOther) Show(static_cast<float>(index) * between);
}

void SJRewardCell::SetThreshold(const std::string& text, const std::string& sprite) {
    num->SetText(text);
    icon2->object().SetActive(!sprite.empty());
    if (!sprite.empty()) icon2->sprite = RM::GetSprite(sprite);
}

void SJRewardCell::SetData(State state, const RewardItemVo& reward, std::function<void()> click) {
    clicked = std::move(click);
    num->color = state == State::Locked ? engine::Color{1, 0.35f, 0.35f, 1} : engine::Color{};
    complete->SetActive(state == State::Claimed);
    red->SetActive(state == State::Claimable);
    const GameGoods goods = GameGoods::Create(reward);
    item->SetData(goods);
    const std::string count = goods.count > 1 ? "X" + std::to_string(goods.count) : "";
    nameTxt->SetText("<color=#" + (goods.color.empty() ? "FFFFFF" : goods.color) + ">" + count + "</color>");
}

void SJRewardCell::Show(float delay) {
    Tweens().Stop(object());
    object().SetScale(0.0f);
    Tweens().Scale(object(), 1, 0.2f).SetEase(engine::Ease::OutBack).SetDelay(delay);
}

void SJRewardCell::OnClick() {
    // A copy: the answer may fill the cell anew.
    if (const auto click = clicked) return click();
    ItemTips::Open(item->goods());
}

}  // namespace duskvale
