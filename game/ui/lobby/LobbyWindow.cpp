#include "game/ui/lobby/LobbyWindow.h"

#include <cmath>
#include <utility>

#include "engine/Engine.h"
#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "engine/scene/PartOf.h"
#include "engine/tween/Tween.h"
#include "game/data/TutorialCues.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/stores/AchieveData.h"
#include "game/data/stores/ChapterData.h"
#include "game/data/stores/UserCollectInfo.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/data/stores/UserInfoData.h"
#include "game/data/stores/UserJiYiPartData.h"
#include "game/data/stores/UserMonsterData.h"
#include "game/framework/base/EM.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/UIM.h"
#include "game/net/NetEvents.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/modes/LevelMapData.h"
#include "game/rules/run/RandomTools.h"
#include "game/ui/GoodsImage.h"
#include "game/ui/challenge/ChallengePanel.h"
#include "game/ui/collection/AchievePanel.h"
#include "game/ui/collection/Book.h"
#include "game/ui/collection/Collected.h"
#include "game/ui/collection/SJPanel.h"
#include "game/ui/collection/SoulPanel.h"
#include "game/ui/decks/CardGroupList.h"
#include "game/ui/lobby/AdventurePanel.h"
#include "game/ui/mail/MailManager.h"
#include "game/ui/mail/MailPanel.h"
#include "game/ui/mall/PurchaseWindow.h"
#include "game/ui/mall/Purchases.h"
#include "game/ui/rank/RankManager.h"
#include "game/ui/run/Modes.h"
#include "game/ui/settings/UserSettingPanel.h"
#include "game/ui/shell/MainUI.h"
#include "game/ui/summon/ChouKaManager.h"
#include "game/ui/summon/ChouKaPanel.h"
#include "game/ui/tasks/DayPanel.h"
#include "game/ui/tasks/DayRewardManager.h"
#include "game/ui/tasks/TaskPanel.h"

