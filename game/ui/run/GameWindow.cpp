#include "game/ui/run/GameWindow.h"

#include <algorithm>
#include <array>

#include "engine/Engine.h"
#include "engine/assets/Fields.h"
#include "game/board/SceneCardManager.h"
#include "game/board/SceneMap.h"
#include "game/board/SceneRoleCard.h"
#include "game/board/effects/Ending.h"
#include "game/board/effects/ObjLayerUtils.h"
#include "game/board/effects/TalkBox.h"
#include "game/data/GuideTargets.h"
#include "game/data/LangTools.h"
#include "game/data/TutorialCues.h"
#include "game/data/config/ChapterCfg.h"
#include "game/data/stores/UserLocalData.h"
#include "game/framework/base/EM.h"
#include "game/framework/time/FM.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/Confirm.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/net/pvp/PvpManagement.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/border/PvpLink.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/cards/CardEvents.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/modes/EndLessMapData.h"
#include "game/rules/modes/EndlessBuffLogic.h"
#include "game/rules/modes/PvpMapData.h"
#include "game/rules/run/AutoModeHandler.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/TurnFlow.h"
#include "game/rules/tags/BaseTag.h"
#include "game/ui/endless/EndlessBuffPanel.h"
#include "game/ui/endless/EndlessStarCompletedPanel.h"
#include "game/ui/guide/GuideAnchors.h"
#include "game/ui/guide/GuideManager.h"
#include "game/ui/run/CrystalRemark.h"
#include "game/ui/run/DelCardPanel.h"
#include "game/ui/run/Modes.h"
#include "game/ui/run/NewTagTips.h"
#include "game/ui/run/QuestionPanel.h"
#include "game/ui/run/TaskCheckPanel.h"
#include "game/ui/shell/MainUI.h"

