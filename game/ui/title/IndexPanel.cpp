#include "game/ui/title/IndexPanel.h"

#include <cstdio>
#include <string>
#include <utility>

#include "engine/assets/Fields.h"
#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "game/data/config/Cfgm.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/Release.h"
#include "game/framework/base/Session.h"
#include "game/framework/base/Tools.h"
#include "game/framework/save/GlobalData.h"
#include "game/framework/time/StartTimes.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/Confirm.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/framework/window/UIWait.h"
#include "game/net/GameServerManagement.h"
#include "game/net/SendEventLogic.h"
#include "game/net/platform/Platform.h"
#include "game/ui/ImageSize.h"
#include "game/ui/title/AccountWindows.h"
#include "game/ui/title/AnnouncementPanel.h"
#include "game/ui/title/ChangeServerPanel.h"
#include "game/ui/title/LegalInformation.h"
#include "game/ui/title/MonsterAnimation.h"

namespace duskvale {
namespace {

engine::Ref<IndexPanel> ins;
// From the wish for another account until somebody is logged in again.
bool isSwitching = false;
const ResetWithGame reset(isSwitching);

}  // namespace

// --- Showing it

IndexPanel* IndexPanel::TryOpen() {
    if (ins) return ins.Get();
    ins = RM::GetPrefab<IndexPanel>("IndexPanel");
    // Behind panels and questions, in front of the game's own screens.
    if (ins) Extends::SetParentInSpriteGroup(ins->object(), UIM::Layer(2));
    return ins.Get();
}

bool IndexPanel::IsOpen() {
    return static_cast<bool>(ins);
}

void IndexPanel::Close() {
    if (ins) ins->object().Destroy();
}

void IndexPanel::ShowProgress() {
    IndexPanel* panel = TryOpen();
    if (!panel) return;
    panel->processGroup->SetActive(true);
    if (panel->login) panel->login->SetActive(false);
    SetPro(0);
}

void IndexPanel::SetPro(float pro) {
    if (!ins) return;
    char percent[16];
    std::snprintf(percent, sizeof percent, "%.2f%%", static_cast<double>(pro) * 100);
    ins->text->SetText(percent);
    ins->bar->SetSize({ins->max * pro, ins->bar->size().y});
}

void IndexPanel::ShowLogin(bool relogin) {
    StartTimes::Passed("login");
    StartTimes::End();
    if (relogin && Platform::Now) Platform::Now->Login();
    if (UIM::IsShow<StartPanel>()) return;  // the other way in has its place
    IndexPanel* panel = TryOpen();
    if (!panel || !panel->MakeLoginPart()) return;
    panel->processGroup->SetActive(false);
    panel->login->SetActive(true);
    SetAccountServerInfo();
    PlayMusic(SoundConfig::Bg::bg_login);
    // This device has one account of its own, so it comes back.
    if (!relogin && !GlobalData::NowPlatformUserId.empty() && std::exchange(isSwitching, false))
        GameTips::Open("已重新登录本机账号，换号请点“手机”");
}

void IndexPanel::Describe(engine::Fields& fields) {
    fields("bg", bg)("processGroup", processGroup)("loginPlace", loginPlace)("bar", bar);
    fields("loadingText", loadingText)("versionText", versionText)("text", text);
    fields("monsterAnimations", monsterAnimations);
}

void IndexPanel::OnLoaded() {
    max = bar->size().x;
    versionText->SetText("version " + Release::GameVersion);
}

void IndexPanel::OnStart() {
    SetImageSize(*bg);
    for (const auto& monster : monsterAnimations) monster->Play();
}

void IndexPanel::OnResize() {
    SetImageSize(*bg);
}

void IndexPanel::OnFrame(float) {
    constexpr int refresh = 10, dotFrames = 40, mostDots = 4;
    if (!processGroup->activeSelf() || ++_frame % refresh != 0) return;
    loadingText->SetText("加载中" + std::string(static_cast<std::size_t>(_frame / dotFrames % mostDots), '.'));
}

// --- The login part

bool IndexPanel::MakeLoginPart() {
    if (login) return true;
    engine::Object* made = RM::GetPrefab("titleLogin");
    if (!made) return false;
    engine::Fields fields(*made);
    fields("btnStart", btnStart)("btnAgeRestriction", btnAgeRestriction)("btnPrivacyPolicy", btnPrivacyPolicy);
    fields("btnUserAgreement", btnUserAgreement)("btnAnnouncement", btnAnnouncement);
    fields("btnSwitchAccount", btnSwitchAccount)("btnChangeServer", btnChangeServer);
    fields("btnAccountLogin", btnAccountLogin);
    fields("serverName", serverName)("serverState", serverState)("tipsObject", tipsObject)("tips", tips);
    login = made;
    Extends::SetParentInSpriteGroup(*login, *loginPlace);

    btnStart->SetClick([] { ClickLogin(); });
    btnChangeServer->SetClick([] { UIM::Open<ChangeServerPanel>([](ChangeServerPanel& panel) { panel.SetData(); }); });
    btnSwitchAccount->SetClick([] {
        isSwitching = true;
        UIWait::Open(0, "");
        if (Platform::Now) Platform::Now->Logout();
    });
    btnAccountLogin->SetClick([] { UIM::Open<StartPanel>(); });
    btnAnnouncement->SetClick([] { AnnouncementPanel::Show(); });
    btnUserAgreement->SetClick([] { LegalInformation::Read(LegalInfoType::UserAgreement); });
    btnPrivacyPolicy->SetClick([] { LegalInformation::Read(LegalInfoType::PrivacyPolicy); });
    btnAgeRestriction->SetClick([] { LegalInformation::Read(LegalInfoType::AgeRestriction); });
    return true;
}

void IndexPanel::SetAccountServerInfo() {
    if (!ins || !ins->login) return;
    const ZoneStatusVo* zone = GameServerManagement::GetCurrentServerInfo();
    ins->serverName->SetText(zone ? zone->name : "请选择区服");
    ins->serverState->color =
        Tools::GetSeverStatusColor(zone ? static_cast<ServerStatus>(zone->status) : ServerStatus::Unavailable);
    ins->CheckServerState(zone);
}

void IndexPanel::CheckServerState(const ZoneStatusVo* zone) {
    const bool isClosed = zone && zone->status == static_cast<int>(ServerStatus::Unavailable);
    tipsObject->SetActive(isClosed);
    btnStart->object().SetActive(!isClosed);
    if (!isClosed) return;
    std::string lines = zone->tips;
    for (std::size_t at = 0; (at = lines.find("\\n", at)) != std::string::npos;) lines.replace(at, 2, "\n");
    tips->SetText(lines);
}

void IndexPanel::ClickLogin() {
    if (GlobalData::NowPlatformUserId.empty()) {
        UIWait::Open(0, "");
        if (Platform::Now) Platform::Now->Login();
        return;
    }
    const ZoneStatusVo* zone = GameServerManagement::GetCurrentServerInfo();
    if (!zone) {
        GameTips::Open("请选择服务器");
        // Without a list there is nothing to choose from: ask for it again.
        SendEventLogic::LoginServer();
        return;
    }
    if (zone->status == static_cast<int>(ServerStatus::Unavailable)) return;
    const auto enter = [id = zone->zoneId] {
        UIWait::Open(0, "");
        SendEventLogic::LoginGameServer(id);
    };
    if (!GlobalData::Instance->isByPhone) return enter();
    // He would find himself a newcomer.
    Confirm::Open(
        "上次用的是手机账号。\n要改用本机账号吗？\n继续原来的进度，请点“手机”。",
        [enter](bool isOk) {
            if (isOk) enter();
        },
        true);
}

}  // namespace duskvale
