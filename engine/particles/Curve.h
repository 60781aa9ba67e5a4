#pragma once
#include <array>

#include "engine/base/Geometry.h"
#include "engine/base/JsonFwd.h"

namespace engine {

class Fields;

// Numbers between two ends, of which every particle draws one. In templates: a number, or [lowest, highest].
struct Range {
    float min = 0, max = 0;

    float At(float t) const { return min + (max - min) * t; }
    void Describe(Fields& fields, const char* name);
};

// A value that changes over a life, straight from key to key. In templates: a single value, or [[time, value], ...]
// with times from 0 to 1.
template <class T>
struct Curve {
    struct Key {
        float time;
        T value;
    };
    std::array<Key, 6> keys;
    int count = 0;  // 0: always `otherwise`

    T At(float time, T otherwise) const {
        if (count == 0) return otherwise;
        int next = 0;
        while (next < count && keys[next].time <= time) ++next;
        if (next == 0) return keys[0].value;
        if (next == count) return keys[count - 1].value;
        const Key &a = keys[next - 1], &b = keys[next];
        return Mix(a.value, b.value, (time - a.time) / (b.time - a.time));
    }
    void Describe(Fields& fields, const char* name);

  private:
    static float Mix(float a, float b, float t) { return a + (b - a) * t; }
    static Color Mix(const Color& a, const Color& b, float t) {
        return {Mix(a.r, b.r, t), Mix(a.g, b.g, t), Mix(a.b, b.b, t), Mix(a.a, b.a, t)};
    }
};

}  // namespace engine
