#pragma once
#include <optional>

#include "engine/draw/Image.h"
#include "game/framework/base/Callback.h"

namespace duskvale {

struct JiYiPartCfg;

// The board as an object of the scene: its frame and places, the veil over what cannot be chosen, and a memory fragment
// that may lie in a free place, or beside them.
class SceneMapView {
  public:
    explicit SceneMapView(engine::Object& map);
    // False once the scene has gone.
    bool IsAlive() const { return static_cast<bool>(map); }
    bool Shows(const engine::Object& object) const { return map.Get() == &object; }

    engine::Ref<engine::Object> cardLayerUI;
    // All of the screen: a drag may begin beside the board.
    engine::Ref<engine::Object> touchArea;
    engine::Ref<engine::Image> cardMaskUI, partUI;

    void Clear();
    void Show();

    // Follows the screen's shape, and picks up the fragment when it is tapped.
    void Frame();

  private:
    // The board takes what the head line and the hand leave.
    void Layout();
    // The fragment of the level that is played, until the player owns it.
    void RefreshPart();
    void SetJiyiPart(const JiYiPartCfg* cfg);
    void TouchPart(engine::Vec2 world);
    // Nothing lies over its cell.
    bool IsPartFree() const;

    engine::Ref<engine::Object> map;
    engine::Vec2 canvas;
    bool isTouch = false;
    const JiYiPartCfg* partCfg = nullptr;
    // Seconds of play; the answer to a tap may take a while.
    std::optional<double> clickTime;
    Lifetime life;
};

}  // namespace duskvale
