#include "game/framework/base/Integer.h"

#include "engine/base/JsonMembers.h"

namespace duskvale {

void to_json(engine::Json& out, Integer number) {
    engine::WriteJson(out, number.value);
}

void from_json(const engine::Json& in, Integer& number) {
    number = engine::json::IsNull(in) ? 0 : engine::FromJson<std::int32_t>(in);
}

}  // namespace duskvale
