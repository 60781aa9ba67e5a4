#include "game/ui/role/RoleSelectWindow.h"

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "game/data/TutorialCues.h"
#include "game/data/config/ChapterCfg.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/config/RoleVo.h"
#include "game/data/goods/HunHuoManager.h"
#include "game/data/stores/CardSetData.h"
#include "game/data/stores/UserFuWenData.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/data/stores/UserRoleData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/EM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/DuskvaleGameConfig.h"
#include "game/ui/PriceText.h"
#include "game/ui/Shortage.h"
#include "game/ui/decks/CardGroupList.h"
#include "game/ui/decks/SelectCardGroup.h"
#include "game/ui/role/RoleView.h"
#include "game/ui/role/RoleViewContent.h"
#include "game/ui/run/GameWindow.h"
#include "game/ui/run/Modes.h"
#include "game/ui/shell/MainUI.h"

namespace duskvale {

namespace {

constexpr engine::Color Normal{0, 0.9647059f, 1, 1};
constexpr engine::Color NotEnough{1, 0.2046183f, 0, 1};

}  // namespace

// --- Opening and closing

void RoleSelectWindow::Describe(engine::Fields& fields) {
    fields("roleViewContent", roleViewContent)("preBtn", preBtn)("nextBtn", nextBtn)("backBtn", backBtn);
    fields("startBtn", startBtn)("chuzhanBtn", chuzhanBtn)("unlockBtn", unlockBtn)("cardGroup", cardGroup)("hunhuoObj",
                                                                                                           hunhuoObj);
    fields("startGroup", startGroup)("unlockGroup", unlockGroup)("hunHuoCostText", hunHuoCostText);
    fields("unlockCostNum", unlockCostNum)("cardGroupName", cardGroupName)("partImage", partImage);
}

void RoleSelectWindow::OnCreated() {
    const auto atRest = [this](UIButton& button, std::function<void()> click) {
        button.SetClick([this, click = std::move(click)] {
            if (!_animationPlaying) click();
        });
    };
    atRest(*preBtn, [this] { _animationPlaying = roleViewContent->Pre(); });
    atRest(*nextBtn, [this] { _animationPlaying = roleViewContent->Next(); });
    atRest(*backBtn, [this] { ClickBack(); });
    backBtn->leadsBack = true;
    atRest(*startBtn, [this] { ClickStart(); });
    atRest(*chuzhanBtn, [this] { ClickStart(); });
    atRest(*unlockBtn, [this] { SendEventLogic::Ask(Requests::UnlockRole{roleViewContent->NowRole().id}); });
    atRest(*cardGroup, [this] { ClickGroup(); });
    cardGroup->isLongTouch = true;
    cardGroup->OnLongTouch = [this] {
        if (!_animationPlaying) PickGroup();
    };
    roleViewContent->onRest = [this](bool isAtRest) { SetBtnEnable(isAtRest); };
    EM::Add<CardSetSelected>(this, [this] { SetGroupName(); });
    EM::Add<CardSetsChanged>(this, [this] { SetGroupName(); });
}

void RoleSelectWindow::OnOpen() {
    Listen<GoodsChanged>([this] { RefreshSoon(); });
    Listen<RunesChanged>([this] { RefreshSoon(); });
    Listen<UserRolesChanged>([this] { RefreshSoon(); });
    Listen<StaminaChanged>([this] { RefreshBtn(); });
    roleViewContent->mode = &Mode::Of(run.gameMode);
    OnRefresh();
    if (MainUI* shell = UIM::Get<MainUI>()) {
        shell->SetShiBanShow(false);
        const ChapterInfoCfg* chapter = run.chapter > 0 ? ChapterCfgManager::GetChapterInfo(run.chapter) : nullptr;
        if (chapter) shell->SetBgAndFg(chapter->bg, chapter->fg, true, true);
    }
    cardGroup->object().SetActive(Mode::Of(run.gameMode).needsDeck);
    const bool isPriced = GetHunHuoCost() >= 0;
    hunhuoObj->SetActive(isPriced);
    startBtn->object().SetActive(isPriced);
    chuzhanBtn->object().SetActive(!isPriced);
    SetGroupName();
    EM::Send(TutorialCues::RoleSelectOpened);
}

void RoleSelectWindow::OnRefresh() {
    roleViewContent->Refresh();
}

// --- The buttons

void RoleSelectWindow::SetBtnEnable(bool enable) {
    _animationPlaying = !enable;
    RefreshBtn();
}

void RoleSelectWindow::RefreshBtn() {
    constexpr float dimmed = 0.6f;
    for (const auto& button : {preBtn, nextBtn}) button->object().SetAlpha(_animationPlaying ? dimmed : 1);
    if (_animationPlaying) return;
    nextBtn->object().SetActive(roleViewContent->HasNext());
    preBtn->object().SetActive(roleViewContent->HasPre());

    const bool isOwned = UserRoleData::GetUserRoleData(roleViewContent->NowRole().id) != nullptr;
    startGroup->SetActive(isOwned && run.gameMode != GameMode::None);
    unlockGroup->SetActive(!isOwned);
    if (!isOwned) return ShowUnlock();
    const int cost = GetHunHuoCost();
    const bool isEnough = HunHuoManager::count >= cost;
    hunHuoCostText->SetText(std::to_string(cost));
    hunHuoCostText->color = isEnough ? Normal : NotEnough;
    startBtn->DisableFor(Shortage(GoodsManager::HunHuo, HunHuoManager::count, cost));
}

void RoleSelectWindow::ShowUnlock() {
    const RoleVo& role = roleViewContent->NowRole();
    const GoodsCfg* fragment = GoodsManager::GetByTypeAndSubType(GoodsType::RoleFragment, role.id);
    const int owned = fragment ? UserGoodsData::GetGoodsNum(fragment->id) : 0;
    if (fragment) partImage->sprite = RM::GetSprite(fragment->res);
    unlockCostNum->SetText(PriceText(owned, role.unlockNeed));
    unlockBtn->DisableFor(Shortage(fragment ? fragment->id : 0, owned, role.unlockNeed));
}

void RoleSelectWindow::SetGroupName() {
    const CardSetData::Deck deck = CardSetData::GetNowUse();
    cardGroupName->SetText(deck && !deck->setName.empty() ? deck->setName : "选择卡组");
}

int RoleSelectWindow::GetHunHuoCost() const {
    return Mode::Of(run.gameMode).cost(run);
}

void RoleSelectWindow::ClickGroup() {
    UIM::Open<CardGroupList>();
}

// The short way for who only wants another of his decks.
void RoleSelectWindow::PickGroup() {
    const CardSetData::Deck deck = CardSetData::GetNowUse();
    if (!deck) return ClickGroup();
    UIM::Open<SelectCardGroup>([id = deck->id](SelectCardGroup& picker) { picker.Open(id); });
}

void RoleSelectWindow::ClickBack() {
    Mode::Of(run.gameMode).back();
}

// --- The start

void RoleSelectWindow::ClickStart() {
    if (HunHuoManager::count < GetHunHuoCost()) return GameTips::Open("魂火不足");
    const CardSetData::Deck deck = CardSetData::GetNowUse();
    const Mode& mode = Mode::Of(run.gameMode);
    if (mode.needsDeck && !deck) return GameTips::Open("开始关卡之前您需要先指定一个卡组");
    SetBtnEnable(false);
    run.roleId = roleViewContent->NowRole().id;
    run.cardSet = mode.needsDeck ? deck->id : 0;
    mode.start(run);
    mode.remember(run);
}

void RoleSelectWindow::GameStart(int roleId) {
    if (roleId != roleViewContent->NowRole().id) roleViewContent->SetNowRole(roleId);
    if (!_tempAvatar) {
        _tempAvatar = UIM::Layer(1).AddChild("tempAvatar").Add<engine::Image>();
        _tempAvatar->keepAspect = true;
    }
    const engine::Image& avatar = roleViewContent->NowRoleView().Avatar();
    engine::Object& flying = _tempAvatar->object();
    flying.SetActive(true);
    flying.SetScale(1);
    flying.SetSize(avatar.object().size());
    flying.SetWorldPosition(avatar.object().worldPosition());
    _tempAvatar->sprite = avatar.sprite;
    _tempAvatar->color = {};
    GameWindow::SetOpenData(*_tempAvatar);
    UIM::Switch<GameWindow>(WindowCloseMovie::Fade, WindowOpenMovie::None);
}

}  // namespace duskvale
