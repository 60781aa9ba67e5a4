#include "engine/tween/Tween.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <deque>
#include <utility>

#include "engine/base/Log.h"
#include "engine/draw/Graphic.h"
#include "engine/scene/Object.h"

namespace engine {
namespace {

// Sums of 1/60 fall short of whole seconds by a little; a tween must not last a frame longer for that.
constexpr double tolerance = 1e-5;

enum class Kind {
    Custom,
    Move,
    MoveX,
    MoveY,
    MoveWorld,
    MoveAnchored,
    MoveAlong,
    Jump,
    Scale,
    Resize,
    Rotate,
    Fade,
    Tint,
    MaterialValue,
    ShakePosition,
    ShakeRotation,
    ShakeScale,
};

using Values = std::array<float, 4>;

bool IsShake(Kind kind) {
    return kind >= Kind::ShakePosition;
}

// A steady number from 0 to 1 for each swing of each shake, apart from the draws that decide play.
float Noise(uint32_t seed, uint32_t swing) {
    uint32_t x = seed * 0x9E3779B9u ^ (swing + 1) * 0x85EBCA6Bu;
    x ^= x >> 16;
    x *= 0x7FEB352Du;
    x ^= x >> 15;
    x *= 0x846CA68Bu;
    x ^= x >> 16;
    return static_cast<float>(x >> 8) / static_cast<float>(1 << 24);
}

struct Shake {
    uint32_t seed = 0;
    int swings = 1;
    float randomness = 0;
    bool fadeOut = true;
    // Where the object would be without the shake, and where the shake put it last.
    Vec2 base = {}, written = {};
    // A later shake of the same kind has the object; this one only keeps its time.
    bool covered = false;

    // Where a swing leads, as a factor of the strength. Neighbouring swings go to opposite sides.
    Vec2 Target(int swing, bool oneWay) const {
        if (swing <= 0 || swing >= swings) return {};
        float size = fadeOut ? 1 - static_cast<float>(swing) / static_cast<float>(swings) : 1;
        float stray = (Noise(seed, static_cast<uint32_t>(swing)) * 2 - 1) * randomness;
        float side = swing % 2 ? 1.0f : -1.0f;
        if (oneWay) return Vec2{side, side} * (size * (1 - std::abs(stray) / 360));
        float angle = (Noise(seed, 0) * 360 + stray) * 3.14159265f / 180;
        return Vec2{std::cos(angle), std::sin(angle)} * (size * side);
    }
    Vec2 At(float progress, bool oneWay) const {
        float place = progress * static_cast<float>(swings);
        int swing = std::min(static_cast<int>(place), swings - 1);
        Vec2 from = Target(swing, oneWay), to = Target(swing + 1, oneWay);
        return from + (to - from) * Apply(Ease::InOutSine, place - static_cast<float>(swing));
    }
};

}  // namespace

struct Tween::Entry {
    uint32_t generation = 1;
    bool live = false, paused = false, pingPong = false;
    Kind kind = Kind::Custom;
    Ease ease = Ease::Default;
    int loops = 1;
    double seconds = 0, delay = 0, elapsed = 0;
    Ref<Tracked> target;
    Values from{}, to{};

    // What only some kinds need.
    std::function<void(float)> apply;
    std::function<void()> onEnd;
    std::vector<Vec2> points;
    std::vector<float> lengths;  // from the first point to each
    std::weak_ptr<Material> material;
    std::string property;
    Shake shake;

    Object& object() const { return static_cast<Object&>(*target); }
    Vec2 Mix(float t) const { return {Number(0, t), Number(1, t)}; }
    float Number(size_t i, float t) const { return from[i] + (to[i] - from[i]) * t; }

