#include "game/ui/guide/GuideManager.h"

#include <algorithm>
#include <map>
#include <utility>

#include "game/board/SceneCardManager.h"
#include "game/board/SceneMap.h"
#include "game/board/effects/TalkBox.h"
#include "game/data/GuideTargets.h"
#include "game/data/TutorialCues.h"
#include "game/data/config/CfgManager.h"
#include "game/data/config/Cfgm.h"
#include "game/data/config/FromBundle.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
#include "game/framework/window/Confirm.h"
#include "game/framework/window/UIM.h"
#include "game/framework/window/UIWait.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/BaseMapData.h"
#include "game/ui/guide/GuideAnchors.h"
#include "game/ui/guide/GuideConditions.h"
#include "game/ui/guide/GuidePanel.h"
#include "game/ui/guide/MoveGuide.h"
#include "game/ui/lobby/LobbyWindow.h"
#include "game/ui/run/GameWindow.h"
#include "game/ui/run/RewardPanel.h"

namespace duskvale {
namespace {

using Guide = std::shared_ptr<GuideManager>;

struct State {
    bool isLoggedIn = false;
    std::uint64_t guideState = 0;
    std::map<std::string, Guide> gms;
    // Those that show something; the last one is seen.
    std::vector<Guide> stage;
};
PerPlayer<State> state;

FromBundle<OrderedMap<int, GuideCfg>> lessons("guide");

// What the numbers of steps mean. All others talk, point at something, or show a move.
enum StepType { Wait = 0, Function = 3, Pass = 4 };

std::uint64_t BitOf(const std::string& key) {
    const GuideCfg* lesson = GuideManager::Lesson(key);
    return lesson ? std::uint64_t(1) << ((lesson->id - 1) & 63) : 0;
}

// What the bosses are called in the names of their talks, and the numbers by which those point at them.
struct Speaker {
    int bossId;
    int target;
    const char* name;
};
constexpr Speaker speakers[] = {
    {25, 21, "yezhuren"},        {26, 26, "ziruanni"},    {27, 22, "shouren"},      {28, 25, "linghunjixie"},
    {29, 23, "alamasu"},         {30, 24, "zuzhounvwu"},  {35, 29, "dundunwang"},   {41, 30, "huojingling"},
    {45, 31, "lanyanlingzhu"},   {51, 32, "beitazhizhe"}, {58, 28, "beitagongzhu"}, {63, 27, "beitanvwang"},
    {64, 33, "nvwanghuanxiang"}, {96, 30, "huojingling"},
};

}  // namespace

// ---- Lessons -------------------------------------------------------------------------------------------------------

void GuideManager::Reset(std::uint64_t completed) {
    state->guideState |= completed;
    // A login that was only renewed lets everything go on, but for what the player has learned elsewhere.
    if (std::exchange(state->isLoggedIn, true)) {
        std::erase_if(state->gms,
                      [](const auto& guide) { return !guide.second->IsRepeated() && IsComplete(guide.first); });
        return;
    }
    for (const auto& [id, lesson] : lessons.Get()) Create(lesson.guideKey, lesson.Vos());
}

const GuideCfg* GuideManager::Lesson(const std::string& key) {
    for (const auto& [id, lesson] : lessons.Get())
        if (lesson.guideKey == key) return &lesson;
    return nullptr;
}

bool GuideManager::IsComplete(const std::string& key) {
    return (state->guideState & BitOf(key)) != 0;
}

void GuideManager::SetComplete(const std::string& key) {
    const std::uint64_t bit = BitOf(key);
    if ((state->guideState & bit) == bit) return;
    state->guideState |= bit;
    SendEventLogic::Ask(Requests::GuideComplete{static_cast<std::int64_t>(state->guideState)});
}

Guide GuideManager::Create(const std::string& name, std::vector<GuideVo> steps, const MonsterPtr& owner,
                           const CountDown& ended) {
    if (steps.empty()) return nullptr;
    const bool isRepeated = steps.front().notSave || steps.back().notSave;
    if (!isRepeated && IsComplete(name)) return nullptr;
    const auto guide = std::make_shared<GuideManager>(name, std::move(steps), owner, ended);
    state->gms[name] = guide;
    guide->Refresh();
    return guide;
}

GuideManager::GuideManager(std::string name, std::vector<GuideVo> steps, MonsterPtr owner, CountDown ended)
    : name(std::move(name)), cfgs(std::move(steps)), owner(std::move(owner)), cd(std::move(ended)) {}

// ---- Bosses --------------------------------------------------------------------------------------------------------

CountDown GuideManager::InBoss(const MonsterPtr& boss) {
    return Talk(boss, "1", "_guide_1");
}

CountDown GuideManager::OutBoss(const MonsterPtr& boss) {
    return Talk(boss, "2", "_guide_2");
}

CountDown GuideManager::Talk(const MonsterPtr& boss, const char* ordinary, const char* tutorial) {
    const auto* speaker = std::find_if(std::begin(speakers), std::end(speakers),
                                       [&boss](const Speaker& each) { return each.bossId == boss->Id(); });
    if (speaker == std::end(speakers) || !SceneMap::Cards()) return {};
    const std::string talk = speaker->name + std::string(Run().chapterId < 0 ? tutorial : ordinary);
    const std::vector<GuideVo>* steps = Cfgm::GetGuideCfg(talk);
    if (!steps || steps->empty()) return {};
    GuideAnchors::SetTarget(speaker->target, SceneMap::Cards()->GetBossViewForce(boss));
    const CountDown ended = CountDown::Start(1);
    Create(talk, *steps, boss, ended);
    return ended;
}

// ---- From step to step ---------------------------------------------------------------------------------------------

void GuideManager::Refresh() {
    step.Renew();
    isBeginning = false;
    vo = cfgs[curStep];
    if (vo.isContinue != 0) {
        displayContinue = vo.isContinue == 1;
        funCode = displayContinue ? vo.fun : 0;
    }
    if (auto* window = UIM::Get<GameWindow>(); window && vo.canTouch != 0) {
        forbidsTouch = vo.canTouch != 1;
        window->SetCanTouch(!forbidsTouch);
    }
    if (!vo.startEvent.empty()) EM::Send(vo.startEvent);
    if (vo.saveStep) SendEventLogic::Ask(Requests::GuideStepComplete{name, static_cast<int>(curStep)});
    if (!vo.callFunName.empty() && owner) owner->GuideCall(vo.callFunName, vo);
    if (BaseMapData::isGaming && vo.rewardCard.size() > 0) {
        for (const int id : vo.rewardCard)
            Board().AddHandCard(RoleCard::Me, CardFactory::CreateCard(id), Spot::Middle());
    }
    Start();
}

void GuideManager::Start() {
    switch (vo.type) {
        case Wait:
            return ListenTo(vo.evt);
        case Function:
            return vo.fun == 0 ? Next() : CheckFun(vo.fun);
        case Pass:
            return Next();
        default:
            if (!vo.evt.empty()) ListenTo(vo.evt);
            Enter();
    }
}

void GuideManager::ListenTo(const std::string& event) {
    const auto heard = [this, event] {
        if (!IsReady(vo)) return;
        if (curStep > 0 || vo.type != 0) return Next();
        if (std::exchange(isBeginning, true)) return;
        // The lobby is also told of when a window over it has closed, and another may have come before that. A reward
        // may come over any window.
        Begin(event == TutorialCues::LobbyOpened ? UIM::Get<LobbyWindow>() : UIM::NowWindow(UIM::Get<RewardPanel>()));
    };
    EM::Add(event, EventCallback{step, heard});
}

void GuideManager::Begin(const engine::Ref<Window>& top) {
    constexpr int ms = 400;
    const auto look = [this, top] {
        isBeginning = top && top->isOpen && IsReady(vo);
        if (!isBeginning) return;
        // A window over the board may be what the board waits for.
        const bool isBoardBusy = top.Get() == UIM::Get<GameWindow>() && Board().MoviePlaying();
        // What the game waits for may bring a reward.
        const bool isAnotherOpening = UIWait::IsShow() || UIMWait::IsShow() || UIM::IsMoving();
        // One that moves something into place speaks next.
        const bool isAnotherActing =
            std::ranges::any_of(state->gms, [](const auto& guide) { return guide.second->vo.type == Function; });
        const bool isFree =
            state->stage.empty() && !isAnotherActing && !UIM::IsCovered(top.Get()) && !isAnotherOpening && !isBoardBusy;
        isFree ? Next() : Begin(top);
    };
    FM::Delay(ms, {step, look});
}

void GuideManager::Next() {
    const Guide self = shared_from_this();
    step.Renew();
    Leave();
    if (++curStep >= cfgs.size()) return End();
    const GuideVo left = vo;
    if (left.isComplete) SetComplete(name);
    if (!left.completeEvent.empty()) EM::Send(left.completeEvent);
    Refresh();
}

void GuideManager::End() {
    const Guide self = shared_from_this();
    if (const auto held = state->gms.find(name); held != state->gms.end() && held->second == self)
        state->gms.erase(held);
    if (!IsRepeated()) {
        SetComplete(name);
    } else if (cfgs.back().reset) {
        // In the next frame, or a guide without anything to wait for would never end.
        state->gms[name] = self;
        FM::Nextframe({self, [this] { Restart(); }});
    }
    if (name == FirstLesson) EM::Send("GuideComplete");
    if (!cd.IsFinished()) cd.Next();
}

void GuideManager::Restart() {
    step.Renew();
    Leave();
    curStep = 0;
    Refresh();
}

void GuideManager::LeaveRun() {
    for (const Guide& guide : std::vector(state->stage)) {
        if (!guide->owner) {
            guide->Restart();
            continue;
        }
        // What waits for the boss's word is gone with the run.
        guide->step.Renew();
        guide->Leave();
        state->gms.erase(guide->name);
    }
}

// ---- Skipping ------------------------------------------------------------------------------------------------------

void GuideManager::AskToSkip() {
    Confirm::Open(
        "是否直接跳过新手引导？",
        [guide = weak_from_this()](bool isOk) {
            if (const Guide self = guide.lock(); self && isOk) self->Skip();
        },
        true);
}

void GuideManager::EndLesson() {
    const auto lesson = state->gms.find(FirstLesson);
    if (lesson == state->gms.end()) return SetComplete(FirstLesson);
    const Guide guide = lesson->second;
    guide->curStep = guide->cfgs.size() - 1;
    guide->Next();
}

void GuideManager::AskToSkipLesson() {
    const auto lesson = state->gms.find(FirstLesson);
    if (lesson != state->gms.end()) lesson->second->AskToSkip();
}

void GuideManager::Skip() {
    const Guide self = shared_from_this();
    // It may have ended behind the question.
    if (state->gms.erase(name) == 0) return;
    step.Renew();
    Leave();
    SetComplete(name);
    SendEventLogic::Ask(Requests::GuideStepComplete{name, -static_cast<int>(curStep)});
    if (auto* window = UIM::Get<GameWindow>(); window && forbidsTouch) window->SetCanTouch(true);
    curStep = cfgs.size();
    if (!cd.IsFinished()) cd.Next();
    CheckFun(funCode);
}

// ---- What is shown -------------------------------------------------------------------------------------------------

std::vector<int> GuideManager::StillLit() const {
    std::vector<int> lit;
    for (std::size_t i = curStep; i > 0 && !cfgs[i - 1].resetLayer; --i)
        lit.insert(lit.end(), cfgs[i - 1].focus.begin(), cfgs[i - 1].focus.end());
    return lit;
}

void GuideManager::Enter() {
    if (!state->stage.empty()) state->stage.back()->Hide();
    state->stage.push_back(shared_from_this());
    Show();
}

void GuideManager::Leave() {
    auto& stage = state->stage;
    const auto found = std::find(stage.begin(), stage.end(), shared_from_this());
    if (found == stage.end()) return;
    const bool isSeen = found == stage.end() - 1;
    stage.erase(found);
    if (!isSeen) return;
    Hide();
    if (!stage.empty()) stage.back()->Show();
}

void GuideManager::Show() {
    constexpr int move = 2;
    if (vo.type == move) {
        if (!vo.text.empty()) ShowTalk();
        return MoveGuide::Open(static_cast<MoveDir>(vo.dir == 0 ? -1 : vo.dir));
    }
    // What neither points at anything nor waits for anything goes on with a tap.
    if (!vo.focus.empty() || vo.next != 0 || vo.evt.empty()) GuidePanel::Open(shared_from_this());
    if (vo.finger == 0 && !vo.text.empty()) ShowTalk();
}

void GuideManager::Hide() const {
    TalkBox::Close();
    MoveGuide::Close();
    GuidePanel::Close();
}

void GuideManager::ShowTalk() const {
    const GuideAnchor anchor = GuideAnchors::Get(vo.posi);
    const engine::Vec2 offset{static_cast<float>(vo.ox), static_cast<float>(vo.oy)};
    if (anchor.card)
        TalkBox::CardTalk(*anchor.card, vo.text, vo.time, offset);
    else
        TalkBox::PointAt(anchor.Place(), anchor.HalfHeight(), vo.text, vo.time, anchor ? offset : engine::Vec2());
    if (TalkBox* box = TalkBox::Shared()) {
        if (vo.arrowDirection != 0) box->SetArrowDirection(vo.arrowDirection);
        box->SetArrowOffsetPosi(vo.arrowOx, vo.arrowOy);
    }
    if (!vo.audio.empty() && SoundManager::Instance) SoundManager::Instance->PlayVoice(vo.audio);
}

}  // namespace duskvale
