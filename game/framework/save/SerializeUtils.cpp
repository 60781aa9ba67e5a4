#include "game/framework/save/SerializeUtils.h"

#include "engine/base/Json.h"

namespace duskvale {

std::string SerializeUtils::JsonSerialize(const engine::Json& object) {
    return object.dump(-1, ' ', false, engine::Json::error_handler_t::replace);
}

engine::Json SerializeUtils::JsonDeserialize(std::string_view text) {
    return engine::Json::parse(text);
}

}  // namespace duskvale
