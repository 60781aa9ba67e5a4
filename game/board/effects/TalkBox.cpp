#include "game/board/effects/TalkBox.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/Engine.h"
#include "engine/draw/Text.h"
#include "engine/scene/PartOf.h"
#include "engine/tween/Tween.h"
#include "game/board/BoardPicture.h"
#include "game/board/SceneBaseCard.h"
#include "game/board/describe/CardDescribeWindow.h"
#include "game/board/effects/EffectLayers.h"
#include "game/data/LangTools.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/UIM.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/BaseData.h"

namespace duskvale {

using engine::Object;
using engine::Vec2;

namespace {

constexpr const char* talkBox = "talkBox";
constexpr int talkLayer = 5;
constexpr float widest = 380;
// From the middle of a card to its edge.
constexpr float cardHalf = 100;

int FramesFor(const std::string& text) {
    const auto letters = std::count_if(text.begin(), text.end(), [](char c) { return (c & 0xC0) != 0x80; });
    return static_cast<int>(letters) * 10 + 30;
}

}  // namespace

TalkBox* TalkBox::Take(bool shared) {
    if (shared && instance) return instance.Get();
    Object* box = TakeEffect(talkBox, talkLayer, {});
    if (!box) return nullptr;
    TalkBox& made = box->GetOrAdd<TalkBox>();
    if (shared) instance = made;
    return &made;
}

void TalkBox::Open(const std::string& text, int closeFrames) {
    _isTrue = nullptr;
    _speaker.reset();
    _hideLeft = closeFrames == 0 ? FramesFor(text) : closeFrames < 0 ? std::numeric_limits<int>::max() : closeFrames;
    engine::Text& shown = engine::PartOf<engine::Text>(object(), "text");
    shown.SetText(LangTools::GetLocalString(text));
    // Lines of like length, so that none ends with a single letter below it.
    const float all = shown.PreferredWidth() + 2, lines = std::ceil(all / widest);
    const float width = lines > 1 ? std::min(widest, all / lines + 1.5f * shown.size) : all;
    const float height = shown.PreferredHeight(width);
    shown.object().SetSize({width, height});
    object().SetSize({width + 48, height + 34});
    object().SetActive(true);
    object().SetAlpha(1);
    Tweens().Stop(object());
    object().SetScale(0.3f);
    Tweens().Scale(object(), 1, 0.3f).SetEase(engine::Ease::OutBack);
}

void TalkBox::Place(Vec2 speaker, bool below, float distance, Vec2 offset) {
    const Vec2 half = object().size() / 2;
    constexpr float arrowHeight = 18, margin = 12;
    const float side = below ? -1.0f : 1.0f;
    const float most = engine::Engine::Get().canvas().x / 2 - half.x - margin;
    Vec2 middle = speaker + Vec2{0, side * (distance + half.y + arrowHeight)} + offset;
    middle.x = std::clamp(middle.x, -most, most);
    object().SetWorldPosition(middle);
    Object& arrow = engine::PartOf(object(), "arrow");
    const float reach = half.x - 30;
    arrow.SetLocalPosition({std::clamp(speaker.x - middle.x, -reach, reach), -side * (half.y + arrowHeight / 2 - 3)});
    arrow.SetRotation(below ? 180 : 0);
}

void TalkBox::PlaceAt(const SceneBaseCard& view, Vec2 offset) {
    _speaker = view.c;
    _cell = view.c ? view.c->Pos() : view.gridPos;
    _offset = offset;
    const bool isAtTop = _cell.row == 0;
    Place(view.CellPos(), isAtTop, cardHalf, offset);
    // Two neighbours speak at once.
    if (CoversAnother()) Place(view.CellPos(), !isAtTop, cardHalf, offset);
}

bool TalkBox::CoversAnother() const {
    const std::vector<TalkBox*> boxes = EffectLayer(talkLayer).GetAllBelow<TalkBox>(false);
    return std::any_of(boxes.begin(), boxes.end(), [this](const TalkBox* other) {
        const Vec2 way = other->object().worldPosition() - object().worldPosition();
        const Vec2 room = (other->object().size() + object().size()) / 2;
        return other != this && std::abs(way.x) < room.x && std::abs(way.y) < room.y;
    });
}

void TalkBox::FollowSpeaker() {
    const CardPtr speaker = _speaker.lock();
    if (!speaker || speaker->Pos() == _cell) return;
    const SceneBaseCard* view = BoardPicture::Of(Board().GetCardView(speaker));
    if (view && view->c == speaker) PlaceAt(*view, _offset);
}

void TalkBox::SetArrowDirection(int dir) {
    engine::PartOf(object(), "arrow").SetRotation(dir == 1 ? 180 : 0);
}

void TalkBox::SetArrowOffsetPosi(int x, int y) {
    Object& arrow = engine::PartOf(object(), "arrow");
    arrow.SetLocalPosition(arrow.localPosition() + Vec2{static_cast<float>(x), static_cast<float>(y)});
}

void TalkBox::CardTalk(const SceneBaseCard& view, const std::string& text, int closeFrames, Vec2 offset) {
    TalkBox* box = Take(true);
    if (!box) return;
    box->Open(text, closeFrames);
    box->PlaceAt(view, offset);
}

void TalkBox::CardTalk(Vec2 at, const std::string& text, int closeFrames, bool isCenter, Vec2 offset) {
    TalkBox* box = Take(true);
    if (!box) return;
    box->Open(text, closeFrames);
    // Beside its middle the bubble leaves the place itself free.
    const Vec2 aside = isCenter ? Vec2{} : Vec2{-box->object().size().x / 4, 0};
    box->Place(at, false, 0, offset + aside);
}

void TalkBox::PointAt(Vec2 middle, float halfHeight, const std::string& text, int closeFrames, Vec2 offset) {
    TalkBox* box = Take(true);
    if (!box) return;
    box->Open(text, closeFrames);
    constexpr float margin = 40;
    const float needed = halfHeight + box->object().size().y + margin;
    const float most = engine::Engine::Get().canvas().y / 2;
    const bool hasRoomAbove = middle.y + needed < most;
    const bool hasRoomBelow = middle.y - needed > -most;
    box->Place(middle, !hasRoomAbove && hasRoomBelow, hasRoomAbove || hasRoomBelow ? halfHeight : 0, offset);
}

void TalkBox::CardTalkNew(const SceneBaseCard& view, const std::string& text, int closeFrames) {
    // It would cover its own last words.
    for (TalkBox* box : EffectLayer(talkLayer).GetAllBelow<TalkBox>()) {
        if (view.c && box->_speaker.lock() == view.c) box->Finish();
    }
    TalkBox* box = Take(false);
    if (!box) return;
    box->Open(text, closeFrames);
    box->PlaceAt(view, {});
}

void TalkBox::CardTalkNew(Vec2 at, const std::string& text, int closeFrames) {
    TalkBox* box = Take(false);
    if (!box) return;
    box->Open(text, closeFrames);
    box->Place(at, false, 0, {});
}

void TalkBox::Close() {
    if (instance) instance->object().SetActive(false);
}

void TalkBox::CloseAll() {
    for (TalkBox* box : EffectLayer(talkLayer).GetAllBelow<TalkBox>()) box->Finish();
}

void TalkBox::OnFrame(float) {
    constexpr int fadeFrames = 10;
    FollowSpeaker();
    // It waits while a card's details are read, and doesn't cover them.
    if (UIM::IsShow<CardDescribeWindow>()) return object().SetAlpha(0);
    if (_isTrue && !_isTrue()) _hideLeft = std::min(_hideLeft, fadeFrames);
    object().SetAlpha(static_cast<float>(std::clamp(--_hideLeft, 0, fadeFrames)) / fadeFrames);
    if (_hideLeft <= 0) Finish();
}

void TalkBox::Finish() {
    if (instance == this)
        object().SetActive(false);
    else
        Return(talkBox, object());
}

}  // namespace duskvale
