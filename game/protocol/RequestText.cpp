#include "game/protocol/RequestText.h"

#include "engine/base/Json.h"
#include "game/framework/save/SerializeUtils.h"

namespace duskvale::requesttext {

std::string WriteText(const std::function<void(engine::Json&)>& write) {
    engine::Json json;
    write(json);
    return SerializeUtils::JsonSerialize(json);
}

void ReadText(const std::string& text, const std::function<void(const engine::Json&)>& read) {
    read(SerializeUtils::JsonDeserialize(text));
}

}  // namespace duskvale::requesttext
