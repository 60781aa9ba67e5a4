#include "game/ui/run/QuestionPanel.h"

#include <string>
#include <utility>

#include "engine/assets/Fields.h"
#include "game/framework/time/FM.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/UIM.h"
#include "game/rules/run/BaseMapData.h"

namespace duskvale {

using engine::Ease;

CountDown QuestionPanel::Open(const NormalCardPtr& card, const CardPtr& user) {
    const CountDown answered = CountDown::Start(1);
    UIM::Open<QuestionPanel>([=](QuestionPanel& panel) {
        panel._nowCountDown = answered;
        panel.Ask(card, user);
    });
    return answered;
}

void QuestionPanel::Describe(engine::Fields& fields) {
    fields("buttonCorrect", correct.button)("buttonWrong", wrong.button);
    fields("buttonCorrectIconCorrect", correct.iconCorrect)("buttonCorrectIconWrong", correct.iconWrong);
    fields("buttonWrongIconCorrect", wrong.iconCorrect)("buttonWrongIconWrong", wrong.iconWrong);
    fields("buttonCorrectEffect", correct.effect)("buttonWrongEffect", wrong.effect);
    fields("textQuestion", textQuestion)("textDescription", textDescription)("questionValueText", questionValueText);
    fields("sliderTimeout", sliderTimeout)("imageTimeout", imageTimeout)("closeButton", closeButton);
    fields("comboBox", comboBox)("comboVal", comboVal)("comboEffect", comboEffect);
}

void QuestionPanel::OnCreated() {
    correct.button->SetClick([this] { Answer(true); });
    wrong.button->SetClick([this] { Answer(false); });
    CloseWith(*closeButton, *this);
}

void QuestionPanel::OnOpen() {
    answered = false;
    tick = Quiz::TimeLimit();
    SetBar(*sliderTimeout, 1);
    for (Choice* choice : {&correct, &wrong}) {
        choice->button->Disable(false);
        for (const auto& part : {choice->iconCorrect, choice->iconWrong, choice->effect}) part->SetActive(false);
    }
    textDescription->object().SetActive(false);
    imageTimeout->object().SetActive(false);
    closeButton->object().SetActive(false);
    ShowCombo(false);
    if (SoundManager::Instance) soundTime = SoundManager::Instance->PlayEffect(SoundConfig::Effect::timeTick, true);
}

void QuestionPanel::Ask(const NormalCardPtr& card, const CardPtr& user) {
    quiz.emplace(card, user);
    const Question& question = quiz->question();
    textQuestion->SetText(question.content);
    textDescription->SetText(question.description);
    questionValueText->SetText(std::to_string(question.point));
}

void QuestionPanel::OnFrame(float) {
    if (!isOpen || answered || !quiz) return;
    if (tick <= 0) return Answer(std::nullopt);
    --tick;
    SetBar(*sliderTimeout, static_cast<float>(tick) / static_cast<float>(Quiz::TimeLimit()));
}

void QuestionPanel::Answer(std::optional<bool> answer) {
    if (answered || !quiz) return;
    answered = true;
    correct.button->Disable(true);
    wrong.button->Disable(true);
    StopClock();
    const bool isCorrect = quiz->Answer(answer);
    closeButton->object().SetActive(true);
    if (answer)
        ShowResult(*answer ? correct : wrong, isCorrect);
    else
        ShowTimeout();
    // A wrong answer is explained, which takes time to read.
    const int readMs = answer && !isCorrect ? 3000 : 1000;
    closing.Renew();
    FM::Delay(readMs, {closing, [this] { UIM::Close(*this); }});
}

void QuestionPanel::ShowTimeout() {
    constexpr engine::Color colorAlpha{1, 1, 1, 0}, colorWhite{0.6862745f, 0.09411765f, 0.23529412f, 1};
    constexpr float seconds = 0.5f;
    engine::Object& stamp = imageTimeout->object();
    stamp.SetActive(true);
    stamp.SetScale(1.5f);
    imageTimeout->color = colorAlpha;
    Tweens().Tint(*imageTimeout, colorWhite, seconds).SetEase(Ease::OutCubic);
    Tweens().Scale(stamp, 1, seconds).SetEase(Ease::OutBack);
    PlaySound(SoundConfig::Effect::timeout);
}

void QuestionPanel::ShowResult(Choice& pressed, bool isCorrect) {
    engine::Object& mark = isCorrect ? *pressed.iconCorrect : *pressed.iconWrong;
    mark.SetActive(true);
    mark.SetScale(0);
    Tweens().Scale(mark, 1, 0.5f).SetEase(Ease::OutBack);
    pressed.effect->SetActive(isCorrect);
    textDescription->object().SetActive(!isCorrect);
    PlaySound(isCorrect ? SoundConfig::Effect::correct : SoundConfig::Effect::wrong);
    if (isCorrect) PlaySound(SoundConfig::Effect::explosive3);
    ShowCombo(isCorrect);
}

void QuestionPanel::ShowCombo(bool isNew) {
    const int combo = Quiz::Combo();
    comboBox->SetActive(combo > 1);
    comboEffect->SetActive(isNew && combo > 1);
    comboVal->SetText(std::to_string(combo));
    if (!comboEffect->activeSelf()) return;
    constexpr float size = 0.5f;
    comboVal->object().SetScale(0);
    Tweens().Scale(comboVal->object(), size, 0.35f).SetEase(Ease::OutBack);
}

void QuestionPanel::StopClock() {
    if (AudioNode* clock = std::exchange(soundTime, {}).Get()) clock->Stop(false, 0);
}

void QuestionPanel::OnClosed() {
    closing.Renew();
    StopClock();
    const std::optional<Quiz> asked = std::exchange(quiz, {});
    const CountDown token = std::exchange(_nowCountDown, {});
    // Not when the run was left in the middle of the question.
    if (asked && answered && BaseMapData::isGaming) asked->End().End([token] { token.Next(); });
}

}  // namespace duskvale
