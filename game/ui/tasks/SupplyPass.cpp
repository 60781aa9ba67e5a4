#include "game/ui/tasks/SupplyPass.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "engine/base/Log.h"
#include "game/data/config/Cfgm.h"
#include "game/data/goods/GameGoods.h"
#include "game/data/stores/DayRewardData.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/widget/Scroll.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/ui/RewardItem.h"

namespace duskvale {

// ---- A step --------------------------------------------------------------------------------------------------------

void SupplyRewardItemCell::Describe(engine::Fields& fields) {
    fields("rewardItem", rewardItem)("isGain", isGain)("isLock", isLock);
}

void SupplyRewardItem::Describe(engine::Fields& fields) {
    fields("valText", valText)("way", way)("wayDone", wayDone)("reached", reached);
    fields("basic", cells[0])("plus1", cells[1])("plus2", cells[2]);
}

void SupplyRewardItem::RefreshData(const ScrollData& data, int index) {
    IScrollCell::RefreshData(data, index);
    const Data& row = *data.As<Data>();
    valText->SetText(std::to_string(row.step->targetValue));
    reached->SetActive(row.isReached);
    way->SetActive(!row.isLast);
    wayDone->SetAnchors({0, 1 - row.toNext}, {1, 1});
    const auto& rewards = row.step->rewards;
    for (std::size_t i = 0; i < cells.size(); ++i) {
        const bool isThere = i < rewards.size(), isBasic = i == 0;
        cells[i]->object().SetActive(isThere);
        if (!isThere) continue;
        cells[i]->rewardItem->SetData(GameGoods::Create(rewards[i]));
        cells[i]->isGain->SetActive(isBasic ? row.isGainBasic : row.isGainPlus);
        cells[i]->isLock->SetActive(!row.isReached || (!isBasic && !row.isPlusOpen));
    }
}

// ---- The tab -------------------------------------------------------------------------------------------------------

void SupplyRewardTab::Describe(engine::Fields& fields) {
    fields("scroll", scroll)("pointText", pointText)("unlockBox", unlockBox);
    fields("btnCollectBasic", btnCollectBasic)("btnCollectAll", btnCollectAll)("btnUnlock", btnUnlock);
}

void SupplyRewardTab::OnLoaded() {
    btnUnlock->SetClick([] { UIM::Open<OrderSupplyPanel>(); });
    btnCollectBasic->SetClick([this] { Collect(availableBasicStatus); });
    btnCollectAll->SetClick([this] { Collect(availableAllStatus); });
}

void SupplyRewardTab::Refresh() {
    const std::vector<TaskItemVo>& steps = Cfgm::GetTaskActive();
    if (steps.empty()) return engine::Log::Info("荒野补给配置数据为空");
    if (!DayRewardData::ins || !DayRewardData::ins->userSupplyRewardData) {
        // Its answer opens the tab again.
        SendEventLogic::Ask(Requests::GetUserSupplyRewardData{});
        return;
    }
    const SupplyRewardVo state = *DayRewardData::ins->userSupplyRewardData;
    const bool isOpen = !DayRewardData::ins->GetSupplyRewardLockStatus();

    std::vector<ScrollData> rows;
    availableBasicStatus = availableAllStatus = false;
    for (std::size_t i = 0; i < steps.size(); ++i) {
        SupplyRewardItem::Data row;
        const int need = steps[i].targetValue;
        row.step = &steps[i];
        row.isReached = state.point >= need;
        row.isGainBasic = state.receivePoint >= need;
        row.isGainPlus = state.superiorReceivePoint >= need;
        row.isPlusOpen = isOpen;
        row.isLast = i + 1 == steps.size();
        if (!row.isLast) {
            const int way = std::max(1, steps[i + 1].targetValue - need);
            row.toNext = std::clamp(static_cast<float>(state.point - need) / static_cast<float>(way), 0.0f, 1.0f);
        }
        availableBasicStatus |= row.isReached && !row.isGainBasic;
        availableAllStatus |= row.isReached && !(row.isGainBasic && row.isGainPlus);
        rows.push_back(ScrollData::Of(row));
    }
    scroll->datas = std::move(rows);
    scroll->ForceRefresh();

    pointText->SetText("本月活跃度 <color=#ffe9a0>" + std::to_string(state.point) + "</color>，补给请在月底前领取");
    unlockBox->SetActive(!isOpen);
    btnCollectBasic->object().SetActive(!isOpen);
    btnCollectAll->object().SetActive(isOpen);
    // Only grey: a tap still tells the player what to do.
    for (const auto& [button, isDue] :
         {std::pair{btnCollectBasic, availableBasicStatus}, {btnCollectAll, availableAllStatus}}) {
        isDue ? button->ResetColor() : button->SetGray();
        button->SetNew(isDue);
    }
}

void SupplyRewardTab::Collect(bool isSomethingDue) {
    if (!isSomethingDue) return GameTips::Open("暂没有可领取奖励，快去完成任务吧");
    SendEventLogic::Ask(Requests::ReceiveActiveReward{});
}

// ---- The offer -----------------------------------------------------------------------------------------------------

void OrderSupplyPanel::Describe(engine::Fields& fields) {
    fields("btnClose", btnClose)("btnOrder", btnOrder)("priceText", priceText)("monthText", monthText);
    fields("remarkText", remarkText)("rewardBox", rewardBox);
}

void OrderSupplyPanel::OnCreated() {
    CloseWith(*btnClose, *this);
    // There is no payment here, as the window says.
    btnOrder->SetClick([] {
        if (const SupplyCfgVo* supply = Cfgm::GetSupplyCfgVo()) SendEventLogic::Ask(Requests::BuyGoods{supply->goodId});
    });
}

void OrderSupplyPanel::OnOpen() {
    Listen<DayRewardsChanged>([this] {
        if (DayRewardData::ins && !DayRewardData::ins->GetSupplyRewardLockStatus()) UIM::Close(*this);
    });
    const SupplyCfgVo* supply = Cfgm::GetSupplyCfgVo();
    if (!supply) return;
    priceText->SetText("¥ " + std::to_string(supply->price));
    monthText->SetText(std::to_string(supply->month > 0 ? supply->month : TimeUtil::Now().month) + "月");
    remarkText->SetText(supply->remark);
    RewardItem::FillRow(*rewardBox, supply->rewards);
}

}  // namespace duskvale
