#include "game/framework/time/NetTime.h"

#include <memory>
#include <sstream>
#include <stdexcept>

#include "engine/base/Json.h"
#include "engine/base/JsonMembers.h"
#include "engine/base/Log.h"
#include "engine/net/Http.h"
#include "game/framework/assets/RM.h"
#include "game/framework/assets/Web.h"
#include "game/framework/base/Release.h"
#include "game/framework/base/Tools.h"
#include "game/framework/time/FM.h"

namespace duskvale {
namespace {

using engine::HttpResponse;
using engine::Json;
using engine::Log;

// The addresses of that kind, one a line: "page:http://...".
std::vector<std::string> Addresses(const std::string& kind) {
    std::vector<std::string> addresses;
    const std::string* text = RM::GetText("netTime");
    std::istringstream lines(text ? *text : "");
    for (std::string line; std::getline(lines, line);)
        if (line.starts_with(kind + ":")) addresses.push_back(Release::Absolute(line.substr(kind.size() + 1)));
    return addresses;
}

// Asks an interface and reads its answer, which may throw.
void AskInterface(const char* kind, double timeoutSeconds, const char* heading, INetTime::Done done,
                  std::int64_t (*read)(const std::string& body)) {
    const std::vector<std::string> addresses = Addresses(kind);
    if (addresses.empty()) return FM::Nextframe([done = std::move(done)] { done(0); });
    Tools::GetFromUrl(addresses.front(), timeoutSeconds,
                      [heading, done = std::move(done), read](const HttpResponse& answer) {
                          std::int64_t time = 0;
                          Log::Guard([&] {
                              if (answer.status != 200) throw std::runtime_error("no time: " + answer.error);
                              Log::Info(heading + answer.body);
                              time = read(answer.body);
                          });
                          done(time);
                      });
}

}  // namespace

std::vector<std::string> HeaderNetTime::WebUrl() {
    return Addresses("page");
}

void HeaderNetTime::GetNowTime(Done done) const {
    constexpr std::size_t asked = 3;
    constexpr double timeoutSeconds = 5;
    const std::vector<std::string> pages = WebUrl();
    std::vector<std::int32_t> order = Tools::GetRandomIndexArray(static_cast<std::int32_t>(pages.size()));
    if (order.size() > asked) order.resize(asked);
    if (order.empty()) return FM::Nextframe([done = std::move(done)] { done(0); });

    const auto running = std::make_shared<std::vector<int>>();
    for (const std::int32_t index : order) {
        const std::string& url = pages[static_cast<std::size_t>(index)];
        Log::Info("开始获取时间:" + url);
        const auto answered = [running, url, done](const HttpResponse& answer) {
            for (const int other : *running) Web().Cancel(other);
            const std::int64_t time = answer.date > 0 ? answer.date * 1000 : 0;
            if (time) Log::Info(url + ":获取到时间:" + std::to_string(time));
            done(time);
        };
        running->push_back(Web().Send({.url = url, .timeoutSeconds = timeoutSeconds}, answered));
    }
}

void QQNetTime::GetNowTime(Done done) const {
    AskInterface("seconds", 5, "获取到QQ时间返回:", std::move(done), [](const std::string& body) {
        const std::size_t start = body.find('=');
        if (start == std::string::npos) throw std::runtime_error("no time in the answer");
        std::string object = body.substr(start + 1);
        object.erase(object.find_last_not_of("; \r\n") + 1);
        Log::Info(object);
        return engine::FromJson<std::int64_t>(Json::parse(object).at("t")) * 1000;
    });
}

void TaoBaoNetTime::GetNowTime(Done done) const {
    AskInterface("milliseconds", 2, "获取到淘宝时间返回:", std::move(done), [](const std::string& body) {
        const Json answer = Json::parse(body);
        if (!answer.contains("ret") || !answer.contains("data") || !answer["data"].contains("t"))
            return std::int64_t{0};
        const auto time = engine::FromJson<std::int64_t>(answer["data"]["t"]);
        Log::Info("淘宝时间解析结果:" + std::to_string(time));
        return time;
    });
}

}  // namespace duskvale
