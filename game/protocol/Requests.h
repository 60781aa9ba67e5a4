#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <tuple>
#include <vector>

#include "game/framework/base/OrderedMap.h"
#include "game/protocol/HttpEventConfig.h"
#include "game/protocol/records/AdDataVo.h"
#include "game/protocol/records/CardSetNode.h"
#include "game/protocol/records/LoginRecords.h"
#include "game/protocol/records/RunEnd.h"
#include "game/protocol/records/RunStart.h"
#include "game/protocol/records/TaskRecords.h"

// Everything that the game asks of its server.
//
// `at` says how the request travels. Its content is an object with Members, or Body alone: a number, a text, a list, or
// several numbers tied to one list. A request with neither has no content.
namespace duskvale::Requests {

using At = const HttpEventConfig;

// --- Login and data

struct LoginAccount : LoginVo {
    static inline At at{"loginAccount", At::Post, "loginAccount", At::NoLogin | At::Busy | At::Secret};
};
struct Login : LoginVo {
    static inline At at{"login", At::Post, "loginZone", At::NoLogin | At::Busy | At::Secret};
};
struct SyncPlayerData : SaveDataVersion {
    static inline At at{"syncData", At::Get, "sd/syncData"};
};
// Goes out with the number of an earlier request, whose answer got lost. Who does not know that number refuses.
struct LostAnswer {
    static inline At at{"lostAnswer", At::Get, "sd/answer"};
};
struct GetLotteryData {
    static inline At at{"lotteryData", At::Get, "sd/lottery"};
};
struct GetHunHuo {
    static inline At at{"hunHuo", At::Get, "sd/hunhuo"};
};
struct GetZones {
    static inline At at{"GetZones", At::Get, "getZones", At::Busy};
};
struct AchieveData {
    static inline At at{"achieveData", At::Get, "sd/achieveStat"};
};
struct CardScore {
    static inline At at{"cardScore", At::Get, "sd/cardScore"};
};

// --- Runs

struct GameStart : GameStartReq {
    static inline At at{"gameStart", At::Post, "gameStart", At::Busy};
};
struct GameOver : GameOverReq {
    static inline At at{"gameOver", At::Post, "gameOver", At::Lasting};
};
struct RefreshStore {
    static inline At at{"refreshStore", At::Post, "refreshStore", At::Busy | At::Once};
    // How often the store has been filled.
    int refreshCount = 0;
    int& Body() { return refreshCount; }
};
struct AchieveComplete {
    static inline At at{"achieveComplete", At::Post, "achieveComplete", At::Lasting};
    int achieveId = 0;
    int& Body() { return achieveId; }
};
struct JiYiPartCollect {
    static inline At at{"jiyiPart", At::Post, "jyPart", At::Lasting};
    int partId = 0;
    int& Body() { return partId; }
};
struct SoulCollect {
    static inline At at{"gotSoul", At::Post, "soul", At::Lasting};
    int monsterId = 0;
    int& Body() { return monsterId; }
};

// --- Progression

struct RoleUpgrade {
    static inline At at{"roleUpgrade", At::Post, "roleUpgrade", At::Busy | At::Once};
    int roleId = 0;
    int& Body() { return roleId; }
};
struct UnlockRole {
    static inline At at{"unlockRole", At::Post, "unlockRole", At::Busy | At::Once};
    int roleId = 0;
    int& Body() { return roleId; }
};
struct CardUpgrade {
    static inline At at{"cardUpgrade", At::Post, "cardUpgrade", At::Busy | At::Once};
    int cardId = 0;
    // The level now.
    int level = 0;
    auto Body() { return std::tie(cardId, level); }
};
struct FuWenEquip {
    static inline At at{"fuWenEquip", At::Post, "equipFuWen", At::Busy};
    // Taking a rune off passes role 0 and slot -1.
    int roleId = 0;
    int fuWenId = 0;
    int slotIndex = 0;
    void Members(engine::JsonMembers& json) {
        json("roleId", roleId);
        json("fuWenId", fuWenId);
        json("slotIndex", slotIndex);
    }
};
struct FuWenUpgrade {
    static inline At at{"UpgradeFuWen", At::Post, "fuWenUpgrade", At::Busy | At::Once};
    int itemId = 0;
    int& Body() { return itemId; }
};
struct FuWenHuiShou {
    static inline At at{"FuWenHuiShou", At::Post, "fuWenRetrieve", At::Busy | At::Once};
    std::vector<int> itemIds;
    std::vector<int>& Body() { return itemIds; }
};
struct FuWenMerge {
    static inline At at{"fuwenMerge", At::Post, "merge", At::Busy | At::Once};
};
struct EditCardSet : CardSetNode {
    static inline At at{"editCardSet", At::Post, "cardset", At::Busy | At::WholeState | At::Once};
};
struct SwitchCardSet {
    static inline At at{"changeCardSet", At::Post, "changeCardSet", At::Busy | At::WholeState};
    int setId = 0;
    int& Body() { return setId; }
};
struct ChapterNodeReward {
    static inline At at{"nodereward", At::Post, "nodeReward", At::Busy | At::Once};
    int chapter = 0;
    int node = 0;
    int difficult = 0;
    void Members(engine::JsonMembers& json) {
        json("chapter", chapter);
        json("node", node);
        json("difficult", difficult);
    }
};
struct CollectReward {
    static inline At at{"colllectReward", At::Post, "collectReward", At::Busy | At::Once};
    std::vector<int> rewardIds;
    std::vector<int>& Body() { return rewardIds; }
};
struct GetSoulReward {
    static inline At at{"soulReward", At::Post, "getSoulReward", At::Busy | At::Once};
};
struct SycSoulReward {
    static inline At at{"sycSoulReward", At::Post, "sycSoulReward", At::Busy};
};
struct GetTodayChallenge {
    static inline At at{"todayChallenge", At::Get, "sd/todayChallenge", At::Busy};
};

// --- Shops

struct ChouKa {
    static inline At at{"SendChouKa", At::Post, "lottery", At::Once};
    int lotteryId = 0;
    int count = 0;
    // 1 uses a free draw.
    int isFree = 0;
    void Members(engine::JsonMembers& json) {
        json("lotteryId", lotteryId);
        json("count", count);
        json("f", isFree);
    }
};
struct GetMallData {
    static inline At at{"mallData", At::Get, "sd/mallData", At::Busy};
    int version = 0;
    int mallType = 0;
    void Members(engine::JsonMembers& json) {
        json("version", version);
        json("mallType", mallType);
    }
};
struct RefreshMall {
    static inline At at{"refreshMall", At::Post, "refreshMall", At::Busy | At::Once};
    int version = 0;
    int& Body() { return version; }
};
struct BuyGoods {
    static inline At at{"buyGoods", At::Post, "buyGoods", At::Busy | At::Once};
    int mallGoodsId = 0;
    int& Body() { return mallGoodsId; }
};

// --- The account

struct UpdateNickname {
    static inline At at{"updateNickname", At::Post, "nickname", At::Busy | At::WholeState};
    // The ids of its two parts, such as 3_17.
    std::string nickname;
    std::string& Body() { return nickname; }
};
struct UpdateAdornment {
    static inline At at{"updateAdornment", At::Post, "adornment", At::Busy | At::WholeState};
    int avatar = 0;
    int avatarBorder = 0;
    int roleBorder = 0;
    auto Body() { return std::tie(avatar, avatarBorder, roleBorder); }
};
struct LoginCode {
    static inline At at{"loginCode", At::Get, "loginCode", At::NoLogin | At::Busy | At::Secret};
    std::string phoneNo;
    void Members(engine::JsonMembers& json) { json("phoneNo", phoneNo); }
};
struct BindCode {
    static inline At at{"bindCode", At::Get, "bindCode", At::Busy | At::Secret};
    std::string phoneNo;
    void Members(engine::JsonMembers& json) { json("phoneNo", phoneNo); }
};
struct BindPhoneNo {
    static inline At at{"bindPhoneNo", At::Post, "bindPhone", At::Busy | At::Secret | At::Once};
    std::string phoneNo;
    std::string code;
    void Members(engine::JsonMembers& json) {
        json("phoneNo", phoneNo);
        json("code", code);
    }
};
struct PostAge {
    static inline At at{"PostAge", At::Post, "age"};
};
struct GuideComplete {
    static inline At at{"guideComplete", At::Post, "guide", At::Lasting | At::WholeState};
    // One bit for each finished tutorial.
    std::int64_t guideState = 0;
    std::int64_t& Body() { return guideState; }
};
struct GuideStepComplete {
    static inline At at{"guideStepComplete", At::Post, "guideStep"};
    std::string guideKey;
    int step = 0;
    void Members(engine::JsonMembers& json) {
        json("guideKey", guideKey);
        json("step", step);
    }
};

// --- Tasks, mail, leaderboards, matches and advertisements

struct RefreshTaskData {
    static inline At at{"taskData", At::Post, "taskData", At::Busy};
};
struct ReceiveTaskReward : ReceiveTaskRewardVo {
    static inline At at{"receiveTaskReward", At::Post, "receiveTaskReward", At::Busy | At::Once};
};
struct ReceiveActiveReward {
    static inline At at{"ReceiveActiveReward", At::Get, "receiveActiveReward", At::Busy};
};
struct GetUserSupplyRewardData {
    static inline At at{"GetUserSupplyRewardData", At::Get, "getUserActiveStatus", At::Busy};
};
struct GetMailList {
    static inline At at{"mailList", At::Get, "mail/list"};
};
struct ReadMail {
    static inline At at{"readMail", At::Post, "mail/read", At::Busy};
    int mailId = 0;
    int& Body() { return mailId; }
};
struct GetMailGoods {
    static inline At at{"mailGoods", At::Post, "mail/reward", At::Busy | At::Once};
    std::vector<int> mailIds;
    std::vector<int>& Body() { return mailIds; }
};
struct DelMail {
    static inline At at{"delMail", At::Post, "mail/del", At::Busy};
    std::vector<int> mailIds;
    std::vector<int>& Body() { return mailIds; }
};
struct GetRankData {
    static inline At at{"RankData", At::Post, "sd/rank"};
    struct Piece {
        int rankType = 0;
        std::optional<int> subType;
        // The first and the last place.
        int start = 0;
        int end = 0;
        // 1 asks for the player's own place too.
        int self = 1;
        void Members(engine::JsonMembers& json) {
            json("rankType", rankType);
            json("subType", subType);
            json("start", start);
            json("end", end);
            json("self", self);
        }
    };
    std::vector<Piece> pieces;
    std::vector<Piece>& Body() { return pieces; }
};
struct InitRankData {
    static inline At at{"InitRankData", At::Get, "sd/rankInit"};
};
struct GetPvpReports {
    static inline At at{"PvpReport", At::Post, "pvpReport", At::Busy};
    // That of the reports that the game holds.
    int version = 0;
    int& Body() { return version; }
};
// What was done in a past match.
struct GetPvpRecord {
    static inline At at{"PvpRecord", At::Post, "pvpRecord", At::Busy};
    int record = 0;
    int& Body() { return record; }
};
struct AdClick : AdDataVo {
    static inline At at{"adClick", At::Post, "ad/click"};
};
struct AdShow : AdDataVo {
    static inline At at{"adShow", At::Post, "ad/show"};
};
struct AdReward {
    static inline At at{"adReward", At::Get, "ad/reward", At::Busy | At::Lasting};
    // "busNo", "type" (1 to 6) and what else the reward needs, such as "gameId".
    OrderedMap<std::string, std::string> texts;
    OrderedMap<std::string, std::string>& Body() { return texts; }
};

}  // namespace duskvale::Requests