    void Set(float progress);
    void SetAlong(float t);
    void SetShake(float t);
    Vec2 ShakenValue() const;
    void WriteShaken(Vec2 value);
    void RestoreShaken();
    void SetMaterialValue(float value) {
        if (auto shown = material.lock()) shown->values.insert_or_assign(property, value);
    }
    // Where the last run ends.
    float EndProgress() const { return pingPong && loops > 0 && loops % 2 == 0 ? 0.0f : 1.0f; }
    bool Alive() const { return live && target && (kind != Kind::MaterialValue || !material.expired()); }
};

void Tween::Entry::Set(float progress) {
    float t = IsShake(kind) ? progress : Apply(ease, progress);
    switch (kind) {
        case Kind::Custom:
            apply(t);
            break;
        case Kind::Move:
            object().SetLocalPosition(Mix(t));
            break;
        case Kind::MoveX:
            object().SetLocalPosition({Number(0, t), object().localPosition().y});
            break;
        case Kind::MoveY:
            object().SetLocalPosition({object().localPosition().x, Number(1, t)});
            break;
        case Kind::MoveWorld:
            object().SetWorldPosition(Mix(t));
            break;
        case Kind::MoveAnchored:
            object().SetAnchoredPosition(Mix(t));
            break;
        case Kind::MoveAlong:
            SetAlong(t);
            break;
        case Kind::Jump: {
            // `from[2]` is the height, `from[3]` the number of jumps.
            float hop = t * from[3];
            hop -= std::floor(hop);
            object().SetLocalPosition(Mix(t) + Vec2{0, 4 * from[2] * hop * (1 - hop)});
            break;
        }
        case Kind::Scale:
            object().SetScale(Mix(t));
            break;
        case Kind::Resize:
            object().SetSize(Mix(t));
            break;
        case Kind::Rotate:
            object().SetRotation(Number(0, t));
            break;
        case Kind::Fade:
            object().SetAlpha(Number(0, t));
            break;
        case Kind::Tint:
            static_cast<Graphic&>(*target).color = {Number(0, t), Number(1, t), Number(2, t), Number(3, t)};
            break;
        case Kind::MaterialValue:
            SetMaterialValue(Number(0, t));
            break;
        case Kind::ShakePosition:
        case Kind::ShakeRotation:
        case Kind::ShakeScale:
            SetShake(t);
            break;
    }
}

void Tween::Entry::SetAlong(float t) {
    float way = t * lengths.back();
    size_t next = 1;
    while (next + 1 < points.size() && lengths[next] < way) ++next;
    float length = lengths[next] - lengths[next - 1];
    float part = length > 0 ? (way - lengths[next - 1]) / length : 1;
    object().SetLocalPosition(points[next - 1] + (points[next] - points[next - 1]) * part);
}

Vec2 Tween::Entry::ShakenValue() const {
    if (kind == Kind::ShakePosition) return object().localPosition();
    if (kind == Kind::ShakeRotation) return {object().rotation(), 0};
    return object().scale();
}

void Tween::Entry::WriteShaken(Vec2 value) {
    if (kind == Kind::ShakePosition)
        object().SetLocalPosition(value);
    else if (kind == Kind::ShakeRotation)
        object().SetRotation(value.x);
    else
        object().SetScale(value);
    shake.written = ShakenValue();
}

void Tween::Entry::RestoreShaken() {
    if (!shake.covered && target.Get() && ShakenValue() == shake.written) WriteShaken(shake.base);
}

void Tween::Entry::SetShake(float t) {
    if (shake.covered) return;
    // Something else moved the object since: it shakes around its new place.
    Vec2 now = ShakenValue();
    if (now != shake.written) shake.base = now;
    WriteShaken(shake.base + shake.At(t, kind != Kind::ShakePosition) * Vec2{to[0], to[1]});
}

// Entries keep their place in memory while callbacks start further tweens, and are used again.
struct Tweens::Pool : Tracked {
    using Entry = Tween::Entry;
    std::deque<Entry> entries;
    std::vector<uint32_t> running;  // in the order of their start
    std::vector<uint32_t> free;
    uint32_t shakes = 0;

