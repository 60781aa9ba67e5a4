#include <openssl/rand.h>

#include <algorithm>
#include <map>

#include "game/framework/base/Tools.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Chapters.h"
#include "server/Handlers.h"
#include "server/Player.h"
#include "server/Rewards.h"
#include "server/Sql.h"
#include "server/Stamina.h"

namespace duskvale::server {
namespace {

using engine::Json;

constexpr int startRecord = 30002;
constexpr int runResult = 30004;
constexpr int staminaState = 20011;

enum OverType { Won = 1, Quit = 5 };

int RandomSeed() {
    std::uint32_t seed = 0;
    if (RAND_bytes(reinterpret_cast<unsigned char*>(&seed), sizeof seed) != 1) throw std::runtime_error("no seed");
    return static_cast<int>(seed & 0x7fffffff);
}

int AtLevel(const Json& perLevel, int level) {
    if (!perLevel.is_array() || perLevel.empty()) return 0;
    const Json& value = At(perLevel, std::clamp(level, 1, static_cast<int>(perLevel.size())) - 1);
    return value.is_number_integer() ? value.get<int>() : 0;
}

// A role as it enters a run: its numbers at the player's level, the account's bonuses and the runes that it wears.
Json RoleInfo(const Player& player, const Catalogue& catalogue, int role) {
    const Json& row = catalogue.Row("role", role);
    const int level = IntOf(player.Get(Block::Roles, role), "lv", 1);
    const Json& user = player.All(Block::User);
    const int maxHp = AtLevel(MemberOf(row, "maxHp"), level) + IntOf(user, "maxHp");
    Json runes = Json::array();
    for (const Json& rune : player.All(Block::Runes)) {
        if (IntOf(rune, "roleId") == role) runes.push_back(rune);
    }
    const Json& name = MemberOf(user, "nickName");
    return {{"roleId", role},
            {"userId", player.Id()},
            {"nowHp", maxHp},
            {"maxHp", maxHp},
            {"armor", AtLevel(MemberOf(row, "armor"), level) + IntOf(user, "armor")},
            {"handCardCount", AtLevel(MemberOf(row, "handCardCount"), level) + IntOf(user, "handCardCount")},
            {"avatar", IntOf(user, "avatar")},
            {"avatarBorder", IntOf(user, "avatarBorder")},
            {"roleBorder", IntOf(user, "roleBorder")},
            {"nickName", name.is_string() ? name : Json("")},
            {"lv", level},
            {"runes", runes}};
}

// The levels that the run has passed. `mapLv` is the level that was being played.
int PassedLevels(const Json& levels, const Json& report) {
    const int count = static_cast<int>(levels.size());
    if (IntOf(report, "overType") == Won) return count;
    return std::clamp(IntOf(report, "mapLv") - 1, 0, count);
}

// Cards that the passed levels unlock and the player lacks.
Json UnlockCards(Player& player, const Json& levels, int passed) {
    Json unlocked = Json::array();
    for (int i = 0; i < passed; ++i) {
        const Json& cards = MemberOf(levels[static_cast<std::size_t>(i)], "unlockCards");
        if (!cards.is_array()) continue;
        for (const Json& card : cards) {
            const int id = IntOf(card, "cardId");
            if (player.Number(Block::Cards, id) > 0) continue;
            player.Set(Block::Cards, id, 1);
            unlocked.push_back(id);
        }
    }
    return unlocked;
}

Json UnlockMonsters(Player& player, const Catalogue& catalogue, const Json& reported) {
    Json unlocked = Json::array();
    if (!reported.is_array()) return unlocked;
    for (const Json& entry : reported) {
        const int id = entry.is_number_integer() ? entry.get<int>() : 0;
        const int flags = player.Number(Block::Monsters, id);
        if (catalogue.Row("monster", id).is_null() || flags & unlockedFlag) continue;
        player.Set(Block::Monsters, id, flags | unlockedFlag);
        unlocked.push_back(id);
    }
    return unlocked;
}

// Otherworld cards that runes won during the run; the game reports them in its packed map.
int CardsWonByRunes(const Json& report) {
    const Json& packed = MemberOf(report, "gameData");
    if (!packed.is_string() || packed.get<std::string>().empty()) return 0;
    try {
        const Json data = Json::parse(Tools::DecodeStringData(packed.get<std::string>()));
        const Json& count = MemberOf(data, "fwac");
        return count.is_string() ? std::stoi(count.get<std::string>()) : 0;
    } catch (const std::exception&) {
        throw BadRequest("请求无法识别");
    }
}

Json Rewards(const Catalogue& catalogue, const Json& report, int passed) {
    constexpr int currency = 1;
    constexpr int material = 3;
    const Json& rules = MemberOf(catalogue.Rules(), "run");
    const int experience = std::clamp(IntOf(report, "exp"), 0, IntOf(rules, "maxExperience", 100000));
    const int byRunes = std::clamp(CardsWonByRunes(report), 0, IntOf(rules, "maxCardsByRunes", 100));
    Json rewards = Json::array();
    const auto add = [&](int type, int id, int count) {
        if (id != 0 && count > 0) rewards.push_back({{"type", type}, {"id", id}, {"num", count}});
    };
    add(currency, catalogue.GoodsId(currency, 0), passed * IntOf(rules, "cardsPerLevel") + byRunes);
    add(material, catalogue.GoodsId(material, 0), experience);
    return rewards;
}

// A report that comes again gets its first result, and whole blocks in place of the changes that may be lost.
void RepeatResult(Call& call, const std::string& result) {
    call.player->SendStale(call.reply, Json::object());
    call.reply.Add(runResult, Json::parse(result));
}

// ---- The modes -----------------------------------------------------------------------------------------------------

// What is particular to the runs of one mode. The mode's number is that of the game.
struct Mode {
    // Why the player may not start the run that is asked for; none when he may.
    const char* (*refusal)(const Call& call, const Json& request);
    int (*cost)(const Call& call, const Json& request);
    // The run begins: what was chosen is kept for the next time.
    void (*remember)(Call& call, const Json& request);
    // Gives the player what the run has brought, and answers the result's record.
    Json (*settle)(Call& call, const Json& start, const Json& report);
};

NodeKey NodeAskedFor(const Json& request) {
    return {IntOf(request, "chapter"), IntOf(request, "nodeNo"), IntOf(request, "difficultyMode")};
}

const Json& LevelsOf(const Call& call, const NodeKey& key) {
    return At(MemberOf(call.catalogue.Node(key.chapter, key.node), "lvArray"), key.difficulty);
}

const char* ChapterRefusal(const Call& call, const Json& request) {
    const NodeKey key = NodeAskedFor(request);
    const Json& levels = LevelsOf(call, key);
    const bool isOpen = levels.is_array() && !levels.empty() && IsNodeOpen(*call.player, key);
    return isOpen ? nullptr : "关卡尚未解锁";
}

int ChapterCost(const Call& call, const Json& request) {
    return IntOf(call.catalogue.Row("chapterCfg", IntOf(request, "chapter")), "cost");
}

void RememberNode(Call& call, const Json& request) {
    const NodeKey key = NodeAskedFor(request);
    Json record = NodeRecord(*call.player, key);
    record["roleId"] = IntOf(request, "roleId");
    record["cardSet"] = IntOf(request, "cardSet");
    SetNodeRecord(*call.player, key, record);
}

Json SettleChapter(Call& call, const Json& start, const Json& report) {
    Player& player = *call.player;
    const NodeKey key = {IntOf(start, "chapter"), IntOf(start, "mapNo"), IntOf(start, "difficult")};
    const Json& levels = LevelsOf(call, key);
    const int passed = PassedLevels(levels, report);
    Json result = {{"monsters", UnlockMonsters(player, call.catalogue, MemberOf(report, "unlockMonster"))},
                   {"cards", UnlockCards(player, levels, passed)},
                   {"reward", Json::array()}};
    if (IntOf(report, "overType") == Won) ClearNode(player, call.catalogue, key);
    if (IntOf(report, "overType") != Quit) {
        result["reward"] = Rewards(call.catalogue, report, passed);
        Grant(call, result["reward"]);
    }
    return result;
}

// Those that can be played.
const std::map<int, Mode> modes = {
    {1, {ChapterRefusal, ChapterCost, RememberNode, SettleChapter}},
};

}  // namespace

void GameStart(Call& call) {
    constexpr int notEnoughStamina = 703;
    const Json body = call.Object();
    Player& player = *call.player;
    const int role = IntOf(body, "roleId");
    const auto refuse = [&](int status, const char* message) { call.reply.Fail(startRecord, status, message); };
    const auto mode = modes.find(IntOf(body, "gameMode"));
    if (mode == modes.end()) return refuse(1, "该模式暂未开放");
    if (const char* reason = mode->second.refusal(call, body)) return refuse(1, reason);
    if (player.Get(Block::Roles, role).is_null()) return refuse(1, "角色尚未解锁");
    const Json& deck = player.Get(Block::CardSets, IntOf(body, "cardSet"));
    if (deck.is_null()) return refuse(1, "卡组不存在");
    const int cost = mode->second.cost(call, body);
    if (StaminaNow(player, call.catalogue, call.now) < cost) return refuse(notEnoughStamina, "魂火数量不足");
    AddStamina(player, call.catalogue, call.now, -cost);
    mode->second.remember(call, body);

    Json start = {{"id", 0},
                  {"roleInfos", Json::array({RoleInfo(player, call.catalogue, role)})},
                  {"seed", RandomSeed()},
                  {"chapter", IntOf(body, "chapter")},
                  {"mapNo", IntOf(body, "nodeNo")},
                  {"difficult", IntOf(body, "difficultyMode")},
                  {"gameMode", mode->first},
                  {"timeout", 0},
                  {"cardIds", MemberOf(deck, "cardId")}};
    call.database.Run("INSERT INTO runs (player, start) VALUES (?, ?)", player.Id(), start.dump());
    start["id"] = call.database.LastId();
    call.reply.Add(staminaState, StaminaRecord(player, call.catalogue, call.now));
    call.reply.Add(startRecord, start);
}

void GameOver(Call& call) {
    const Json report = call.Object();
    Player& player = *call.player;
    const int id = IntOf(report, "gameId");
    Statement run =
        call.database.Prepare("SELECT start, result FROM runs WHERE id = ? AND player = ?", id, player.Id());
    if (!run.Step()) throw BadRequest("没有找到这局游戏");
    if (!run.IsNull(1)) return RepeatResult(call, run.Text(1));

    const Json start = Json::parse(run.Text(0));
    const Json result = modes.at(IntOf(start, "gameMode")).settle(call, start, report);
    call.database.Run("UPDATE runs SET result = ? WHERE id = ?", result.dump(), id);
    player.SendChanges(call.reply);
    call.reply.Add(runResult, result);
}

// New offers in the store of a run, each time for more otherworld cards. The request tells how often it has been
// filled.
void RefreshStore(Call& call) {
    constexpr int refreshResult = 10008;
    constexpr int notEnough = 704;
    constexpr int currency = 1;
    constexpr int mostFills = 100;
    const int fills = std::clamp(call.Integer(), 1, mostFills);
    const int step = IntOf(MemberOf(call.catalogue.Rules(), "settings"), "storeRefreshBaseCost");
    const int cards = call.catalogue.GoodsId(currency, 0);
    Player& player = *call.player;
    if (player.Number(Block::Goods, cards) < step * fills)
        return call.reply.Fail(refreshResult, notEnough, "异界卡不足");
    player.AddGoods(cards, -step * fills);
    player.SendChanges(call.reply);
    call.reply.Add(refreshResult, step * (fills + 1));
}

}  // namespace duskvale::server
