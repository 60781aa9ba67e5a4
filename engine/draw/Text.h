#pragma once
#include <memory>
#include <string>

#include "engine/draw/Graphic.h"

namespace engine {

// Rich text in its object's rectangle. Markup: <color=#RGB|#RRGGBB|name>, <size=N>, <b>; line breaks and no-break
// spaces are kept. Measuring answers at once, whatever was just changed.
class Text : public Graphic {
  public:
    enum class Align { Left, Center, Right };
    enum class VerticalAlign { Top, Middle, Bottom };

    Text();
    ~Text() override;

    const std::string& text() const { return text_; }
    void SetText(std::string text);
    float size = 24;
    bool bold = false;
    Align align = Align::Center;
    VerticalAlign verticalAlign = VerticalAlign::Middle;
    bool wrap = true;          // at the rectangle's width
    bool shrinkToFit = false;  // smaller letters rather than letters outside the rectangle
    float lineSpacing = 1;
    Color outline{0.04f, 0.04f, 0.07f, 1};
    float outlineWidth = 0;  // in canvas units
    Color bottomColor;       // with `color` at the top: a gradient; white leaves the colour alone

    float PreferredWidth() const;  // on one line
    float PreferredHeight(float width) const;
    void Describe(Fields& fields) override;
    void Draw(DrawList& list) override;

  private:
    struct Shown;  // the letters as they were last laid out
    const Shown& Lay() const;
    void DrawLetters(DrawList& list, bool outlines, bool still) const;

    std::string text_;
    mutable std::unique_ptr<Shown> shown_;
};

}  // namespace engine
