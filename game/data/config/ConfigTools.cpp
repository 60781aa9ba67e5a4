#include "game/data/config/ConfigTools.h"

#include <optional>
#include <stdexcept>
#include <unordered_map>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/data/config/AttributeValues.h"
#include "game/data/config/LevelAttributes.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"

namespace duskvale {
namespace {

constexpr int FramesToLive = 60;

struct ParsedText {
    int liveLeft = FramesToLive;
    engine::Json attributes;
};

std::unordered_map<std::string, ParsedText> parsedTexts;
const ResetWithGame reset(parsedTexts);

const char taskOwner = 0;
Callback TaskCallback() {
    return Callback(&taskOwner, "Task", &ConfigTools::Task);
}

// One level's value of a type that may be nothing.
template <class T>
std::optional<T> ConvertOptional(const engine::Json& element) {
    if constexpr (std::is_same_v<T, std::string>) {
        if (element.is_string()) return element.get<std::string>();
    } else {
        if (element.is_structured()) return engine::FromJson<T>(element);
    }
    return std::nullopt;
}

template <class T>
using Element = std::conditional_t<std::is_arithmetic_v<T>, T, std::optional<T>>;

template <class T>
std::vector<Element<T>> ParseCfg(const engine::Json& attributes, std::string_view name) {
    std::vector<Element<T>> values;
    const auto found = attributes.find(std::string(name));
    if (found == attributes.end()) return values;
    if (!found->is_array()) throw std::runtime_error(std::string(name) + " is no list of one value per level");
    for (const engine::Json& element : *found) {
        if constexpr (std::is_arithmetic_v<T>) {
            try {
                values.push_back(engine::FromJson<T>(element));
            } catch (const std::exception&) {
                engine::Log::Error("属性:" + std::string(name) + ",数据[" + element.dump() + "]转化为整数失败:");
                throw;
            }
        } else {
            values.push_back(ConvertOptional<T>(element));
        }
    }
    return values;
}

}  // namespace

const engine::Json& ConfigTools::GetParsed(const std::string& owner, const std::string& text) {
    if (const auto found = parsedTexts.find(owner); found != parsedTexts.end()) {
        found->second.liveLeft = FramesToLive;
        return found->second.attributes;
    }
    engine::Json attributes = engine::Json::parse(text);
    if (!attributes.is_object()) throw std::runtime_error("attributes are no JSON object");
    if (parsedTexts.empty()) FM::RegisterUpdate(TaskCallback());
    return parsedTexts.emplace(owner, ParsedText{FramesToLive, std::move(attributes)}).first->second.attributes;
}

void ConfigTools::Task() {
    for (auto entry = parsedTexts.begin(); entry != parsedTexts.end();) {
        entry = --entry->second.liveLeft <= 0 ? parsedTexts.erase(entry) : std::next(entry);
    }
    if (parsedTexts.empty()) FM::CancelUpdate(TaskCallback());
}

template <class T>
AttributeValue<T> LevelAttributes::Get(std::string_view name, int level) const {
    using Values = std::vector<Element<T>>;
    const Values* values = nullptr;
    for (const Typed& held : *typed) {
        if (held.name == name && *held.type == typeid(T)) {
            values = static_cast<const Values*>(held.values.get());
            break;
        }
    }
    if (!values) {
        try {
            auto parsed = std::make_shared<Values>(ParseCfg<T>(ConfigTools::GetParsed(owner, text), name));
            values = parsed.get();
            typed->push_back({std::string(name), &typeid(T), std::move(parsed)});
        } catch (const std::exception&) {
            if (!ownerName.empty()) {
                engine::Log::Error("解析" + ownerName + "配置出现异常,字段:[" + std::string(name) + "],配置:" + text);
            }
            throw;
        }
    }
    const Element<T>* value = ConfigTools::GetAttrByIndex(*values, level - 1);
    if constexpr (std::is_arithmetic_v<T>) {
        return value ? *value : T{};
    } else {
        return value && *value ? &**value : nullptr;
    }
}

// The types that attributes may have.
template int LevelAttributes::Get<int>(std::string_view, int) const;
template float LevelAttributes::Get<float>(std::string_view, int) const;
template double LevelAttributes::Get<double>(std::string_view, int) const;
#define ATTRIBUTE_TYPE(T) template const T* LevelAttributes::Get<T>(std::string_view, int) const
#define ATTRIBUTE_RECORD(T) \
    ATTRIBUTE_TYPE(T);      \
    ATTRIBUTE_TYPE(std::vector<T>)
ATTRIBUTE_RECORD(std::string);
ATTRIBUTE_TYPE(std::vector<int>);
ATTRIBUTE_TYPE(std::vector<CardType>);
ATTRIBUTE_RECORD(InitTagVo);
ATTRIBUTE_RECORD(CardFilterCfg);
ATTRIBUTE_RECORD(CardGenCfg);
ATTRIBUTE_RECORD(SoundPlayCfgVo);
ATTRIBUTE_RECORD(PlayParticlesCfg);
ATTRIBUTE_RECORD(ChangeTypeValCfg);
ATTRIBUTE_RECORD(TagSelectorCfg);

}  // namespace duskvale
