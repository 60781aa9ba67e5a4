#include "game/data/config/CfgManager.h"

#include <charconv>
#include <cmath>

#include "engine/base/Log.h"
#include "game/data/LangTools.h"
#include "game/data/config/FromBundle.h"
#include "game/data/config/GoodsManager.h"
#include "game/protocol/LotteryCfg.h"

namespace duskvale {
namespace {

template <class T>
using Table = FromBundle<OrderedMap<int, T>>;

Table<RandomPlanCfg> _allPlan("plan");
Table<MapCardCfg> _allMapCardCfg("mapCardCfg");
Table<MapStoreCfg> _allMapStoreCfg("mapStoreCfg");
Table<AchieveCfg> _allAchieveCfg("achieve");
Table<RewardGroupCfg> _allRewardGroup("rewardGroup");
Table<RuneCfg> _allFuWenCfg("fuwen");
Table<DailyChallengeCfg> _allChallenge("challengeCfg");
Table<MallGoodVo> _allMallGoods("mallConfig");
Table<LotteryCfg> _allLotteries("lottery");
Table<MallLvCfg> _allMallLv("mallLv");
Table<EndlessBuffCfg> _allEndlessBuff("cfgEndlessBuff");
Table<AdventureVo> _allAdventures("adventure");
FromBundle<std::vector<PvpLevelConfig>> _allPvpLevel("pvpCfg");
FromBundle<std::vector<NameCfg>> _allNames("names");
FromBundle<std::map<std::string, std::string>> _announcementCfg("noticeCfg");

void Replace(std::string& text, const std::string& placeholder, const std::string& value) {
    for (std::size_t at = 0; (at = text.find(placeholder, at)) != std::string::npos; at += value.size()) {
        text.replace(at, placeholder.size(), value);
    }
}

}  // namespace

std::string RuneCfg::GetRemark(int quality, const std::string& colour) const {
    const auto found = attrs.find(quality);
    return GetRemark(found == attrs.end() ? FuWenVal{} : found->second, colour);
}

std::string RuneCfg::GetRemark(const FuWenVal& values, const std::string& colour) const {
    const auto coloured = [&colour](const std::string& text) { return "<color=#" + colour + ">" + text + "</color>"; };
    // nearbyint takes halves to the even neighbour.
    const int percent = static_cast<int>(std::nearbyint(values.pro * 100));
    std::string text = LangTools::GetLocalString(remark);
    Replace(text, "{pro}", coloured(std::to_string(percent) + "%"));
    Replace(text, "{val}", coloured(std::to_string(values.val)));
    Replace(text, "{cd}", coloured(std::to_string(values.cd)));
    return text;
}

std::string RuneCfg::GetRemark() const {
    std::string text = LangTools::GetLocalString(remark);
    Replace(text, "{pro}", "");
    Replace(text, "{cd}", "x");
    Replace(text, "{val}", "x");
    return text;
}

const RandomPlanCfg* CfgManager::GetPlan(int planId) {
    const RandomPlanCfg* plan = _allPlan.Get().Get(planId);
    if (!plan) engine::Log::Error("未找到刷新计划:" + std::to_string(planId));
    return plan;
}

const MapCardCfg* CfgManager::GetMapCardCfg(int configId) {
    const MapCardCfg* cfg = _allMapCardCfg.Get().Get(configId);
    if (!cfg) engine::Log::Error("未找到地图刷新配置:" + std::to_string(configId));
    return cfg;
}

const MapStoreCfg* CfgManager::GetMapStoreCfg(int configId) {
    const auto& stores = _allMapStoreCfg.Get();
    if (const MapStoreCfg* cfg = stores.Get(configId)) return cfg;
    engine::Log::Error("未找到商店刷新配置[" + std::to_string(configId) + "]，使用默认配置");
    return stores.Get(1);
}

const GoodsCfg* CfgManager::GetGameGoods(int goodsId) {
    return GoodsManager::GetGameGoods(goodsId);
}
const ChapterInfoCfg* CfgManager::GetChapterInfo(int chapterId) {
    return ChapterCfgManager::GetChapterInfo(chapterId);
}
const OrderedMap<int, AchieveCfg>& CfgManager::GetAllAchieve() {
    return _allAchieveCfg.Get();
}
const AchieveCfg* CfgManager::GetAchieveCfg(int id) {
    return GetAllAchieve().Get(id);
}
const RewardGroupCfg* CfgManager::GetRewardGroup(int groupId) {
    return _allRewardGroup.Get().Get(groupId);
}
const RuneCfg* CfgManager::GetFuWenCfg(int runeId) {
    return GetAllFuWen().Get(runeId);
}
const OrderedMap<int, RuneCfg>& CfgManager::GetAllFuWen() {
    return _allFuWenCfg.Get();
}
const MallGoodVo* CfgManager::GetMallGoodCfg(int mallGoodsId) {
    return GetAllMallGoods().Get(mallGoodsId);
}
const OrderedMap<int, MallGoodVo>& CfgManager::GetAllMallGoods() {
    return _allMallGoods.Get();
}
const LotteryCfg* CfgManager::GetLotteryCfg(int id) {
    return _allLotteries.Get().Get(id);
}
const AdventureVo* CfgManager::GetAdventureCfg(int id) {
    return _allAdventures.Get().Get(id);
}
const OrderedMap<int, MallLvCfg>& CfgManager::GetAllMallLvCfg() {
    return _allMallLv.Get();
}
const MallLvCfg* CfgManager::GetMallLvCfg(int level) {
    return GetAllMallLvCfg().Get(level);
}
const std::vector<NameCfg>& CfgManager::GetNames() {
    return _allNames.Get();
}

std::string CfgManager::GetName(const std::vector<int>& partIds) {
    const std::vector<NameCfg>& parts = GetNames();
    std::string name;
    for (int id : partIds) {
        if (id > 0 && !parts.empty()) name += parts[static_cast<std::size_t>(id - 1) % parts.size()].name;
    }
    return name;
}

std::string CfgManager::GetName(const std::string& stored) {
    if (stored.empty()) {
        engine::Log::Error("名字为空");
        return "";
    }
    if (stored.find('_') == std::string::npos) return stored;
    const std::array<int, 2> ids = ParseName(stored);
    return GetName(std::vector<int>(ids.begin(), ids.end()));
}

std::array<int, 2> CfgManager::ParseName(const std::string& stored) {
    std::array<int, 2> ids{};
    const char* at = stored.data();
    const char* end = at + stored.size();
    const auto first = std::from_chars(at, end, ids[0]);
    if (first.ec != std::errc() || first.ptr == end || *first.ptr != '_') return {};
    const auto second = std::from_chars(first.ptr + 1, end, ids[1]);
    if (second.ec != std::errc() || (second.ptr != end && *second.ptr != '_')) return {};
    return ids;
}

const DailyChallengeCfg* CfgManager::GetChallengeCfg(int id) {
    return _allChallenge.Get().Get(id);
}

const PvpLevelConfig* CfgManager::GetPvpCfg(int level) {
    for (const PvpLevelConfig& cfg : _allPvpLevel.Get()) {
        if (cfg.lv == level) return &cfg;
    }
    return nullptr;
}

const OrderedMap<int, EndlessBuffCfg>& CfgManager::GetAllEndlessBuffVo() {
    return _allEndlessBuff.Get();
}
const EndlessBuffCfg* CfgManager::GetEndlessBuffCfg(EndlessBuffType type) {
    return GetAllEndlessBuffVo().Get(static_cast<int>(type));
}
const std::map<std::string, std::string>& CfgManager::GetAnnouncementCfg() {
    return _announcementCfg.Get();
}

}  // namespace duskvale
