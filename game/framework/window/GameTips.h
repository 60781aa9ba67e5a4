#pragma once
#include <string>

#include "engine/base/Geometry.h"
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"

namespace engine {
class Text;
}

namespace duskvale {

// Toasts: short messages that pop up, push those before them upwards and vanish by themselves.
class GameTips : public engine::Component {
  public:
    static constexpr engine::Color DefaultColor{1, 0.9496855f, 0.9496855f, 1};

    // The text may be a language key. The delay is in milliseconds.
    static void Open(const std::string& text, int delay = 0) { Open(text, DefaultColor, delay); }
    static void Open(const std::string& text, engine::Color color, int delay = 0);

    void Describe(engine::Fields& fields) override;

  private:
    void Show(const std::string& message, engine::Color color);
    void MoveUp();
    void End();

    engine::Ref<engine::Object> plate;       // as wide as the words
    engine::Ref<engine::Text> text1, text2;  // the back and the front of the letters
    engine::Tween tween;                     // the running move upwards
    float height = 0;                        // where it stands or moves to
};

}  // namespace duskvale
