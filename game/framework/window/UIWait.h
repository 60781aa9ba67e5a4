#pragma once
#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/Object.h"
#include "game/framework/base/Callback.h"

namespace engine {
class Text;
}

namespace duskvale {

// The busy overlay: covers the screen with a turning icon and a text while something runs. There is one for all, so
// that a second Open replaces the text, the deadline and the callback of the first.
class UIWait : public engine::Component {
  public:
    // 0 seconds set no deadline. When one passes, the overlay goes and `closed` runs.
    static void Open(int time, const std::string& t, Callback closed = {});
    static void Close();  // without the callback
    static bool IsShow();

    void Describe(engine::Fields& fields) override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    friend class UIMWait;
    static UIWait* Make(engine::Ref<UIWait>& ins);
    void SetDeadline(int time);

    engine::Ref<engine::Object> loading;  // turns
    engine::Ref<engine::Text> text;
    double closeTime = 0;  // on the engine's time
    Callback closed;
};

// A second one, which the window manager shows while it loads what a window needs.
class UIMWait {
  public:
    static void Open(int time);
    static void Close();
    static bool IsShow();

    // For several who wait at a time: shows while their number is above 0.
    static int Wait();
    static void Wait(int count);
    static void CloseAll() { Wait(0); }
};

}  // namespace duskvale
