#include "game/ui/summon/ChouKaPanel.h"

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "engine/particles/Particles.h"
#include "game/data/TutorialCues.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/framework/assets/AssetModule.h"
#include "game/framework/base/Tools.h"
#include "game/framework/sound/GlobalVolumeManager.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/UIM.h"
#include "game/net/NetEvents.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/ui/lobby/LobbyWindow.h"
#include "game/ui/mall/PurchaseWindow.h"
#include "game/ui/summon/ChouKaBuy.h"
#include "game/ui/summon/ChouKaHelp.h"
#include "game/ui/summon/ChouKaManager.h"

namespace duskvale {

void ChouKaPanel::Describe(engine::Fields& fields) {
    fields("oneBtn", oneBtn)("fiveBtn", fiveBtn)("addZhaohuan", addZhaohuan)("addDiamond", addDiamond);
    fields("closeBtn", closeBtn)("helpBtn", helpBtn)("zhaohuanBook", zhaohuanBook)("diamond", diamond);
    fields("bichu", bichu)("curCount", curCount)("oneBtn", oneImage)("fiveBtn", fiveImage)("bichuImage", bichuImage);
    fields("swirl", swirl)("swirlParticle", swirlParticle)("swirlSubParticle", swirlSubParticle);
    fields("door", door)("skip", skip)("onePrice", onePrice);
}

void ChouKaPanel::OnCreated() {
    swirlMaterial = AssetModule::GetMaterial("shaders/materials/swirl");
    swirl->material = swirlMaterial;
    oneBtn->SetClick([this] { ClickOne(); });
    fiveBtn->SetClick([this] { ClickFive(); });
    addZhaohuan->SetClick([this] { ClickAddZhaoHuan(); });
    addDiamond->SetClick([this] { ClickAddDiamond(); });
    helpBtn->SetClick([this] { ClickHelp(); });
    LeaveWith(*closeBtn, *this, [this] { ClickClose(); });
    Extends::AddClick(*skip, ChouKaManager::Skip, false).leadsBack = true;
}

void ChouKaPanel::OnOpen() {
    Listen<GoodsChanged>([this] { Refresh(); });
    Listen<LotteryChanged>([this] { Refresh(); });
    Listen<RequestFailed>([](const RequestFailed& request) {
        if (request.at == &Requests::ChouKa::at) ChouKaManager::Fail();
    });
    Refresh();
    PlayMusic(SoundConfig::Bg::bg_story_c_3);
    if (SoundManager::Instance) {
        environment = SoundManager::Instance->PlayEffect(SoundConfig::Effect::environmentLoop1, true);
        flame = SoundManager::Instance->PlayEffect(SoundConfig::Effect::flame, true);
    }
    ChangeState(0);
    SetButtons(true);
    // A new day may have begun.
    SendEventLogic::Ask(Requests::GetLotteryData{});
    EM::Send(TutorialCues::SummoningOpened);
}

void ChouKaPanel::OnClosed() {
    Silence();
    if (GlobalVolumeManager::Instance) GlobalVolumeManager::Instance->ResetExposure();
    ChouKaManager::ClearEffect();
}

void ChouKaPanel::OnDestroy() {
    Silence();
    AssetModule::BackMaterial(swirlMaterial);
    Window::OnDestroy();
}

void ChouKaPanel::Silence() {
    for (SoundNode* sound : {&environment, &flame}) {
        if (*sound) (*sound)->Stop(true, 0.5f);
        *sound = {};
    }
}

void ChouKaPanel::Refresh() {
    const bool isFree = ChouKaManager::FreeCount() > 0;
    oneImage->sprite = RM::GetSprite(isFree ? "btn_zhaohuan0ci" : "btn_zhaohuan1ci");
    oneBtn->SetNew(isFree);
    onePrice->SetActive(!isFree);
    zhaohuanshuCount = UserGoodsData::GetGoodsNum(GoodsManager::Zhaohuan);
    zhaohuanBook->SetText(Tools::GetNumStr(zhaohuanshuCount));
    diamond->SetText(Tools::GetNumStr(UserGoodsData::GetGoodsNum(GoodsManager::Diamond)));
    const auto [left, rarity] = ChouKaManager::GetBiChu();
    bichu->SetText("再抽<color=#D78A1A> " + std::to_string(left) + " </color>次必出");
    bichuImage->sprite = RM::GetSprite(ChouKaManager::TypeToImageName(rarity));
    const auto [today, most] = ChouKaManager::GetCurrentCount();
    curCount->SetText("今日已召唤: " + std::to_string(today) + "/" + std::to_string(most));
}

void ChouKaPanel::ChangeState(int state) {
    const bool isSummoning = state == 1;
    for (const auto& particles : {swirlParticle, swirlSubParticle}) particles->rate = isSummoning ? 50 : 15;
    if (swirlMaterial) swirlMaterial->values.insert_or_assign("_Speed", isSummoning ? 1.0f : 0.25f);
    if (isSummoning) Tweens().ShakeScale(*door, 1, 0.05f, 5);
    if (!GlobalVolumeManager::Instance) return;
    GlobalVolumeManager::Instance->SetExposureShine(true, 0, isSummoning ? 0.75f : 0.25f, isSummoning ? 2 : 1);
}

void ChouKaPanel::SetButtons(bool isEnabled) {
    oneBtn->Disable(!isEnabled);
    fiveBtn->Disable(!isEnabled);
    skip->SetActive(!isEnabled);
}

bool ChouKaPanel::IsWaiting() const {
    return skip->activeSelf();
}

engine::Vec2 ChouKaPanel::DoorPlace() const {
    return door->worldPosition();
}

void ChouKaPanel::ClickOne() {
    if (zhaohuanshuCount <= 0 && ChouKaManager::FreeCount() <= 0) return ClickAddZhaoHuan();
    ChouKaManager::Start(ChouKaType::One);
    SetButtons(false);
}

void ChouKaPanel::ClickFive() {
    if (zhaohuanshuCount <= 4 && ChouKaManager::FreeCount() <= 4) return ClickAddZhaoHuan();
    ChouKaManager::Start(ChouKaType::Five);
    SetButtons(false);
}

void ChouKaPanel::ClickAddZhaoHuan() {
    UIM::Open<ChouKaBuy>();
}

void ChouKaPanel::ClickAddDiamond() {
    PurchaseWindow::Open(PurchaseShopType::Diamond);
}

void ChouKaPanel::ClickHelp() {
    UIM::Open<ChouKaHelp>([](ChouKaHelp& help) { help.OpenHelp(); });
}

void ChouKaPanel::ClickClose() {
    UIM::Switch<LobbyWindow>();
}

}  // namespace duskvale
