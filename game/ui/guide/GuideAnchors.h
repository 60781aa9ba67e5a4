#pragma once
#include <memory>

#include "engine/scene/Object.h"
#include "game/rules/Fwd.h"

namespace duskvale {

class SceneBaseCard;

// What a step of a guide points at: a card on the board, or a control of a window. Neither when it cannot be seen now.
struct GuideAnchor {
    std::shared_ptr<SceneBaseCard> card;
    engine::Ref<engine::Object> control;

    explicit operator bool() const { return card || control; }
    engine::Object* object() const;
    // On the canvas.
    engine::Vec2 Place() const;
    // Of a control.
    float HalfHeight() const;
    bool Contains(engine::Vec2 place) const;
};

// Finds anchors by the numbers that guides use: 0 is the player's role, 1 to 16 are the cells of the board, row by row,
// and GuideTargetId names the rest. The controls of the windows stand in one table in the source file.
class GuideAnchors {
  public:
    static GuideAnchor Get(int id);
    // A card that has a number of its own wherever it stands.
    static void SetTarget(int id, const ViewPtr& view);
};

}  // namespace duskvale
