#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Mask.h"
#include "engine/scene/Component.h"
#include "engine/scene/Object.h"
#include "game/framework/sound/SoundManager.h"

namespace duskvale {

// The time that is left of a turn in a match: the bar stays full until the last seconds, then burns away with a hurry.
// It only shows the time; the server ends the turn.
class TimeProBar : public engine::Component {
  public:
    // Whose turn it is: the player's or the opponent's.
    void SetType(bool isMine);
    void StartTime(float milliseconds);
    void StopTime() { EndTime(false); }
    // That part of the bar, from 0 to 1, standing still.
    void SetPro(float part);
    bool IsCounting() const { return playing; }
    // That are left, to the nearest.
    int Seconds() const;

    void Describe(engine::Fields& fields) override;
    void OnDisable() override { StopMusic(); }
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    long long Left() const;
    void StartMusic();
    void StopMusic();
    void EndTime(bool isEnd);
    void SetSpent(float units);

    engine::Ref<engine::Mask> mask2D;
    engine::Ref<engine::Image> barImage;
    engine::Ref<engine::Object> effect;
    SoundNode timeout1, timeout2;
    bool playing = false, musicPlaying = false;
    // By the clock, since a game in the background may get no frames. Monotonic milliseconds.
    long long end = 0;
};

}  // namespace duskvale
