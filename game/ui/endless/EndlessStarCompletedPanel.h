#pragma once
#include "game/framework/window/Window.h"

namespace duskvale {

// An endless run has lasted long enough for another star. Play goes on behind it.
class EndlessStarCompletedPanel : public Window {
  public:
    static inline const UICfg info{.name = "EndlessStarCompletedPanel",
                                   .path = "endlessLevelStartCompleted",
                                   .layer = 2,
                                   .closeMovie = WindowCloseMovie::Scale};

    // The first, second or third star.
    static void Open(int star);

    void Describe(engine::Fields& fields) override;
    void OnOpen() override;

  private:
    void ShowStars();

    static inline int nowStar = 0;
    engine::Ref<engine::Object> contentBox, bgEffect, starsLayer;
};

}  // namespace duskvale
