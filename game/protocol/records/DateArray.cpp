#include "game/protocol/records/DateArray.h"

#include <vector>

#include "engine/base/Json.h"
#include "engine/base/JsonMembers.h"
#include "game/framework/time/DateTime.h"

namespace duskvale {

void to_json(engine::Json& out, const DateArray& date) {
    const DateTime& time = date.value;
    out = engine::Json::array({time.year, time.month, time.day, time.hour, time.minute, time.second});
}

void from_json(const engine::Json& in, DateArray& date) {
    auto parts = engine::FromJson<std::vector<int>>(in);
    date.value = {};
    if (parts.size() < 3) return;
    parts.resize(6);
    // A date that no calendar has, such as [0, 0, 0], would make the save unreadable that it ends up in.
    const DateTime read = {parts[0], parts[1], parts[2], parts[3], parts[4], parts[5]};
    if (read.IsValid()) date.value = read;
}

}  // namespace duskvale
