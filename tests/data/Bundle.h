#pragma once
#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/data/LangTools.h"
#include "game/data/TextAssets.h"
#include "game/data/config/GameConfig.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Tools.h"
#include "game/framework/time/FM.h"

namespace duskvale {

// A test that brings its own tables and texts, and sees what is logged.
class BundleTest : public testing::Test {
  protected:
    BundleTest() {
        Clean();
        engine::Log::SetReceiver([this](engine::LogKind kind, const std::string& text, const std::string&) {
            if (kind == engine::LogKind::Error) errors.push_back(text);
        });
    }
    ~BundleTest() override {
        engine::Log::SetReceiver(nullptr);
        Clean();
    }

    static std::string Pack(const std::string& json) {
        return Tools::EncodeStringData(engine::Json::parse(json), true);
    }
    static void Load(const std::string& json) { GameConfig::ParseCfg(Pack(json)); }
    void Texts(std::string text) {
        texts = std::move(text);
        TextAssets::find = [this](const std::string&) { return &texts; };
    }

    std::vector<std::string> errors;
    std::string texts;

  private:
    static void Clean() {
        GameConfig::Reset();
        LangTools::Reset();
        TextAssets::find = nullptr;
        EM::Reset();
        FM::Reset();
    }
};

}  // namespace duskvale
