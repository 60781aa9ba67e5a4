#pragma once
#include <gtest/gtest.h>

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
        // Other suites run at the same time.
        const std::string suite = testing::UnitTest::GetInstance()->current_test_info()->test_suite_name();
        Game::serverRules = "journey-saves/rules-of-" + suite + ".json";
        std::ofstream(Game::serverRules) << rules;
    }
    ~ChangedRules() { Game::serverRules = usual; }

  private:
    const std::string usual = Game::serverRules;
};
