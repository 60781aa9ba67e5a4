#include "game/data/stores/UserLocalData.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/Log.h"
#include "game/data/LangTools.h"
#include "game/framework/time/TimeUtil.h"

namespace duskvale {

static const char* NameOf(AdType type) {
    return type == AdType::HunHuo ? "HunHuo" : "ZuanShi";
}

void UserLocalData::SaveAdTimeData(AdType type) {
    if (type != AdType::HunHuo && type != AdType::ZuanShi) throw std::invalid_argument("type");
    UserLocalData& store = Loaded();
    const bool isHunHuo = type == AdType::HunHuo;
    (isHunHuo ? store.lastAdTimeHunHuo : store.lastAdTimeZuanShi) = TimeUtil::GetNowTime();
    store.adDayData.SetData(NameOf(type), AdsToday(type) + 1);
    store.Save();
}

int UserLocalData::AdsToday(AdType type) {
    return Instance ? Instance->adDayData.GetData(NameOf(type)) : 0;
}

bool UserLocalData::CheckNewTag(const std::string& tagId) {
    UserLocalData& store = Loaded();
    if (!store.tagIdSet.insert(tagId).second) return false;
    store.tagIds.push_back(tagId);
    store.Save();
    return true;
}

bool UserLocalData::CheckCrystalFormulaGains(int id) {
    return Instance && std::ranges::count(Instance->crystalFormulaGains, id) > 0;
}

void UserLocalData::AddCrystalFormulaGains(int id) {
    if (CheckCrystalFormulaGains(id)) return;
    UserLocalData& store = Loaded();
    store.crystalFormulaGains.push_back(id);
    std::string ids;
    for (const int known : store.crystalFormulaGains) ids += "," + std::to_string(known);
    engine::Log::Info("AddCrystalFormulaGains = " + ids);
    store.Save();
}

void UserLocalData::RefreshPvpReport(const std::vector<UserPvpReportResult>& reports, int version) {
    constexpr std::size_t shown = 10;
    UserLocalData& store = Loaded();
    store.pvpReportVersion = version;
    store.pvpReports = reports;
    if (reports.size() > shown) store.pvpReports.erase(store.pvpReports.begin() + shown);
    store.Save();
}

void UserLocalData::LoadSuc() {
    LangTools::SetLanguage(_lang);
    tagIdSet = {tagIds.begin(), tagIds.end()};
    PlayerStore::LoadSuc();
}

void UserLocalData::Members(engine::JsonMembers& json) {
    json("abd", adDayData);
    json("_lang", _lang);
    json("endlessSelect", endlessSelect);
    json("lastAdTimeHunHuo", lastAdTimeHunHuo);
    json("lastAdTimeZuanShi", lastAdTimeZuanShi);
    json("mibct", mysteryItemBuyConfirmTip);
    json("ldgd", lastDailyGiftDate);
    json("hndg", hasNewDailyGift);
    json("tag", tagIds);
    json("formulas", crystalFormulaGains);
    json("lastUserPvpInfo", lastUserPvpInfo);
    json("lastSelectRoleId", lastSelectRoleId);
    json("pvpReports", pvpReports);
    json("pvpReportVersion", pvpReportVersion);
}

}  // namespace duskvale
