#include "game/data/stores/DayRewardData.h"
#include "game/data/stores/GroupManager.h"
#include "game/data/stores/MallData.h"
#include "game/data/stores/SoulData.h"
#include "game/framework/base/EM.h"
#include "game/net/NetEvents.h"
#include "game/net/NetHost.h"
#include "game/net/Payload.h"
#include "game/protocol/RequestText.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/Envelopes.h"
#include "game/protocol/records/LoginRecords.h"
#include "game/protocol/records/RunEnd.h"
#include "game/protocol/records/RunStart.h"

namespace duskvale {
namespace {

void Purchases(const NetEventData& event, MallType shop, const char* name, const char* emptyLog) {
    const auto purchases = PayloadOf<std::vector<UserMallVo>>(event, emptyLog);
    if (!purchases) return;
    engine::Log::Info(name + std::to_string(purchases->size()) + " 条数据");
    MallData::UpdateUserMall(shop, *purchases);
}

}  // namespace

void ReceiveEventLogic::GameStart(const NetEventData& event) {
    NetHost& host = NetHost::Now();
    if (event.code != 0) {
        host.Tip("游戏开始失败:" + event.msg);
        host.GameStartFailed();
        return;
    }
    try {
        const auto start = PayloadOf<GameStartResult>(event);
        if (start && start->gameId > 0 && !start->roleInfos.empty()) return host.GameStart(*start);
    } catch (const std::exception& error) {
        engine::Log::Error(std::string("游戏开始失败:") + error.what());
    }
    host.Tip("游戏开始失败");
    host.GameStartFailed();
}

void ReceiveEventLogic::GameOver(const NetEventData& event) {
    const auto result = PayloadOf<GameOverResult>(event);
    if (!result) return;
    const engine::Json report = engine::Json::parse(event.request, nullptr, false);
    const int gameId = report.is_object() ? report.value("gameId", 0) : 0;
    NetHost::Now().GameOver(gameId, *result);
}

void ReceiveEventLogic::RewardResult(const NetEventData& event) {
    if (const auto items = PayloadOf<std::vector<RewardItemVo>>(event)) NetHost::Now().ShowReward(*items);
}

void ReceiveEventLogic::RoleUpgradeResult(const NetEventData& event) {
    if (event.code != 0) return DoErrorCodeHandle(event);
    EM::Send(RoleUpgraded{ReadRequest<Requests::RoleUpgrade>(event.request, {}).roleId});
}

void ReceiveEventLogic::CheckCodeSendSuc(const NetEventData& event) {
    if (event.code != 0) return DoErrorCodeHandle(event);
    EM::Send(CheckCodeSent{});
    if (!event.msg.empty()) NetHost::Now().Tip(event.msg);
}

void ReceiveEventLogic::CardScore(const NetEventData& event) {
    const auto score = PayloadOf<int>(event);
    if (!score) return;
    GroupManager::allCardScore = *score;
    EM::Send(CardScoreChanged{});
}

void ReceiveEventLogic::RefreshHunHuo(const NetEventData& event) {
    if (const auto stamina = PayloadOf<HunHuoDataVo>(event, "魂火信息返回为空"))
        NetHost::Now().StaminaChanged(*stamina);
}

void ReceiveEventLogic::DayTaskStatusChange(const NetEventData& event) {
    if (const auto tasks = PayloadOf<std::vector<TaskStatusVo>>(event)) DayRewardData::UpdateDayTask(*tasks);
}
void ReceiveEventLogic::WeekTaskStatusChange(const NetEventData& event) {
    if (const auto tasks = PayloadOf<std::vector<TaskStatusVo>>(event)) DayRewardData::UpdateWeekTask(*tasks);
}
void ReceiveEventLogic::LoginTaskStatusChange(const NetEventData& event) {
    if (const auto tasks = PayloadOf<std::vector<TaskStatusVo>>(event)) DayRewardData::UpdateLoginTask(*tasks);
}
void ReceiveEventLogic::UserActiveRewardChange(const NetEventData& event) {
    if (event.code != 0) return DoErrorCodeHandle(event);
    const auto state = PayloadOf<SupplyRewardVo>(event);
    if (!state) return;
    DayRewardData::UpdateSupplyReward(*state);
    EM::Send(DayRewardsChanged{});
}

void ReceiveEventLogic::SoulProduceChange(const NetEventData& event) {
    using Production = OrderedMap<int, std::vector<RewardItemVo>>;
    if (auto production = PayloadOf<Production>(event, "玩家怪物之魂产出数据同步信息返回为空")) {
        SoulData::Update(std::move(*production));
    }
}

void ReceiveEventLogic::MallChange(const NetEventData& event) {
    if (auto change = PayloadOf<ChangeDataVo<MallGoodVo>>(event, "商城配置数据同步信息返回为空")) {
        MallData::UpdateMallGoods(std::move(change->data), change->version);
    }
}
void ReceiveEventLogic::MTimeChange(const NetEventData& event) {
    if (const auto time = PayloadOf<long long>(event)) MallData::UpdateMtime(*time);
}
void ReceiveEventLogic::UserShenMiMallChange(const NetEventData& event) {
    Purchases(event, MallType::ShenMi, "玩家神秘商店数据更新 ", "玩家神秘商城数据同步信息返回为空");
}
void ReceiveEventLogic::UserHuanShiMallChange(const NetEventData& event) {
    Purchases(event, MallType::HuanShi, "玩家幻石商店数据更新 ", "玩家幻石商城数据同步信息返回为空");
}
void ReceiveEventLogic::UserLiBaoMallChange(const NetEventData& event) {
    Purchases(event, MallType::LiBao, "玩家礼包商城数据更新 ", "礼包商城数据同步信息返回为空");
}

}  // namespace duskvale