    Entry& Start(const Tracked& target, Kind kind, float seconds) {
        uint32_t index;
        if (free.empty()) {
            index = static_cast<uint32_t>(entries.size());
            entries.emplace_back();
        } else {
            index = free.back();
            free.pop_back();
        }
        running.push_back(index);
        Entry& entry = entries[index];
        entry.live = true;
        entry.paused = entry.pingPong = false;
        entry.kind = kind;
        entry.ease = Ease::Default;
        entry.loops = 1;
        entry.seconds = std::max(seconds, 0.0f);
        entry.delay = entry.elapsed = 0;
        entry.target = const_cast<Tracked*>(&target);
        return entry;
    }
    Tween Handle() const {  // of the latest
        return Tween(*this, running.back(), entries[running.back()].generation);
    }
    Tween Start(const Tracked& target, Kind kind, float seconds, Values from, Values to) {
        Entry& entry = Start(target, kind, seconds);
        entry.from = from;
        entry.to = to;
        return Handle();
    }
    Tween Start(Object& target, Kind kind, float seconds, Vec2 from, Vec2 to) {
        return Start(target, kind, seconds, Values{from.x, from.y}, Values{to.x, to.y});
    }

    Tween StartMaterial(const Tracked& target, const MaterialPtr& material, std::string property, float value,
                        float seconds) {
        Entry& entry = Start(target, Kind::MaterialValue, seconds);
        entry.from = {};
        if (material) {
            auto found = material->values.find(property);
            if (found != material->values.end())
                if (const float* now = std::get_if<float>(&found->second)) entry.from = {*now};
        }
        entry.to = {value};
        entry.material = material;
        entry.property = std::move(property);
        return Handle();
    }

    Tween StartShake(Object& object, Kind kind, float seconds, Vec2 strength, int vibrato, float randomness,
                     bool fadeOut) {
        // An earlier shake of the object lends its place to this one.
        Entry* earlier = UncoveredShake(object, kind);
        if (earlier) {
            earlier->RestoreShaken();
            earlier->shake.covered = true;
        }
        Entry& entry = Start(object, kind, seconds);
        entry.to = {strength.x, strength.y};
        entry.shake = {.seed = ++shakes,
                       .swings = std::max(2, static_cast<int>(static_cast<float>(vibrato) * seconds)),
                       .randomness = randomness,
                       .fadeOut = fadeOut};
        entry.shake.base = entry.shake.written = entry.ShakenValue();
        return Handle();
    }
    Entry* UncoveredShake(const Tracked& target, Kind kind) {
        for (uint32_t index : running) {
            Entry& entry = entries[index];
            if (entry.live && entry.kind == kind && entry.target.Get() == &target && !entry.shake.covered)
                return &entry;
        }
        return nullptr;
    }
    // A shake that another one had covered goes on, the latest first.
    void Uncover(const Entry& ended) {
        if (ended.shake.covered || !ended.target) return;
        for (size_t i = running.size(); i-- > 0;) {
            Entry& entry = entries[running[i]];
            if (!entry.live || entry.kind != ended.kind || entry.target != ended.target) continue;
            entry.shake.covered = false;
            entry.shake.base = entry.shake.written = entry.ShakenValue();
            return;
        }
    }

    // Handles read as ended from here on. The entry itself goes back to the pool in Frame(), as its own callback may
    // be running.
    void End(Entry& entry) {
        entry.live = false;
        ++entry.generation;
        if (IsShake(entry.kind)) {
            entry.RestoreShaken();
            Uncover(entry);
        }
    }
    void Finish(Entry& entry) {
        uint32_t generation = entry.generation;
        entry.Set(entry.EndProgress());
        if (entry.generation != generation) return;  // stopped by its own step
        auto done = std::move(entry.onEnd);
        End(entry);
        if (done) done();
    }
    template <class Wanted>
    void Stop(Wanted&& wanted, bool finish) {
        // By index: ending one may start others, which stay.
        for (size_t i = 0, count = running.size(); i < count; ++i) {
            Entry& entry = entries[running[i]];
            if (!entry.live || !wanted(entry)) continue;
            finish ? Finish(entry) : End(entry);
        }
    }

