#pragma once
#include <functional>
#include <string>

namespace duskvale {

// The one message for whatever the game needs to start and does not get: a text that says what is wrong and what the
// player can do, and a button that tries again. It is made of plain colours and text, so that it can be shown before
// any bundle is loaded, and when none can be.
class StartTrouble {
  public:
    static constexpr const char* damagedFiles = "游戏文件已损坏或丢失，请重新安装游戏。存档不受影响。";

    // In front of everything. What fails while the message is open joins it, and its button tries all of it again.
    // `retry` runs once, when the message has gone.
    static void Show(const std::string& text, std::function<void()> retry);
    static bool IsShown();
    // What it needed has come by itself.
    static void Close();
};

}  // namespace duskvale
