#include <algorithm>
#include <limits>
#include <map>

#include "game/data/config/CfgManager.h"
#include "game/data/config/MonsterVo.h"
#include "game/data/config/RoleVo.h"
#include "game/data/goods/RuneBonus.h"
#include "game/protocol/Codes.h"
#include "game/protocol/Counters.h"
#include "game/protocol/ModeGates.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/DateArray.h"
#include "server/Calendar.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Chapters.h"
#include "server/Count.h"
#include "server/Luck.h"
#include "server/Rewards.h"
#include "server/RoleLevels.h"
#include "server/RunCosts.h"
#include "server/RunRewards.h"
#include "server/Stamina.h"
#include "server/handlers/Challenges.h"
#include "server/handlers/RoleInfo.h"
#include "server/ranks/Ranks.h"
#include "server/ranks/WeekScores.h"
#include "server/store/Player.h"
#include "server/store/Sql.h"

namespace duskvale::server {
namespace {

using engine::Json;

namespace Codes = Constants::ReceiveEventCode;
namespace Status = Constants::ReplyStatus;

enum OverType { Won = 1, Quit = 5 };

using Levels = std::vector<std::shared_ptr<ChapterLvCfg>>;

// What the runes that a role wears add to its numbers. Of each kind only the last one counts.
RuneBonus BonusOf(const Catalogue& catalogue, const std::vector<UserRuneVo>& worn) {
    std::map<int, const UserRuneVo*> kinds;
    for (const UserRuneVo& rune : worn) kinds[rune.type] = &rune;
    RuneBonus bonus;
    for (const auto& [kind, rune] : kinds) {
        const auto& grades = catalogue.Row<RuneCfg>(kind).attrs;
        if (const auto grade = grades.find(rune->quality); grade != grades.end()) bonus.Add(kind, grade->second.val);
        for (const auto& [property, amount] : rune->property) bonus.Add(static_cast<FuWenProperty>(property), amount);
    }
    return bonus;
}

}  // namespace

StartRoleInfo Profile(const Json& user) {
    return engine::FromJson<StartRoleInfo>(user);
}

StartRoleInfo RoleAt(const Catalogue& catalogue, int role, int level) {
    const auto& row = catalogue.Row<RoleVo>(role);
    StartRoleInfo info;
    info.roleId = role;
    info.lv = level;
    info.nowHp = info.maxHp = row.GetMaxHp(level);
    info.armor = row.GetArmor(level);
    info.handCardCount = row.GetHandCardCount(level);
    return info;
}

StartRoleInfo RoleInfo(const Player& player, const Catalogue& catalogue, int role) {
    const StartRoleInfo user = Profile(player.All(Block::User));
    StartRoleInfo info = RoleAt(catalogue, role, IntOf(player.Get(Block::Roles, role), "lv", 1));
    info.userId = player.Id();
    for (const Json& rune : player.All(Block::Runes)) {
        if (IntOf(rune, "roleId") == role) info.runes.push_back(engine::FromJson<UserRuneVo>(rune));
    }
    std::sort(info.runes.begin(), info.runes.end(),
              [](const UserRuneVo& a, const UserRuneVo& b) { return a.index < b.index; });
    const RuneBonus bonus = BonusOf(catalogue, info.runes);
    info.maxHp += bonus.MaxHp(info.maxHp) + user.maxHp;
    info.nowHp = info.maxHp;
    info.armor += bonus.Armor(info.armor) + user.armor;
    info.handCardCount += bonus.HandCards() + user.handCardCount;
    info.avatar = user.avatar;
    info.avatarBorder = user.avatarBorder;
    info.roleBorder = user.roleBorder;
    info.nickName = user.nickName;
    return info;
}

namespace {

// The levels that the run has passed. `mapLv` is the level that was being played.
int PassedLevels(const Levels& levels, const GameOverReq& report) {
    const int count = static_cast<int>(levels.size());
    if (report.overType == Won) return count;
    return std::clamp(report.mapLv - 1, 0, count);
}

// Cards that the passed levels unlock and the player lacks.
Json UnlockCards(Player& player, const Levels& levels, int passed) {
    Json unlocked = Json::array();
    for (int i = 0; i < passed; ++i) {
        for (const int card : levels[static_cast<std::size_t>(i)]->UnlockCard()) {
            if (player.Number(Block::Cards, card) > 0) continue;
            player.Set(Block::Cards, card, 1);
            unlocked.push_back(card);
        }
    }
    return unlocked;
}

Json UnlockMonsters(Player& player, const Catalogue& catalogue, const std::vector<int>& reported) {
    Json unlocked = Json::array();
    for (const int id : reported) {
        const int flags = player.Number(Block::Monsters, id);
        if (!catalogue.Has<MonsterVo>(id) || flags & unlockedFlag) continue;
        player.Set(Block::Monsters, id, flags | unlockedFlag);
        unlocked.push_back(id);
    }
    return unlocked;
}

// A report that comes again gets its first result, and whole blocks in place of the changes that may be lost.
void RepeatResult(Call& call, const std::string& result) {
    call.player->SendStale(call.reply, SaveDataVersion());
    call.reply.Add(Codes::GameOver, Json::parse(result));
}

// ---- The modes -----------------------------------------------------------------------------------------------------

// A run as the server keeps it.
struct StartedRun : GameStartResult {
    // Unix milliseconds; 0 in runs of earlier versions.
    std::int64_t begun = 0;

