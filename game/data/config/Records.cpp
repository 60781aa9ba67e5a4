// The small operations of the configuration records.
#include <charconv>
#include <stdexcept>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/data/LangTools.h"
#include "game/data/config/CardTables.h"
#include "game/data/config/Cfgm.h"
#include "game/data/config/ConfigTools.h"
#include "game/data/config/DailyChallengeCfg.h"
#include "game/data/config/GuideVo.h"

namespace duskvale {
namespace {

std::vector<int> ParseIntegers(const std::string& text) {
    std::vector<int> numbers;
    for (std::size_t begin = 0; begin <= text.size();) {
        const std::size_t end = std::min(text.find(',', begin), text.size());
        int number = 0;
        const auto [stop, error] = std::from_chars(text.data() + begin, text.data() + end, number);
        if (error != std::errc() || stop != text.data() + end) throw std::runtime_error("no list of integers: " + text);
        numbers.push_back(number);
        begin = end + 1;
    }
    return numbers;
}

int ValueAtLevel(const std::vector<int>& values, int level) {
    const int* value = ConfigTools::GetAttrByIndex(values, level - 1);
    return value ? *value : 0;
}

}  // namespace

std::vector<int> InitTagVo::InitParam() const {
    return _params.empty() ? std::vector<int>{} : ParseIntegers(_params);
}

std::string InitTagVo::GetTagDisplayName() const {
    const TagVo* tag = tagId.empty() ? nullptr : CardTables::GetTag(tagId);
    if (!tag) return "";
    return remark.empty() ? LangTools::GetLocalString(tag->nameKey) : remark;
}

void MonsterGroupVo::ParseNatureCfg() const {
    natureParsed = true;
    nature.clear();
    if (natureCfg.empty()) return;
    static const std::unordered_map<std::string, NatureType> names = {
        {"None", NatureType::None}, {"Fire", NatureType::Fire}, {"Ice", NatureType::Ice}, {"Dark", NatureType::Dark}};
    const engine::Json parsed = engine::Json::parse(natureCfg);
    for (const auto& [key, factors] : parsed.items()) {
        const auto name = names.find(key);
        const NatureType type = name != names.end() ? name->second : static_cast<NatureType>(std::stoi(key));
        nature[type] = engine::FromJson<NatureFactorCfg>(factors);
    }
}

const NatureFactorCfg* MonsterGroupVo::GetNatureFactorCfg(NatureType type) const {
    if (!natureParsed) ParseNatureCfg();
    const auto found = nature.find(type);
    return found == nature.end() ? nullptr : &found->second;
}

double MonsterGroupVo::GetHurtFactor(NatureType type) const {
    const NatureFactorCfg* factors = GetNatureFactorCfg(type);
    return factors ? factors->hurt : 1;
}

double MonsterGroupVo::GetResumeFactor(NatureType type) const {
    const NatureFactorCfg* factors = GetNatureFactorCfg(type);
    return factors ? factors->resume : 1;
}

void CardVo::Members(engine::JsonMembers& json) {
    json("id", id);
    json("className", className);
    json("res", res);
    json("cardName", cardName);
    json("cardType", cardType);
    json("subType", subType);
    json("maxLv", maxLv);
    json("lvConfig", lvConfig.text);
    json("cardRemark", cardRemark);
    json("evaluate", evaluate);
    json("cardHiddenMode", cardHiddenMode);
    json("nameKey", nameKey);
    json("canInHand", engine::Flag{canInHand});
    json("typeCfg", typeAttr);
    json("_initTags", _initTags);
    lvConfig.owner = "card" + std::to_string(id);
    lvConfig.ownerName = cardName;
}

const std::vector<InitTagVo>& CardVo::InitTags() const {
    if (!_initTagVos) {
        _initTagVos = std::make_shared<std::vector<InitTagVo>>();
        if (!_initTags.empty()) engine::FromJson(engine::Json::parse(_initTags), *_initTagVos);
    }
    return *_initTagVos;
}

template <class T>
const T& CardVo::GetTypeCfg() const {
    if (!_typeCfg) {
        auto settings = std::make_shared<T>();
        const engine::Json json = engine::Json::parse(typeAttr.empty() ? "{}" : typeAttr);
        if (!json.is_null()) engine::FromJson(json, *settings);
        _typeCfg = settings;
    }
    return *static_cast<const T*>(_typeCfg.get());
}
template const FloorCardVo& CardVo::GetTypeCfg<FloorCardVo>() const;
template const FoodCardVo& CardVo::GetTypeCfg<FoodCardVo>() const;

void MonsterVo::Members(engine::JsonMembers& json) {
    json("id", id);
    json("monsterName", monsterName);
    json("hasSoul", engine::Flag{hasSoul});
    json("invalidAttackType", invalidAttackType);
    json("bossType", bossType);
    json("cardHiddenMode", cardHiddenMode);
    json("nameKey", nameKey);
    json("className", className);
    json("res", res);
    json("attrConfig", attrConfig.text);
    json("remark", remark);
    json("coins", coins);
    json("endlessGrowBase", endlessGrowBase);
    json("canBeSuper", engine::Flag{canBeSuper});
    json("monsterGroup", groupId);
    json("borderEffect", borderEffect);
    attrConfig.owner = "monster" + std::to_string(id);
    attrConfig.ownerName = monsterName;
}

const std::vector<int>& MonsterVo::GetCoinArr() const {
    if (coinArr.empty()) {
        try {
            coinArr = ParseIntegers(coins);
        } catch (const std::exception&) {
            coinArr = {0};
        }
    }
    return coinArr;
}

void RoleVo::Members(engine::JsonMembers& json) {
    json("id", id);
    json("res", res);
    json("maxHp", maxHp);
    json("handCardCount", handCardCount);
    json("armor", armor);
    json("fuWenSlotCount", fuWenSlotCount);
    json("remark", remark);
    json("nameKey", nameKey);
    json("className", className);
    json("unlockNeed", unlockNeed);
    json("conditionParam1", conditionParam1);
    json("attrJson", attrJson.text);
    attrJson.owner = "role" + std::to_string(id);
}

int RoleVo::GetMaxHp(int level) const {
    return ValueAtLevel(maxHp, level);
}
int RoleVo::GetArmor(int level) const {
    return ValueAtLevel(armor, level);
}
int RoleVo::GetHandCardCount(int level) const {
    return ValueAtLevel(handCardCount, level);
}

RoleVo RoleVo::CreateNew(std::optional<int> hp, std::optional<int> armorValue, std::optional<int> handCards) const {
    RoleVo copy = *this;
    if (hp) copy.maxHp = {*hp};
    if (armorValue) copy.armor = {*armorValue};
    if (handCards) copy.handCardCount = {*handCards};
    return copy;
}

namespace {
constexpr const char* comparerNames[] = {"Eq", "Gt", "Lt", "GtAndEq", "LtAndEq"};
}

void to_json(engine::Json& out, const ComparerType& comparer) {
    out = comparerNames[comparer.value];
}

void from_json(const engine::Json& in, ComparerType& comparer) {
    for (int value = ComparerType::Eq; value <= ComparerType::LtAndEq; ++value) {
        if (in == comparerNames[value] || in == value) {
            comparer.value = static_cast<ComparerType::Value>(value);
            return;
        }
    }
    throw std::runtime_error("no comparison: " + in.dump());
}

std::string TaskItemVo::GetRemark() const {
    std::string text = remark;
    const std::string value = std::to_string(targetValue);
    for (std::size_t at = 0; (at = text.find("{num}", at)) != std::string::npos; at += value.size()) {
        text.replace(at, 5, value);
    }
    return text;
}

std::vector<GuideVo> GuideCfg::Vos() const {
    return engine::FromJson<std::vector<GuideVo>>(engine::Json::parse(content));
}

}  // namespace duskvale
