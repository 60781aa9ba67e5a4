/*
 * Plays the short effects of a match: animated states, stamps, numbers, missiles, bursts and
 * coins. The common course is to take a pooled object with TakeEffect, dress it, animate it, and
 * give it back with Return when its tween, timer or animation ends. Callbacks hold the object by a
 * Ref and test it, since it may be gone by then. The CountDown that comes back lets callers wait
 * or chain further steps with End; where the template is missing it is an empty one. PlayMissile
 * picks between the special flights and the table in ShotOf.
 */
#include "game/board/effects/CardEffects.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/Animator.h"
#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "engine/particles/Particles.h"
#include "engine/scene/PartOf.h"
#include "engine/tween/Tween.h"
#include "game/board/SceneResource.h"
#include "game/board/effects/CardEffectParticles.h"
#include "game/board/effects/EffectLayers.h"
#include "game/board/effects/Ending.h"
#include "game/board/effects/TextType.h"
#include "game/data/goods/GameGoods.h"
#include "game/framework/assets/RM.h"
#include "game/framework/save/PathUtil.h"
#include "game/framework/time/FM.h"
#include "game/framework/widget/ColorUtil.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/rules/run/RandomTools.h"

namespace duskvale {

using engine::Color;
using engine::Ease;
using engine::Object;
using engine::Vec2;

namespace {

constexpr int effectLayer = 1, stampLayer = 2, numberLayer = 4;

const char* StateOf(CardEffectName name) {
    // The value of the enum is the index, so the names must stand in the order of CardEffectName.
    // A name put in at another place would shift all that follow.
    static constexpr const char* states[] = {
        "AttackAround", "AttackRange",  "AttackSingle", "Blade",         "Bleed",      "Bomb",
        "BombFly",      "BoomrangeFly", "BowFly",       "MagicSwordFly", "LanceFly",   "Coin",
        "Curs",         "CursHurt",     "Dodge",        "Downgrade",     "Heal",       "Hurt",
        "Lighting_1",   "Lighting_2",   "MoveIn",       "MoveOut",       "Poison",     "PoisonHurt",
        "Slash",        "Spell",        "Upgrade",      "Win",           "ShowNumber", "ShowImage"};
    return states[static_cast<int>(name)];
}

// The template with all short animations. Its parts are hidden until a state shows them.
constexpr const char* effectTemplate = "effect";

Object* Take(Vec2 at, float scale, int layer) {
    Object* effect = TakeEffect(effectTemplate, layer, at);
    if (effect) effect->SetScale(scale);
    return effect;
}

CountDown Play(Object& effect, CardEffectName name) {
    const CountDown token = CountDown::Start(1);
    // The parts are hidden again before the object goes back, so the next state starts with none
    // of the last one's pictures showing.
    const auto putAway = [taken = engine::Ref<Object>(effect)] {
        if (!taken) return;
        for (const auto& part : taken->children()) part->SetActive(false);
        Return(effectTemplate, *taken);
    };
    effect.Get<engine::Animator>()->Play(StateOf(name), [token, putAway, taken = engine::Ref<Object>(effect)] {
        // Where it was hidden or is just being destroyed, it can't be moved now.
        taken && taken->activeInScene() ? putAway() : FM::Nextframe(putAway);
        // Moves on at once even when putting away waits for the next frame, so callers are not
        // held up by it.
        token.Next();
    });
    return token;
}

void Tint(Object& particles, Color color) {
    // Reaches all particle systems below the object, as one template may consist of several.
    for (engine::Particles* system : particles.GetAllBelow<engine::Particles>()) system->color = color;
}

CountDown PlayTinted(const char* name, Vec2 at, Color color, float seconds, int order = CardEffectParticles::usualLayer,
                     float scale = 1) {
    Object* particles = TakeEffect(name, effectLayer, at);
    if (!particles) return {};
    particles->SetOrder(order);
    particles->SetScale(scale);
    Tint(*particles, color);
    return After(*particles, seconds, [name, taken = engine::Ref<Object>(particles)] {
        if (!taken) return;
        // The tint is taken off before the object goes back, as a later user of the same template
        // may not set a colour.
        Tint(*taken, {});
        Return(name, *taken);
    });
}

// A picture that flies alone.
struct Flyer {
    // Leaves `object` empty when there is no template, so callers test it before they go on. The
    // native size is set after the sprite, because the pooled image still has the size of the
    // picture before.
    Flyer(const engine::SpritePtr& sprite, Vec2 at, float scale) {
        object = TakeEffect("flyer", effectLayer, at);
        if (!object) return;
        engine::Image& image = *object->Get<engine::Image>();
        image.sprite = sprite;
        image.SetNativeSize();
        object->SetScale(scale);
    }
    CountDown Follow(const engine::Tween& flight) const {
        // Gives the flyer back as soon as the flight ends. Steps chained to the returned token
        // must expect that it is no longer theirs.
        return Ending(flight, [taken = object] {
            if (taken) Return("flyer", *taken);
        });
    }
    engine::Ref<Object> object;
};

// How one missile flies. An empty `tail` means that none is drawn, and `ease` shapes both the
// flight and the points of the tail.
struct Shot {
    const char* sprite;
    const char* tail;
    float scale, seconds;
    Ease ease;
    // Degrees a second; 0: it points to where it flies.
    float spin;
    // Height of the arc, as a part of the way.
    float arch;
    // How much it grows until the middle of its way, where it seems nearest.
    float swell = 0;
};

const Shot& ShotOf(Missile missile) {
    // Indexed by the value of Missile, so the first row has to stay although PlayThunder draws
    // that one. The table is static because PlayMissile keeps a reference to its row for the whole
    // flight.
    static constexpr Shot shots[] = {
        {"", "", 1, 0, Ease::Linear, 0, 0},  // lightning is no thing
        {"icon_effect_bomb", "particleBoomTail", 0.7f, 0.55f, Ease::Linear, 420, 0.35f},
        {"icon_effect_boomerang", "particleBoomerangTail", 0.75f, 0.5f, Ease::OutCubic, 1500, 0},
        {"icon_effect_arrow", "particleBoomerangTail", 0.8f, 0.25f, Ease::InCubic, 0, 0},
        {"icon_effect_sword", "particleMagicSwordTail", 0.9f, 0.25f, Ease::InCubic, 0, 0},
        {"icon_effect_lance", "", 1.1f, 0.22f, Ease::InCubic, 0, 0},
        {"icon_effcet_rock", "particleDust", 0.6f, 0.5f, Ease::Linear, 200, 0.4f},
        {"icon_effect_dabian", "", 0.5f, 0.5f, Ease::Linear, 600, 0.4f},
        {"icon_effect_banana", "", 0.6f, 0.8f, Ease::Linear, 500, 0.6f, 1},
    };
    return shots[static_cast<int>(missile)];
}

CountDown PlayThunder(Vec2 from, Vec2 to) {
    constexpr float seconds = 0.35f;
    Object* bolt = TakeEffect("lightBolt", effectLayer, from);
    if (!bolt) return {};
    if (Object* end = bolt->FindPath("LightningEnd")) end->SetWorldPosition(to);
    if (Object* start = bolt->FindPath("LightningStart")) start->SetWorldPosition(from);
    // The spark lasts 0.6 s and outlives the bolt. It is not waited for: the returned token ends
    // with the bolt after 0.35 s.
    CardEffectParticles::Play("particleElectricHit", to, 0.6f);
    // Fully visible for 0.2 s, then gone within the remaining 0.15 s.
    Tweens().Fade(*bolt, 0, 0.15f).SetDelay(seconds - 0.15f);
    return After(*bolt, seconds, [taken = engine::Ref<Object>(bolt)] {
        if (taken) Return("lightBolt", *taken);
    });
}

// Bends twice, each time anew, to the side on which the screen has room.
CountDown PlayDarkArrow(Vec2 from, Vec2 to) {
    // One a frame: both bends are seen.
    constexpr int steps = 100;
    // 100 points at 60 a second make a flight of about 1.67 seconds.
    constexpr float seconds = steps / 60.0f;
    constexpr float reach = 3 * CardEffects::cardWidth;
    // Only for the eye, so not the run's generator.
    const auto bend = [](Vec2 end) {
        // For an end at x = 200 the angle lies around 180 degrees, up to 90 to either side, so the
        // bend points back towards the middle. At x = -200 it lies around 0.
        const int side = end.x > 0 ? 180 : 0;
        return PathUtil::GetCirclePoint(end, reach, static_cast<float>(side + RandomTools::Next(-90, 91)));
    };
    const Vec2 first = bend(from), second = bend(to);
    PathUtil::Path path = PathUtil::GetCubicBezierPath(steps, from, first, second, to);
    // Pins the start to the exact place, whatever point the curve gives first.
    path.front() = from;
    return CardEffectParticles::PlayTail("particleMagicTailPurple", path, seconds);
}

// Hops to its target in a light of its own.
CountDown PlayOrb(Missile missile, Vec2 from, Vec2 to) {
    struct Look {
        const char* sprite;
        const char* light;
    };
    static constexpr Look looks[] = {{"danluqiu1", "particleDarkTail"},
                                     {"danluqiu2", "particleFireBallSmall"},
                                     {"danluqiu3", "particleLeafTail"},
                                     {"danluqiu4", "particleMagicTail"}};
    constexpr float size = 0.8f;
    // Counted from DarkOrb, so the four orbs must follow each other in Missile in the order of
    // this table. The table is static, since the callback below keeps a reference to its row.
    const Look& look = looks[static_cast<int>(missile) - static_cast<int>(Missile::DarkOrb)];
    // Used for the light and for the orb, so that both make the same three hops in 1.1 seconds and
    // stay together. The target is converted because the jump runs in the coordinates of the
    // parent.
    const auto hop = [to](Object& object) {
        const Vec2 target = object.parent()->ToLocal(to);
        return Tweens().Jump(object, target, CardEffects::cardWidth, 3, 1.1f).SetEase(Ease::InQuad);
    };
    if (Object* light = TakeEffect(look.light, effectLayer, from)) {
        Ending(hop(*light), [&look, taken = engine::Ref<Object>(light)] {
            if (taken) Return(look.light, *taken);
        });
    }
    const Flyer orb(SceneResource::GetSprite(look.sprite), from, size);
    if (!orb.object) return {};
    // Mirrored when the target is not to the right.
    if (to.x <= from.x) orb.object->SetScale({-size, size});
    return orb.Follow(hop(*orb.object));
}

// Cast, shaken by the bite, and drawn in. Ends when it begins to come back, so that the catch comes with it.
CountDown PlayFishingRod(Vec2 from, Vec2 to) {
    Object* rod = TakeEffect("fishingRod", effectLayer, from);
    if (!rod) return {};
    rod->SetRotation(MathUtil::GetAngle(from, to));
    constexpr float height = 30;
    // Starts without any length; the cast is the width growing along the direction set above.
    rod->SetSize({0, height});
    // Stops 20 short of the target but never gets shorter than 40: a distance of 200 gives 180,
    // one of 50 gives 40.
    const float length = std::max(40.0f, (to - from).Length() - 20);
    PlaySound(SoundConfig::Effect::flash3);
    const engine::Ref<Object> taken = rod;
    return Ending(Tweens().Resize(*rod, {length, height}, 0.3f).SetEase(Ease::OutBack))
        .End([taken] {
            Object* hook = taken ? taken->FindPath("hook") : nullptr;
            // Without a hook there is nothing to shake, and the empty token stands in for that
            // step.
            if (!hook) return CountDown();
            return Ending(Tweens().ShakeRotation(*hook, 0.4f, 30, 14));
        })
        .End([taken] {
            PlaySound(SoundConfig::Effect::flash5);
            if (!taken) return;
            // Not part of the returned token, which ends after the cast of 0.3 s and the shaking
            // of 0.4 s. The line is drawn in while the caller already goes on.
            Ending(Tweens().Resize(*taken, {0, height}, 0.25f).SetEase(Ease::OutCubic), [taken] {
                if (taken) Return("fishingRod", *taken);
            });
        });
}

}  // namespace

CountDown CardEffects::PlayEffect(CardEffectName name, Vec2 at, float scale) {
    Object* effect = Take(at, scale, effectLayer);
    return effect ? Play(*effect, name) : CountDown();
}

CountDown CardEffects::PlayImageEffect(const std::string& sprite, Vec2 at, float scale) {
    Object* effect = Take(at, scale, stampLayer);
    if (!effect) return {};
    // The picture is put in before the state plays, because ShowImage only animates the box it
    // finds.
    engine::Image& image = engine::PartOf<engine::Image>(*effect, "imageBox");
    image.sprite = RM::GetSprite(sprite);
    image.SetNativeSize();
    return Play(*effect, CardEffectName::ShowImage);
}

CountDown CardEffects::PlayNumberEffect(int value, const TextType& type, Vec2 at, float scale) {
    // No change, nothing to show.
    if (value == 0) return {};
    Object* effect = Take(at, scale, numberLayer);
    if (!effect) return {};
    engine::Text& text = engine::PartOf<engine::Text>(*effect, "textBox/Text");
    // Only the plus has to be added, as a negative number brings its own sign: 5 becomes +5 and -3
    // stays as it is.
    text.SetText((value > 0 ? "+" : "") + std::to_string(value));
    text.color = type.ColorOf(value);
    // The outline keeps hue and saturation of the text and only gets a brightness of 0.3, so it
    // fits whatever colour the type gives.
    HsvColor edge = ColorUtil::RGBToHSV(text.color);
    edge.v = 0.3f;
    text.outline = ColorUtil::HSVToRGB(edge);
    Object& icon = engine::PartOf(*effect, "textBox/TextIcon");
    const engine::SpritePtr sprite = RM::GetSprite(type.icon);
    // Set both ways: Play hides the direct parts of the effect, and this icon lies one level
    // deeper, so it would keep its state from the last number.
    icon.SetActive(sprite != nullptr);
    icon.Get<engine::Image>()->sprite = sprite;
    // Must come after SetText, as it depends on the width. A text 60 wide puts the icon at -52,
    // just left of it.
    icon.SetLocalPosition({-text.PreferredWidth() / 2 - 22, 0});
    return Play(*effect, CardEffectName::ShowNumber);
}

void CardEffects::PlayStamp(Stamp stamp, Vec2 at) {
    // In the order of Stamp, whose value is the index. The animation and the picture start
    // together on layers of their own.
    static constexpr const char* sprites[] = {"icon_text_shanbi", "icon_text_mianyi", "icon_text_wuxiao"};
    PlaySound(stamp == Stamp::Dodge ? SoundConfig::Effect::dodge : SoundConfig::Effect::immune);
    PlayEffect(CardEffectName::Dodge, at);
    PlayImageEffect(sprites[static_cast<int>(stamp)], at);
}

CountDown CardEffects::PlayMissile(Missile missile, Vec2 from, Vec2 to) {
    // The order of these tests matters. Values from DarkOrb up all go to PlayOrb, so FishingRod is
    // reached only because it lies below them, and what remains has a row in ShotOf.
    if (missile == Missile::Thunder) return PlayThunder(from, to);
    if (missile == Missile::DarkArrow) return PlayDarkArrow(from, to);
    if (missile >= Missile::DarkOrb) return PlayOrb(missile, from, to);
    if (missile == Missile::FishingRod) return PlayFishingRod(from, to);
    const Shot& shot = ShotOf(missile);
    const Flyer flyer(RM::GetSprite(shot.sprite), from, shot.scale);
    if (!flyer.object) return {};
    // What does not spin is turned towards its target once; what spins starts upright.
    const float turn = shot.spin == 0 ? MathUtil::GetAngle(from, to) : 0;
    flyer.object->SetRotation(turn);
    const Vec2 way = to - from;
    const float height = way.Length() * shot.arch;
    // A straight way with a parabola on top, which is 0 at both ends and reaches `height` at t =
    // 0.5. A bomb flying 200 far rises to 200 * 0.35 = 70, and stands at 52.5 after a quarter.
    const auto place = [from, way, height](float t) { return from + way * t + Vec2{0, 4 * height * t * (1 - t)}; };
    if (*shot.tail) {
        std::vector<Vec2> path;
        constexpr int steps = 12;
        // Thirteen points from t = 0 to 1, with the ease of the shot worked into their spacing.
        // The tail takes the same seconds, so it arrives together with the picture.
        for (int i = 0; i <= steps; ++i)
            path.push_back(place(Apply(shot.ease, static_cast<float>(i) / static_cast<float>(steps))));
        CardEffectParticles::PlayTail(shot.tail, path, shot.seconds);
    }
    const engine::Ref<Object> thing = flyer.object;
    const auto fly = [thing, place, &shot](float t) {
        if (!thing) return;
        thing->SetWorldPosition(place(t));
        // The speed times the time flown: a bomb has turned by 420 * 0.55 = 231 degrees when it
        // lands.
        if (shot.spin != 0) thing->SetRotation(-shot.spin * shot.seconds * t);
        // The factor is 1 at both ends and 1 + swell in the middle, so a banana goes from 0.6 to
        // 1.2 and back to 0.6.
        if (shot.swell != 0) thing->SetScale(shot.scale * (1 + shot.swell * (1 - std::abs(2 * t - 1))));
    };
    // The impact starts on arrival and its token is dropped, so the caller goes on while it still
    // plays.
    return flyer.Follow(Tweens().Run(*thing, shot.seconds, fly).SetEase(shot.ease)).End([missile, to] {
        if (missile == Missile::Bomb) PlayEffect(CardEffectName::Bomb, to, 0.9f);
        if (missile == Missile::Boomerang) PlayEffect(CardEffectName::Blade, to, 1.5f);
        if (missile == Missile::Rock) CardEffectParticles::Play("particleFistSmog", to, 1);
        if (missile == Missile::Dung) CardEffectParticles::Play("particleDirtyExplosion", to, 1);
        if (missile == Missile::Banana) CardEffectParticles::Play("particleBananaBurst", to, 1);
    });
}

CountDown CardEffects::PlayHammerEff(Vec2 at) {
    const Flyer hammer(RM::GetSprite("icon_effct_hammer"), at, 1.2f);
    if (!hammer.object) return {};
    Object& object = *hammer.object;
    object.SetPivot({0.227f, 0.323f});
    // Placed again after the pivot has changed, so that the new pivot, around which the hammer
    // swings, lies at the target.
    object.SetWorldPosition(at);
    constexpr float turn = 5.0f / 12;
    hammer.Follow(Tweens().Rotate(object, -360, turn).SetEase(Ease::InCubic)).End([object = hammer.object] {
        // Other flyers share this template and rely on a pivot in the middle.
        if (object) object->SetPivot({0.5f, 0.5f});
    });
    // The caller waits for this effect and not for the swing, which takes about 0.42 seconds
    // beside it.
    return PlayEffect(CardEffectName::AttackAround, at, 1.25f);
}

CountDown CardEffects::PlayBurst(Burst burst, Vec2 at, Color color, int order, float scale) {
    // In the order of Burst, whose value is the index.
    static constexpr const char* names[] = {"particleUpgrade", "particleDowngrade", "particleTurnEffect"};
    return PlayTinted(names[static_cast<int>(burst)], at, color, burst == Burst::CardTurn ? 1 : 0.75f, order, scale);
}

CountDown CardEffects::PlayRoleRunesEffect(Vec2 at, int quality, const std::string& sprite, const std::string& name) {
    PlaySound(SoundConfig::Effect::diamond);
    PlaySound(SoundConfig::Effect::magic2);
    PlayTinted("particleRunesEffect", at, ColorUtil::FormString(RuneGrade::Color(quality)), 1);
    Object* banner = TakeEffect("iconRunes", effectLayer, at);
    if (!banner) return {};
    engine::PartOf<engine::Image>(*banner, "icon").sprite = RM::GetSprite(sprite);
    auto& text = engine::PartOf<engine::Text>(*banner, "text");
    text.SetText(name);
    text.color = ColorUtil::FormString(RuneGrade::TextColor(quality));
    banner->SetScale(0.0f);
    Tweens().Scale(*banner, 1, 0.3f).SetEase(Ease::OutBack);
    // The banner grows for 0.3 s, stands until 0.5 s and has faded at 1 s, just when it goes back.
    Tweens().Fade(*banner, 0, 0.5f).SetDelay(0.5f);
    return After(*banner, 1, [taken = engine::Ref<Object>(banner)] {
        if (taken) Return("iconRunes", *taken);
    });
}

CountDown CardEffects::PlayMirrorEffect(Vec2 armor, Vec2 hp, float seconds) {
    constexpr int steps = 50;
    constexpr float bend = 30;
    const Vec2 middle = (armor + hp) / 2;
    // The bend is worked out from the start of each tail, so the way there and the way back get
    // control points of their own.
    const auto path = [middle](Vec2 from, Vec2 to) {
        return PathUtil::GetCubicBezierPath(steps, from, MathUtil::GetPointByAngle(from, middle, bend), to);
    };
    PlaySound(SoundConfig::Effect::magicTail);
    CardEffectParticles::PlayTail("particleArmorTailSmall", path(armor, hp), seconds);
    // Both tails fly equally long, so waiting for the second one covers the first.
    return CardEffectParticles::PlayTail("particleMagicTailSmall", path(hp, armor), seconds);
}

CountDown CardEffects::PlayCoinEff(int count, Vec2 from, Vec2 to) {
    PlayEffect(CardEffectName::Coin, from);
    std::vector<CountDown> arrivals;
    for (int i = 0; i < count; ++i) {
        Object* coin = TakeEffect("coinBox", effectLayer, from);
        if (!coin) continue;
        coin->SetScale(0.4f);
        // Only for the eye, so not the run's generator.
        const float angle = static_cast<float>(RandomTools::Next(0, 360));
        const float radius = 40 + static_cast<float>(RandomTools::Next(0, 40));
        Tweens().Scale(*coin, 1, 0.3f).SetEase(Ease::OutBack);
        // Scatters the coin around its start, in the coordinates of the parent, from 40 to about
        // 80 away.
        Tweens().Jump(*coin, coin->localPosition() + PathUtil::GetCirclePoint({}, radius, angle), 50, 1, 0.4f);
        // Longer than the 0.4 s of the scattering, so no coin leaves in the middle of its hop.
        // Coin 0 leaves after 0.45 s and coin 10 after 0.8 s, which makes a stream of them.
        const float pause = 0.45f + 0.035f * static_cast<float>(i);
        const engine::Ref<Object> taken = coin;
        // The inner step returns the token of the flight, so an arrival covers both the pause and
        // the way to the target.
        arrivals.push_back(After(*coin, pause).End([taken, to] {
            if (!taken) return CountDown();
            Tweens().Scale(*taken, 0.7f, 0.4f);
            return Ending(Tweens().MoveWorld(*taken, to, 0.4f).SetEase(Ease::InCubic), [taken] {
                PlaySound(SoundConfig::Effect::coin1);
                if (taken) Return("coinBox", *taken);
            });
        }));
    }
    // One token for all coins. With 10 of them the last lands after about 0.77 + 0.4 = 1.17
    // seconds; coins without a template are not counted.
    return CountDown::Start(arrivals);
}

}  // namespace duskvale
