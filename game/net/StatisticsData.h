#pragma once
#include <map>
#include <string>

namespace duskvale {

// Counters of the whole account, as the server keeps them. Some of them earn achievements.
class StatisticsData {
  public:
    static std::map<std::string, int> nowData;

    static void ResetData(std::map<std::string, int> counters);
    // Amounts to add.
    static void UpdateData(const std::map<std::string, int>& changes);
    static void Clear();

  private:
    static void CheckAdBoxAchieve();
    static void CheckSoulAchieve();
};

}  // namespace duskvale
