#pragma once
#include <filesystem>
#include <fstream>
#include <functional>
#include <string>

#include "engine/base/Json.h"
#include "tests/journeys/Game.h"

// The rules of servers that start during its life.
class ChangedRules {
  public:
    explicit ChangedRules(const std::function<void(engine::Json& rules)>& change) {
        engine::Json rules = engine::Json::parse(std::ifstream(usual));
        change(rules);
        std::filesystem::create_directories("journey-saves");
        Game::serverRules = "journey-saves/changed-rules.json";
        std::ofstream(Game::serverRules) << rules;
    }
    ~ChangedRules() { Game::serverRules = usual; }

  private:
    const std::string usual = Game::serverRules;
};
