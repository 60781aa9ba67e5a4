#include <optional>
#include <stdexcept>

#include "game/data/stores/AchieveData.h"
#include "game/data/stores/CardSetData.h"
#include "game/data/stores/ChapterData.h"
#include "game/data/stores/UserCardsData.h"
#include "game/data/stores/UserCollectInfo.h"
#include "game/data/stores/UserFuWenData.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/data/stores/UserInfoData.h"
#include "game/data/stores/UserJiYiPartData.h"
#include "game/data/stores/UserMonsterData.h"
#include "game/data/stores/UserRoleData.h"
#include "game/net/Payload.h"
#include "game/net/StatisticsData.h"
#include "game/protocol/records/Envelopes.h"

namespace duskvale {
namespace {

using Numbers = OrderedMap<int, int>;
using Pairs = std::vector<int>;

// A whole block to a store's writer, which takes the block and its version. A block without its data would empty the
// store, and with the version of the server nobody would ever send it again.
template <class T, class Write>
void Whole(const NetEventData& event, const char* emptyLog, Write write) {
    const auto block = PayloadOf<VersionData<std::optional<T>>>(event, emptyLog);
    if (!block) return;
    if (!block->data) throw std::runtime_error("the block has no data");
    write(*block->data, block->version);
}

template <class T, class Write>
void Change(const NetEventData& event, const char* emptyLog, Write write) {
    if (const auto change = PayloadOf<ChangeDataVo<T>>(event, emptyLog)) write(change->data, change->version);
}

}  // namespace

void ReceiveEventLogic::SyncUserInfo(const NetEventData& event) {
    Whole<std::shared_ptr<UserInfoData>>(event, "玩家信息同步失败", UserInfoData::Update);
}

void ReceiveEventLogic::SyncAchieveData(const NetEventData& event) {
    Whole<std::string>(event, "成就信息同步失败", AchieveData::Update);
}
void ReceiveEventLogic::AchieveDataChange(const NetEventData& event) {
    Change<int>(event, "", AchieveData::AchieveComplete);
}

void ReceiveEventLogic::SyncJiYiData(const NetEventData& event) {
    Whole<std::string>(event, "玩家记忆碎片同步信息返回为空", UserJiYiPartData::UpdateAll);
}
void ReceiveEventLogic::JiYiDataChange(const NetEventData& event) {
    Change<int>(event, "玩家记忆碎片同步信息返回为空", UserJiYiPartData::Update);
}

void ReceiveEventLogic::SyncMonsterData(const NetEventData& event) {
    Whole<std::string>(event, "怪物信息同步返回为空", UserMonsterData::UpdateAll);
}
void ReceiveEventLogic::UpdateMonsterData(const NetEventData& event) {
    Change<Pairs>(event, "怪物信息更新返回为空", UserMonsterData::Update);
}

void ReceiveEventLogic::SyncCollectData(const NetEventData& event) {
    Whole<std::string>(event, "玩家收集奖励信息同步信息返回为空", UserCollectInfo::UpdateAll);
}
void ReceiveEventLogic::CollectUpdate(const NetEventData& event) {
    Change<int>(event, "玩家收集奖励信息更新信息返回为空", UserCollectInfo::Update);
}

void ReceiveEventLogic::SyncGoodsInfo(const NetEventData& event) {
    Whole<Numbers>(event, "玩家物品数据同步信息返回为空", UserGoodsData::UpdateAll);
}
void ReceiveEventLogic::GoodsInfoChange(const NetEventData& event) {
    Whole<Numbers>(event, "玩家物品数据变动信息返回为空", UserGoodsData::GoodsChange);
}

void ReceiveEventLogic::SyncFuWenData(const NetEventData& event) {
    Whole<std::vector<UserRuneVo>>(event, "符文同步信息返回为空", UserFuWenData::UpdateAll);
}
void ReceiveEventLogic::UpdateFuWenData(const NetEventData& event) {
    const auto change = PayloadOf<ChangeDataVo<UserRuneVo>>(event, "符文同步信息返回为空");
    if (change) UserFuWenData::Update(change->data, change->remove, change->version);
}

void ReceiveEventLogic::SyncRoleData(const NetEventData& event) {
    Whole<std::vector<UserRoleDataVo>>(event, "角色同步信息返回为空", UserRoleData::Reset);
}
void ReceiveEventLogic::RoleDataChange(const NetEventData& event) {
    Change<UserRoleDataVo>(event, "角色同步信息返回为空", UserRoleData::Update);
}

void ReceiveEventLogic::SyncCardData(const NetEventData& event) {
    Whole<Numbers>(event, "卡片同步信息返回为空", UserCardsData::UpdateAll);
}
void ReceiveEventLogic::UpdateCardData(const NetEventData& event) {
    Change<Pairs>(event, "卡片更新信息返回为空", UserCardsData::Update);
}

void ReceiveEventLogic::SyncChapterData(const NetEventData& event) {
    Whole<std::vector<ChapterData::Chapter>>(event, "章节同步信息返回为空", ChapterData::UpdateAll);
}
void ReceiveEventLogic::UpdateChapterData(const NetEventData& event) {
    Change<ChapterData::Chapter>(event, "章节更新信息返回为空", ChapterData::UpdateData);
}

void ReceiveEventLogic::ResetStatisticsData(const NetEventData& event) {
    if (event.code != 0) return DoErrorCodeHandle(event);
    StatisticsData::ResetData(PayloadOf<std::map<std::string, int>>(event).value_or(std::map<std::string, int>()));
}
void ReceiveEventLogic::StatisticsDataUpdate(const NetEventData& event) {
    if (const auto changes = PayloadOf<std::map<std::string, int>>(event)) StatisticsData::UpdateData(*changes);
}

void ReceiveEventLogic::SyncCardSetData(const NetEventData& event) {
    Whole<std::vector<CardSetNode>>(event, "玩家卡组更新信息返回为空", CardSetData::UpdateAll);
}
void ReceiveEventLogic::CardSetDataUpdate(const NetEventData& event) {
    Change<CardSetNode>(event, "玩家卡组更新信息返回为空", CardSetData::Update);
}
void ReceiveEventLogic::SwitchCardSet(const NetEventData& event) {
    engine::Log::Info("玩家切换卡组");
    if (const auto id = PayloadOf<int>(event)) CardSetData::ChangeCardSet(*id);
}

}  // namespace duskvale
