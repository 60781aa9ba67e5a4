/*
 * Leads the player from the start window either to the login by phone or, through a notice, to the
 * form for the real name. PhoneWindow runs the phone form and its checks, while its subclass
 * supplies the code's pause, the sending and the login itself. Both forms carry a toggle for the
 * privacy policy, which opening the policy also switches on. The requests go out through
 * SendEventLogic and TrueNameLogin.
 */
#include "game/ui/title/AccountWindows.h"

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Toggle.h"
#include "game/framework/base/EM.h"
#include "game/framework/time/FM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/net/NetEvents.h"
#include "game/net/SendEventLogic.h"
#include "game/net/platform/TrueNameLogin.h"
#include "game/ui/title/IndexPanel.h"
#include "game/ui/title/LegalInformation.h"

namespace duskvale {
namespace {

// Who has opened the privacy policy is taken to agree.
void ReadPolicy(engine::Toggle& agreed) {
    LegalInformation::ReadPolicyPage();
    agreed.Set(true);
}

}  // namespace

// --- StartPanel

void StartPanel::Describe(engine::Fields& fields) {
    fields("startGame", startGame)("loginBtn", loginBtn)("backBtn", backBtn);
}

void StartPanel::OnCreated() {
    startGame->SetClick([] { UIM::Open<TavikShiming>(); });
    loginBtn->SetClick([] { UIM::Open<TavikLoginPanel>(); });
    LeaveWith(*backBtn, *this, [this] { BackToTitle(); });
}

// The counterpart of OnOpen, which closes IndexPanel: this window goes first, then IndexPanel
// takes over again.
void StartPanel::BackToTitle() {
    UIM::Close(*this);
    IndexPanel::ShowLogin(false);
}

void StartPanel::OnOpen() {
    IndexPanel::Close();
}

// --- The phone's number and code

void PhoneWindow::Describe(engine::Fields& fields) {
    fields("phone", phone)("code", code)("codeBtnText", codeBtnText)("codeBtn", codeBtn);
    fields("loginBtn", loginBtn)("yinsibtn", yinsibtn)("toggle", toggle);
}

void PhoneWindow::OnCreated() {
    yinsibtn->SetClick([this] { ReadPolicy(*toggle); });
    codeBtn->SetClick([this] { SendCode(phone->text()); });
    loginBtn->SetClick([this] { ClickFinish(); });
    Extends::AddClick(mask->object(), [this] { UIM::Close(*this); }).leadsBack = true;
    // Added once at creation, so it also hears answers that come after the window has closed. The
    // test of isOpen keeps those from reaching Codes().
    EM::Add<CheckCodeSent>(this, [this] {
        if (isOpen) Codes().Sent();
    });
}

void PhoneWindow::OnFrame(float) {
    // Handing over the button and its text on every frame lets them follow the pause without an
    // event of their own.
    Codes().Show(*codeBtn, *codeBtnText);
}

// The first check that fails shows its tip and ends the click, so Finish gets two texts that are
// not empty, and only with the policy agreed to.
void PhoneWindow::ClickFinish() {
    if (!toggle->isOn()) return GameTips::Open("请同意隐私协议");
    if (phone->text().empty()) return GameTips::Open("请输入手机号");
    if (code->text().empty()) return GameTips::Open("请输入验证码");
    Finish(phone->text(), code->text());
}

void TavikLoginPanel::SendCode(const std::string& phoneNo) {
    SendEventLogic::LoginCode(phoneNo);
}

void TavikLoginPanel::Finish(const std::string& phoneNo, const std::string& code) {
    constexpr int pauseMs = 3000;
    // The lock opens by time and not by the server's answer: of clicks at 0, 1 and 3.5 seconds,
    // the first and the last send a login.
    if (onlogin) return;
    onlogin = true;
    SendEventLogic::AccountLogin(phoneNo, code);
    FM::Delay(pauseMs, {this, [this] { onlogin = false; }});
}

// --- TavikShiming

void TavikShiming::Describe(engine::Fields& fields) {
    fields("checkBtn", checkBtn);
}

void TavikShiming::OnCreated() {
    Extends::AddClick(mask->object(), [this] { UIM::Close(*this); }).leadsBack = true;
    checkBtn->SetClick([this] {
        UIM::Close(*this);
        UIM::Open<TavikTrueName>();
    });
}

// --- TavikTrueName

void TavikTrueName::Describe(engine::Fields& fields) {
    fields("nameInput", nameInput)("idInput", idInput)("loginBtn", loginBtn)("yinsibtn", yinsibtn)("toggle", toggle);
}

void TavikTrueName::OnCreated() {
    yinsibtn->SetClick([this] { ReadPolicy(*toggle); });
    loginBtn->SetClick([this] { OnClickLogin(); });
    // The only way back, since the form asks for what not everybody wants to give.
    Extends::AddClick(mask->object(), [this] { UIM::Close(*this); }).leadsBack = true;
}

void TavikTrueName::OnClickLogin() {
    // Nothing is tested here, unlike in ClickFinish: the toggle's state and both texts go on as
    // they are.
    TrueNameLogin::Login(toggle->isOn(), nameInput->text(), idInput->text());
}

}  // namespace duskvale
