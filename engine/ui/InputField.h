#pragma once
#include <functional>
#include <string>

#include "engine/input/Input.h"
#include "engine/scene/Component.h"

namespace engine {

class Text;

// One line that the player types. Focusing it selects all of its text, so that the first letter or Backspace replaces
// it; a second tap or an arrow key sets the cursor instead.
class InputField : public Component, public TouchTarget, public KeyTarget {
  public:
    Ref<Text> label;        // shows the text; aligned to the left
    Ref<Object> hint;       // shown while there is no text
    Ref<Object> cursor;     // a thin picture below the label's object
    Ref<Object> selection;  // the same, behind selected text
    int most = 0;           // letters, of whatever alphabet; 0: any number
    bool digits = false;    // nothing else is taken
    bool secret = false;    // shows dots
    bool locked = false;
    std::function<void(const std::string&)> onChange;  // by the player
    std::function<void(const std::string&)> onEnd;     // Return, or the focus went elsewhere

    const std::string& text() const { return text_; }
    void SetText(std::string text);
    void Focus();
    void Leave();
    bool HasFocus() const;

    void Describe(Fields& fields) override;
    void OnLoaded() override { Show(); }
    void OnDisable() override { Leave(); }
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

    void OnPointerClick(const Pointer& pointer) override;
    void OnText(const std::string& text) override;
    void OnComposing(const std::string& text) override;
    void OnKey(const std::string& key) override;

  private:
    void Insert(const std::string& text);
    void Erase(size_t from, size_t to);
    void Show();
    float WidthBefore(size_t place) const;  // of the shown text
    std::string Shown(const std::string& text) const;

    std::string text_, composing_;
    size_t place_ = 0;  // of the cursor, in bytes
    bool all_ = false;  // the whole text is selected
    bool focused_ = false;
    float blink_ = 0;
    float shift_ = 0;  // how far a long text has moved to the left
};

}  // namespace engine
