#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/base/JsonMembers.h"
#include "game/framework/time/DateTime.h"
#include "game/protocol/records/DateArray.h"
#include "game/protocol/records/DuskvaleGameConfig.h"

namespace duskvale {

// Everything that the ways to log in need; each fills its part.
struct LoginVo {
    int channelId = 0;
    // The platform's id of the player.
    std::string channelUserId;
    // 0 by the platform or into a zone, 1 by a code sent to the phone.
    int loginType = 0;
    std::optional<int> userId;
    std::string account;
    std::string phoneNo;
    std::string code;
    std::string deviceId;
    int versionCode = 0;
    // The platform's session.
    std::string sId;
    int zoneId = 0;

    void Members(engine::JsonMembers& json) {
        // What a way to log in leaves out is sent as null.
        const auto text = [&json](const char* key, std::string& value) {
            auto given = value.empty() ? std::nullopt : std::optional(value);
            json.OrNull(key, given);
            value = given.value_or("");
        };
        json("channelId", channelId);
        text("channelUserId", channelUserId);
        json("loginType", loginType);
        json.OrNull("userId", userId);
        text("account", account);
        text("phoneNo", phoneNo);
        text("code", code);
        text("deviceId", deviceId);
        json("versionCode", versionCode);
        text("sId", sId);
        json("zoneId", zoneId);
    }
};

// The version of each block of player data, as the game or the server holds it.
struct SaveDataVersion {
    int userId = 0;
    int userInfoVersion = 0;
    int cardInfoVersion = 0;
    int chapterInfoVersion = 0;
    int gameGoodsVersion = 0;
    int achieveVersion = 0;
    int monsterVersion = 0;
    int jyPartVersion = 0;
    int roleInfoVersion = 0;
    int fuWenVersion = 0;
    int collectVersion = 0;
    int cardSetVersion = 0;

    void Members(engine::JsonMembers& json) {
        json("userId", userId);
        json("userInfoVersion", userInfoVersion);
        json("cardInfoVersion", cardInfoVersion);
        json("chapterInfoVersion", chapterInfoVersion);
        json("gameGoodsVersion", gameGoodsVersion);
        json("achieveVersion", achieveVersion);
        json("monsterVersion", monsterVersion);
        json("jyPartVersion", jyPartVersion);
        json("roleInfoVersion", roleInfoVersion);
        json("fuWenVersion", fuWenVersion);
        json("collectVersion", collectVersion);
        json("cardSetVersion", cardSetVersion);
    }
};

// The stamina.
struct HunHuoDataVo {
    int max = 0;
    int now = 0;
    // When it was counted; more has grown since.
    DateTime lastTime;
    // How far the server's calendar is ahead of UTC, in milliseconds. It stands here and not in the login alone, since
    // summer time may begin meanwhile.
    std::optional<std::int64_t> utcOffset = {};
    int adUseTimes = 0;
    // The advertisements of today that have brought diamonds instead.
    int diamondAds = 0;
    // How often the shop's offer of it was bought, as far as its limit counts that.
    int bought = 0;

    void Members(engine::JsonMembers& json) {
        json("max", max);
        json("now", now);
        json("lastTime", DateArray{lastTime});
        json.OrNull("utcOffset", utcOffset);
        json("adUseTimes", adUseTimes);
        json("diamondAds", diamondAds);
        json("bought", bought);
    }
};

struct LoginResult {
    int userId = 0;
    // Not empty when the game must be updated first.
    std::string updateUrl;
    std::string account;
    DateTime birthday;
    std::string token;
    std::shared_ptr<HunHuoDataVo> hunHuo;
    // The stamina of runs that have broken off, which the player has got back with this login.
    int givenBack = 0;
    // He is in a match, or has not heard how his last one ended.
    bool hasMatch = false;
    SaveDataVersion dataVersion;
    // When the monster souls' production was last taken.
    DateTime lastSoulTime;
    // When the daily challenge was last won.
    DateTime challengeTime;
    // One bit for each finished tutorial.
    long long guideState = 0;
    std::shared_ptr<DuskvaleGameConfig> cfg;

    void Members(engine::JsonMembers& json) {
        json("userId", userId);
        json("updateUrl", updateUrl);
        json("account", account);
        json("birthday", DateArray{birthday});
        json("token", token);
        json("hunHuo", hunHuo);
        json("givenBack", givenBack);
        json("hasMatch", hasMatch);
        json("v", dataVersion);
        json("lastSoulTime", DateArray{lastSoulTime});
        json("challengeTime", DateArray{challengeTime});
        json("guideState", guideState);
        json("cfg", cfg);
    }
};

// Why the server ended the login.
struct TokenError {
    std::string msg;

    void Members(engine::JsonMembers& json) { json("msg", msg); }
};

}  // namespace duskvale
