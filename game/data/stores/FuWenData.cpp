#include "game/data/stores/FuWenData.h"

#include <algorithm>
#include <array>

#include "game/data/config/CfgManager.h"

namespace duskvale {
namespace {

using Property = FuWenData::FuWenProperty;

struct PropertyInfo {
    Property property;
    // How saves name it.
    const char* key;
    const char* name;
    bool isShare;
};

constexpr std::array<PropertyInfo, 5> properties{{
    {Property::Hp1, "Hp1", "初始生命值", false},
    {Property::Def1, "Def1", "初始护甲", false},
    {Property::HandCard, "HandCard", "手牌上限", false},
    {Property::Hp2, "Hp2", "初始生命值", true},
    {Property::Def2, "Def2", "初始护甲", true},
}};

const PropertyInfo* Find(Property property) {
    const auto found = std::find_if(properties.begin(), properties.end(),
                                    [property](const PropertyInfo& info) { return info.property == property; });
    return found == properties.end() ? nullptr : &*found;
}

}  // namespace

const FuWenVal* FuWenData::Value() const {
    static const FuWenVal zeros;
    const RuneCfg* kind = CfgManager::GetFuWenCfg(fuWenCfgId);
    if (!kind) return nullptr;
    const auto found = kind->attrs.find(quality);
    return found == kind->attrs.end() ? &zeros : &found->second;
}

std::string FuWenData::GetPropertyName(FuWenProperty property) {
    const PropertyInfo* info = Find(property);
    return info ? info->name : "未知属性";
}

std::string FuWenData::GetPropertyValue(FuWenProperty property, int amount) {
    const PropertyInfo* info = Find(property);
    return "+" + std::to_string(amount) + (info && info->isShare ? "%" : "");
}

void FuWenData::Members(engine::JsonMembers& json) {
    json("itemId", itemId);
    json("rid", rid);
    json("index", index);
    json("fuWenCfgId", fuWenCfgId);
    json("quality", quality);
    json("star", star);

    std::map<std::string, int> named;
    for (const auto& [held, amount] : property) {
        if (const PropertyInfo* info = Find(held)) named[info->key] = amount;
    }
    json.Property("property", named, [this](const std::map<std::string, int>& read) {
        property.clear();
        for (const PropertyInfo& info : properties) {
            if (const auto found = read.find(info.key); found != read.end()) property[info.property] = found->second;
        }
    });
}

}  // namespace duskvale
