#pragma once
#include "engine/scene/PartOf.h"
#include "game/board/SceneMap.h"
#include "game/ui/run/GameWindow.h"

namespace duskvale {

// The window of a run whose template carries the board. It stands in for the usual one, by the same key.
class CanvasGameWindow : public GameWindow {
  public:
    static inline const UICfg info = [] {
        UICfg cfg = GameWindow::info;
        cfg.path = "canvasGameWindow";
        return cfg;
    }();

    void OnOpen() override {
        SceneMap::PlayIn(engine::PartOf(object(), "cardsPanel"));
        GameWindow::OnOpen();
    }
};

}  // namespace duskvale