namespace duskvale {

void LobbyWindow::Describe(engine::Fields& fields) {
    fields("bookButton", bookButton)("achieveBtn", achieveBtn)("jyspBtn", jyspBtn)("gwzhBtn", gwzhBtn);
    fields("rankBtn", rankBtn)("shilianBtn", shilianBtn)("taskBtn", taskBtn)("dayCheckInBtn", dayCheckInBtn);
    fields("newGameBtn", newGameBtn)("settingBtn", settingBtn)("upgradeBtn", upgradeBtn)("endlessBtn", endlessBtn);
    fields("onlineBtn", onlineBtn)("purchaseBtn", purchaseBtn)("choukaBtn", choukaBtn)("mailBtn", mailBtn);
    fields("gwzhFill", gwzhFill)("plusBox", plusBox)("foldButton", foldButton)("iconFold", iconFold);
    fields("playerHead", playerHead)("playerBorder", playerBorder)("playerName", playerName);
    fields("playerBorder", avatarBtn)("heroBtn", heroBtn);
}

void LobbyWindow::OnCreated() {
    BindButtons();
}

void LobbyWindow::BindButtons() {
    bookButton->SetClick([] { UIM::Switch<Book>(); });
    achieveBtn->SetClick([] { UIM::Switch<AchievePanel>(); });
    newGameBtn->SetClick([] { Mode::Enter(GameMode::Level); });
    endlessBtn->SetClick([] { UIM::Switch<AdventurePanel>(WindowSwitchMode::Frog); });
    jyspBtn->SetClick([] { UIM::Switch<SJPanel>(); });
    gwzhBtn->SetClick([] { UIM::Switch<SoulPanel>(); });
    choukaBtn->SetClick([] { UIM::Switch<ChouKaPanel>(); });
    upgradeBtn->SetClick([] { UIM::Switch<CardGroupList>(); });
    for (const auto& button : {settingBtn, avatarBtn}) button->SetClick([] { UIM::Open<UserSettingPanel>(); });
    heroBtn->SetClick([] { Mode::Enter(GameMode::None); });
    rankBtn->SetClick([] { RankManager::OpenRank(); });
    taskBtn->SetClick([] { TaskPanel::Open(); });
    purchaseBtn->SetClick([] { PurchaseWindow::Open(PurchaseShopType::Package); });
    dayCheckInBtn->SetClick([] { UIM::Open<DayPanel>(); });
    mailBtn->SetClick([] { UIM::Open<MailPanel>(); });
    shilianBtn->SetClick([] { Mode::Enter(GameMode::DailyChallenge); });
    onlineBtn->SetClick([] { Mode::Enter(GameMode::PvP); });
    foldButton->SetClick([this] { ClickFoldSwitchButton(); });
}

void LobbyWindow::OnOpen() {
    Listen<FragmentsChanged>([this] { RefreshPart(); });
    Listen<AchievementsChanged>([this] { RefreshAchieve(); });
    Listen<SoulsChanged>([this] { RefreshSoul(); });
    Listen<CollectRewardsChanged>([this] { Refresh(); });
    Listen<UserInfoChanged>([this] { SetPlayerProfile(); });
    Listen<GoodsChanged>([this] {
        RefreshCards();
        RefreshChouKa();
    });
    Listen<LotteryChanged>([this] { RefreshChouKa(); });
    Listen<DayRewardsChanged>([this] { RefreshTasks(); });
    Listen<MailMsg>([this] { RefreshMail(); });
    Listen<PlayerSynced>([] { MailManager::GetList(true); });
    Listen<DailyGiftChanged>([this] { RefreshMall(); });
    // Without a run, cards and tags are described as in a chapter.
    LevelMapData::SetActive();
    if (MainUI* shell = UIM::Get<MainUI>()) {
        shell->SetShiBanShow(false);
        shell->SetBgAndFg("lobby_bg", "environmentChapter1", true, false);
    }
    PlayMusic(SoundConfig::Bg::bg_title);
    Refresh();
    day = TimeUtil::GetNowDay();
    MailManager::GetList(true);
    EM::Send(TutorialCues::LobbyOpened);
}

void LobbyWindow::OnPopup() {
    DayMainPanel::OpenOnNewDay();
}

void LobbyWindow::OnFrame(float) {
    constexpr int pause = 600;
    if (timeRefreshLeft-- > 0) return;
    timeRefreshLeft = pause;
    RefreshSoul();
    RefreshChallengeRed();
    RefreshMall();
    RefreshChouKa();
    // The tasks of a new day come with its first request, and what the day before has won by mail.
    const int today = TimeUtil::GetNowDay();
    if (std::exchange(day, today) != today) MailManager::GetList(true);
}

void LobbyWindow::Refresh() {
    if (auto* endless = endlessBtn->object().Get<EndlessLobbyBtn>()) endless->SetState(true);
    if (const int steps = ChapterData::MostEndlessSteps())
        engine::PartOf<engine::Text>(endlessBtn->object(), "Text").SetText("最高" + std::to_string(steps) + "步");
    engine::PartOf(endlessBtn->object(), "lock").SetActive(!Mode::IsOpen(GameMode::EndLess));
    engine::PartOf(onlineBtn->object(), "lock").SetActive(!Mode::IsOpen(GameMode::PvP));
    RefreshPart();
    RefreshCards();
    RefreshAchieve();
    RefreshSoul();
    RefreshChallengeRed();
    RefreshMall();
    RefreshChouKa();
    RefreshTasks();
    RefreshMail();
    SetPlayerProfile();
}

void LobbyWindow::RefreshPart() {
    jyspBtn->SetNew(HasNewReward(CollectionCfg::Fragments));
}

void LobbyWindow::RefreshCards() {
    upgradeBtn->SetNew(!CardManager::GetCanUpgradeCard(1).empty());
}

void LobbyWindow::RefreshAchieve() {
    achieveBtn->SetNew(HasNewReward(CollectionCfg::Achievements));
}

void LobbyWindow::RefreshSoul() {
    gwzhFill->fill = SoulPanel::GetRewardMaxPro();
    gwzhBtn->SetNew(SoulPanel::HasReward() || HasNewReward(CollectionCfg::Monsters));
}

void LobbyWindow::RefreshChallengeRed() {
    const bool isOpen = Mode::IsOpen(GameMode::DailyChallenge);
    const bool isDue = isOpen && ChallengePanel::IsRewardDue();
    engine::PartOf(shilianBtn->object(), "lock").SetActive(!isOpen);
    engine::PartOf(shilianBtn->object(), "icon/chip").SetActive(isOpen);
    engine::PartOf<engine::Text>(shilianBtn->object(), "Text")
        .SetText(!isOpen ? "每天一场新考验"
                 : isDue ? "<color=#1FB458>奖励：1/1</color>"
                         : "<color=#AAC8B6>奖励：0/1</color>");
    shilianBtn->SetNew(isDue);
}

void LobbyWindow::RefreshMall() {
    purchaseBtn->SetNew(Purchases::CheckMysteryRedPoint());
}

void LobbyWindow::RefreshMail() {
    mailBtn->SetNew(MailManager::GetReadState());
}

void LobbyWindow::RefreshChouKa() {
    const int free = ChouKaManager::FreeCount();
    choukaBtn->SetNew(free > 0 || UserGoodsData::GetGoodsNum(GoodsManager::Zhaohuan) > 0);
    engine::PartOf<engine::Text>(choukaBtn->object(), "Text")
        .SetText(free > 0 ? "免费" + std::to_string(free) + "次" : "唤来新的卡牌");
}

void LobbyWindow::RefreshTasks() {
    taskBtn->SetNew(DayRewardManager::HasSupplyRewards() || DayRewardManager::HasDayTaskRewards() ||
                    DayRewardManager::HasWeekTaskRewards());
    dayCheckInBtn->SetNew(DayRewardManager::HasLoginTaskRewards());
}

void LobbyWindow::SetPlayerProfile() {
    const auto& info = UserInfoData::Instance;
    if (!info) return;
    ShowGoods(*playerHead, info->avatar);
    ShowGoods(*playerBorder, info->avatarBorder);
    playerName->SetText(UserInfoData::GetName(info->nickName));
}

void LobbyWindow::ClickFoldSwitchButton() {
    constexpr float foldHeight = 600, foldedHeight = 150;
    engine::Tweens& tweens = Tweens();
    tweens.Resize(*plusBox, {plusBox->size().x, isFold ? foldHeight : foldedHeight}, 0.3f)
        .SetEase(engine::Ease::OutCubic);
    tweens.Rotate(*iconFold, isFold ? 180 : 0, 0.5f).SetEase(engine::Ease::OutCubic);
    isFold = !isFold;
}

// --- The endless mode's entry

void EndlessLobbyBtn::Describe(engine::Fields& fields) {
    fields("title", title)("particle", particle)("light", light);
}

void EndlessLobbyBtn::OnLoaded() {
    bg = object().Get<engine::Image>();
}

void EndlessLobbyBtn::SetState(bool state) {
    object().Get<UIButton>()->SetEnabled(state);
    title->SetActive(state);
    particle->SetActive(state);
    bg->color = state ? engine::Color{} : engine::Color{0.2735849f, 0.2000267f, 0.2433978f, 1};
}

void EndlessLobbyBtn::OnFrame(float) {
    const auto time = static_cast<float>(std::fmod(engine::Engine::Get().time(), 3600));
    light->color.a = (std::cos(3 * time) + 1) * 0.2f;
}

// --- The hero

void CardBtn::OnLoaded() {
    object().SetScale({RandomTools::Next(2) == 0 ? -1.f : 1.f, 1});
}

}  // namespace duskvale
