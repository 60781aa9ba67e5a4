#include "game/ui/settings/PlayerAvatarManagement.h"

#include <array>

#include "game/data/config/GoodsManager.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/data/stores/UserInfoData.h"
#include "game/framework/base/Session.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"

namespace duskvale {
namespace {

using Choice = std::array<int, 3>;  // goods ids, by AvatarSelectType
PerPlayer<Choice> selected;

Choice Worn() {
    const auto& user = UserInfoData::Instance;
    return user ? Choice{user->avatar, user->avatarBorder, user->roleBorder} : Choice{};
}

// Who wears nothing of a kind starts with the first that he owns.
int FirstOwned(AvatarSelectType type) {
    for (const PlayerResItem& item : PlayerAvatarManagement::GetList(type)) {
        if (item.unlock) return item.good->id;
    }
    return 0;
}

}  // namespace

void PlayerAvatarManagement::Refresh() {
    *selected = Worn();
    for (std::size_t i = 0; i < selected->size(); ++i) {
        int& goods = (*selected)[i];
        if (goods <= 0) goods = FirstOwned(static_cast<AvatarSelectType>(i));
    }
}

std::vector<PlayerResItem> PlayerAvatarManagement::GetList(AvatarSelectType type) {
    constexpr std::array kinds = {GoodsType::Avatar, GoodsType::Border, GoodsType::RoleBorder};
    std::vector<PlayerResItem> items;
    for (const GoodsCfg* good : GoodsManager::GetAllByType(kinds[static_cast<std::size_t>(type)])) {
        items.push_back({good, UserGoodsData::GetGoodsNum(good->id) > 0});
    }
    return items;
}

int PlayerAvatarManagement::Selected(AvatarSelectType type) {
    return (*selected)[static_cast<std::size_t>(type)];
}

void PlayerAvatarManagement::Change(AvatarSelectType type, int goodsId) {
    (*selected)[static_cast<std::size_t>(type)] = goodsId;
}

void PlayerAvatarManagement::Save() {
    if (*selected == Worn()) return;
    const auto& [avatar, avatarBorder, roleBorder] = *selected;
    SendEventLogic::Ask(Requests::UpdateAdornment{avatar, avatarBorder, roleBorder});
}

}  // namespace duskvale
