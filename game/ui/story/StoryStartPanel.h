#pragma once
#include "game/framework/window/Window.h"

namespace engine {
class Animator;
}

namespace duskvale {

// The window of the opening story, which itself is a template of its own.
class StoryStartPanel : public Window {
  public:
    static inline const UICfg info{
        .name = "StoryStartPanel", .path = "StoryStartPanel", .resConfigs = Atlases({"cg_start_atlas"})};

    void OnOpen() override;
    void OnClosed() override;

  private:
    engine::Ref<engine::Object> story;
};

// Plays the story step by step; a tap hurries the running one. The animator beside it tells by its events
// ("StepCompleted", "StoryStartCompleted", "PlaySound") how far it is. "StoryFirstPartCompleted" says that no more of
// it is told yet, and leads back to the lobby.
class StoryController : public engine::Component {
  public:
    void Describe(engine::Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    bool WantsFrames() const override { return true; }
    void OnLateFrame(float seconds) override;

  private:
    void Next();
    void ChangeState(bool flag);
    void StepCompleted(int n);
    void StoryStartCompleted();
    void StoryFirstPartCompleted();

    int step = -1;
    int maxStep = 0;                       // the last one
    bool startShowContinue = false;        // begins with a tap
    bool canStep = false;                  // a tap starts the next step
    engine::Animator* animator = nullptr;  // on the same object
};

// Beside the hint that a tap leads on: the portrait of the one whom the story is about. The hint's animation sets it.
class ContinueBtn : public engine::Component {
  public:
    void OnCreate() override;

  private:
    void SetAvatar();
};

}  // namespace duskvale
