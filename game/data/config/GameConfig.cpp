#include "game/data/config/GameConfig.h"

#include <optional>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/net/Http.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Global.h"
#include "game/framework/base/Release.h"
#include "game/framework/base/Session.h"
#include "game/framework/base/Tools.h"
#include "game/framework/save/FileUtil.h"
#include "game/framework/text/Des.h"
#include "game/framework/time/FM.h"

namespace duskvale {
namespace {

constexpr int AttemptsInARow = 3;
constexpr int PauseMs = 2000;

ConfigVersion netVer;
int errorCount = 0;
std::optional<engine::Json> _cfgCache;

std::string ReplaceAll(std::string text, const std::string& from, const std::string& to) {
    for (std::size_t at = 0; (at = text.find(from, at)) != std::string::npos; at += to.size()) {
        text.replace(at, from.size(), to);
    }
    return text;
}

void ConfigError() {
    if (++errorCount < AttemptsInARow) {
        GameConfig::LoadConfig();
        return;
    }
    const auto tryAgain = [] {
        FM::Delay(PauseMs, [] {
            errorCount = 0;
            GameConfig::LoadConfig();
        });
    };
    if (GameConfig::outside.confirm) {
        GameConfig::outside.confirm("请检查网络链接，稍后重试", tryAgain);
    } else {
        tryAgain();
    }
}

engine::Json Decode(const std::string& body) {
    engine::Json bundle = Tools::DecodeStringDataJson(body);
    if (!bundle.is_object()) throw std::runtime_error("the configuration is no JSON object");
    return bundle;
}

void Announce(const std::string& body, engine::Json bundle) {
    GameConfig::digest = Des::Md5(body);
    _cfgCache = std::move(bundle);
    EM::Send(ConfigSynced{});
}

void ConfigSuccess(const std::string& body) {
    engine::Json bundle;
    try {
        // Before the cache files are touched: a damaged download must cost neither them nor the start.
        bundle = Decode(body);
        for (const std::string& table : GameConfig::outside.tables) {
            if (bundle.value(table, engine::Json()).is_null()) throw std::runtime_error("no table " + table);
        }
    } catch (const std::exception& error) {
        engine::Log::Error(std::string("配置解析失败:") + error.what());
        ConfigError();
        return;
    }
    try {
        FileUtil::SaveFile(Global::savePath, GameConfig::cfgFile, body);
        FileUtil::SaveFile(Global::savePath, GameConfig::verFile, std::to_string(netVer.ver));
    } catch (const std::exception& error) {
        // The game never reads these files back, so a full disk does not stop it.
        engine::Log::Error(std::string("配置缓存写入失败:") + error.what());
    }
    Announce(body, std::move(bundle));
}

}  // namespace

GameConfig::Outside GameConfig::outside;
std::string GameConfig::digest;
namespace {
const ResetWithGame reset(GameConfig::outside, GameConfig::digest, netVer, errorCount, _cfgCache);
}
const std::string GameConfig::cfgFile = ".cfg";
const std::string GameConfig::verFile = ".cfg_version";

void GameConfig::SyncConfig() {
    netVer = {ReplaceAll(Release::server, "client", "configFileInfo/download"), 10};
    LoadConfig();
}

void GameConfig::LoadConfig() {
    const std::string address = netVer.path;
    engine::Log::Info("开始下载文件:" + address);
    outside.fetch(address, [address](const std::string* body) {
        engine::Log::Info("文件下载完成:" + address + "," + (body ? "Success" : "Error"));
        if (body) {
            ConfigSuccess(*body);
        } else {
            ConfigError();
        }
    });
}

void GameConfig::FetchWith(engine::HttpClient& client) {
    outside.fetch = [&client](const std::string& url, std::function<void(const std::string*)> done) {
        engine::HttpRequest request;
        request.url = url;
        client.Send(request, [done = std::move(done)](const engine::HttpResponse& response) {
            done(response.status == 200 ? &response.body : nullptr);
        });
    };
}

void GameConfig::ClearCache() {
    FileUtil::DelFile(Global::savePath + verFile);
    FileUtil::DelFile(Global::savePath + cfgFile);
    _cfgCache.reset();
}

void GameConfig::ParseCfg(const std::string& body) {
    Announce(body, Decode(body));
}

std::vector<std::string>& GameConfig::Tables() {
    static std::vector<std::string> tables;
    return tables;
}

bool GameConfig::IsReady() {
    return _cfgCache.has_value();
}

bool GameConfig::Take(const std::string& key, bool keyed, const std::function<void(const engine::Json&)>& read) {
    if (!_cfgCache) {
        if (outside.confirm) outside.confirm("配置加载失败,请重启游戏尝试", [] {});
        return false;
    }
    const auto found = _cfgCache->find(key);
    if (found == _cfgCache->end()) {
        engine::Log::Error("没有找到配置:" + key);
        return false;
    }
    const engine::Json table = std::move(*found);
    _cfgCache->erase(found);
    if (table.is_null()) {
        if (keyed) engine::Log::Error("加载配置文件失败:" + key);
        return false;
    }
    try {
        read(table);
        return true;
    } catch (const std::exception& error) {
        engine::Log::Error("加载配置文件失败:" + key + "," + error.what());
        return false;
    }
}

}  // namespace duskvale
