#include "server/Periods.h"

#include <algorithm>

#include "server/store/Player.h"

namespace duskvale::server {

using engine::Json;

int CountIn(const Json& entry, int period) {
    if (IntOf(entry, "period") == period) return IntOf(entry, "bought");
    for (const Json& earlier : MemberOf(entry, "earlier"))
        if (earlier[0] == period) return earlier[1].get<int>();
    return 0;
}

void AddTo(Json& entry, int period, int count) {
    constexpr std::size_t most = 40;
    const int sum = CountIn(entry, period) + count, last = IntOf(entry, "period");
    if (last != period) {
        Json earlier = Json::array();
        for (const Json& each : MemberOf(entry, "earlier"))
            if (each[0] != period) earlier.push_back(each);
        if (const int before = IntOf(entry, "bought")) earlier.push_back({last, before});
        if (earlier.size() > most) earlier.erase(0);
        entry["earlier"] = earlier;
    }
    entry["period"] = period;
    entry["bought"] = sum;
}

}  // namespace duskvale::server
