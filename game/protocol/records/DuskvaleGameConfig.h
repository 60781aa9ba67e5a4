#pragma once
#include <memory>
#include <string>

#include "engine/base/JsonMembers.h"
#include "game/framework/base/Session.h"

namespace duskvale {

// The server's game settings, sent with every login.
struct DuskvaleGameConfig {
    // Null before the first login.
    static inline std::shared_ptr<DuskvaleGameConfig> Now;
    static inline const ResetWithGame reset{Now};

    // Seconds for one point of stamina to come back.
    int hunHuoInterval = 300;
    // Stamina that an endless run and a daily challenge cost.
    int endlessCost = 10;
    int challengeCost = 10;
    int cardSetMaxCount = 6;
    // Price of refreshing the mall, and the goods it is paid with.
    int mallRefreshCost = 20;
    int mallRefreshCostGoodId = 15;
    int maxChapter = 5;
    // The stamina and premium-currency advertisements: cooldowns and counts of rewards.
    int hunHuoAdCd = 300;
    int zuanshiAdCd = 300;
    int hunHuoAdRewardCount = 10;
    int zuanshiAdRewardCount = 10;
    // A chat group's number that the player can copy.
    std::string qq;
    int adLimit = 5;
    int mallMaxLevel = 5;
    // Daily opening hours of matches.
    std::string pvpOpenStart = "00:00";
    std::string pvpOpenEnd = "24:00";
    // After so many the healthier one wins a match.
    int pvpRounds = 25;
    // Mall goods of stamina, one draw ticket and five.
    int hunhuoMallId = 0;
    int zh1MallId = 0;
    int zh5MallId = 0;
    int hunhuoFreeCount = 5;
    // Price of the first refresh of the in-run store; -1 for a store that has no new offers.
    int storeRefreshBaseCost = 1;
    // Steps that the player may take back in each level of a chapter.
    int undosPerLevel = 1;
    // Draws allowed a day.
    int lotteryDayMax = 100;

    void Members(engine::JsonMembers& json) {
        constexpr int many = 1000000, day = 86400;
        const auto number = [&json](const char* name, int& value, int least, int most) {
            json(name, engine::Within{value, least, most});
        };
        number("hunHuoInterval", hunHuoInterval, 1, day);
        number("endlessCost", endlessCost, 0, many);
        number("challengeCost", challengeCost, 0, many);
        number("cardSetMaxCount", cardSetMaxCount, 1, 100);
        number("mallRefreshCost", mallRefreshCost, 0, many);
        number("mallRefreshCostGoodId", mallRefreshCostGoodId, 1, many);
        number("maxChapter", maxChapter, 1, 1000);
        number("hunHuoAdCd", hunHuoAdCd, 0, day);
        number("zuanshiAdCd", zuanshiAdCd, 0, day);
        number("hunHuoAdRewardCount", hunHuoAdRewardCount, 0, many);
        number("zuanshiAdRewardCount", zuanshiAdRewardCount, 0, many);
        json("qq", qq);
        number("adLimit", adLimit, 0, many);
        number("mallMaxLevel", mallMaxLevel, 1, 1000);
        json("pvpOpenStart", pvpOpenStart);
        json("pvpOpenEnd", pvpOpenEnd);
        number("pvpRounds", pvpRounds, 1, 200);
        number("hunhuoMallId", hunhuoMallId, 0, many);
        number("zh1MallId", zh1MallId, 0, many);
        number("zh5MallId", zh5MallId, 0, many);
        number("hunhuoFreeCount", hunhuoFreeCount, 0, many);
        number("storeRefreshBaseCost", storeRefreshBaseCost, -1, 10000);
        number("undosPerLevel", undosPerLevel, 1, 100);
        number("lotteryDayMax", lotteryDayMax, 0, many);
    }
};

}  // namespace duskvale
