#pragma once
#include <functional>
#include <memory>
#include <string>
#include <utility>

#include "engine/scene/Component.h"
#include "engine/scene/Object.h"
#include "game/rules/Fwd.h"

namespace duskvale {

class SceneBaseCard;

// A speech bubble with an arrow to who speaks. One is shared by CardTalk, whose next text replaces the last; those of
// CardTalkNew stand side by side. There is no queue.
class TalkBox : public engine::Component {
  public:
    // Texts are language keys, or are shown as they are. `closeFrames`: 0 as long as it takes to read, below 0 until it
    // is closed.
    static void CardTalk(const SceneBaseCard& view, const std::string& text, int closeFrames = 0,
                         engine::Vec2 offset = {});
    static void CardTalk(engine::Vec2 at, const std::string& text, int closeFrames = 0, bool isCenter = false,
                         engine::Vec2 offset = {});
    static void CardTalkNew(const SceneBaseCard& view, const std::string& text, int closeFrames = 0);
    static void CardTalkNew(engine::Vec2 at, const std::string& text, int closeFrames = 0);
    // Beside a control of this height, on the side that has room. On it when it fills the screen.
    static void PointAt(engine::Vec2 middle, float halfHeight, const std::string& text, int closeFrames,
                        engine::Vec2 offset);
    static void CallTall(engine::Vec2 at, const std::string& text) { CardTalk(at, text); }
    // The bubble of the last CardTalk. Its arrow may be changed until the next one.
    static TalkBox* Shared() { return instance.Get(); }
    // 1: up, all else: down.
    void SetArrowDirection(int dir);
    void SetArrowOffsetPosi(int x, int y);
    // Until the next text: it goes as soon as it is no longer true.
    void ShowWhile(std::function<bool()> isTrue) { _isTrue = std::move(isTrue); }
    // The shared one.
    static void Close();
    static void CloseAll();

    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    static TalkBox* Take(bool shared);
    void Open(const std::string& text, int closeFrames);
    // Below the speaker with the arrow up, or above it. Never beyond the edges of the screen.
    void Place(engine::Vec2 speaker, bool below, float distance, engine::Vec2 offset);
    // Beside that card, and from now on wherever it goes.
    void PlaceAt(const SceneBaseCard& view, engine::Vec2 offset);
    bool CoversAnother() const;
    void FollowSpeaker();
    void Finish();

    static inline engine::Ref<TalkBox> instance;
    int _hideLeft = 0;
    std::function<bool()> _isTrue;
    // The card that speaks, if it is one, and where the bubble has found it.
    std::weak_ptr<BaseData> _speaker;
    Cell _cell;
    engine::Vec2 _offset;
};

}  // namespace duskvale
