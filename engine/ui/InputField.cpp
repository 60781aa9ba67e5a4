#include "engine/ui/InputField.h"

#include <algorithm>
#include <cmath>

#include "engine/Engine.h"
#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "engine/scene/Object.h"

namespace engine {
namespace {

bool IsInside(const std::string& text, size_t place) {
    return place < text.size() && (static_cast<unsigned char>(text[place]) & 0xc0) == 0x80;
}

// The next letter's start in either direction.
size_t After(const std::string& text, size_t place) {
    if (place < text.size()) ++place;
    while (IsInside(text, place)) ++place;
    return place;
}

size_t Before(const std::string& text, size_t place) {
    if (place > 0) --place;
    while (place > 0 && IsInside(text, place)) --place;
    return place;
}

int CountLetters(const std::string& text) {
    int count = 0;
    for (size_t place = 0; place < text.size(); place = After(text, place)) ++count;
    return count;
}

}  // namespace

void InputField::Describe(Fields& fields) {
    fields("label", label)("hint", hint)("cursor", cursor)("selection", selection);
    fields("most", most)("digits", digits)("secret", secret)("locked", locked)("text", text_);
}

bool InputField::HasFocus() const {
    return Engine::Get().input().keyboardFocus.Get() == this;
}

void InputField::SetText(std::string text) {
    text_ = std::move(text);
    place_ = text_.size();
    all_ = false;
    Show();
}

void InputField::Focus() {
    if (locked || !IsActive()) return;
    Engine::Get().input().keyboardFocus = this;
    focused_ = true;
    place_ = text_.size();
    all_ = !text_.empty();
    blink_ = 0;
    Show();
}

void InputField::Leave() {
    if (!focused_) return;
    focused_ = all_ = false;
    composing_.clear();
    if (HasFocus()) Engine::Get().input().keyboardFocus = nullptr;
    Show();
    if (onEnd) onEnd(text_);
}

void InputField::OnFrame(float seconds) {
    if (!focused_) return;
    if (!HasFocus()) {
        Leave();
        return;
    }
    blink_ = std::fmod(blink_ + seconds, 1.f);
    if (cursor) cursor->SetActive(!all_ && blink_ < 0.5f);
}

void InputField::OnPointerClick(const Pointer& pointer) {
    if (locked) return;
    if (!focused_) {
        Focus();
        return;
    }
    // Between the two letters that are nearest.
    all_ = false;
    if (label && !secret) {
        const Object& area = label->object();
        const float x = area.ToLocal(pointer.world).x - area.rect().x;
        size_t place = 0;
        while (place < text_.size()) {
            const size_t next = After(text_, place);
            if ((WidthBefore(place) + WidthBefore(next)) / 2 > x) break;
            place = next;
        }
        place_ = place;
    }
    Show();
}

void InputField::Erase(size_t from, size_t to) {
    text_.erase(from, to - from);
    place_ = from;
}

void InputField::Insert(const std::string& text) {
    std::string taken;
    int count = CountLetters(all_ ? "" : text_);
    for (size_t place = 0; place < text.size(); place = After(text, place)) {
        const std::string letter = text.substr(place, After(text, place) - place);
        if (static_cast<unsigned char>(letter[0]) < 0x20 ||
            (digits && !std::isdigit(static_cast<unsigned char>(letter[0]))))
            continue;
        if (most > 0 && count++ >= most) break;
        taken += letter;
    }
    if (taken.empty()) return;
    if (all_) Erase(0, text_.size());
    text_.insert(place_, taken);
    place_ += taken.size();
}

void InputField::OnText(const std::string& text) {
    const std::string before = text_;
    composing_.clear();
    Insert(text);
    all_ = false;
    blink_ = 0;
    Show();
    if (text_ != before && onChange) onChange(text_);
}

void InputField::OnComposing(const std::string& text) {
    composing_ = text;
    blink_ = 0;
    Show();
}

void InputField::OnKey(const std::string& key) {
    if (!composing_.empty()) return;  // the input method has it
    const std::string before = text_;
    if (key == "Return" || key == "Keypad Enter" || key == "Escape") {
        Leave();
        return;
    }
    if (key == "Backspace" || key == "Delete") {
        if (all_)
            Erase(0, text_.size());
        else if (key == "Backspace")
            Erase(Before(text_, place_), place_);
        else
            Erase(place_, After(text_, place_));
    } else if (key == "Left") {
        place_ = all_ ? 0 : Before(text_, place_);
    } else if (key == "Right") {
        place_ = all_ ? text_.size() : After(text_, place_);
    } else if (key == "Home") {
        place_ = 0;
    } else if (key == "End") {
        place_ = text_.size();
    } else {
        return;
    }
    all_ = false;
    blink_ = 0;
    Show();
    if (text_ != before && onChange) onChange(text_);
}

// What the label gets: dots for secrets, and "<" so that it is no markup.
std::string InputField::Shown(const std::string& text) const {
    std::string shown;
    if (secret) {
        for (int i = CountLetters(text); i > 0; --i) shown += "•";
        return shown;
    }
    for (char c : text) shown += c == '<' ? std::string("<<b></b>") : std::string(1, c);
    return shown;
}

float InputField::WidthBefore(size_t place) const {
    const std::string whole = label->text();
    label->SetText(Shown((text_.substr(0, place_) + composing_ + text_.substr(place_)).substr(0, place)));
    const float width = place == 0 ? 0 : label->PreferredWidth();
    label->SetText(whole);
    return width;
}

void InputField::Show() {
    if (hint) hint->SetActive(text_.empty() && composing_.empty());
    if (cursor) cursor->SetActive(focused_ && !all_);
    if (selection) selection->SetActive(focused_ && all_);
    if (!label) return;
    const std::string whole = text_.substr(0, place_) + composing_ + text_.substr(place_);
    label->wrap = false;
    label->SetText(Shown(whole));

    // A text that is too long for the field moves so that the cursor stays in sight.
    Object& area = label->object();
    const float at = WidthBefore(place_ + composing_.size()), room = area.size().x;
    const float shift = !focused_ ? 0 : std::clamp(shift_, std::max(0.f, at - room), at);
    area.SetAnchoredPosition(area.anchoredPosition() + Vec2{shift_ - shift, 0});
    shift_ = shift;
    const float left = area.rect().x;
    if (cursor) {
        cursor->SetAnchors({0, 0.5f}, {0, 0.5f});
        cursor->SetAnchoredPosition({at, 0});
    }
    if (selection) {
        const float width = WidthBefore(whole.size());
        selection->SetSize({width, selection->size().y});
        selection->SetLocalPosition({left + width * selection->pivot().x, selection->localPosition().y});
    }
}

}  // namespace engine
