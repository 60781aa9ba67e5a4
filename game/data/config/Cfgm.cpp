#include "game/data/config/Cfgm.h"

#include <algorithm>
#include <map>
#include <optional>

#include "engine/base/Json.h"
#include "game/data/config/FromBundle.h"
#include "game/data/config/GuideVo.h"
#include "game/framework/assets/RM.h"

namespace duskvale {
namespace {

FromBundle<std::map<std::string, std::vector<TaskItemVo>>> _taskVos("taskConfig");
FromBundle<std::optional<SupplyCfgVo>> _supplyCfgVo("supplyCfg");
FromBundle<std::map<int, PvpMapConfig>> _pvpMapConfigs("cfgPvpMap");
FromBundle<std::vector<CfgHost>> _hosts("host");
// From text assets, filled by GetGuideCfg; forgotten with the tables.
FromBundle<std::map<std::string, std::vector<GuideVo>>> guides([](auto&) {});

const std::vector<TaskItemVo>& Tasks(const std::string& list) {
    return _taskVos.Get()[list];
}

}  // namespace

std::string Cfgm::defaultSocketHost = "127.0.0.1";

const std::vector<GuideVo>* Cfgm::GetGuideCfg(const std::string& assetName) {
    auto& held = guides.Get();
    if (const auto found = held.find(assetName); found != held.end()) return &found->second;
    const std::string* text = RM::GetText(assetName);
    if (!text) return nullptr;
    return &(held[assetName] = engine::FromJson<std::vector<GuideVo>>(engine::Json::parse(*text)));
}

const std::vector<TaskItemVo>& Cfgm::GetTaskDay() {
    return Tasks("dayTask");
}
const std::vector<TaskItemVo>& Cfgm::GetWeekTasksConfig() {
    return Tasks("weekTask");
}
const std::vector<TaskItemVo>& Cfgm::GetTaskActive() {
    return Tasks("activeTask");
}
const std::vector<TaskItemVo>& Cfgm::GetLoginTaskCfg() {
    return Tasks("loginTask");
}

std::vector<TaskItemVo> Cfgm::GetHuoYueCfg() {
    std::vector<TaskItemVo> steps;
    for (const TaskItemVo& task : GetWeekTasksConfig()) {
        if (task.targetType == TaskItemVo::ActivityScore) steps.push_back(task);
    }
    std::stable_sort(steps.begin(), steps.end(),
                     [](const TaskItemVo& a, const TaskItemVo& b) { return a.targetValue < b.targetValue; });
    return steps;
}

const SupplyCfgVo* Cfgm::GetSupplyCfgVo() {
    const auto& supply = _supplyCfgVo.Get();
    return supply ? &*supply : nullptr;
}

const PvpMapConfig* Cfgm::GetPvpMap(int id) {
    const auto& maps = _pvpMapConfigs.Get();
    const auto found = maps.find(id);
    return found == maps.end() ? nullptr : &found->second;
}

CfgHost Cfgm::GetSocketHost() {
    for (const CfgHost& host : _hosts.Get()) {
        if (host.serverType == CfgHost::Pvp) return host;
    }
    return {defaultSocketHost, 8899, CfgHost::Pvp, {}};
}

}  // namespace duskvale
