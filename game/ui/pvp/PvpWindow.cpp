#include "game/ui/pvp/PvpWindow.h"

#include "engine/assets/Fields.h"
#include "game/data/LangTools.h"
#include "game/data/TutorialCues.h"
#include "game/data/config/CardTables.h"
#include "game/data/stores/CardSetData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/UIM.h"
#include "game/net/SendEventLogic.h"
#include "game/net/pvp/PvpEvents.h"
#include "game/net/pvp/PvpManagement.h"
#include "game/protocol/records/DuskvaleGameConfig.h"
#include "game/ui/CardPictures.h"
#include "game/ui/SoulHelp.h"
#include "game/ui/decks/CardGroupList.h"
#include "game/ui/lobby/LobbyWindow.h"
#include "game/ui/pvp/PvpLevelInfoWindow.h"
#include "game/ui/pvp/PvpMatchPanels.h"
#include "game/ui/pvp/PvpReportWindow.h"
#include "game/ui/pvp/PvpViews.h"
#include "game/ui/rank/RankManager.h"
#include "game/ui/role/RoleSelectWindow.h"

namespace duskvale {
namespace {

std::string Rules() {
    const auto& settings = DuskvaleGameConfig::Now;
    return "<size=36>帐内对战说明:</size>\n\n开放时间：" + settings->pvpOpenStart + "-" + settings->pvpOpenEnd +
           "\n<size=32>玩法规则:</size>\n"
           " 1、玩家选择自己的卡组以及角色和符文进入系统匹配积分接近的玩家回合制战斗；\n"
           " 2、每位玩家有30秒行动时间，超时将减少3秒行动时间并扣除血量作为惩罚，血量为0则视为失败；"
           "满" +
           std::to_string(settings->pvpRounds) +
           "回合未分胜负时，生命较多的一方获胜；\n"
           " 3、胜利可升1星，失败则降1星，双方还将额外获得50点保星积分，200点保星积分可以抵扣一次失败降星，"
           "300点保星积分可以额外升一星；\n"
           " 4、根据星级晋升段位，段位越高，可获得则奖励越多。\n"
           "<size=32>段位规则:</size>\n"
           " 对弈共分5个段位：一段、二段、三段、四段、梦幻。每个段位达到100星即可晋级下一个段位，星级小于1则降段。"
           "段位统计于每周日24：00截至并结算。次周将扣除100星后计算本周初始段位。\n"
           "<size=32>段位奖励:</size>\n"
           " 在每周进行段位结算时，可以获得对应段位的奖励；\n"
           " 二段：幻石*200，头像框·初入荒野，角色框·初入荒野\n"
           " 三段：幻石*300，头像框·荒野练习生，角色框·荒野练习生\n"
           " 四段：幻石*400，头像框·荒野专家，角色框·荒野专家\n"
           " 梦幻：幻石*600，头像框·荒野领主，角色框·荒野领主\n\n"
           "<size=32>排行奖励:</size>\n"
           " 每周总排行前50名且至少有1星的玩家将会额外获得幻石以及其他奖励,奖励于每周一凌晨00:00发放。";
}

}  // namespace

void PvpWindow::Describe(engine::Fields& fields) {
    fields("btnBack", btnBack)("btnMatch", btnMatch)("btnRank", btnRank)("btnReport", btnReport);
    fields("btnExplanation", btnExplanation)("btnCardGroup", btnCardGroup)("btnRoleSelect", btnRoleSelect);
    fields("btnLevelInfo", btnLevelInfo)("btnTest", btnTest)("btnMatchText", btnMatchText);
    fields("matchTimeText", matchTimeText)("flameIcon", flameIcon);
    fields("cardGroupName", cardGroupName)("roleName", roleName)("roleImage", roleImage)("roleBg", roleBg);
    fields("cards", cards)("tier", tier)("matchingPanel", matchingPanel)("matchSuccessPanel", matchSuccessPanel);
}

void PvpWindow::OnCreated() {
    btnMatch->SetClick([this] { Match(); });
    btnRank->SetClick([] { RankManager::OpenPvpRankPanel(); });
    btnReport->SetClick(PvpReportWindow::Show);
    btnLevelInfo->SetClick([] { UIM::Open<PvpLevelInfoWindow>(); });
    btnTest->SetClick([this] {
        PvpManagement::showFlame = !PvpManagement::showFlame;
        ShowFlames();
    });
    btnExplanation->SetClick([] { UIM::Open<SoulHelp>([](SoulHelp& help) { help.SetContent(Rules()); }); });
    btnCardGroup->SetClick([] {
        UIM::Switch<CardGroupList>(WindowSwitchMode::Frog, [](CardGroupList& decks) { decks.ReturnToMatches(); });
    });
    btnRoleSelect->SetClick([] {
        GameStartReq run;
        run.gameMode = GameMode::PvP;
        UIM::Switch<RoleSelectWindow>(WindowSwitchMode::Frog, [run](RoleSelectWindow& roles) { roles.SetRun(run); });
    });
    LeaveWith(*btnBack, *this, [] {
        PvpManagement::Disconnected();
        UIM::Switch<LobbyWindow>(WindowSwitchMode::Frog);
    });
}

void PvpWindow::OnOpen() {
    Listen<PvpStandingChanged>([this] { SetData(); });
    Listen<PvpMatchFound>([this](const PvpMatchFound& found) {
        matchingPanel->Close();
        matchSuccessPanel->Open(found.start);
    });
    Listen<PvpMatchCancelled>([this] { matchingPanel->Close(); });
    Listen<CardSetsChanged>([this] { ShowDeck(); });
    Listen<CardSetSelected>([this] { ShowDeck(); });
    PlayMusic(SoundConfig::Bg::bg_pvp_l_2);
    flameBg = SoundManager::Instance->PlayEffect(SoundConfig::Effect::flame, true);
    matchingPanel->object().SetActive(false);
    matchSuccessPanel->Hide();
    SetData();
    ShowRole();
    ShowDeck();
    ShowFlames();
    RefreshMatchButton();
    if (!PvpManagement::IsConnected()) PvpManagement::StartConnect();
    if (PvpManagement::IsAvailable()) EM::Send(TutorialCues::MatchOpened);
}

void PvpWindow::OnClosed() {
    if (flameBg) flameBg->Stop(true, 0.5f);
}

void PvpWindow::OnFrame(float) {
    constexpr int pause = 15;
    if (!isOpen || tick-- > 0) return;
    tick = pause;
    RefreshMatchButton();
}

// ---- What it shows -------------------------------------------------------------------------------------------------

void PvpWindow::SetData() {
    tier->Refresh();
    PvpInfoTextBox::RefreshAll(object());
    RefreshMatchButton();
}

void PvpWindow::ShowRole() {
    const int id = PvpManagement::GetRoleId();
    const RoleVo* role = id > 0 ? CardTables::GetRole(id) : nullptr;
    roleBg->sprite = RM::GetSprite(role ? "juese_bg_" + role->res : "panel");
    roleImage->sprite = RM::GetSprite(role ? role->res + "_L" : "pvp_no_role");
    roleName->SetText(role ? LangTools::GetLocalString(role->nameKey) : "选择角色");
}

void PvpWindow::ShowDeck() {
    const CardSetData::Deck deck = CardSetData::GetNowUse();
    cardGroupName->SetText(deck && !deck->setName.empty() ? deck->setName : "选择卡组");
    ShowCardPictures(*cards, deck ? deck->cardId : std::vector<int>());
}

void PvpWindow::ShowFlames() {
    const bool burn = PvpManagement::showFlame;
    tier->SetFlames(burn);
    flameIcon->sprite = RM::GetSprite(burn ? "pvp_flame_on" : "pvp_flame_off");
}

void PvpWindow::RefreshMatchButton() {
    const bool isAvailable = PvpManagement::IsAvailable();
    btnMatchText->SetText(isAvailable ? "开始匹配" : "暂未开放");
    btnMatch->Disable(!isAvailable);
    const auto& settings = DuskvaleGameConfig::Now;
    std::string remark;
    if (!isAvailable && settings)
        remark = "开放时间：<color=#ff0>" + settings->pvpOpenStart + " - " + settings->pvpOpenEnd + "</color>";
    else if (PvpManagement::IsConnecting())
        remark = "正在连接对战服务器...";
    else if (!PvpManagement::IsConnected())
        remark = "未连接到对战服务器";
    matchTimeText->SetText(remark);
}

// ---- The way into a match ------------------------------------------------------------------------------------------

void PvpWindow::Match() {
    if (!PvpManagement::Match()) return;
    matchingPanel->Open();
}

}  // namespace duskvale
