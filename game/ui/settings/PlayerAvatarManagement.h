#pragma once
#include <vector>

namespace duskvale {

struct GoodsCfg;

enum class AvatarSelectType { Avatar, Border, RoleBorder };

// One adornment of the table.
struct PlayerResItem {
    const GoodsCfg* good = nullptr;
    bool unlock = false;  // the player owns it
};

// What the player chooses to wear, until he confirms it.
class PlayerAvatarManagement {
  public:
    static void Refresh();  // to what he wears
    static std::vector<PlayerResItem> GetList(AvatarSelectType type);
    static int Selected(AvatarSelectType type);
    static void Change(AvatarSelectType type, int goodsId);
    static void Save();
};

}  // namespace duskvale
