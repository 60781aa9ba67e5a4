#pragma once
#include <string>
#include <unordered_set>
#include <vector>

#include "game/data/stores/DayData.h"
#include "game/data/stores/PlayerStore.h"
#include "game/framework/time/DateTime.h"
#include "game/protocol/records/PvpRecords.h"

namespace duskvale {

// The offers that an advertisement pays for: stamina and diamonds.
enum class AdType { HunHuo = 0, ZuanShi = 1 };

// What this device remembers of the player; the server knows nothing of it. Screens write the fields and call Save.
class UserLocalData : public PlayerStore<UserLocalData> {
  public:
    static constexpr std::shared_ptr<UserLocalData>& ins = Instance;

    // Watched advertisements of today, by the offer's name.
    DayData adDayData;
    std::string _lang;
    // The endless floor last chosen.
    int endlessSelect = 0;
    // Unix milliseconds of the last advertisement of each offer.
    long long lastAdTimeHunHuo = 0;
    long long lastAdTimeZuanShi = 0;
    // Ask before the first purchase that costs goods; see Purchases.
    bool mysteryItemBuyConfirmTip = true;
    // The daily gift's reminder: the day it was last raised, and whether it is up.
    DateTime lastDailyGiftDate;
    bool hasNewDailyGift = false;

    // Matches: the standing before the latest one, the role last chosen, the latest reports and their version.
    std::shared_ptr<UserPvpInfo> lastUserPvpInfo;
    int lastSelectRoleId = 0;
    std::vector<UserPvpReportResult> pvpReports;
    int pvpReportVersion = 0;

    // Notes that an advertisement was watched now.
    static void SaveAdTimeData(AdType type);
    static int AdsToday(AdType type);
    // True the first time that the player sees the tag.
    static bool CheckNewTag(const std::string& tagId);
    // The crystal formulas that the player has discovered, by id.
    static bool CheckCrystalFormulaGains(int id);
    static void AddCrystalFormulaGains(int id);
    static void RefreshPvpReport(const std::vector<UserPvpReportResult>& reports, int version);

    void LoadSuc() override;
    void Members(engine::JsonMembers& json) override;

  private:
    std::vector<int> crystalFormulaGains;
    // Tags that the player has seen, as they came, and for looking up.
    std::vector<std::string> tagIds;
    std::unordered_set<std::string> tagIdSet;
};

}  // namespace duskvale
