#pragma once
#include <string>

namespace duskvale {

// What the platform tells of its advertisements, each with the slot's id. Those that take two texts get them as one,
// with the separator between them.
class AdCallBack {
  public:
    static constexpr const char* Separator = "$@$";

    static void AdLoadSuc(const std::string& slotId);
    static void AdLoadFail(const std::string& slotAndReason);
    static void AdShowSuc(const std::string& slotId);
    static void AdShowFail(const std::string& slotAndReason);
    static void AdClose(const std::string& slotId);
    static void AdReward(const std::string& slotAndText);
    static void AdRewardFail(const std::string& slotAndText);
};

}  // namespace duskvale