    void Members(engine::JsonMembers& json) {
        GameStartResult::Members(json);
        json("begun", begun);
    }
};

// What is particular to the runs of one mode.
struct Mode {
    // Why the player may not start the run that is asked for; none when he may.
    const char* (*refusal)(const Call& call, const GameStartReq& request);
    int (*cost)(const Call& call, const GameStartReq& request);
    // The run begins: what was chosen is kept for the next time.
    void (*remember)(Call& call, const GameStartReq& request);
    // Gives the player what the run has brought, and answers the result's record.
    Json (*settle)(Call& call, const StartedRun& start, const GameOverReq& report);
    // The player's own role and deck go in. Else the mode sees to both.
    bool takesBelongings = true;
};

// Of the experience the role that played keeps what its next level still needs. The rest is there for every role.
void GrantRun(Call& call, const GameStartResult& start, Json rewards) {
    Player& player = *call.player;
    const int experience = call.catalogue.GoodsId(GoodsType::UpgradeMaterial, 0);
    auto role = engine::FromJson<UserRoleDataVo>(player.Get(Block::Roles, start.roleInfos.front().roleId));
    const auto next = NextLevelOf(call.catalogue, role);
    const int missing = next ? OrBlank(next->price.Get(experience)) : 0;
    int kept = 0;
    for (Json& item : rewards) {
        if (item["type"] != GoodsType::UpgradeMaterial || item["id"] != experience) continue;
        const int count = item["num"], part = std::min(count, missing - kept);
        item["num"] = count - part;
        kept += part;
    }
    if (kept > 0) {
        role.exp += kept;
        player.Set(Block::Roles, role.roleId, engine::ToJson(role));
    }
    std::erase_if(rewards.get_ref<Json::array_t&>(), [](const Json& item) { return item["num"] == 0; });
    Grant(call, rewards);
}

NodeKey NodeAskedFor(const GameStartReq& request) {
    return {request.chapter, request.nodeNo, static_cast<int>(request.difficultyMode)};
}

const Levels& LevelsOf(const Call& call, const NodeKey& key) {
    return OrBlank(At(OrBlank(call.catalogue.Node(key.chapter, key.node)).lvArray, key.difficulty));
}

const char* ChapterRefusal(const Call& call, const GameStartReq& request) {
    const NodeKey key = NodeAskedFor(request);
    const bool isOpen = !LevelsOf(call, key).empty() && IsNodeOpen(*call.player, key);
    return isOpen ? nullptr : "关卡尚未解锁";
}

int ChapterCost(const Call& call, const GameStartReq& request) {
    return call.catalogue.Row<ChapterInfoCfg>(request.chapter).cost;
}

void RememberNode(Call& call, const GameStartReq& request) {
    const NodeKey key = NodeAskedFor(request);
    ChapterNodeDataVo record = NodeRecord(*call.player, key);
    record.roleId = request.roleId;
    record.cardSet = request.cardSet;
    SetNodeRecord(*call.player, key, record);
}

Json SettleChapter(Call& call, const StartedRun& start, const GameOverReq& report) {
    Player& player = *call.player;
    const NodeKey key = {start.chapter, start.mapNo, static_cast<int>(start.difficult)};
    const Levels& levels = LevelsOf(call, key);
    const int passed = PassedLevels(levels, report);
    Json result = {{"monsters", UnlockMonsters(player, call.catalogue, report.unlockMonster)},
                   {"cards", UnlockCards(player, levels, passed)},
                   {"reward", Json::array()}};
    if (report.overType == Won) ClearNode(player, call.catalogue, key);
    if (report.overType != Quit) {
        result["reward"] = ChapterRunRewards(call, start, report, passed, static_cast<int>(levels.size()));
        GrantRun(call, start, result["reward"]);
    }
    return result;
}

const char* EndlessRefusal(const Call& call, const GameStartReq& request) {
    return IsFloorOpen(*call.player, request.chapter, request.nodeNo) ? nullptr : "该层尚未解锁";
}

int EndlessCost(const Call& call, const GameStartReq& /*request*/) {
    return call.catalogue.Rules().settings.endlessCost;
}

// However the run came to its end, it has been worth its steps.
Json SettleEndless(Call& call, const StartedRun& start, const GameOverReq& report) {
    Player& player = *call.player;
    const EndlessResult run = EndlessRunResult(call, start, report);
    KeepBest(player, start.chapter, start.mapNo, run.steps, run.stars);
    NoteEndlessScore(call.database, player.Id(), NoteEndlessRun(call, start.chapter, start.mapNo, run.steps));
    OpenFloors(player, call.catalogue);
    GrantRun(call, start, run.rewards);
    return {{"monsters", UnlockMonsters(player, call.catalogue, report.unlockMonster)},
            {"cards", Json::array()},
            {"reward", run.rewards}};
}

const char* ChallengeRefusal(const Call& call, const GameStartReq& request) {
    const Player& player = *call.player;
    const ModeGate& gate = *ModeGate::Of(GameMode::DailyChallenge);
    if (!gate.isOpen(ChapterRecord(player, gate.chapter))) return "试炼尚未解锁";
    if (request.nodeNo != ChallengeOf(call.catalogue, call.now)) return "今日试炼已经轮换，请重新选择";
    const int fixed = call.catalogue.Row<DailyChallengeCfg>(request.nodeNo).role.roleId;
    const bool mayGo = fixed > 0 ? request.roleId == fixed : !player.Get(Block::Roles, request.roleId).is_null();
    return mayGo ? nullptr : "角色尚未解锁";
}

int ChallengeCost(const Call& call, const GameStartReq& /*request*/) {
    return call.catalogue.Rules().settings.challengeCost;
}

// Each run says itself when it has begun. Earlier versions know it from here alone, should somebody go back to one.
void RememberChallenge(Call& call, const GameStartReq& /*request*/) {
    call.player->Set(Block::Challenge, "begun", call.now);
}

// The first victory of a day brings the reward. The day is that of the start: a report may come late, also after the
// next trial has begun.
Json SettleChallenge(Call& call, const StartedRun& start, const GameOverReq& report) {
    Player& player = *call.player;
    Json result = {{"monsters", UnlockMonsters(player, call.catalogue, report.unlockMonster)},
                   {"cards", Json::array()},
                   {"reward", Json::array()}};
    const int day = DayOf(start.begun > 0 ? start.begun : player.Get(Block::Challenge, "begun").get<std::int64_t>());
    if (report.overType != Won || HasChallengeReward(player, day)) return result;
    result["reward"] = Grant(call, Written(call.catalogue.Row<DailyChallengeCfg>(start.mapNo).rewards));
    NoteChallengeReward(player, day);
    DateTime time = ChallengeRewardTime(player, call.now);
    result["challengeTime"] = DateArray{time};
    return result;
}

// Those that can be played.
const std::map<GameMode, Mode> modes = {
    {GameMode::Level, {ChapterRefusal, ChapterCost, RememberNode, SettleChapter}},
    {GameMode::EndLess, {EndlessRefusal, EndlessCost, [](Call&, const GameStartReq&) {}, SettleEndless}},
    {GameMode::DailyChallenge, {ChallengeRefusal, ChallengeCost, RememberChallenge, SettleChallenge, false}},
};

}  // namespace

void Answer(Call& call, const Requests::GameStart& request) {
    Player& player = *call.player;
    const auto refuse = [&](int status, const char* message) { call.reply.Fail(Codes::GameStart, status, message); };
    const auto mode = modes.find(request.gameMode);
    if (mode == modes.end()) return refuse(Status::Refused, "该模式暂未开放");
    if (const char* reason = mode->second.refusal(call, request)) return refuse(Status::Refused, reason);
    // One that he owns may be gone from the game.
    if (!call.catalogue.Has<RoleVo>(request.roleId)) return refuse(Status::Refused, "角色尚未解锁");
    const Json& deck = player.Get(Block::CardSets, request.cardSet);
    if (mode->second.takesBelongings) {
        if (player.Get(Block::Roles, request.roleId).is_null()) return refuse(Status::Refused, "角色尚未解锁");
        if (deck.is_null()) return refuse(Status::Refused, "卡组不存在");
    }
    GiveBackUnplayedRuns(call, player);
    const int cost = mode->second.cost(call, request);
    if (StaminaNow(player, call.catalogue, call.now) < cost) return refuse(Status::StaminaMissing, "魂火数量不足");
    mode->second.remember(call, request);

    StartedRun start;
    start.begun = call.now;
    start.roleInfos = {RoleInfo(player, call.catalogue, request.roleId)};
    // Where the mode sets the role's life, it begins full, whatever the player's own role has.
    if (!mode->second.takesBelongings) start.roleInfos.front().nowHp = 0;
    start.seed = Luck(std::numeric_limits<int>::max());
    start.chapter = request.chapter;
    start.mapNo = request.nodeNo;
    start.difficult = request.difficultyMode;
    start.gameMode = request.gameMode;
    if (!deck.is_null()) engine::FromJson(MemberOf(deck, "cardId"), start.cardIds);
    call.database.Run("INSERT INTO runs (player, start) VALUES (?, ?)", player.Id(), engine::ToJson(start).dump());
    start.gameId = static_cast<int>(call.database.LastId());
    PayRun(call, player, start.gameId, cost);
    call.reply.Add(Codes::HunHuoData, engine::ToJson(StaminaRecord(player, call.catalogue, call.now)));
    call.reply.Add(Codes::GameStart, engine::ToJson<GameStartResult>(start));
}

void Answer(Call& call, const Requests::GameOver& report) {
    Player& player = *call.player;
    Statement run =
        call.database.Prepare("SELECT start, result FROM runs WHERE id = ? AND player = ?", report.gameId, player.Id());
    if (!run.Step()) throw BadRequest("没有找到这局游戏");
    if (!run.IsNull(1)) return RepeatResult(call, run.Text(1));
    SettleRunCost(call, player, report.gameId);

    const auto start = engine::FromJson<StartedRun>(Json::parse(run.Text(0)));
    const Json result = modes.at(start.gameMode).settle(call, start, report);
    call.database.Run("UPDATE runs SET result = ? WHERE id = ?", result.dump(), report.gameId);
    player.SendChanges(call.reply);
    if (report.overType != Quit) Count(call, Counters::Runs[static_cast<int>(start.gameMode)]);
    call.reply.Add(Codes::GameOver, result);
}

// New offers in the store of a run, each time for more otherworld cards. The request tells how often it has been
// filled.
void Answer(Call& call, const Requests::RefreshStore& request) {
    constexpr int mostFills = 100;
    const int fills = std::clamp(request.refreshCount, 1, mostFills);
    const int step = call.catalogue.Rules().settings.storeRefreshBaseCost;
    const int cards = call.catalogue.GoodsId(GoodsType::Currency, 0);
    Player& player = *call.player;
    const auto refuse = [&call](const char* why) {
        call.reply.Fail(Codes::StoreRefreshResult, Status::StoreRefreshRefused, why);
    };
    if (step < 0) return refuse("商店不再换货");
    if (player.Number(Block::Goods, cards) < step * fills) return refuse("异界卡不足");
    player.AddGoods(cards, -step * fills);
    player.SendChanges(call.reply);
    call.reply.Add(Codes::StoreRefreshResult, step * (fills + 1));
}

}  // namespace duskvale::server
