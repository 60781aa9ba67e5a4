#include "engine/anim/Clip.h"

#include <algorithm>
#include <stdexcept>

#include "engine/assets/Fields.h"
#include "engine/base/Json.h"
#include "engine/draw/Image.h"
#include "engine/scene/Object.h"

namespace engine {
namespace {

constexpr const char* propertyNames[] = {"position", "x",     "y",    "scale",  "rotation", "size",
                                         "alpha",    "color", "fill", "active", "sprite"};
constexpr const char* easeNames[] = {
    "InQuad",     "OutQuad",     "InOutQuad", "InCubic",    "OutCubic",  "InOutCubic", "InQuart",    "OutQuart",
    "InOutQuart", "InQuint",     "OutQuint",  "InOutQuint", "InSine",    "OutSine",    "InOutSine",  "InExpo",
    "OutExpo",    "InOutExpo",   "InCirc",    "OutCirc",    "InOutCirc", "Linear",     "Spring",     "InBounce",
    "OutBounce",  "InOutBounce", "InBack",    "OutBack",    "InOutBack", "InElastic",  "OutElastic", "InOutElastic"};
static_assert(std::size(easeNames) == static_cast<size_t>(Ease::Count));

int Find(const std::string& name, const char* const* begin, const char* const* end) {
    auto found = std::find(begin, end, name);
    return found == end ? -1 : static_cast<int>(found - begin);
}

std::array<float, 4> ReadValue(const Json& json, Clip::Property property) {
    if (property == Clip::Property::Color) {
        Color color = ReadColor(json);
        return {color.r, color.g, color.b, color.a};
    }
    if (json.is_boolean()) return {json.get<bool>() ? 1.0f : 0.0f};
    if (json.is_number()) return {json.get<float>(), json.get<float>()};
    return {json.at(0).get<float>(), json.at(1).get<float>()};
}

Clip::Track ReadTrack(const std::string& name, const Json& keys, Fields& fields) {
    Clip::Track track;
    size_t point = name.rfind('.');
    if (point == std::string::npos) throw std::invalid_argument("track \"" + name + "\" names no \".property\"");
    track.path = name.substr(0, point);
    std::string property = name.substr(point + 1);
    if (property.starts_with('_')) {
        track.property = Clip::Property::Material;
        track.materialValue = property;
    } else {
        int index = Find(property, std::begin(propertyNames), std::end(propertyNames));
        if (index < 0) throw std::invalid_argument("no property \"" + property + "\" can be animated");
        track.property = static_cast<Clip::Property>(index);
    }
    for (const Json& json : keys) {
        Clip::Key key;
        key.time = json.at(0).get<float>();
        if (track.property == Clip::Property::Sprite)
            key.sprite = fields.FindSprite(json.at(1).get<std::string>());
        else
            key.value = ReadValue(json.at(1), track.property);
        if (json.size() > 2) {
            int ease = Find(json.at(2).get<std::string>(), std::begin(easeNames), std::end(easeNames));
            if (ease < 0) throw std::invalid_argument("no ease is called " + json.at(2).dump());
            key.ease = static_cast<Ease>(ease);
        }
        if (!track.keys.empty() && key.time < track.keys.back().time)
            throw std::invalid_argument("the keys of \"" + name + "\" are not in the order of their times");
        track.keys.push_back(std::move(key));
    }
    if (track.keys.empty()) throw std::invalid_argument("track \"" + name + "\" has no keys");
    return track;
}

void Set(Object& target, const Clip::Track& track, const std::array<float, 4>& v, const SpritePtr& sprite) {
    using Property = Clip::Property;
    switch (track.property) {
        case Property::Position:
            return target.SetLocalPosition({v[0], v[1]});
        case Property::X:
            return target.SetLocalPosition({v[0], target.localPosition().y});
        case Property::Y:
            return target.SetLocalPosition({target.localPosition().x, v[0]});
        case Property::Scale:
            return target.SetScale({v[0], v[1]});
        case Property::Rotation:
            return target.SetRotation(v[0]);
        case Property::Size:
            return target.SetSize({v[0], v[1]});
        case Property::Alpha:
            return target.SetAlpha(v[0]);
        case Property::Active:
            return target.SetActive(v[0] > 0.5f);
        default:
            break;
    }
    Graphic* graphic = target.Get<Graphic>();
    if (!graphic) return;
    if (track.property == Property::Color) {
        graphic->color = {v[0], v[1], v[2], v[3]};
    } else if (track.property == Property::Material) {
        if (!graphic->material) return;
        auto found = graphic->material->values.find(track.materialValue);
        if (found != graphic->material->values.end())
            found->second = v[0];
        else
            graphic->material->values.emplace(track.materialValue, v[0]);
    } else if (auto* image = dynamic_cast<Image*>(graphic)) {
        if (track.property == Property::Fill)
            image->fill = v[0];
        else if (image->sprite != sprite)
            image->sprite = sprite;
    }
}

}  // namespace

Clip Clip::Read(const Json& json, Fields& fields) {
    Clip clip;
    clip.loop = json.value("loop", false);
    float last = 0;
    if (auto tracks = json.find("tracks"); tracks != json.end())
        for (const auto& [name, keys] : tracks->items()) {
            clip.tracks.push_back(ReadTrack(name, keys, fields));
            last = std::max(last, clip.tracks.back().keys.back().time);
        }
    if (auto events = json.find("events"); events != json.end())
        for (const Json& event : *events) {
            clip.events.push_back({event.at(0).get<float>(), event.at(1).get<std::string>(),
                                   event.size() > 2 ? event.at(2).get<int>() : 0});
            last = std::max(last, clip.events.back().time);
        }
    std::ranges::stable_sort(clip.events, {}, &Event::time);
    clip.length = json.value("length", last);
    if (clip.length < last) throw std::invalid_argument("its length ends before its last key");
    return clip;
}

void Clip::Show(Object& root, float time) {
    for (Track& track : tracks) {
        Object* target = track.target.Get();
        if (!target) {
            target = track.path.empty() ? &root : root.FindPath(track.path);
            if (!target) continue;
            track.target = target;
        }
        size_t next = 0;
        while (next < track.keys.size() && track.keys[next].time <= time) ++next;
        const Key& before = track.keys[next ? next - 1 : 0];
        const Key& after = track.keys[std::min(next, track.keys.size() - 1)];
        std::array<float, 4> value = before.value;
        if (after.time > before.time && track.property != Property::Active) {
            float t = Apply(after.ease, (time - before.time) / (after.time - before.time));
            for (size_t i = 0; i < value.size(); ++i) value[i] += (after.value[i] - before.value[i]) * t;
        }
        Set(*target, track, value, before.sprite);
    }
}

}  // namespace engine
