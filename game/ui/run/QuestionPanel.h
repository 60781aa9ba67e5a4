#pragma once
#include <optional>

#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "game/framework/sound/SoundManager.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/Window.h"
#include "game/rules/run/Quiz.h"

namespace duskvale {

// A statement that the player calls right or wrong, against the clock. The turn waits until it is closed.
class QuestionPanel : public Window {
  public:
    static inline const UICfg info{.name = "QuestionPanel",
                                   .path = "questionPanel",
                                   .layer = 1,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale,
                                   .resConfigs = Atlases({"question_atlas"})};

    // Ends with all that comes of the answer.
    static CountDown Open(const NormalCardPtr& card, const CardPtr& user);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnClosed() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    // One of the two answers.
    struct Choice {
        engine::Ref<UIButton> button;
        engine::Ref<engine::Object> iconCorrect, iconWrong, effect;
    };

    void Ask(const NormalCardPtr& card, const CardPtr& user);
    void Answer(std::optional<bool> answer);
    void ShowTimeout();
    void ShowResult(Choice& pressed, bool isCorrect);
    void ShowCombo(bool isNew);
    void StopClock();

    Choice correct, wrong;
    engine::Ref<engine::Text> textQuestion, textDescription, questionValueText, comboVal;
    engine::Ref<engine::Object> sliderTimeout, comboBox, comboEffect;
    engine::Ref<engine::Image> imageTimeout;
    engine::Ref<UIButton> closeButton;

    std::optional<Quiz> quiz;
    CountDown _nowCountDown;
    // Frames left to answer.
    int tick = 0;
    bool answered = false;
    SoundNode soundTime;
    // From the answer until the window closes.
    Lifetime closing;
};

}  // namespace duskvale
