#pragma once
#include <array>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/JsonFwd.h"
#include "engine/base/Ref.h"
#include "engine/draw/Sprite.h"
#include "engine/tween/Tween.h"

namespace engine {

class Fields;
class Object;

// One moving picture of a template: what changes on which object, and when. Written as
//   {"length": 0.6, "loop": false,
//    "tracks": {"panel.scale": [[0, 0.5], [0.3, 1, "OutBack"]],    the value at a time, and how it got there
//               ".alpha": [[0, 0], [0.2, 1]],                      nothing before the point: the animator's own object
//               "pic.sprite": [[0, "slime"], [0.1, "slime_hit"]]},
//    "events": [[0.3, "PlaySound", 4], [0.6, "Complete"]]}
// Tracks may drive: position, x, y, scale, rotation, size, alpha, color, fill, active, sprite, and any number of the
// graphic's material by its name with a leading underscore. Without a length a clip ends with its last key or event.
struct Clip {
    enum class Property { Position, X, Y, Scale, Rotation, Size, Alpha, Color, Fill, Active, Sprite, Material };
    struct Key {
        float time = 0;
        std::array<float, 4> value{};
        SpritePtr sprite;
        Ease ease = Ease::Linear;
    };
    struct Track {
        std::string path;
        Property property;
        std::string materialValue;
        std::vector<Key> keys;
        Ref<Object> target;  // found when the clip first plays
    };
    struct Event {
        float time;
        std::string operation;
        int argument;
    };

    float length = 0;
    bool loop = false;
    std::vector<Track> tracks;
    std::vector<Event> events;  // by time

    // Throws std::exception with an explanation.
    static Clip Read(const Json& json, Fields& fields);
    // Puts all objects where the clip has them at this time.
    void Show(Object& root, float time);
};

}  // namespace engine
