#include "game/ui/chapter/ChapterSelectWindow.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "game/board/effects/CardEffectParticles.h"
#include "game/data/TutorialCues.h"
#include "game/data/stores/ChapterData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/EM.h"
#include "game/framework/time/FM.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/ui/chapter/ChapterBossItem.h"
#include "game/ui/chapter/ChapterDifficultyBtn.h"
#include "game/ui/lobby/LobbyWindow.h"
#include "game/ui/role/RoleSelectWindow.h"
#include "game/ui/shell/MainUI.h"

namespace duskvale {

using engine::Ease;

// --- Opening and closing

void ChapterSelectWindow::Describe(engine::Fields& fields) {
    fields("switchCover", switchCover)("switchBossCover", switchBossCover)("cover", cover)("bossCover", bossCover);
    fields("cost", cost)("chapterName", chapterName)("nodeName", nodeName)("progress", progress);
    fields("hunHuoGroup", hunHuoGroup)("levelSelect", levelSelect)("comingSoon", comingSoon);
    fields("lockText", lockText)("page", page)("switchPage", switchPage);
    fields("bookFallEffect", bookFallEffect)("next", next)("prev", prev)("enter", enter)("back", back);
    fields("rewardBtn", rewardBtn)("normalBtn", normalBtn)("hardBtn", hardBtn);
    engine::Ref<engine::Object> path;
    fields("path", path);
    bossItems = path->GetAllBelow<ChapterBossItem>();
    for (const auto& child : path->children())
        if (child->name == "arrow") bossArrow.push_back(child->Get<engine::Image>());
}

void ChapterSelectWindow::OnCreated() {
    _allChapter = ChapterCfgManager::AllChapter();
    next->SetClick([this] { SetChapter(_nowChapterCfg->chapterId + 1, true); });
    prev->SetClick([this] { SetChapter(_nowChapterCfg->chapterId - 1, true); });
    enter->SetClick([this] { ClickEnter(); });
    LeaveWith(*back, *this, [] { UIM::Switch<LobbyWindow>(WindowSwitchMode::Frog); });
    rewardBtn->SetClick([this] { bossItems[static_cast<std::size_t>(_nowNode->no - 1)]->ClickReward(); });
    normalBtn->onClick = [this] { ClickNormal(); };
    hardBtn->onClick = [this] { ClickHard(); };
    for (std::size_t i = 0; i < bossItems.size(); ++i)
        bossItems[i]->object().Get<UIButton>()->SetClick([this, i] { ClickBossBtn(static_cast<int>(i) + 1); });
}

void ChapterSelectWindow::OnOpen() {
    SetChapter(ChapterData::Instance->GetLastChapter(), false);
    EM::Send(TutorialCues::ChapterSelectOpened);
    Listen<ChaptersChanged>([this] {
        _userChapter = ChapterData::Instance->GetUserChapter(_nowChapterCfg->chapterId);
        RefreshBtn();
    });
}

// --- The chapter

void ChapterSelectWindow::SetChapter(int chapterId, bool animate) {
    chapterId = std::min(chapterId, static_cast<int>(_allChapter.size()));
    const auto found = std::find_if(_allChapter.begin(), _allChapter.end(),
                                    [=](const ChapterInfoCfg* each) { return each->chapterId == chapterId; });
    if (found != _allChapter.end())
        _nowChapterCfg = *found;
    else if (!_nowChapterCfg)
        _nowChapterCfg = _allChapter.front();
    _nowIndex =
        static_cast<int>(std::find(_allChapter.begin(), _allChapter.end(), _nowChapterCfg) - _allChapter.begin());
    ChapterData::Instance->SetLastChapter(_nowChapterCfg->chapterId);
    if (SoundManager::Instance) SoundManager::Instance->PlayBg(_nowChapterCfg->bgm);

    levelSelect->SetActive(_nowChapterCfg->state > 0);
    comingSoon->SetActive(_nowChapterCfg->state <= 0);
    next->object().SetActive(_nowIndex + 1 < static_cast<int>(_allChapter.size()));
    prev->object().SetActive(_nowIndex > 0);
    _userChapter = ChapterData::Instance->GetUserChapter(_nowChapterCfg->chapterId);
    RefreshDefaultNode();
    if (animate)
        DoSwitch();
    else
        ResetView();
}

// The new page falls onto the old one.
void ChapterSelectWindow::DoSwitch() {
    constexpr float fade = 0.3f, fall = 0.55f, high = 4.5f;
    PlaySound(SoundConfig::Effect::bookFall);
    bookFallEffect->SetActive(false);
    next->Disable(true);
    prev->Disable(true);
    enter->Disable(true);

    const bool isReached = _userChapter->unlockNodeNo != 0 || _userChapter->unlockMode != Difficulty::Normal;
    switchCover->sprite = RM::GetSprite(_nowChapterCfg->cover);
    switchBossCover->sprite = RM::GetSprite(_nowNode->res);
    switchCover->material = switchBossCover->material = isReached ? nullptr : GrayMaterial();
    switchPage->SetActive(true);
    switchPage->SetAnchoredPosition({0, 0});
    switchPage->SetAlpha(0);
    switchPage->SetScale(high);
    Tweens().Fade(*switchPage, 1, fade).OnEnd([this] {
        ResetView();
        enter->Disable(false);
    });
    Tweens().Scale(*switchPage, 1, fall).SetEase(Ease::InCirc);
    Tweens().MoveWorld(*switchPage, page->worldPosition(), fall).SetEase(Ease::InCirc).OnEnd([this] {
        constexpr float ShakeTime = 0.25f, ShakeStrength = 10;
        constexpr int ShakeVibrato = 12;
        switchPage->SetActive(false);
        bookFallEffect->SetActive(true);
        Tweens().ShakePosition(UIM::Layer(0), ShakeTime, {ShakeStrength, ShakeStrength}, ShakeVibrato);
        next->Disable(false);
        prev->Disable(false);
    });
}

void ChapterSelectWindow::ResetView() {
    if (MainUI* shell = UIM::Get<MainUI>()) shell->SetBgAndFg(_nowChapterCfg->bg, _nowChapterCfg->fg, true, true);
    cover->sprite = RM::GetSprite(_nowChapterCfg->cover);
    chapterName->SetText(_nowChapterCfg->name);
    cost->SetText(std::to_string(_nowChapterCfg->cost));
    RefreshBtn();
}

bool ChapterSelectWindow::IsOpen(Difficulty difficulty) const {
    return ChapterData::Instance->ChapterNodeLockState(_nowChapterCfg->chapterId, 1, difficulty);
}

int ChapterSelectWindow::GetNowUnlockNodeNo() const {
    if (_nowLevelDifficulty < _userChapter->unlockMode) return static_cast<int>(_nowChapterCfg->nodes.size());
    return _nowLevelDifficulty == _userChapter->unlockMode ? _userChapter->unlockNodeNo : 0;
}

void ChapterSelectWindow::RefreshDefaultNode() {
    const auto& nodes = _nowChapterCfg->nodes;
    const int last = static_cast<int>(nodes.size()) - 1;
    const int index = _nowChapterCfg->state > 0 ? std::clamp(GetNowUnlockNodeNo() - 1, 0, last) : 0;
    _nowNode = &nodes[static_cast<std::size_t>(index)];
}

void ChapterSelectWindow::RefreshBtn() {
    _nowLevelDifficulty =
        static_cast<Difficulty>(ChapterData::Instance->GetChapterDifficulty(_nowChapterCfg->chapterId));
    RefreshDefaultNode();
    const bool canPlay = _nowChapterCfg->state > 0 && IsOpen(_nowLevelDifficulty);
    normalBtn->SetLock();
    hardBtn->SetLock();
    cover->material = bossCover->material = canPlay ? nullptr : GrayMaterial();
    hunHuoGroup->SetActive(canPlay);
    enter->object().SetActive(canPlay);
    lockText->object().SetActive(!canPlay && _nowChapterCfg->state > 0);
    const int beaten = std::max(0, GetNowUnlockNodeNo() - (_nowLevelDifficulty == _userChapter->unlockMode ? 1 : 0));
    progress->SetText("已击败" + std::to_string(beaten) + "/" + std::to_string(_nowChapterCfg->nodes.size()));
    if (canPlay) {
        normalBtn->SetUnlock();
        if (IsOpen(Difficulty::Nightmare)) hardBtn->SetUnlock();
        normalBtn->SetSelect(_nowLevelDifficulty == Difficulty::Normal);
        hardBtn->SetSelect(_nowLevelDifficulty != Difficulty::Normal);
    }
    ResetBossBtn();
}

void ChapterSelectWindow::ClickNormal() {
    ChapterData::Instance->SetChapterDifficulty(_nowChapterCfg->chapterId, static_cast<int>(Difficulty::Normal));
    RefreshBtn();
}

void ChapterSelectWindow::ClickHard() {
    if (_nowChapterCfg->state <= 1) return GameTips::Open("难度未开启");
    if (!IsOpen(Difficulty::Nightmare)) return GameTips::Open("通关本章普通模式和前面章节的梦魇模式后开启");
    ChapterData::Instance->SetChapterDifficulty(_nowChapterCfg->chapterId, static_cast<int>(Difficulty::Nightmare));
    RefreshBtn();
}

// --- The bosses

void ChapterSelectWindow::ResetBossBtn() {
    const auto& nodes = _nowChapterCfg->nodes;
    const bool isHard = _nowLevelDifficulty != Difficulty::Normal;
    for (std::size_t i = 0; i < bossItems.size(); ++i) {
        ChapterBossItem& item = *bossItems[i];
        item.object().SetActive(i < nodes.size());
        if (i < nodes.size()) item.SetData(nodes[i], _nowLevelDifficulty);
        if (i == 0 || i > bossArrow.size()) continue;
        engine::Image& arrow = *bossArrow[i - 1];
        arrow.object().SetActive(i < nodes.size());
        arrow.sprite = RM::GetSprite(isHard ? "gk_icon_jiesuo_H_bg" : "gk_icon_jiesuo_bg");
        arrow.material = item.IsUnlock() ? nullptr : GrayMaterial();
    }
    ShowUnlocks();
    ResetBossSelect();
}

void ChapterSelectWindow::ShowUnlocks() {
    // True when it has opened since the last look.
    const auto hasOpened = [](auto& states, const auto& key, bool isOpen) {
        const auto [state, isNew] = states.try_emplace(key, isOpen);
        return !isNew && !std::exchange(state->second, isOpen) && isOpen;
    };
    const int chapter = _nowChapterCfg->chapterId;
    for (std::size_t i = 0; i < _nowChapterCfg->nodes.size() && i < bossItems.size(); ++i) {
        const std::array key = {chapter, static_cast<int>(_nowLevelDifficulty), static_cast<int>(i)};
        if (hasOpened(_bossLockState, key, bossItems[i]->IsUnlock())) bossItems[i]->DoUnlockAnimation();
    }
    constexpr int pauseMs = 200;
    if (hasOpened(nightmareState, chapter, IsOpen(Difficulty::Nightmare)))
        FM::Delay(pauseMs, {this, [this] { ShowNightmareUnlock(); }});
}

void ChapterSelectWindow::ShowNightmareUnlock() {
    constexpr float seconds = 2;
    constexpr int order = 500;
    if (!isOpen || _nowLevelDifficulty != Difficulty::Normal) return;
    GameTips::Open("梦魇难度已解锁");
    hardBtn->SetUnlockEffect();
    if (next->object().activeInScene())
        CardEffectParticles::Play("particlePointHint", next->object().worldPosition(), seconds, order);
}

void ChapterSelectWindow::ClickBossBtn(int nodeNo) {
    if (nodeNo > GetNowUnlockNodeNo()) return GameTips::Open("boss还未解锁，请先击败前序boss");
    _nowNode = &_nowChapterCfg->nodes[static_cast<std::size_t>(nodeNo - 1)];
    ResetBossSelect();
}

void ChapterSelectWindow::ResetBossSelect() {
    bossCover->sprite = RM::GetSprite(_nowNode->res);
    nodeName->SetText(_nowNode->nodeName);
    for (ChapterBossItem* item : bossItems)
        if (item->object().activeSelf()) item->SetSelected(item->Node() == _nowNode);
}

void ChapterSelectWindow::ClickEnter() {
    GameStartReq run;
    run.gameMode = GameMode::Level;
    run.chapter = _nowChapterCfg->chapterId;
    run.nodeNo = _nowNode->no;
    run.difficultyMode = _nowLevelDifficulty;
    UIM::Switch<RoleSelectWindow>(WindowSwitchMode::Frog, [run](RoleSelectWindow& window) { window.SetRun(run); });
}

}  // namespace duskvale
