/*
 * Takes the place of the picture and lets effects last a random number of frames. While it lives
 * it is what Board() uses; each effect goes through Some, which notes its last frame and hands
 * back a CountDown, and Frame counts down those that are due. Its owner has to keep calling Frame,
 * or whoever waits for such a count waits on.
 */
#pragma once
#include <algorithm>
#include <vector>

#include "game/framework/base/TinyMT32Random.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"

namespace duskvale {

// A board whose effects take their time, each as long as it likes: what a picture does to the rules, without one.
class SlowBoard : public Picture {
  public:
    // The seed fixes how long effects take, so a failure can be repeated.
    explicit SlowBoard(std::uint32_t seed) : random(seed) { Board().Use(this); }
    // Board() would otherwise keep a pointer to a destroyed object.
    ~SlowBoard() override { Board().Use(nullptr); }

    void Frame() {
        ++now;
        // Those due are copied out and erased before the first Next, because what it sets off may
        // begin new effects or clear the board, and both change running.
        std::vector<Running> due;
        for (const Running& each : running)
            if (each.end <= now) due.push_back(each);
        std::erase_if(running, [this](const Running& each) { return each.end <= now; });
        for (const Running& each : due) each.token.Next();
    }

    CountDown Wait(float) override { return Some(); }
    CountDown PlayBossExit(const MonsterPtr&) override { return Some(); }
    CountDown PlayEffect(CardEffectName, const Spot&, float) override { return Some(); }
    CountDown PlayMissile(Missile, const Spot&, const Spot&) override { return Some(); }
    CountDown PlayHammer(const Spot&) override { return Some(); }
    CountDown PlayLunge(const ViewPtr&, const ViewPtr&, float) override { return Some(); }
    CountDown PlayBurst(Burst, const Spot&, engine::Color) override { return Some(); }
    CountDown PlayCoins(int, const Spot&, const Spot&) override { return Some(); }
    CountDown PlayMirror(const RoleCard&, float) override { return Some(); }
    CountDown PlayParticle(const char*, const Spot&, float, int) override { return Some(); }
    CountDown PlayTail(const char*, const Spot&, const Spot&, float) override { return Some(); }
    CountDown PlayParticles(const PlayParticlesCfg&, const ViewPtr&, const ViewPtr&) override { return Some(); }

  protected:
    CountDown DrawShow(const ViewPtr&, CardDisplayType type, float) override { return Some(type); }
    CountDown DrawHide(const ViewPtr&, CardDisplayType type, float) override { return Some(type); }
    CountDown DrawMove(const ViewPtr&, Cell, float, MoveEase) override { return Some(); }
    CountDown DrawSlideIn(const ViewPtr&, Cell) override { return Some(); }
    CountDown DrawReplace(const ViewPtr&, const CardPtr&, engine::Color, bool) override { return Some(); }
    CountDown DrawBurning(const ViewPtr&, float, engine::Color) override { return Some(); }
    // Effects still under way are forgotten, and their counts do not go down any more.
    void DrawCleared() override { running.clear(); }

  private:
    struct Running {
        int end;
        CountDown token;
    };
    CountDown Some(CardDisplayType type = CardDisplayType::Fade) {
        constexpr int most = 6;
        // Gives 0 to 5 frames, where 0 means no wait at all. Begun at frame 10 with 3, an effect
        // ends in the call of Frame that brings now to 13. The number is drawn before the type is
        // looked at, so None uses one up, too.
        const int frames = random.Next(most);
        if (frames == 0 || type == CardDisplayType::None) return {};
        running.push_back({now + frames, CountDown::Start(1)});
        // The caller gets a copy that has to share its count with the one kept here, or Next would
        // not reach him.
        return running.back().token;
    }

    TinyMT32Random random;
    std::vector<Running> running;
    int now = 0;
};

}  // namespace duskvale