namespace duskvale {

using engine::Ease;
using engine::Vec2;

namespace {

std::string ChapterTitle(const ChapterInfoCfg& chapter, const BaseMapData& run) {
    if (run.chapterId < 1) return LangTools::GetLocalString("guide.title");
    const ChapterNodeVo* node = ChapterCfgManager::GetChapterNode(run.chapterId, run.nodeNo);
    return node ? chapter.name + " · " + node->nodeName : chapter.name;
}

}  // namespace

void GameWindow::Describe(engine::Fields& fields) {
    fields("header", header)("lvBox", lvBox)("stepBox", stepBox)("taskBox", taskBox)("deadWarning", deadWarning);
    fields("linkLost", linkLost)("turnIcon", turnIcon);
    fields("darknessBox", darkness)("chapterText", chapterText)("lvText", lvText);
    fields("runStepText", stepText)("taskNameText", taskNameText)("taskDetailText", taskDetailText)("backBtn", backBtn);
    fields("taskButton", taskButton)("footPanel", footPanel)("competitorInfoPanel", competitorInfoPanel);
    fields("handCardPanel", handCardPanel)("storePanel", storePanel)("skipBtn", skipBtn)("recoverBtn", recoverBtn);
    fields("stepBox", stepStars)("gameRewardPanel", gameRewardPanel);
}

void GameWindow::OnCreated() {
    backBtn->SetClick([this] { ClickBack(); });
    recoverBtn->SetClick([this] { OnClickRecover(); });
    skipBtn->SetClick([] { GuideManager::AskToSkipLesson(); });
    taskButton->SetClick([] { UIM::Open<TaskCheckPanel>(); });
    Listen();
}

std::array<RolePanel*, 2> GameWindow::RolePanels() const {
    return {footPanel.Get(), competitorInfoPanel.Get()};
}

void GameWindow::Listen() {
    UserGameInfoManager::Init([self = engine::Ref(*this)](bool isMe) -> UserGameInfoPanel* {
        if (!self || !self->isOpen) return nullptr;
        return isMe ? self->footPanel.Get() : self->competitorInfoPanel.Get();
    });
    EM::Add<CardValChangeData>(this, [this](const CardValChangeData& change) { handCardPanel->Refresh(change.card); });
    EM::Add<CardInfoChanged>(this, [this](const CardInfoChanged& change) { handCardPanel->Refresh(change.card); });
    EM::Add<BoardRedrawn>(this, [this] {
        SetDarkness();
        handCardPanel->DrawHand();
    });
    EM::Add<HandsReplaced>(this, [this] {
        for (RolePanel* panel : RolePanels())
            if (isOpen && panel->role) panel->Init(panel->role);
        // A match that was caught up stands elsewhere.
        ShowTurn(false);
    });
    EM::Add<NowTurnRoleChanged>(this, [this] { ShowTurn(true); });
    EM::Add<PvpTimeChanged>(this, [this](const PvpTimeChanged& time) { ShowTurnTime(time.isRunning); });
    EM::Add<RunOver>(this, [this] { ShowTurnTime(false); });
    EM::Add<EndlessBuffChanged>(this, [this](const EndlessBuffChanged& change) {
        if (!isOpen) return;
        const EndlessBuffVo& buff = change.buff;
        if (buff.type == EndlessBuffType::MaxHandCard) return footPanel->ShowHandCount();
        if (buff.type == EndlessBuffType::CardLv) {
            SceneMap::Cards()->CardUpgrade(buff.cId);
            return handCardPanel->CardUpgrade(buff.cId);
        }
        for (const ViewPtr& view : Board().GetCards()) Show().RefreshValue(view, true);
        for (const ViewPtr& view : Board().HandViews()) handCardPanel->Refresh(view->c);
    });
}

// ---- Opening and closing -------------------------------------------------------------------------------------------

void GameWindow::OnOpen() {
    ObjLayerUtils::ResetLayer();
    RunScreen::Use(this);
    _canTouch = false;
    isHolding = false;
    // Hidden until they know whom they show: the run's first events come with its opening.
    footPanel->Init(nullptr);
    competitorInfoPanel->Init(nullptr);
    handCardPanel->OnOpen();
    TurnFlow::Open();

    footPanel->SetType(Mode::Now());
    footPanel->Init(RoleCard::Me);
    for (const RolePtr& role : Run().roleInfoList)
        if (role != RoleCard::Me) competitorInfoPanel->Init(role);
    ShowHeader();
    SetDarkness();
    turnIcon->Hide();
    linkLost->SetActive(false);
    _roleMe ? PlayOpening() : OpenEnd();
}

void GameWindow::ShowHeader() {
    const Mode& mode = Mode::Now();
    PlaceHeader();
    lvBox->SetActive(mode.head == Mode::Head::Level);
    stepBox->SetActive(mode.head == Mode::Head::Steps);
    taskBox->SetActive(mode.head == Mode::Head::Goals);
    gameRewardPanel->Reset(mode.hasBuffs);
    if (mode.hasBuffs) stepStars->Refresh(*EndLessMapData::Instance());
    // The first lesson is not given up, but may be skipped.
    const bool isLesson = BaseMapData::InChapter() && Run().chapterId < 1;
    backBtn->object().SetActive(!isLesson);
    recoverBtn->object().SetActive(Run().CanUndo() != BaseMapData::Undo::Never);
    skipBtn->object().SetActive(isLesson);
    if (const DailyChallengeCfg* challenge = Run().Challenge()) {
        taskNameText->SetText(challenge->name);
        taskDetailText->SetText(challenge->remark);
    }
    UpdateLevelText(false);

    const ChapterInfoCfg* chapter = mode.background ? nullptr : ChapterCfgManager::GetChapterInfo(Run().chapterId);
    if (chapter && mode.head == Mode::Head::Level) chapterText->SetText(ChapterTitle(*chapter, Run()));
    if (MainUI* shell = UIM::Get<MainUI>()) {
        shell->SetShiBanShow(false);
        if (mode.background)
            shell->SetBgAndFg(mode.background, mode.environment, false, true);
        else if (chapter)
            shell->SetBgAndFg(chapter->bg, chapter->fg, false, true);
    }
    if (!SoundManager::Instance) return;
    if (mode.background)
        SoundManager::Instance->PlayBg(mode.music);
    else if (chapter)
        SoundManager::Instance->PlayBg(chapter->bgm);
}

void GameWindow::PlaceHeader() {
    constexpr float usual = 1500, most = 100, share = 0.5f;
    const float height = object().size().y;
    header->SetAnchoredPosition({0, -std::clamp((height - usual) * share, 0.0f, most)});
}

void GameWindow::OnResize() {
    if (header) PlaceHeader();
}

CountDown GameWindow::FlyToBoard(engine::Object& picture, const ViewPtr& view) {
    constexpr float flight = 0.4f;
    SceneBaseCard* role = BoardPicture::Of(view);
    role->Lift(true);
    Tweens().Scale(picture, 0.6f, flight).SetEase(Ease::InOutCubic);
    Tweens().Fade(picture, 0, 0.8f).SetDelay(0.26f).OnEnd([&picture] { picture.SetActive(false); });
    return Ending(Tweens().MoveWorld(picture, role->WorldPos(), flight).SetEase(Ease::InOutCubic), [view, role] {
        role->Lift(false);
        role->DrawShow(CardDisplayType::Fade, 0);
    });
}

void GameWindow::PlayOpening() {
    constexpr float slide = 0.5f, above = 133, below = 169;
    std::vector<CountDown> movements;
    for (const ViewPtr& view : Board().RoleViews()) {
        auto& picture = view->c == RoleCard::Me ? _roleMe : _roleOp;
        if (engine::Object* flying = std::exchange(picture, {}).Get()) movements.push_back(FlyToBoard(*flying, view));
    }
    const Vec2 top = lvBox->localPosition(), bottom = footPanel->object().localPosition();
    lvBox->SetLocalPosition(top + Vec2{0, above});
    footPanel->object().SetLocalPosition(bottom - Vec2{0, below});
    movements.push_back(Ending(Tweens().Move(*lvBox, top, slide)));
    Tweens().Move(footPanel->object(), bottom, slide);
    CountDown::Start(movements).End([self = engine::Ref(*this)] {
        if (self && self->isOpen) self->OpenEnd();
    });
}

void GameWindow::OpenEnd() {
    _canTouch = true;
    if (Run().gameStatus == GameStatus::Discard)
        ChooseHandCards();
    else
        MainUI::RunEnded();
    // A match that is opened again goes on in silence.
    if (Run().stepCount == 0) RoleCard::Me->PlayVoice();
    EM::Send(TutorialCues::RunOpened);
    // A match that has gone on already is caught up first.
    FM::Nextframe({this, [this] {
                       ShowTurn(true);
                       ShowTurnTime(true);
                   }});
}

void GameWindow::OnClosed() {
    StopDeadWarningAnimation();
    ShowTurnTime(false);
    turnIcon->Hide();
    storePanel->Clear();
    SceneMap::Stop();
    GuideManager::LeaveRun();
    handCardPanel->OnOpen();
    darkness->End();
    RunScreen::Use(nullptr);
    EM::Send(RunLeft{});
}

void GameWindow::ClickBack() {
    if (PvpLink::Now().IsPlayback()) return Mode::Now().leave();
    Confirm::Open(
        Mode::Now().quitQuestion,
        [](bool isOk) {
            // The run may have ended behind the question.
            if (isOk && !Run().IsOver()) Mode::Now().quit();
        },
        true);
}

void GameWindow::OnClickRecover() {
    if (SceneMap::IsOpenSelectCard()) return ShowTip("先选好目标，再撤回");
    isRecovering = true;
    TryRecover();
}

// A step is regretted while its consequences are still shown. The wish waits for their end, but for no choice of the
// player, and goes with the level.
void GameWindow::TryRecover() {
    const bool isBusy = HoldsTouch() || SceneMap::IsOpenSelectCard() || AutoModeHandler::NowHandler();
    const bool isPossible = !isBusy && Run().CanUndo() == BaseMapData::Undo::Possible;
    if (isPossible && !TurnFlow::CanOperate()) return;
    isRecovering = false;
    if (isPossible) TurnFlow::Do(PlayerAction::Undo(*RoleCard::Me), By::Player);
}

// ---- Every frame ---------------------------------------------------------------------------------------------------

void GameWindow::OnFrame(float) {
    if (!isOpen || !BaseMapData::Instance) return;
    const bool isNewLevel = _nowLevel != Run().mapLevel;
    if (isNewLevel || _nowStep != Run().stepCount) UpdateLevelText(isNewLevel);
    const bool isLive = BaseMapData::InMatch() && !Run().IsOver() && !PvpLink::Now().IsPlayback();
    linkLost->SetActive(isLive && PvpManagement::IsConnecting());
    if (storePanel->isOpen()) storePanel->StepAside(SceneMap::IsOpenSelectCard());
    if (isRecovering) TryRecover();
    if (!_canTouch || !isHolding) return;
    if (engine::Engine::Get().input().held())
        handCardPanel->TouchMove();
    else
        TouchEnd();
}

void GameWindow::UpdateLevelText(bool isNewLevel) {
    _nowLevel = Run().mapLevel;
    _nowStep = Run().stepCount;
    stepText->SetText(std::to_string(_nowStep));
    lvText->SetText("第" + std::to_string(_nowLevel) + "关");
    if (!isNewLevel) return;
    Tweens().Stop(*lvBox, true);
    lvBox->SetScale(1.18f);
    Tweens().Scale(*lvBox, 1, 0.5f).SetEase(Ease::OutBack);
    PlaySound(SoundConfig::Effect::cardUnfold);
}

// ---- Touches -------------------------------------------------------------------------------------------------------

void GameWindow::TouchBegin(engine::Object& target) {
    const bool isRefused =
        !isOpen || !_canTouch || isHolding || Run().gameStatus == GameStatus::Discard || AutoModeHandler::NowHandler();
    if (isRefused || !handCardPanel->TouchBegin(target)) return;
    isHolding = true;
}

void GameWindow::TouchEnd() {
    if (std::exchange(isHolding, false)) handCardPanel->TouchEnd();
}

bool GameWindow::HoldsTouch() const {
    return !_canTouch || isHolding || storePanel->isOpen() || Run().IsOver() || linkLost->activeSelf();
}

// ---- A match -------------------------------------------------------------------------------------------------------

void GameWindow::ShowTurn(bool isNew) {
    // What a match has seen before is not announced again.
    if (!isOpen || !_canTouch || !BaseMapData::InMatch() || BaseMapData::isFastMode || Run().IsOver()) return;
    if (!PvpMapData::Instance()->HasRoundsLeft()) return;
    const RolePtr inTurn = Run().RoleInTurn();
    footPanel->OnTurnChange(inTurn);
    // Who only watches is not called to act.
    if (isNew && inTurn && !PvpLink::Now().IsPlayback()) turnIcon->Show(inTurn == RoleCard::Me);
}

void GameWindow::ShowTurnTime(bool isRunning) {
    if (!isOpen || !BaseMapData::InMatch() || BaseMapData::isFastMode) return;
    TimeProBar& timer = footPanel->timer();
    // The turns of a past match have no end to wait for.
    isRunning&& _canTouch && !PvpLink::Now().IsPlayback()
        ? timer.StartTime(static_cast<float>(PvpMapData::Instance()->GetTimeout()))
        : timer.StopTime();
}

CountDown GameWindow::ShowPlayed(const RoleCard& role, const NormalCardPtr& card) {
    return handCardPanel->ShowPlayed(card, PlaceOf(role, Spot::Hand).value_or(Vec2{}));
}

// ---- What the board asks -------------------------------------------------------------------------------------------

std::optional<Vec2> GameWindow::PlaceOf(const RoleCard& role, Spot::Part part) const {
    const RolePanel* panel = &role == RoleCard::Me.get() ? footPanel.Get() : competitorInfoPanel.Get();
    // Armour is shown on the role's card.
    if (part == Spot::ArmorBar || part < Spot::Avatar || !panel->object().activeSelf()) return {};
    return panel->PlaceOf(part);
}

std::optional<Vec2> GameWindow::PlaceOf(const CardView& handView) const {
    return handCardPanel->PlaceOf(handView);
}

void GameWindow::RefreshHandCard(const CardPtr& card, HandChange change) {
    handCardPanel->Refresh(card, change);
}

std::optional<Vec2> GameWindow::PlaceOfGoals() const {
    return taskButton->object().worldPosition();
}

void GameWindow::DrawHand() {
    handCardPanel->DrawHand();
}

void GameWindow::DrawHandCard(const NormalCardPtr& card, const Spot& from, bool accepted) {
    handCardPanel->DrawHandCard(card, SceneMap::Cards()->PlaceOf(from).value_or(Vec2{}), accepted);
}

void GameWindow::ChooseHandCards() {
    // A record may tell what was taken along.
    if (Run().actions.HasAnswer()) return RunScreen::ChooseHandCards();
    TalkBox::CloseAll();
    DelCardPanel::Open();
}

void GameWindow::ShowStore(const ViewPtr& view) {
    GuideAnchors::SetTarget(GuideTargetId::Store, view);
    EM::Send(TutorialCues::StallOnBoard);
}

CountDown GameWindow::BossTalk(const MonsterPtr& boss) {
    return GuideManager::InBoss(boss);
}

CountDown GameWindow::BossFarewell(const MonsterPtr& boss) {
    return GuideManager::OutBoss(boss);
}

void GameWindow::PlayCardsWon(const Spot& from) {
    const auto start = SceneMap::Cards()->PlaceOf(from);
    const auto end = PlaceOf(*RoleCard::Me, Spot::Avatar);
    MainUI* shell = UIM::Get<MainUI>();
    if (shell && start && end) shell->DoAdCountAddAnimation(*start, *end);
}

CountDown GameWindow::OpenStore(int cardId) {
    // A record may tell what was bought.
    if (Run().actions.HasAnswer()) return RunScreen::OpenStore(cardId);
    TalkBox::CloseAll();
    return storePanel->Open();
}

CountDown GameWindow::OpenQuiz(const NormalCardPtr& card, const CardPtr& user) {
    // A record may tell what was answered.
    if (Run().actions.HasAnswer()) return RunScreen::OpenQuiz(card, user);
    TalkBox::CloseAll();
    return QuestionPanel::Open(card, user);
}

CountDown GameWindow::ChooseBuff() {
    // A record may tell what was taken.
    if (Run().actions.HasAnswer()) return RunScreen::ChooseBuff();
    TalkBox::CloseAll();
    return EndlessBuffPanel::Open();
}

void GameWindow::ShowStepStars(int reached) {
    stepStars->Refresh(*EndLessMapData::Instance());
    EndlessStarCompletedPanel::Open(reached);
}

void GameWindow::PlayRewards(const std::vector<RewardItemVo>& rewards, int star) {
    gameRewardPanel->PlayEndlessRewardFLy(stepStars->PlaceOf(star), rewards);
}

void GameWindow::PlayRewards(const std::vector<RewardItemVo>& rewards, const Spot& from) {
    if (const auto place = SceneMap::Cards()->PlaceOf(from)) gameRewardPanel->PlayEndlessRewardFLy(*place, rewards);
}

void GameWindow::ShowBuffEnergy(int now, int max) {
    footPanel->SetEnergy(now, max);
    if (now >= max) footPanel->SetEnergyMaxEffect();
}

void GameWindow::FlashHpBar(const RoleCard& role) {
    for (RolePanel* panel : RolePanels())
        if (panel->role.get() == &role) panel->FlashHpBar();
}

void GameWindow::ShowTip(const std::string& text) {
    GameTips::Open(text);
}

void GameWindow::ShowFormula(const std::string& key, const std::string& text) {
    CrystalRemark::Show(key, text);
}

void GameWindow::TagShown(const BaseTag& tag) {
    if (UserLocalData::CheckNewTag(tag.TagId())) NewTagTips::AddTip(tag);
}

// ---- Danger and darkness -------------------------------------------------------------------------------------------

void GameWindow::StartDeadWarningAnimation() {
    if (deadWarning->activeSelf()) return;
    constexpr float quiet = 0.25f;
    deadWarning->SetActive(true);
    PlaySound(SoundConfig::Effect::heartBeat);
    if (SoundManager::Instance) SoundManager::Instance->ChangeBgVolume(quiet);
}

void GameWindow::StopDeadWarningAnimation() {
    if (!deadWarning->activeSelf()) return;
    deadWarning->SetActive(false);
    if (SoundManager::Instance) SoundManager::Instance->ResetBgVolume();
}

void GameWindow::SetDarkness() {
    if (isOpen) darkness->Refresh();
}

}  // namespace duskvale
