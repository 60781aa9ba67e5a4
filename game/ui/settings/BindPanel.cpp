#include "game/ui/settings/BindPanel.h"

#include "engine/draw/Text.h"
#include "engine/scene/PartOf.h"
#include "game/data/stores/UserInfoData.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/GameTips.h"
#include "game/net/SendEventLogic.h"

namespace duskvale {

void BindPanel::OnOpen() {
    ShowState();
    Listen<UserInfoChanged>([this] {
        const bool wasBound = loginBtn->Disable();
        ShowState();
        if (!wasBound && loginBtn->Disable()) GameTips::Open("手机绑定成功");
    });
}

void BindPanel::ShowState() {
    const bool isBound = UserInfoData::Instance && !UserInfoData::Instance->phoneNo.empty();
    loginBtn->Disable(isBound);
    engine::PartOf<engine::Text>(loginBtn->object(), "label").SetText(isBound ? "已绑定" : "绑定");
}

void BindPanel::SendCode(const std::string& phoneNo) {
    SendEventLogic::BindCode(phoneNo);
}

void BindPanel::Finish(const std::string& phoneNo, const std::string& code) {
    SendEventLogic::BindPhoneNo(phoneNo, code);
}

}  // namespace duskvale