    void Step(Entry& entry, double seconds) {
        if (!entry.live) return;
        if (!entry.Alive()) return End(entry);
        if (entry.paused) return;
        entry.elapsed += seconds;
        double time = entry.elapsed - entry.delay;
        if (time < -tolerance) return;
        if (entry.seconds <= 0 || (entry.loops >= 0 && time + tolerance >= entry.seconds * entry.loops)) {
            return Finish(entry);
        }
        double runs = std::max(0.0, time) / entry.seconds;
        double run = std::floor(runs);
        auto progress = static_cast<float>(runs - run);
        if (entry.pingPong && static_cast<int64_t>(run) % 2) progress = 1 - progress;
        entry.Set(progress);
    }
    void Frame(double seconds) {
        // Tweens that start now take their first step in the next frame.
        for (size_t i = 0, count = running.size(); i < count; ++i) {
            Entry& entry = entries[running[i]];
            try {
                Step(entry, seconds);
            } catch (...) {
                Log::Caught();
                if (entry.live) End(entry);  // its next step would fail as well
            }
        }
        std::erase_if(running, [&](uint32_t index) {
            Entry& entry = entries[index];
            if (entry.live) return false;
            entry.apply = nullptr;
            entry.onEnd = nullptr;
            entry.material.reset();
            free.push_back(index);
            return true;
        });
    }
};

// --- One tween.

Tween::Tween(const Tracked& pool, uint32_t index, uint32_t generation)
    : pool_(const_cast<Tracked*>(&pool)), index_(index), generation_(generation) {}

Tween::Entry* Tween::Find() const {
    auto* pool = static_cast<Tweens::Pool*>(pool_.Get());
    if (!pool) return nullptr;
    Entry& entry = pool->entries[index_];
    return entry.live && entry.generation == generation_ ? &entry : nullptr;
}

Tween& Tween::SetEase(Ease ease) {
    if (Entry* entry = Find()) entry->ease = ease;
    return *this;
}

Tween& Tween::SetDelay(float seconds) {
    if (Entry* entry = Find()) entry->delay = seconds;
    return *this;
}

Tween& Tween::SetLoops(int times, bool pingPong) {
    if (Entry* entry = Find()) {
        entry->loops = times;
        entry->pingPong = pingPong;
    }
    return *this;
}

Tween& Tween::OnEnd(std::function<void()> done) {
    if (Entry* entry = Find()) entry->onEnd = std::move(done);
    return *this;
}

bool Tween::IsRunning() const {
    Entry* entry = Find();
    return entry && entry->Alive();
}

float Tween::Duration() const {
    Entry* entry = Find();
    return entry ? static_cast<float>(entry->seconds) : 0;
}

void Tween::Pause(bool paused) {
    if (Entry* entry = Find()) entry->paused = paused;
}

void Tween::Kill() {
    if (Entry* entry = Find()) static_cast<Tweens::Pool&>(*pool_).End(*entry);
}

void Tween::Finish() {
    Entry* entry = Find();
    if (!entry) return;
    auto& pool = static_cast<Tweens::Pool&>(*pool_);
    entry->Alive() ? pool.Finish(*entry) : pool.End(*entry);
}

// --- All tweens.

Tweens::Tweens() : pool_(std::make_unique<Pool>()) {}
Tweens::~Tweens() = default;

Tween Tweens::Run(const Tracked& target, float seconds, std::function<void(float)> apply) {
    pool_->Start(target, Kind::Custom, seconds).apply = std::move(apply);
    return pool_->Handle();
}

Tween Tweens::Wait(const Tracked& target, float seconds) {
    return Run(target, seconds, [](float) {});
}

Tween Tweens::Move(Object& object, Vec2 localPosition, float seconds) {
    return pool_->Start(object, Kind::Move, seconds, object.localPosition(), localPosition);
}

Tween Tweens::MoveX(Object& object, float x, float seconds) {
    return pool_->Start(object, Kind::MoveX, seconds, object.localPosition(), Vec2{x, 0});
}

Tween Tweens::MoveY(Object& object, float y, float seconds) {
    return pool_->Start(object, Kind::MoveY, seconds, object.localPosition(), Vec2{0, y});
}

Tween Tweens::MoveWorld(Object& object, Vec2 worldPosition, float seconds) {
    return pool_->Start(object, Kind::MoveWorld, seconds, object.worldPosition(), worldPosition);
}

Tween Tweens::MoveAnchored(Object& object, Vec2 position, float seconds) {
    return pool_->Start(object, Kind::MoveAnchored, seconds, object.anchoredPosition(), position);
}

Tween Tweens::MoveAlong(Object& object, std::vector<Vec2> localPoints, float seconds) {
    localPoints.insert(localPoints.begin(), object.localPosition());
    if (localPoints.size() == 1) localPoints.push_back(localPoints.front());
    std::vector<float> lengths{0};
    for (size_t i = 1; i < localPoints.size(); ++i)
        lengths.push_back(lengths.back() + (localPoints[i] - localPoints[i - 1]).Length());
    auto& entry = pool_->Start(object, Kind::MoveAlong, seconds);
    entry.points = std::move(localPoints);
    entry.lengths = std::move(lengths);
    return pool_->Handle();
}

Tween Tweens::Scale(Object& object, Vec2 scale, float seconds) {
    return pool_->Start(object, Kind::Scale, seconds, object.scale(), scale);
}

Tween Tweens::Resize(Object& object, Vec2 size, float seconds) {
    return pool_->Start(object, Kind::Resize, seconds, object.size(), size);
}

Tween Tweens::Rotate(Object& object, float degrees, float seconds, bool shortestWay) {
    float from = object.rotation();
    if (shortestWay) degrees = from + std::remainder(degrees - from, 360.0f);
    return pool_->Start(object, Kind::Rotate, seconds, Vec2{from, 0}, Vec2{degrees, 0});
}

Tween Tweens::Fade(Object& object, float alpha, float seconds) {
    return pool_->Start(object, Kind::Fade, seconds, Vec2{object.alpha(), 0}, Vec2{alpha, 0});
}

Tween Tweens::Fade(Graphic& graphic, float alpha, float seconds) {
    // Leaves the other channels to a tint that may run beside it.
    return Run(graphic, seconds,
               [&graphic, from = graphic.color.a, alpha](float t) { graphic.color.a = from + (alpha - from) * t; });
}

Tween Tweens::Tint(Graphic& graphic, Color to, float seconds) {
    Color from = graphic.color;
    return pool_->Start(graphic, Kind::Tint, seconds, Values{from.r, from.g, from.b, from.a},
                        Values{to.r, to.g, to.b, to.a});
}

Tween Tweens::MaterialValue(Graphic& graphic, std::string property, float value, float seconds) {
    return pool_->StartMaterial(graphic, graphic.material, std::move(property), value, seconds);
}

Tween Tweens::MaterialValue(const std::shared_ptr<Material>& material, std::string property, float value,
                            float seconds) {
    return pool_->StartMaterial(*pool_, material, std::move(property), value, seconds);
}

Tween Tweens::ShakePosition(Object& object, float seconds, Vec2 strength, int vibrato, float randomness, bool fadeOut) {
    return pool_->StartShake(object, Kind::ShakePosition, seconds, strength, vibrato, randomness, fadeOut);
}

Tween Tweens::ShakeRotation(Object& object, float seconds, float degrees, int vibrato, float randomness, bool fadeOut) {
    return pool_->StartShake(object, Kind::ShakeRotation, seconds, {degrees, 0}, vibrato, randomness, fadeOut);
}

Tween Tweens::ShakeScale(Object& object, float seconds, float strength, int vibrato, float randomness, bool fadeOut) {
    return pool_->StartShake(object, Kind::ShakeScale, seconds, {strength, strength}, vibrato, randomness, fadeOut);
}

Tween Tweens::Jump(Object& object, Vec2 localPosition, float height, int jumps, float seconds) {
    Vec2 from = object.localPosition();
    return pool_
        ->Start(object, Kind::Jump, seconds, Values{from.x, from.y, height, static_cast<float>(jumps)},
                Values{localPosition.x, localPosition.y})
        .SetEase(Ease::Linear);
}

void Tweens::Stop(const Tracked& target, bool finish) {
    pool_->Stop([&](const auto& entry) { return entry.target.Get() == &target; }, finish);
}

void Tweens::Stop(const Material& material, bool finish) {
    pool_->Stop([&](const auto& entry) { return entry.material.lock().get() == &material; }, finish);
}

void Tweens::Frame(float seconds) {
    pool_->Frame(seconds);
}

int Tweens::running() const {
    return static_cast<int>(
        std::ranges::count_if(pool_->running, [&](uint32_t index) { return pool_->entries[index].live; }));
}

}  // namespace engine
