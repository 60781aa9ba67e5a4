#pragma once
#include <functional>
#include <string>

#include "game/framework/time/CountDown.h"

namespace duskvale {

class Window;

// How windows come and go, and the transitions that hide a change of screens: an effect sweeps over the screen while a
// colour covers it, the screens change, and the colour fades away. All tokens finish with the movie.
class WindowMovie {
  public:
    static CountDown ScaleIn(Window& window);
    // Leaves the panel small and the backdrop clear; the next opening puts them right.
    static CountDown ScaleOut(Window& window);
    static CountDown LeftOut(Window& window);
    static CountDown RightOut(Window& window);
    static CountDown FadeOut(Window& window);

    // `doOpen` runs while the screen is covered.
    static CountDown NormalFrogIn(std::function<void()> doOpen);
    static CountDown EndlessFrogIn(std::function<void()> doOpen);
    // Either function may be empty.
    static void DoNormalFrog(std::function<void()> onFrogShow, std::function<void()> onFrogEnd);
    static void DoEndlessFrog(std::function<void()> onFrogShow, std::function<void()> onFrogEnd);
    static void DoFrog(const std::string& frogName, std::function<void()> onFrogShow, std::function<void()> onFrogEnd);

    // Jumps to the end of the movie that the window is in.
    static void Finish(Window& window);
    // As designed: full size and the backdrop's own colour.
    static void Restore(Window& window);

  private:
    static CountDown SlideOut(Window& window, float way);
};

}  // namespace duskvale
