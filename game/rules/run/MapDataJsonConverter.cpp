#include "game/rules/run/MapDataJsonConverter.h"

#include "engine/base/Json.h"
#include "engine/base/JsonMembers.h"
#include "engine/base/Log.h"
#include "game/rules/cards/CardReferences.h"
#include "game/rules/run/BaseMapData.h"

namespace duskvale {

engine::Json MapDataJsonConverter::WriteJson(const BaseMapData& map) {
    CardReferences references;
    engine::Json model = engine::ToJson(map);
    return {{"d", std::move(model)}, {"c", std::move(references.cards)}};
}

void MapDataJsonConverter::ReadJson(const engine::Json& snapshot, BaseMapData& map) {
    engine::Log::Info(std::string("开始解析") + typeid(map).name());
    if (!snapshot.is_object() || !snapshot.contains("d")) return;
    const CardReferences references(snapshot.value("c", engine::Json::object()));
    engine::FromJson(snapshot["d"], map);
}

}  // namespace duskvale
