#include "game/board/effects/Ending.h"

#include <memory>

#include "engine/Engine.h"
#include "engine/scene/Scene.h"
#include "game/framework/time/FM.h"
#include "game/framework/widget/Shortcuts.h"

namespace duskvale {
namespace {

struct End {
    CountDown token = CountDown::Start(1);
    std::function<void()> then;
    bool ended = false;
    // Goes with the game.
    engine::Ref<engine::Object> root = engine::Engine::Get().scene().root();

    void Run() {
        ended = true;
        if (then) then();
        token.Next();
    }
    ~End() {
        if (ended || !root) return;
        FM::Nextframe([token = token, then = std::move(then)] {
            if (then) then();
            token.Next();
        });
    }
};

}  // namespace

CountDown Ending(engine::Tween tween, std::function<void()> then) {
    auto end = std::make_shared<End>();
    end->then = std::move(then);
    const CountDown token = end->token;
    tween.OnEnd([end = std::move(end)] { end->Run(); });
    return token;
}

CountDown After(engine::Object& object, float seconds, std::function<void()> then) {
    return Ending(Tweens().Wait(object, seconds), std::move(then));
}

}  // namespace duskvale
