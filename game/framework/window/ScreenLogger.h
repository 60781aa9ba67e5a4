#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "game/framework/base/BaseLogger.h"

namespace engine {
class ScrollView;
class Text;
class Toggle;
}  // namespace engine

namespace duskvale {

class UIButton;

struct LogOpened {
    static constexpr const char* Name = "OPEN_LOG";
};

struct LogClosed {
    static constexpr const char* Name = "CLOSE_LOG";
};

// The log on the screen, for test builds. Only the lines in view have texts; all lines also go to the log file.
// LogOpened shows it, LogClosed hides it.
class ScreenLogger : public engine::Component, public ILogger {
  public:
    void Init() override;
    void Log(const std::string& text, engine::LogKind kind) override;

    void Describe(engine::Fields& fields) override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    struct LogItem {
        float y, height;  // its upper edge below that of the content
        std::string text;
        engine::LogKind kind;
    };
    void Clear();
    void Draw();

    engine::Ref<engine::Text> originText;  // a line of the console; its copies show the lines
    engine::Ref<engine::ScrollView> scroll;
    engine::Ref<UIButton> copy, clear;
    engine::Ref<engine::Toggle> autoScroll;
    float _interval = 0;     // between the lines
    bool autoButtom = true;  // stays at the newest line
    std::string allText;     // what `copy` copies
    std::vector<LogItem> logs;
    std::vector<engine::Ref<engine::Text>> items;  // the first ones show lines, the others wait
    float height = 0;                              // of all lines
    bool isChanged = false;
    int prvPosi = 0;
    std::unique_ptr<FileLogger> logger;
};

// The frame rate, and the tap that opens and closes the console.
class FPS : public engine::Component {
  public:
    void Describe(engine::Fields& fields) override;
    void OnCreate() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    engine::Ref<engine::Text> text;
    engine::Ref<engine::Object> touch;
    int count = 0;             // frames since the last update
    std::int64_t prvTime = 0;  // of it
    bool flag = false;         // the console is open
};

}  // namespace duskvale
