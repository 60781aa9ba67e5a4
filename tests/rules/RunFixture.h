/*
 * Runs the shipped configuration in a test process, with the clock held and the log caught. A
 * RunWorld has to exist before a run is started, since its constructor parses the tables, sets the
 * current user and initialises the game logic; its destructor ends the session and gives clock and
 * log back. The static functions only fill in the start parameters, from which the caller then
 * starts the run. With Deal::Everything the tables are changed as JSON before the game parses
 * them, so the rules see them as ordinary content.
 */
#pragma once
#include <algorithm>
#include <fstream>
#include <memory>
#include <sstream>

#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/data/config/GameConfig.h"
#include "game/data/ids/CardIds.h"
#include "game/data/stores/DataManager.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/base/Tools.h"
#include "game/framework/save/GlobalData.h"
#include "game/framework/time/FM.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/GameLogic.h"
#include "game/rules/run/TurnFlow.h"
#include "tests/rules/FindsRecorder.h"

namespace duskvale {

// The game as it is shipped, without a window and without a server. Errors of the game's log are kept.
class RunWorld {
  public:
    static constexpr int UserId = 1;
    enum class Deal { AsShipped, Everything };

    explicit RunWorld(Deal deal = Deal::AsShipped) {
        // The receiver writes into this object, so it must be taken out again before the object
        // goes.
        engine::Log::SetReceiver([this](engine::LogKind kind, const std::string& text, const std::string&) {
            if (kind == engine::LogKind::Error || kind == engine::LogKind::Exception) errors.push_back(text);
        });
        // Time stands still at this moment, so nothing in a run depends on when the test is
        // executed.
        engine::Clock::Hold(1'700'000'000'000);
        std::ifstream file("content/config.json");
        std::stringstream text;
        text << file.rdbuf();
        engine::Json config = engine::Json::parse(text.str());
        // This has to happen before ParseCfg, as later changes to config would not reach the game.
        if (deal == Deal::Everything) DealEverything(config);
        GameConfig::ParseCfg(Tools::EncodeStringData(config, true));
        GlobalData::Instance = std::make_shared<GlobalData>();
        GlobalData::Instance->nowUserId = UserId;
        GameLogic::Init();
    }
    ~RunWorld() {
        // The session ends while the clock is still held and the receiver is still in place, so
        // errors of the ending are caught as well.
        Session::EndGame();
        engine::Clock::Reset();
        engine::Log::SetReceiver(nullptr);
    }
    // A copy would not be the object the log receiver points to, and its destructor would reset
    // clock and log under the first one.
    RunWorld(const RunWorld&) = delete;

    // A run of chapter 1 with the first role and a small deck.
    static GameStartResult Start(int seed, int node = 1, GameMode mode = GameMode::Level) {
        StartRoleInfo role;
        role.roleId = 1;
        role.userId = UserId;
        role.maxHp = 20;
        role.handCardCount = 3;
        GameStartResult start;
        start.gameId = 1;
        start.roleInfos = {role};
        start.seed = seed;
        start.chapter = 1;
        start.mapNo = node;
        start.gameMode = mode;
        // The rest of the fields keep their defaults. Callers change single values of the result,
        // as StartAnywhere does.
        start.cardIds = {1, 7, 17, 37};
        return start;
    }

    // The places of all chapters in turn, for all roles at all difficulties and with a fuller deck. Later chapters are
    // for those who have come a long way.
    static GameStartResult StartAnywhere(int seed) {
        // Chapter and node.
        static constexpr int places[][2] = {{1, 1}, {1, 2}, {1, 3}, {1, 4}, {1, 5}, {2, 1}, {2, 3}, {2, 4},
                                            {2, 6}, {3, 1}, {3, 2}, {3, 3}, {3, 4}, {3, 5}, {3, 6}, {4, 1},
                                            {4, 3}, {4, 4}, {4, 5}, {5, 1}, {5, 2}, {5, 3}, {5, 5}, {5, 6},
                                            {1, 6}, {2, 2}, {2, 5}, {4, 2}, {4, 6}, {5, 4}};
        constexpr int placeCount = std::size(places);
        // The seed is read as a number with mixed digits: place, then difficulty, then role. Seed
        // 95 gives place 95 % 30 = 5, which is chapter 2 node 1, difficulty 95 / 30 % 3 = 0 and
        // role 1 + 95 / 30 / 3 % 5 = 2. All combinations have come up after 30 * 3 * 5 = 450 seeds
        // in a row. The seed indexes the array and must not be negative.
        const auto [chapter, node] = places[seed % placeCount];
        GameStartResult start = Start(seed, node);
        start.chapter = chapter;
        start.difficult = static_cast<LevelDifficultyMode>(seed / placeCount % 3);
        start.roleInfos[0].roleId = 1 + seed / placeCount / 3 % 5;
        start.roleInfos[0].maxHp = chapter == 1 ? 20 : 40;
        for (int card : {11, 14, 45, 47, 63, 66, 67, 68, 69, 72}) start.cardIds.push_back(card);
        return start;
    }

    // Grows until a test clears it.
    std::vector<std::string> errors;
    FindsRecorder reports;

  private:
    // Every level also deals all monsters and the special cards, and affixes that few wear are worn by many
    // monsters.
    static void DealEverything(engine::Json& config) {
        static constexpr const char* affixes[] = {"FanShe",  "PoJia",   "HuiShang", "ChuanTou", "SiLie",
                                                  "DianRan", "ShouPai", "YuanHen",  "DongJie",  "GuWu"};
        // Counts the monsters that were given an affix and not those passed over, so the affixes
        // stay evenly spread.
        std::size_t worn = 0;
        for (engine::Json& monster : config["monster"]) {
            // The attributes are a JSON text inside the JSON table, so they are parsed here and
            // written back as text below.
            engine::Json attributes = engine::Json::parse(monster["attrConfig"].get<std::string>());
            // Bosses and monsters with tags of their own stay as they are.
            if (attributes.contains("tag") || monster["bossType"] != 0) continue;
            const char* affix = affixes[worn++ % std::size(affixes)];
            attributes["tag"] = {{{{"tagId", affix}, {"turnCount", -1}}}};
            monster["attrConfig"] = attributes.dump();
        }
        for (engine::Json& level : config["mapCardCfg"]) {
            engine::Json& plans = level["randomPlans"];
            // New monsters get the level of the first plan, so that they fit the strength of the
            // map level; without a plan, or without a level in it, that is 1.
            const int strength = plans.empty() ? 1 : plans[0].value("dataLv", 1);
            const auto add = [&](CardDataType type, int id, int lv) {
                plans.push_back({{"dataType", type}, {"dataId", id}, {"dataLv", lv}, {"max", 1}, {"score", 1}});
            };
            // Bosses are not left out here, unlike in the loop above.
            for (const engine::Json& monster : config["monster"]) add(CardDataType::Monster, monster["id"], strength);
            for (int card : {CardIds::KaPianShangDian, CardIds::WenDaZhiShu, CardIds::ChongDong})
                add(CardDataType::Card, card, 0);
        }
    }
};

}  // namespace duskvale
