#include "game/ui/settings/UserSettingPanel.h"

#include <string>

#include "engine/Engine.h"
#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "game/data/stores/GroupManager.h"
#include "game/data/stores/UserInfoData.h"
#include "game/framework/save/GlobalData.h"
#include "game/framework/widget/OnOff.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/Confirm.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/net/LoginFlow.h"
#include "game/net/SendEventLogic.h"
#include "game/net/platform/PlatformConfig.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/DuskvaleGameConfig.h"
#include "game/ui/GoodsImage.h"
#include "game/ui/collection/Collected.h"
#include "game/ui/lobby/NameSelectPanel.h"
#include "game/ui/settings/AvatarSelectPanel.h"
#include "game/ui/settings/BindPanel.h"
#include "game/ui/settings/Yinsi.h"

namespace duskvale {
namespace {

enum LightState { LightOn = 1, LightOff = 2 };

std::string ContactGroup() {
    return DuskvaleGameConfig::Now ? DuskvaleGameConfig::Now->qq : "";
}

void Show(engine::Object& bar, engine::Text& text, CollectionCfg::Type type) {
    const auto [now, total] = Collected::Of(type);
    SetBar(bar, total > 0 ? static_cast<float>(now) / static_cast<float>(total) : 0);
    text.SetText(std::to_string(now) + "/" + std::to_string(total));
}

}  // namespace

void UserSettingPanel::Describe(engine::Fields& fields) {
    fields("avatar", avatar)("border", border)("nameText", nameText)("accountText", accountText);
    fields("scoreText", scoreText)("qqText", qqText)("userIdText", userIdText)("contractUsGroup", contractUsGroup);
    fields("jiYiText", jiYiText)("soulText", soulText)("achieveText", achieveText);
    fields("jiYiSlider", jiYiSlider)("soulSlider", soulSlider)("achieveSlider", achieveSlider);
    fields("music", music)("sound", sound)("light", light);
    fields("avatarBtn", avatarBtn)("nameBtn", nameBtn)("bindBtn", bindBtn)("copyBtn", copyBtn);
    fields("logoutBtn", logoutBtn)("zhuxiao", zhuxiao)("closeBtn", closeBtn);
    fields("btnUserAgreement", btnUserAgreement)("btnPrivacyPolicy", btnPrivacyPolicy);
    fields("btnAgeRestriction", btnAgeRestriction);
}

void UserSettingPanel::OnCreated() {
    CloseWith(*closeBtn, *this);
    avatarBtn->SetClick([] { UIM::Open<AvatarSelectPanel>(); });
    nameBtn->SetClick([] { UIM::Open<NameSelectPanel>(); });
    bindBtn->SetClick([] { UIM::Open<BindPanel>(); });
    copyBtn->SetClick([this] { CopyQq(); });
    logoutBtn->SetClick(LoginFlow::Logout);
    zhuxiao->SetClick([this] { OnClickZhuXiao(); });
    btnUserAgreement->SetClick([] { Yinsi::Open(LegalInfoType::UserAgreement); });
    btnPrivacyPolicy->SetClick([] { Yinsi::Open(LegalInfoType::PrivacyPolicy); });
    btnAgeRestriction->SetClick([] { Yinsi::Open(LegalInfoType::AgeRestriction); });
    BindSwitches();
}

void UserSettingPanel::BindSwitches() {
    // Each stores its state and lets the device follow.
    sound->OnValueChange = [this] {
        GlobalData::Instance->sound = sound->state;
        GlobalData::Instance->Save();
        GlobalData::hooks.resetVolumes();
    };
    music->OnValueChange = [this] {
        GlobalData::Instance->music = music->state;
        GlobalData::Instance->Save();
        GlobalData::hooks.resetVolumes();
    };
    light->OnValueChange = [this] {
        GlobalData::Instance->lightState = light->state ? LightOn : LightOff;
        GlobalData::Instance->Save();
        GlobalData::hooks.switchBloom(light->state);
    };
}

void UserSettingPanel::OnOpen() {
    Listen<UserInfoChanged>([this] { Refresh(); });
    const auto showScore = [this] { scoreText->SetText(std::to_string(GroupManager::allCardScore)); };
    Listen<CardScoreChanged>(showScore);
    showScore();
    SendEventLogic::Ask(Requests::CardScore{});
    const GlobalData& device = *GlobalData::Instance;
    music->SetState(device.music);
    sound->SetState(device.sound);
    light->SetState(device.lightState == LightOn);
    userIdText->SetText("id:" + (device.nowUserId ? std::to_string(*device.nowUserId) : ""));
    ShowProgress();
    ShowContact();
    Refresh();
}

void UserSettingPanel::ShowProgress() {
    Show(*jiYiSlider, *jiYiText, CollectionCfg::Fragments);
    Show(*soulSlider, *soulText, CollectionCfg::Monsters);
    Show(*achieveSlider, *achieveText, CollectionCfg::Achievements);
}

void UserSettingPanel::ShowContact() {
    // A server without a group of players has nothing to copy.
    contractUsGroup->SetActive(PlatformConfig::Load().ShowContractUs() && !ContactGroup().empty());
    qqText->SetText("QQ群: <color=#44eeee>" + ContactGroup() + "</color>");
}

void UserSettingPanel::Refresh() {
    const auto& user = UserInfoData::Instance;
    if (!user) return;
    ShowGoods(*avatar, user->avatar);
    ShowGoods(*border, user->avatarBorder);
    nameText->SetText(UserInfoData::GetName(user->nickName));
    RefreshAccount();
}

void UserSettingPanel::RefreshAccount() {
    const std::string& phone = UserInfoData::Instance->phoneNo;
    const bool canBind = PlatformConfig::Load().CanAccount();
    const bool isFree = canBind && phone.empty();
    bindBtn->object().SetActive(isFree);
    accountText->object().SetActive(!isFree);
    if (isFree) return;
    constexpr std::size_t shownStart = 3, shownEnd = 7;
    const AccountInfo* account = GlobalData::Instance->GetNowAccount();
    const std::string name = account ? account->account : "";
    const std::string end = phone.size() > shownEnd ? phone.substr(shownEnd) : "";
    accountText->SetText(canBind ? phone.substr(0, shownStart) + "****" + end : name);
}

void UserSettingPanel::CopyQq() {
    engine::Engine::Get().SetClipboard(ContactGroup());
    GameTips::Open("QQ群已复制");
}

void UserSettingPanel::OnClickZhuXiao() {
    Confirm::Open(
        "点击确定将退出登录。您的账号和进度不会被删除，下次登录可以继续游戏。\n要删除单机账号，请删除本机游戏数据。",
        [](bool isOk) {
            if (isOk) LoginFlow::Logout();
        },
        true);
}

}  // namespace duskvale
