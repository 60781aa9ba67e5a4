#include "game/ui/settings/BindPanel.h"

#include "game/data/stores/UserInfoData.h"
#include "game/framework/window/GameTips.h"
#include "game/net/SendEventLogic.h"

namespace duskvale {

void BindPanel::OnOpen() {
    Listen<UserInfoChanged>([] {
        if (UserInfoData::Instance && !UserInfoData::Instance->phoneNo.empty()) GameTips::Open("手机绑定成功");
    });
}

void BindPanel::SendCode(const std::string& phoneNo) {
    SendEventLogic::BindCode(phoneNo);
}

void BindPanel::Finish(const std::string& phoneNo, const std::string& code) {
    SendEventLogic::BindPhoneNo(phoneNo, code);
}

}  // namespace duskvale
