#include "game/framework/base/BaseLogger.h"

#include <cstdio>

#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
#include "game/framework/time/ThreadTools.h"
#include "game/framework/time/TimeUtil.h"

namespace duskvale {
namespace {

using engine::LogKind;

struct Receiving {
    std::shared_ptr<ILogger> logger;
    int count = 0;

    ~Receiving() { engine::Log::SetReceiver(nullptr); }
};
PerGame<Receiving> receiving;

std::string Stamp() {
    DateTime now = TimeUtil::Now();
    char text[64];
    std::snprintf(text, sizeof text, " [%02d:%02d:%d:%03d]", (now.hour + 11) % 12 + 1, now.minute, now.second,
                  now.millisecond);
    return text;
}

void OnLogReceive(LogKind kind, const std::string& condition, const std::string& stackTrace) {
    // Lines of other threads wait for the main thread, so that the loggers need no locks.
    if (!ThreadTools::IsMainThread()) {
        FM::Nextframe([=] { OnLogReceive(kind, condition, stackTrace); });
        return;
    }
    if (BaseLogger::watch) BaseLogger::watch(condition, kind);
    if (!receiving->logger) return;
    std::string line = std::to_string(receiving->count++) + Stamp() + condition;
    bool hasTrace = kind == LogKind::Error || kind == LogKind::Warning || kind == LogKind::Exception;
    if (hasTrace) line += "\n" + stackTrace;
    receiving->logger->Log(line, kind);
}

}  // namespace

void BaseLogger::Init(std::shared_ptr<ILogger> newLogger) {
    if (!newLogger) return;
    receiving->logger = std::move(newLogger);
    receiving->logger->Init();
    engine::Log::SetReceiver(OnLogReceive);
    engine::Log::Info("日志初始化");
}

void FileLogger::Log(const std::string& text, LogKind) {
    // A program that stays open for weeks begins it anew, and keeps the part before.
    constexpr std::streamoff most = 4 << 20;
    if (file.is_open() && file.tellp() > most) {
        file.close();
        std::rename(path.c_str(), (path + ".old").c_str());
    }
    if (!file.is_open()) file.open(path, std::ios::binary | std::ios::trunc);
    // Flushed line by line: the last lines before a crash matter most.
    file << text << '\n' << std::flush;
}

}  // namespace duskvale
