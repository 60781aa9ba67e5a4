#include "server/Routes.h"

#include "server/Handlers.h"

namespace duskvale::server {
namespace {

constexpr Route routes[] = {
    {"POST", "loginAccount", false, LoginAccount},
    {"POST", "loginZone", false, LoginZone},
    {"GET", "sd/syncData", true, SyncData},
    {"GET", "sd/hunhuo", true, StaminaState},
    {"GET", "sd/lottery", true, LotteryState},
    {"POST", "nickname", true, ChangeNickname},
    {"POST", "guide", true, GuideState},
    {"POST", "guideStep", true, GuideStep},
    {"POST", "gameStart", true, GameStart},
    {"POST", "gameOver", true, GameOver},
    {"POST", "refreshStore", true, RefreshStore},
    {"POST", "achieveComplete", true, AchievementComplete},
    {"POST", "soul", true, SoulCollected},
    {"POST", "jyPart", true, FragmentFound},
    {"POST", "nodeReward", true, NodeReward},
    {"POST", "unlockRole", true, UnlockRole},
    {"POST", "roleUpgrade", true, RoleUpgrade},
    {"POST", "cardUpgrade", true, CardUpgrade},
    {"POST", "cardset", true, EditCardSet},
    {"POST", "changeCardSet", true, ChangeCardSet},
};

}  // namespace

const Route* FindRoute(const std::string& method, const std::string& path) {
    for (const Route& route : routes) {
        if (method == route.method && path == route.path) return &route;
    }
    return nullptr;
}

}  // namespace duskvale::server
