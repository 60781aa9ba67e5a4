#include "game/ui/collection/AchievePanel.h"

#include "engine/assets/Fields.h"
#include "engine/ui/ScrollView.h"
#include "game/data/config/CfgManager.h"
#include "game/data/stores/AchieveData.h"
#include "game/data/stores/UserCollectInfo.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Scroll.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/UIM.h"
#include "game/ui/collection/Collected.h"
#include "game/ui/collection/ShoujiRewardPanel.h"
#include "game/ui/lobby/LobbyWindow.h"

namespace duskvale {

void AchieveItem::Describe(engine::Fields& fields) {
    fields("bg", bg)("icon", icon)("title", title)("content", content);
}

void AchieveItem::RefreshData(const ScrollData& data, int index) {
    IScrollCell::RefreshData(data, index);
    const auto* achievement = data.As<const AchieveCfg>();
    if (!achievement) return;
    title->SetText(achievement->name);
    content->SetText(achievement->remark);
    icon->sprite = RM::GetSprite(achievement->res);
    const bool isDone = achievement->isUnlock;
    bg->sprite = RM::GetSprite(isDone ? "chengjiu_bg_2" : "chengjiu_bg");
    title->color = isDone ? engine::Color{1, 0.618f, 0, 1} : engine::Color{};
    content->color = isDone ? engine::Color{} : engine::Color{0.62f, 0.6f, 0.68f, 1};
    icon->material = isDone ? nullptr : GrayMaterial();
}

void AchievePanel::Describe(engine::Fields& fields) {
    fields("scroll", scroll)("buttonBack", buttonBack)("rewardBtn", rewardBtn)("textProgress", textProgress);
}

void AchievePanel::OnCreated() {
    LeaveWith(*buttonBack, *this, [] { UIM::Switch<LobbyWindow>(); });
    rewardBtn->SetClick(
        [] { UIM::Open<ShoujiRewardPanel>([](ShoujiRewardPanel& panel) { panel.OpenAchieveReward(); }); });
}

void AchievePanel::OnOpen() {
    SetList();
    Listen<AchievementsChanged>([this] {
        SetList();
        RefreshAchieveRed();
    });
    Listen<CollectRewardsChanged>([this] { RefreshAchieveRed(); });
    RefreshAchieveRed();
}

void AchievePanel::SetList() {
    std::vector<ScrollData> done, toCome;
    for (const auto& [id, achievement] : CfgManager::GetAllAchieve()) {
        achievement.isUnlock = AchieveData::AchieveStat(id);
        if (achievement.isUnlock) {
            done.emplace_back(&achievement);
        } else if (!achievement.hide) {
            toCome.emplace_back(&achievement);
        }
    }
    // Hidden ones count too, as for the rewards.
    const auto [now, total] = Collected::Of(CollectionCfg::Achievements);
    textProgress->SetText("进度: " + std::to_string(now) + "/" + std::to_string(total));
    scroll->ClearData();
    scroll->AddDataList(done);
    scroll->AddDataList(toCome);
    scroll->object().Get<engine::ScrollView>()->JumpToStart();
}

void AchievePanel::RefreshAchieveRed() {
    rewardBtn->SetNew(HasNewReward(CollectionCfg::Achievements));
}

void AchievePanel::OnClosed() {
    scroll->ClearData();
}

}  // namespace duskvale
