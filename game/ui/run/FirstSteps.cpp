#include "game/ui/run/FirstSteps.h"

#include <algorithm>
#include <cmath>

#include "engine/Engine.h"
#include "engine/assets/Fields.h"
#include "engine/input/Input.h"
#include "game/board/BoardPicture.h"
#include "game/board/SceneBaseCard.h"
#include "game/data/LangTools.h"
#include "game/data/stores/ChapterData.h"
#include "game/framework/base/EM.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/Board.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/TurnFlow.h"

namespace duskvale {
namespace {

// Where the first drag could lead: rather to something good than into a fight.
CardPtr FirstTarget(const RoleCard& me) {
    CardPtr best;
    for (MoveDir dir : {MoveDir::Right, MoveDir::Up, MoveDir::Left, MoveDir::Down}) {
        const CardPtr card = BaseMapData::Instance->CheckMove(me, dir);
        if (card && (!best || (best->IsMonster() && !card->IsMonster()))) best = card;
    }
    return best;
}

}  // namespace

void FirstSteps::Describe(engine::Fields& fields) {
    fields("box", box)("finger", finger)("text", text);
}

void FirstSteps::OnCreate() {
    EM::Add<AttackCompleted>(this, [this] { hasStruck = true; });
}

void FirstSteps::Begin() {
    const BaseMapData& run = *BaseMapData::Instance;
    constexpr int chapter = 1, node = 1;
    isNewcomer = BaseMapData::InChapter() && run.chapterId == chapter && run.nodeNo == node &&
                 !ChapterData::Instance->ChapterNodeLockState(chapter, node + 1, LevelDifficultyMode::Normal);
    hasStruck = false;
    dragTime = 0;
}

void FirstSteps::OnDisable() {
    isNewcomer = false;
    Say(nullptr);
    finger->SetActive(false);
}

const char* FirstSteps::Advice(const RoleCard& me) const {
    const int steps = BaseMapData::Instance->stepCount;
    constexpr int numbersUntil = 3, limitUntil = 7;
    if (!me.handCards.empty()) return nullptr;  // they lie there
    if (steps == 0) return "guide.drag";
    if (me.NowWeapon && !hasStruck) return "guide.attack";
    if (me.StepLeft() < 0) return "guide.boss";
    if (steps < numbersUntil) return "guide.numbers";
    return steps < limitUntil ? "guide.limit" : nullptr;
}

void FirstSteps::OnFrame(float seconds) {
    if (!isNewcomer || !RoleCard::Me) return;
    const bool isPlaying = BaseMapData::Instance->gameStatus == GameStatus::Normal;
    const char* advice = isPlaying ? Advice(*RoleCard::Me) : nullptr;
    if (advice != said) Say(advice);
    ShowDrag(*RoleCard::Me, seconds);
}

void FirstSteps::Say(const char* key) {
    constexpr float appear = 0.3f;
    said = key;
    Tweens().Stop(*box);
    if (!key) return box->SetAlpha(0);
    text->SetText(LangTools::GetLocalString(key));
    box->SetAlpha(0);
    Tweens().Fade(*box, 1, appear);
}

void FirstSteps::ShowDrag(const RoleCard& me, float seconds) {
    const bool isWaiting = BaseMapData::Instance->stepCount == 0 && TurnFlow::CanOperate();
    const CardPtr target = isWaiting && !engine::Engine::Get().input().held() ? FirstTarget(me) : nullptr;
    finger->SetActive(target != nullptr);
    if (!target) {
        dragTime = 0;
        return;
    }
    constexpr float press = 0.35f, drag = 0.8f, release = 0.35f, pause = 0.5f;
    dragTime = std::fmod(dragTime + seconds, press + drag + release + pause);
    const engine::Vec2 from = BoardPicture::Of(Board().GetRoleCardView(RoleCard::Me))->WorldPos();
    const engine::Vec2 to = BoardPicture::Of(Board().GetCellView(target->Pos()))->WorldPos();
    const float way = Apply(engine::Ease::InOutCubic, std::clamp((dragTime - press) / drag, 0.0f, 1.0f));
    const float shown = std::min(dragTime / press, (press + drag + release - dragTime) / release);
    finger->SetWorldPosition(from + (to - from) * way);
    finger->SetAlpha(std::clamp(shown, 0.0f, 1.0f));
    finger->SetScale(dragTime < press ? 1.3f - 0.3f * dragTime / press : 1);
}

}  // namespace duskvale
