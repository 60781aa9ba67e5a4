#include "game/rules/run/BackData.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/framework/base/EM.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/tags/BaseTag.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {

BackData BackData::BackUp(const RoleCard& role) {
    BackData data{role.MaxHp(), role.nowHp, role.armor, {}, {}};
    engine::Json list = engine::Json::array();
    for (const TagPtr& tag : role.tags) {
        if (tag->TagId() == TagIds::ShiJianJiaoNang) continue;
        data.tags.push_back(tag->DeepCopy());
        list.push_back(engine::ToJson(*tag));
    }
    data.TagJson = list.dump();
    return data;
}

void BackData::RollBack(const RolePtr& of) const {
    RoleCard& role = *of;
    const int hpBefore = role.nowHp, armorBefore = role.armor;
    role.originalMaxHp = MaxHp;
    role.nowHp = NowHp;
    role.armor = Armor;

    std::vector<TagPtr> saved = tags;
    if (saved.empty() && !TagJson.empty()) {
        // The capsule itself was read from JSON.
        const engine::Json list = engine::Json::parse(TagJson, nullptr, false);
        if (list.is_discarded()) engine::Log::Error("时间胶囊记录无效");
        for (const engine::Json& item : list) {
            if (TagPtr tag = BaseTag::FromJson(item)) saved.push_back(std::move(tag));
        }
    }
    const TagMap current = role.tags;
    for (const TagPtr& tag : current) tag->Purify(true);
    for (const TagPtr& tag : saved) role.tags.Set(tag->DeepCopy());
    role.LoadSuc();

    EM::Send(RoleHpChangeData{nullptr, nullptr, of, role.nowHp - hpBefore});
    EM::Send(RoleArmorChangeData{of, role.armor - armorBefore, ArmorChangeSource::Other, nullptr});
    EM::Send(RoleTagChanged{of});
}

}  // namespace duskvale
