#include "game/data/stores/UserInfoData.h"

#include "game/data/config/CfgManager.h"

namespace duskvale {

void UserInfoData::Update(const std::shared_ptr<UserInfoData>& info, int version) {
    if (!info) return;
    info->LoadSuc();
    info->Changed<UserInfoChanged>(version);
}

std::string UserInfoData::GetName(const std::string& nickName) {
    const std::array<int, 2> names = CfgManager::ParseName(nickName);
    return CfgManager::GetName(std::vector<int>(names.begin(), names.end()));
}

void UserInfoData::LoadSuc() {
    names = CfgManager::ParseName(nickName);
    PlayerStore::LoadSuc();
}

void UserInfoData::Members(engine::JsonMembers& json) {
    json("avatar", avatar);
    json("avatarBorder", avatarBorder);
    json("roleBorder", roleBorder);
    json("phoneNo", phoneNo);
    json("account", account);
    json("nickName", nickName);
    json("maxHp", maxHp);
    json("handCardCount", handCardCount);
    json("armor", armor);
    json("guideState", guideState);
    json("mallLv", mallLv);
    json("diamond", diamond);
    json("mallExp", mallExp);
    json("needExp", needExp);
    json("version", version);
}

}  // namespace duskvale
