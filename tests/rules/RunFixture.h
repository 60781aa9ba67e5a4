#pragma once
#include <algorithm>
#include <fstream>
#include <memory>
#include <sstream>

#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/data/config/GameConfig.h"
#include "game/data/stores/DataManager.h"
#include "game/framework/EM.h"
#include "game/framework/FM.h"
#include "game/framework/GlobalData.h"
#include "game/framework/Tools.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/BoardPresence.h"
#include "game/rules/run/GameLogic.h"
#include "tests/net/AchievementRecorder.h"

namespace duskvale {

// The game as it is shipped, without a window and without a server. Errors of the game's log are kept.
class RunWorld {
  public:
    static constexpr int UserId = 1;

    RunWorld() {
        engine::Log::SetReceiver([this](engine::LogKind kind, const std::string& text, const std::string&) {
            if (kind == engine::LogKind::Error || kind == engine::LogKind::Exception) errors.push_back(text);
        });
        engine::Clock::Hold(1'700'000'000'000);
        Clean();
        std::ifstream file("content/config.json");
        std::stringstream text;
        text << file.rdbuf();
        const engine::Json config = engine::Json::parse(text.str());
        GameConfig::ParseCfg(Tools::EncodeStringData(config, true));
        GlobalData::Instance = std::make_shared<GlobalData>();
        GlobalData::Instance->nowUserId = UserId;
        GameLogic::Init();
    }
    ~RunWorld() {
        Clean();
        GlobalData::Instance.reset();
        engine::Clock::Reset();
        engine::Log::SetReceiver(nullptr);
    }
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
        start.cardIds = {1, 7, 17, 37};
        return start;
    }

    std::vector<std::string> errors;
    AchievementRecorder reports;

  private:
    static void Clean() {
        Board().Clear();
        GameLogic::Reset();
        CardUtils::Reset();
        EM::Reset();
        FM::Reset();
        DataManager::Reset();
        GameConfig::Reset();
    }
};

}  // namespace duskvale
