#pragma once
#include "engine/base/JsonFwd.h"

namespace duskvale {

struct DateTime;

// Wraps a date that the server writes as [year, month, day, hour, minute, second]. The time may be missing; what
// is no whole and real date is none.
struct DateArray {
    DateTime& value;
};
void to_json(engine::Json& out, const DateArray& date);
void from_json(const engine::Json& in, DateArray& date);

}  // namespace duskvale
