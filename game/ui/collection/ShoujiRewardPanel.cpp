#include "game/ui/collection/ShoujiRewardPanel.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "engine/base/Log.h"
#include "game/data/stores/AchieveData.h"
#include "game/data/stores/UserCollectInfo.h"
#include "game/data/stores/UserJiYiPartData.h"
#include "game/data/stores/UserMonsterData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Scroll.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/net/SendEventLogic.h"
#include "game/ui/collection/Collected.h"
#include "game/ui/collection/SJRewardCell.h"

namespace duskvale {

using Milestone = SJRewardCell::Milestone;
using State = SJRewardCell::State;

void ShoujiRewardPanel::Describe(engine::Fields& fields) {
    fields("scroll", scroll)("closeBtn", closeBtn)("rewardAll", rewardAll)("proTxt", proTxt)("icon", icon);
}

void ShoujiRewardPanel::OnCreated() {
    CloseWith(*closeBtn, *this);
    rewardAll->SetClick([this] { OnClickRewardAll(); });
}

void ShoujiRewardPanel::OnOpen() {
    Listen<CollectRewardsChanged>([this] { RefreshSoon(); });
    Listen<FragmentsChanged>([this] { RefreshSoon(); });
    Listen<SoulsChanged>([this] { RefreshSoon(); });
    Listen<AchievementsChanged>([this] { RefreshSoon(); });
}

void ShoujiRewardPanel::Fill(CollectionCfg::Type newType) {
    type = newType;
    scroll->ClearData();
    std::vector<const CollectionCfg*> milestones = CollectionCfgManager::GetAllByType(type);
    std::stable_sort(milestones.begin(), milestones.end(), [](auto* a, auto* b) { return a->num < b->num; });
    for (const CollectionCfg* cfg : milestones) scroll->AddData(ScrollData::Of(Milestone{cfg}));
    icon->object().SetActive(type != CollectionCfg::Achievements);
    if (type != CollectionCfg::Achievements)
        icon->sprite = RM::GetSprite(type == CollectionCfg::Fragments ? "daoju_jiyisuipian" : "daoju_guanwuzhihun");
    OnRefresh();
}

void ShoujiRewardPanel::OnRefresh() {
    const Collected collected = Collected::Of(type);
    int claimable = 0;
    for (const ScrollData& data : scroll->datas) {
        auto& milestone = *data.As<Milestone>();
        if (UserCollectInfo::CheckState(milestone.cfg->id)) {
            milestone.state = State::Claimed;
        } else {
            milestone.state = collected.now < milestone.cfg->num ? State::Locked : State::Claimable;
        }
        if (milestone.state == State::Claimable) ++claimable;
    }
    scroll->ForceRefresh();
    engine::Log::Info("可收集数量:" + std::to_string(claimable));
    rewardAll->SetNew(claimable > 0);
    rewardAll->DisableFor(claimable == 0 ? "暂没有可领取奖励" : "");
    proTxt->SetText("收集进度:<color=#ffff00>" + std::to_string(collected.now) + "/" + std::to_string(collected.total) +
                    "</color>");
}

void ShoujiRewardPanel::OnClickRewardAll() {
    std::vector<int> ids;
    for (const ScrollData& data : scroll->datas) {
        const auto& milestone = *data.As<Milestone>();
        if (milestone.state == State::Claimable) ids.push_back(milestone.cfg->id);
    }
    SendEventLogic::CollectReward(ids);
}

}  // namespace duskvale
