#pragma once
#include <array>
#include <string>

#include "game/data/stores/PlayerStore.h"

namespace duskvale {

struct UserInfoChanged {
    static constexpr const char* Name = "UserInfoChange";
};

// The player's profile. The server sends it whole.
class UserInfoData : public PlayerStore<UserInfoData> {
  public:
    // Goods ids.
    int avatar = 0;
    int avatarBorder = 0;
    int roleBorder = 0;
    // Empty when none is bound.
    std::string phoneNo;
    std::string account;
    // Two ids of name parts such as "12_40"; empty until the player picks a name.
    std::string nickName;
    // Bonuses to the numbers of every role.
    int maxHp = 0;
    int handCardCount = 0;
    int armor = 0;
    std::string guideState;
    int mallLv = 0;
    // The diamonds that watching an advertisement brings.
    int diamond = 0;
    int mallExp = 0;
    int needExp = 0;

    // The ids in nickName, two zeros when there are none. Not saved.
    std::array<int, 2> names{};

    static void Update(const std::shared_ptr<UserInfoData>& info, int version);
    // What a nickname of two part ids shows. In a match use CfgManager::GetName: there a computer's name is plain text.
    static std::string GetName(const std::string& nickName);

    void LoadSuc() override;
    void Members(engine::JsonMembers& json) override;
};

}  // namespace duskvale
