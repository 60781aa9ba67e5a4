#pragma once
#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/data/LangTools.h"
#include "game/data/config/GameConfig.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/base/Tools.h"
#include "game/framework/time/FM.h"
#include "tests/framework/CodeBundle.h"

namespace duskvale {

// A test that brings its own tables and texts, and sees what is logged.
class BundleTest : public testing::Test {
  protected:
    BundleTest() {
        Session::EndGame();
        engine::Log::SetReceiver([this](engine::LogKind kind, const std::string& text, const std::string&) {
            if (kind == engine::LogKind::Error) errors.push_back(text);
        });
    }
    ~BundleTest() override {
        engine::Log::SetReceiver(nullptr);
        Session::EndGame();
    }

    static std::string Pack(const std::string& json) {
        return Tools::EncodeStringData(engine::Json::parse(json), true);
    }
    static void Load(const std::string& json) { GameConfig::ParseCfg(Pack(json)); }
    static void Text(const char* name, std::string text) { CodeBundle::Of("configs")->texts[name] = std::move(text); }

    std::vector<std::string> errors;
};

}  // namespace duskvale
