#include "engine/particles/Curve.h"

#include <stdexcept>

#include "engine/assets/Fields.h"
#include "engine/base/Json.h"

namespace engine {
namespace {

void Read(const Json& json, float& value) {
    value = json.get<float>();
}

void Read(const Json& json, Color& value) {
    value = ReadColor(json);
}

}  // namespace

void Range::Describe(Fields& fields, const char* name) {
    fields(name, [this](const Json& json) {
        bool single = json.is_number();
        min = (single ? json : json.at(0)).get<float>();
        max = (single ? json : json.at(1)).get<float>();
    });
}

template <class T>
void Curve<T>::Describe(Fields& fields, const char* name) {
    fields(name, [this](const Json& json) {
        count = 0;
        if (!json.is_array()) {
            keys[0].time = 0;
            Read(json, keys[0].value);
            count = 1;
            return;
        }
        if (json.size() > keys.size()) throw std::invalid_argument("a curve has six keys at most");
        for (const Json& key : json) {
            keys[static_cast<size_t>(count)].time = key.at(0).get<float>();
            Read(key.at(1), keys[static_cast<size_t>(count)].value);
            ++count;
        }
    });
}

template struct Curve<float>;
template struct Curve<Color>;

}  // namespace engine
