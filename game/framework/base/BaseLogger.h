#pragma once
#include <fstream>
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Log.h"

namespace duskvale {

// Where finished log lines go.
class ILogger {
  public:
    virtual ~ILogger() = default;
    virtual void Log(const std::string& text, engine::LogKind kind) = 0;
    virtual void Init() {}
};

// Turns every message of the program into a numbered line with its time, for the one logger chosen at the start.
class BaseLogger {
  public:
    static void Init(std::shared_ptr<ILogger> logger);
    // Hears every message too, on the main thread; stays over a restart.
    static inline std::function<void(const std::string& text, engine::LogKind kind)> watch;
};

// Keeps the lines of this run in a file; that of the run before is replaced.
class FileLogger : public ILogger {
  public:
    explicit FileLogger(std::string path) : path(std::move(path)) {}
    void Log(const std::string& text, engine::LogKind kind) override;

  private:
    std::string path;
    std::ofstream file;
};

}  // namespace duskvale
