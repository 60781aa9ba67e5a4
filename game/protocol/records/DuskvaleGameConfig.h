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
    int hunHuoInterval = 0;
    // Stamina that an endless run and a daily challenge cost.
    int endlessCost = 0;
    int challengeCost = 0;
    int cardSetMaxCount = 0;
    // Price of refreshing the mall, and the goods it is paid with.
    int mallRefreshCost = 0;
    int mallRefreshCostGoodId = 0;
    int maxChapter = 0;
    // The stamina and premium-currency advertisements: cooldowns and counts of rewards.
    int hunHuoAdCd = 0;
    int zuanshiAdCd = 0;
    int hunHuoAdRewardCount = 0;
    int zuanshiAdRewardCount = 0;
    // A chat group's number that the player can copy.
    std::string qq;
    int adLimit = 0;
    int mallMaxLevel = 0;
    // Daily opening hours of matches.
    std::string pvpOpenStart;
    std::string pvpOpenEnd;
    // After so many the healthier one wins a match.
    int pvpRounds = 0;
    // Mall goods of stamina, one draw ticket and five.
    int hunhuoMallId = 0;
    int zh1MallId = 0;
    int zh5MallId = 0;
    int hunhuoFreeCount = 0;
    // Price of the first refresh of the in-run store.
    int storeRefreshBaseCost = 0;
    // Draws allowed a day.
    int lotteryDayMax = 0;

    void Members(engine::JsonMembers& json) {
        json("hunHuoInterval", hunHuoInterval);
        json("endlessCost", endlessCost);
        json("challengeCost", challengeCost);
        json("cardSetMaxCount", cardSetMaxCount);
        json("mallRefreshCost", mallRefreshCost);
        json("mallRefreshCostGoodId", mallRefreshCostGoodId);
        json("maxChapter", maxChapter);
        json("hunHuoAdCd", hunHuoAdCd);
        json("zuanshiAdCd", zuanshiAdCd);
        json("hunHuoAdRewardCount", hunHuoAdRewardCount);
        json("zuanshiAdRewardCount", zuanshiAdRewardCount);
        json("qq", qq);
        json("adLimit", adLimit);
        json("mallMaxLevel", mallMaxLevel);
        json("pvpOpenStart", pvpOpenStart);
        json("pvpOpenEnd", pvpOpenEnd);
        json("pvpRounds", pvpRounds);
        json("hunhuoMallId", hunhuoMallId);
        json("zh1MallId", zh1MallId);
        json("zh5MallId", zh5MallId);
        json("hunhuoFreeCount", hunhuoFreeCount);
        json("storeRefreshBaseCost", storeRefreshBaseCost);
        json("lotteryDayMax", lotteryDayMax);
    }
};

}  // namespace duskvale
