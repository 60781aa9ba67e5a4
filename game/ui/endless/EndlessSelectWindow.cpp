/*
 * Lists the floors of the endless mode and leads from a chosen floor to the role selection.
 * ShowFloors builds the data of the floors in order, since a floor may depend on the one before
 * it, and marks those that have opened since the last look. The scroll hands this data to its
 * cells, which draw it, ask for the leader of the chapter and play the unlocking. The scroll's
 * data is dropped on closing, while the map of floors seen stays with the window for the next
 * comparison.
 */
#include "game/ui/endless/EndlessSelectWindow.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "engine/ui/ScrollView.h"
#include "game/board/effects/Ending.h"
#include "game/data/TutorialCues.h"
#include "game/data/config/ChapterCfg.h"
#include "game/data/stores/ChapterData.h"
#include "game/data/stores/UserInfoData.h"
#include "game/data/stores/UserLocalData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/EM.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/widget/Scroll.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/UIM.h"
#include "game/ui/GoodsImage.h"
#include "game/ui/RewardItem.h"
#include "game/ui/lobby/AdventurePanel.h"
#include "game/ui/rank/RankManager.h"
#include "game/ui/role/RoleSelectWindow.h"
#include "game/ui/shell/MainUI.h"

namespace duskvale {

using CellData = EndlessSelectCell::CellData;

namespace {

std::string Condition(const std::string& text, bool isMet) {
    return isMet ? "<color=#23B0CF>" + text + "(已达成)</color>" : "<color=#DB4747>" + text + "(未达成)</color>";
}

// Won once a mode above Normal is unlocked, or once the unlocked node lies past the last one: with
// 10 nodes, 11 counts and 10 does not.
bool IsWon(const ChapterInfoCfg& chapter, const ChapterDataVo& progress) {
    return progress.unlockMode > LevelDifficultyMode::Normal ||
           progress.unlockNodeNo > static_cast<int>(chapter.nodes.size());
}

// `previous` is the floor before, also where that belongs to another chapter.
CellData FloorOf(const ChapterInfoCfg& chapter, const EndlessCfg& vo, const CellData* previous) {
    CellData floor;
    // Points into the chapter's config, which must therefore outlive the data in the scroll.
    floor.vo = &vo;
    floor.ceng = ChapterCfgManager::EndlessCeng(chapter.chapterId, vo.lvNo);
    floor.name = chapter.name;
    const auto progress = ChapterData::Instance->GetUserChapter(chapter.chapterId);
    // Floors up to unlockEndlessLv are open outright and carry no conditions. Only these get their
    // steps and stars; later floors keep 0.
    if (vo.lvNo <= progress->unlockEndlessLv) {
        const auto [steps, stars] = ChapterData::Instance->GetEndlessStat(chapter.chapterId, vo.lvNo);
        floor.maxStep = std::max(0, steps);
        floor.star = std::max(0, stars);
        floor.unlock1 = floor.unlock2 = true;
        return floor;
    }
    floor.unlock1 = IsWon(chapter, *progress);
    floor.tiaojian1 = Condition("通关主线章节 " + chapter.name, floor.unlock1);
    // The very first floor has no predecessor and needs only its chapter. Otherwise one star is
    // enough. If unlockEndlessLv is 3 and floor 3 has a star, floor 4 passes this test, but floor
    // 5 does not, as floor 4 still has 0 stars.
    floor.unlock2 = !previous || previous->star > 0;
    if (previous) {
        const std::string before = "第" + std::to_string(previous->ceng) + "层 " + previous->name + "1星";
        floor.tiaojian2 = Condition(before, floor.unlock2);
    }
    return floor;
}

std::vector<CellData> AllFloors() {
    std::vector<CellData> floors;
    for (const ChapterInfoCfg* chapter : ChapterCfgManager::AllChapter()) {
        if (chapter->state <= 0) continue;
        // The pointer to the last floor is used only while FloorOf runs, before push_back may move
        // the elements, so FloorOf must not keep it. The vector spans the chapters, which lets the
        // first floor of one depend on the last floor of another.
        for (const EndlessCfg& vo : chapter->endless)
            floors.push_back(FloorOf(*chapter, vo, floors.empty() ? nullptr : &floors.back()));
    }
    return floors;
}

}  // namespace

// --- A floor

void EndlessSelectCell::Describe(engine::Fields& fields) {
    fields("level", level)("cellName", cellName)("maxStep", maxStep)("tiaojian1", tiaojian1)("tiaojian2", tiaojian2);
    fields("content", content)("unlockEffect", unlockEffect)("unlock", unlock)("locked", locked);
    fields("starsLayer", starsLayer)("itemsLayer", itemsLayer)("rankHead", rankHead)("headBorder", headBorder);
    fields("RankNameTxt", RankNameTxt)("RankBtn", RankBtn)("ok", ok);
}

void EndlessSelectCell::OnLoaded() {
    // Set once per cell. The handlers look up the data at the click, because RefreshData can give
    // the cell another floor.
    ok->SetClick([this] { ClickChallenge(); });
    RankBtn->SetClick([this] {
        if (const auto* floor = GetData().As<CellData>())
            RankManager::OpenLevelRankPanel(floor->vo->chapterId, floor->ceng);
    });
}

void EndlessSelectCell::RefreshData(const ScrollData& data, int index) {
    IScrollCell::RefreshData(data, index);
    // Drops the delayed unlocking and the rank answer that were meant for the floor shown before.
    shown.Renew();
    auto* floor = data.As<CellData>();
    if (!floor) return;
    ShowFloor(*floor);
    // The mark is cleared in the stored data itself, so the effect does not play again when the
    // same floor is refreshed later.
    if (!std::exchange(floor->isEffect, false)) return ShowOpen(floor->IsOpen());
    constexpr float pause = 1.5f;
    // Drawn as closed for 1.5 seconds first, so that the player sees it open.
    ShowOpen(false);
    TimeUtil::Delay(shown, pause).Call([this] { ShowUnlocking(); });
}

void EndlessSelectCell::ShowFloor(const CellData& floor) {
    level->SetText(std::to_string(floor.ceng));
    cellName->SetText(floor.name);
    maxStep->SetText(std::to_string(floor.maxStep) + "步");
    // Floors open by progress have neither text, and the very first floor never has the second.
    // Empty lines are hidden.
    for (const auto& [text, condition] : {std::pair{tiaojian1, floor.tiaojian1}, {tiaojian2, floor.tiaojian2}}) {
        text->object().SetActive(!condition.empty());
        text->SetText(condition);
    }
    // With 2 stars, places 0 and 1 are lit and the rest stay dark.
    int place = 0;
    for (const auto& star : starsLayer->children())
        star->Get<engine::Image>()->sprite =
            RM::GetSprite(place++ < floor.star ? "icon_endless_star_1_2" : "icon_endless_star_1");

    // What the third star brings.
    constexpr std::size_t best = 2;
    const auto& tiers = floor.vo->rewards;
    // A floor with fewer than three tiers gives an empty list, and the loop below then hides the
    // item cells.
    const std::vector<RewardItemVo> rewards = tiers.size() > best ? tiers[best] : std::vector<RewardItemVo>();
    std::size_t item = 0;
    for (RewardItem* cell : itemsLayer->GetAllBelow<RewardItem>()) {
        cell->object().SetActive(item < rewards.size());
        if (item < rewards.size()) cell->SetData(GameGoods::Create(rewards[item]));
        ++item;
    }
    if (floor.IsOpen()) ShowBest(floor.vo->chapterId);
}

void EndlessSelectCell::ShowBest(int chapter) {
    constexpr int lastPlace = 9, firstGoods = 1;
    // Neutral pictures until the answer arrives; without them the cell would still show the leader
    // of its former floor.
    rankHead->sprite = RM::GetSprite("touxiang_weizhi");
    headBorder->sprite = RM::GetSprite("headborder_1");
    RankNameTxt->SetText("");
    const auto show = [this, alive = WeakOwner(shown)](const std::vector<RankVo>* list, const RankVo&) {
        if (!alive.IsAlive()) return;
        // No list means that the request timed out, an empty one that nobody is on the board yet.
        if (!list || list->empty()) return RankNameTxt->SetText(list ? "虚位以待" : "请求超时");
        const RankVo& best = list->front();
        // An avatar or border of 0 stands for none chosen and is shown as goods 1.
        ShowGoods(*rankHead, best.avatar == 0 ? firstGoods : best.avatar);
        ShowGoods(*headBorder, best.border == 0 ? firstGoods : best.border);
        RankNameTxt->SetText(UserInfoData::GetName(best.nickName));
    };
    RankManager::GetEndlessRankData(chapter, show, 0, lastPlace);
}

void EndlessSelectCell::ShowOpen(bool isOpen) {
    unlockEffect->SetActive(false);
    unlock->SetActive(isOpen);
    locked->SetActive(!isOpen);
}

void EndlessSelectCell::ShowUnlocking() {
    constexpr float seconds = 0.2f, strength = 5;
    constexpr int vibrato = 5;
    // Must come before the effect is switched on, because ShowOpen switches it off.
    ShowOpen(true);
    unlockEffect->SetActive(true);
    PlaySound(SoundConfig::Effect::stone);
    Tweens().ShakePosition(*content, seconds, {strength, strength}, vibrato);
}

void EndlessSelectCell::ClickChallenge() {
    const auto* floor = GetData().As<CellData>();
    if (!floor || !floor->IsOpen()) return;
    // Saved by the count over all chapters, which is what ShowFloors looks for next time. The run
    // itself takes the chapter and the floor's number within it.
    UserLocalData::ins->endlessSelect = floor->ceng;
    UserLocalData::ins->Save();
    GameStartReq run;
    run.gameMode = GameMode::EndLess;
    run.chapter = floor->vo->chapterId;
    run.nodeNo = floor->vo->lvNo;
    UIM::Switch<RoleSelectWindow>(WindowSwitchMode::EndlessFrog,
                                  [run](RoleSelectWindow& window) { window.SetRun(run); });
}

// --- All floors

void EndlessSelectWindow::Describe(engine::Fields& fields) {
    fields("scroll", scroll)("closeBtn", closeBtn);
}

void EndlessSelectWindow::OnCreated() {
    LeaveWith(*closeBtn, *this, [] { UIM::Switch<AdventurePanel>(WindowSwitchMode::EndlessFrog); });
}

void EndlessSelectWindow::OnOpen() {
    if (MainUI* shell = UIM::Get<MainUI>()) {
        shell->SetShiBanShow(true);
        shell->SetBgAndFg("wujinmoshi_bg", "", true, true);
    }
    PlayMusic(SoundConfig::Bg::bg_title);
    ShowFloors();
    EM::Send(TutorialCues::EndlessSelectOpened);
}

void EndlessSelectWindow::ShowFloors() {
    // Nothing has been seen yet on the first look. Without this check every open floor would play
    // its unlocking.
    const bool isFirstLook = unlock.empty();
    int target = UserLocalData::ins->endlessSelect;
    std::vector<ScrollData> floors;
    for (CellData& floor : AllFloors()) {
        // Stores the new state and returns the old one. A floor not yet in the map counts as
        // closed before.
        const bool wasOpen = std::exchange(unlock[floor.ceng], floor.IsOpen());
        floor.isEffect = !isFirstLook && !wasOpen && floor.IsOpen();
        // Without a saved choice, the first open floor becomes the target.
        if (target == 0 && floor.IsOpen()) target = floor.ceng;
        floors.push_back(ScrollData::Of(std::move(floor)));
    }
    scroll->ClearData();
    scroll->AddDataList(floors);
    // The list starts from the top, so that the movement of ScrollTo begins there.
    scroll->object().Get<engine::ScrollView>()->JumpToStart();
    ScrollTo(target);
}

void EndlessSelectWindow::ScrollTo(int floor) {
    constexpr int seenAtTop = 3;
    // For floor 8 the entry at index 5 goes to the top, which puts floor 8 third when floors count
    // from 1. The way takes 0.5 + 8 * 0.02 = 0.66 seconds, so farther floors take longer.
    constexpr float pause = 0.4f, least = 0.5f, eachFloor = 0.02f;
    if (floor <= seenAtTop) return;
    engine::Object& list = *scroll->object().Get<engine::ScrollView>()->content;
    // The farthest the list can move without showing space below its end; zero when it is shorter
    // than the view.
    const float lastPlace = std::max(0.0f, list.size().y - scroll->object().size().y);
    const float place = -scroll->GetIndexPosition(floor - seenAtTop).y + scroll->GetIndexPosition(0).y;
    Tweens()
        .MoveAnchored(list, {list.anchoredPosition().x, std::min(place, lastPlace)},
                      least + eachFloor * static_cast<float>(floor))
        .SetEase(engine::Ease::OutBack)
        .SetDelay(pause);
}

void EndlessSelectWindow::OnClosed() {
    scroll->ClearData();
    if (MainUI* shell = UIM::Get<MainUI>()) shell->SetShiBanShow(false);
}

}  // namespace duskvale
