#include "game/ui/title/AccountWindows.h"

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Toggle.h"
#include "game/framework/base/EM.h"
#include "game/framework/time/FM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/net/NetEvents.h"
#include "game/net/SendEventLogic.h"
#include "game/net/platform/TrueNameLogin.h"
#include "game/ui/title/IndexPanel.h"
#include "game/ui/title/LegalInformation.h"
#include "game/ui/title/SoulHelp.h"

namespace duskvale {
namespace {

// Shows the privacy policy; who has opened it is taken to agree.
void ReadPolicy(engine::Toggle& agreed) {
    UIM::Open<SoulHelp>([](SoulHelp& window) {
        window.SetContent(LegalInformation::GetLegalInformation(LegalInfoType::PrivacyPolicy));
    });
    agreed.Set(true);
}

}  // namespace

// --- StartPanel

void StartPanel::Describe(engine::Fields& fields) {
    fields("startGame", startGame)("loginBtn", loginBtn);
}

void StartPanel::OnCreated() {
    startGame->SetClick([] { UIM::Open<TavikShiming>(); });
    loginBtn->SetClick([] { UIM::Open<TavikLoginPanel>(); });
}

void StartPanel::OnStart() {
    IndexPanel::Close();
}

// --- TavikLoginPanel

void TavikLoginPanel::Describe(engine::Fields& fields) {
    fields("phone", phone)("code", code)("codeBtnText", codeBtnText)("codeBtn", codeBtn);
    fields("loginBtn", loginBtn)("yinsibtn", yinsibtn)("toggle", toggle);
}

void TavikLoginPanel::OnCreated() {
    yinsibtn->SetClick([this] { ReadPolicy(*toggle); });
    codeBtn->SetClick([this] { SendEventLogic::LoginCode(phone->text()); });
    loginBtn->SetClick([this] { Login(); });
    Extends::AddClick(mask->object(), [this] { UIM::Close(*this); });
    EM::Add<CheckCodeSent>(this, [] { codes.Sent(); });
}

void TavikLoginPanel::OnFrame(float) {
    codes.Show(*codeBtn, *codeBtnText);
}

void TavikLoginPanel::Login() {
    constexpr int pauseMs = 3000;
    if (onlogin) return;
    if (!toggle->isOn()) return GameTips::Open("请同意隐私协议");
    if (phone->text().empty()) return GameTips::Open("请输入手机号");
    if (code->text().empty()) return GameTips::Open("请输入验证码");
    onlogin = true;
    SendEventLogic::AccountLogin(phone->text(), code->text());
    FM::Delay(pauseMs, {this, [this] { onlogin = false; }});
}

// --- TavikShiming

void TavikShiming::Describe(engine::Fields& fields) {
    fields("checkBtn", checkBtn);
}

void TavikShiming::OnCreated() {
    Extends::AddClick(mask->object(), [this] { UIM::Close(*this); });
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
    Extends::AddClick(mask->object(), [this] { UIM::Close(*this); });
}

void TavikTrueName::OnClickLogin() {
    TrueNameLogin::Login(toggle->isOn(), nameInput->text(), idInput->text());
}

}  // namespace duskvale
