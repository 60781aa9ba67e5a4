#include "server/RoleLevels.h"

#include <algorithm>

#include "game/protocol/records/PlayerRecords.h"
#include "server/Catalogue.h"

namespace duskvale::server {

std::optional<NextLevel> NextLevelOf(const Catalogue& catalogue, const UserRoleDataVo& role) {
    const auto* price = catalogue.PriceOf(Upgrade::Role, role.roleId, role.lv - 1);
    if (!price) return std::nullopt;
    NextLevel next{*price};
    if (int* experience = next.price.Get(catalogue.GoodsId(GoodsType::UpgradeMaterial, 0))) {
        next.gathered = std::clamp(role.exp, 0, *experience);
        *experience -= next.gathered;
    }
    return next;
}

}  // namespace duskvale::server
