/*
 * Runs a small playable screen with a board of sixteen cards and a hand of five. Start() loads the
 * bundles and services and opens the screen, and OnCreate() builds the layers and deals. After
 * that the cards drive it: Strike() wears a board card down, Play() uses up a hand card, and both
 * lead to Burn(). A burnt board card is replaced by Deal() at its place, a played one by
 * FillHand(). OnFrame() just moves the backdrop.
 */
#include "game/app/RunPreview.h"

#include <algorithm>
#include <cmath>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/tween/Tween.h"
#include "game/app/PreviewCard.h"
#include "game/framework/Components.h"
#include "game/framework/Extends.h"
#include "game/framework/GlobalVolumeManager.h"
#include "game/framework/RM.h"
#include "game/framework/SoundManager.h"

using engine::Color;
using engine::Ease;
using engine::Engine;
using engine::Object;
using engine::Vec2;

namespace duskvale {
namespace {

constexpr Color teal{0.25f, 0.85f, 1.0f, 1}, amber{1.0f, 0.65f, 0.2f, 1};

// Dealt in this order, and from the start again. The first sixteen fill the board from its upper left corner.
const PreviewFace pile[] = {
    {.kind = "monster", .picture = "mudling", .value = 5},
    {.kind = "food", .picture = "carrot", .value = 4, .gem = "cardbg_food_1"},
    {.kind = "monster", .picture = "goblin", .value = 7, .tag = "shaoshang"},
    {.kind = "equip", .picture = "sword", .value = 6, .gem = "cardbg_equip_1", .stars = 3},
    {.kind = "prop", .picture = "coinChest"},
    {.kind = "role", .picture = "traveller", .value = 3, .gem = "cardbg_equip_1", .tag = "bihu", .glow = teal},
    {.kind = "monster", .picture = "wolf", .value = 6},
    {.kind = "magic", .picture = "spellBook", .stars = 3},
    {.kind = "monster", .picture = "gargoyle", .value = 12, .tag = "zhongdu"},
    {.kind = "equip", .picture = "copperHelm", .value = 5, .gem = "icon_hujia_big"},
    {.kind = "boss", .picture = "orcChief", .value = 38, .tag = "guwu", .glow = amber, .effect = "particleBossBorder"},
    {.kind = "food", .picture = "grapes", .value = 3, .gem = "cardbg_food_1"},
    {.kind = "magic", .picture = "frostSpell", .stars = 3},
    {.kind = "monster", .picture = "spider", .value = 8},
    {.kind = "prop", .picture = "coinBag"},
    {.kind = "monster", .picture = "spiderFlower", .value = 4, .tag = "dongjie"},
};
// FillHand() takes these in turn and starts over at the end. There are as many as handSize, so the
// first hand shows each once.
const PreviewFace handPile[] = {
    {.kind = "food", .picture = "ham", .value = 9, .gem = "cardbg_food_1"},
    {.kind = "magic", .picture = "magicGem", .stars = 4},
    {.kind = "prop", .picture = "bandage", .value = 2, .gem = "cardbg_prop_1"},
    {.kind = "equip", .picture = "axe", .value = 8, .gem = "cardbg_equip_1", .stars = 2},
    {.kind = "equip", .picture = "copperHelm", .value = 7, .gem = "icon_hujia_big"},
};
constexpr int handSize = 5;

void Sound(SoundConfig::Effect sound, float delay = 0) {
    // Without a SoundManager the screen runs on silently.
    if (SoundManager::Instance) SoundManager::Instance->PlayEffectDelay(sound, delay);
}

engine::Tweens& tweens() {
    return Engine::Get().tweens();
}

}  // namespace

void RunPreview::Start(Engine& engine) {
    AddFrameworkComponents();
    for (const char* name : {"progress", "prefabs", "com_ui_atlas", "game_cards", "bg_atlas", "audios"}) {
        const RM::BundlePtr bundle = engine.assets().LoadBundleNow(name);
        // Registered before Open(), because the screen gets its templates and sprites through RM.
        RM::AddBundle(bundle);
        RM::AddAtlas(bundle);
    }
    // The services come before the screen, whose OnCreate() asks for SoundManager::Instance to
    // start the music.
    Object& services = engine.scene().root().AddChild("services");
    services.Add<SoundManager>();
    services.Add<GlobalVolumeManager>();
    Open(engine.scene().root());
}

void RunPreview::End() {
    RM::Reset();
}

RunPreview& RunPreview::Open(Object& parent) {
    Object& screen = parent.AddChild("runPreview");
    // Spans the parent, so that the screen's size, which Arrange() and OnFrame() read, is that of
    // the canvas.
    screen.SetAnchors({0, 0}, {1, 1});
    return screen.Add<RunPreview>();
}

Object& RunPreview::Make(const char* name, Object& parent) {
    Object* made = RM::GetPrefab(name);
    // Callers use the result unchecked, so a missing template has to stop here.
    if (!made) throw std::runtime_error(std::string("no template ") + name);
    Extends::SetParentInSpriteGroup(*made, parent);
    return *made;
}

void RunPreview::OnCreate() {
    backdrop_ = Make("runBackdrop", object());
    map_ = Make("SceneMap", object());
    cards_ = map_->FindPath("cardLayerUI");
    window_ = Make("gameWindow", object());
    handPanel_ = window_->FindPath("handCardPanel");
    effects_ = object().AddChild("effects");
    effects_->SetOrder(30);
    Arrange();

    // Cards follow each other by 0.06 seconds; the first starts after 0.25, the last after 1.15.
    for (int place = 0; place < 16; ++place) Deal(place, 0.25f + 0.06f * static_cast<float>(place));
    FillHand();
    ShowCounts();
    if (SoundManager::Instance) SoundManager::Instance->PlayBg(SoundConfig::Bg::bg_level_c_1);
}

// Takes 0 to 15, row by row from the upper left. Place 6 is column 2 of row 1, counted from 0:
// about (78, 160).
Vec2 RunPreview::PlaceOf(int place) {
    constexpr float x[] = {-235, -235 / 3.0f, 235 / 3.0f, 235}, y[] = {365, 160, -45, -250};
    return {x[place % 4], y[place / 4]};
}

// The board takes what the head line and the hand leave. On short screens the hand ducks behind the foot.
void RunPreview::Arrange() {
    // There is nothing to place until OnCreate() has made the map.
    if (!map_) return;
    const Vec2 canvas = object().size();
    // 0 on canvases 1334 high or more, 44 at 1000 or less, and 22 halfway at 1167.
    const float ducked = std::clamp((1334 - canvas.y) / 334, 0.0f, 1.0f) * 44;
    handPanel_->SetAnchoredPosition({0, 216 - ducked});
    // Edges of the free area, measured from the middle of the canvas. A height of 1334 gives 559
    // and -359, so 918 are free.
    const float top = canvas.y / 2 - 108, bottom = -canvas.y / 2 + 308 - ducked;
    // Fits the height with 20 to spare, but does not grow beyond 1.06. With 918 free, a map 800
    // high would get 1.06 instead of 1.12.
    const float scale = std::min(1.06f, (top - bottom) / (map_->size().y + 20));
    const float spare = top - bottom - map_->size().y * scale;
    map_->SetScale(scale);
    // Slightly above the middle: in that example 70 are spare, so the map sits at 100 + 8.4.
    map_->SetLocalPosition({0, (top + bottom) / 2 + spare * 0.12f});
}

void RunPreview::Deal(int place, float delay) {
    // next_ keeps counting and the remainder picks the face, so dealing goes on past the end of
    // the pile.
    const PreviewFace& face = pile[next_++ % std::size(pile)];
    Object& view = Make("SceneCardView", *cards_);
    auto& card = view.Add<PreviewCard>(*this, face);
    card.place = place;
    card.home = PlaceOf(place);
    // Keeps the card from being struck or dragged until it has landed. This also protects the
    // reference in OnEnd below, as a card that cannot be struck is not destroyed in flight.
    card.busy = true;
    view.SetLocalPosition({0, -760});
    // Tilts run from -28 for place 0 through 0 for place 2 to 28 for place 4, then repeat.
    view.SetRotation(static_cast<float>(place % 5) * 14 - 28);
    // Starts narrow, as if seen nearly edge on, and opens to 50 both ways in flight.
    view.SetScale(Vec2{8, 40});
    // Invisible until its delay is over; otherwise the waiting cards would show below the board.
    view.SetAlpha(0);
    const float seconds = 0.45f;
    Sound(SoundConfig::Effect::cardMove1, delay);
    tweens().Fade(view, 1, 0.12f).SetDelay(delay);
    tweens().Move(view, card.home, seconds).SetEase(Ease::OutCubic).SetDelay(delay);
    tweens().Rotate(view, 0, seconds).SetEase(Ease::OutCubic).SetDelay(delay);
    tweens().Scale(view, 50, seconds).SetEase(Ease::OutBack).SetDelay(delay).OnEnd([&card] { card.busy = false; });
}

void RunPreview::Strike(PreviewCard& card) {
    const Vec2 at = card.object().worldPosition();
    Effect("particleTextHit", at, 1);
    Sound(SoundConfig::Effect::hit1);
    tweens().ShakePosition(card.object(), 0.35f, {9, 5}, 26);
    // Counts down to 1 and then starts again at 18, so 0 is not shown.
    steps_ = steps_ > 1 ? steps_ - 1 : 18;
    ShowCounts();
    // Takes at most 4, and no more than is left: 7 goes to 3 and then to 0. A card without a value
    // has force 0, shows no number and burns at the first hit.
    const int force = std::min(card.value(), 4);
    if (force) {
        card.SetValue(card.value() - force, true);
        Pop(at, "-" + std::to_string(force), {1, 0.42f, 0.36f, 1});
    }
    if (card.value() <= 0) Burn(card);
}

void RunPreview::Burn(PreviewCard& card) {
    // Set first, so that the card takes no more clicks or drags while it waits to be destroyed.
    card.busy = true;
    constexpr float seconds = 0.9f;
    Sound(SoundConfig::Effect::flame);
    Object& view = card.object();
    Effect("cardAshes", view.worldPosition(), 2.4f);
    for (const char* part : {"contentUI/cardBgUI", "contentUI/picUI"}) {
        auto* image = view.FindPath(part)->Get<engine::Image>();
        image->material = Engine::Get().assets().LoadMaterial("shaders/materials/Burning");
        image->material->values["_Color"] = Color{2.7f, 0.64f, 0, 1};
        tweens().MaterialValue(*image, "_Step", 1, seconds).SetEase(Ease::Linear);
    }
    // The background and the picture burn through their material; the badge, tag and whatever else
    // lies on the card just fade.
    for (const auto& child : view.FindPath("contentUI")->children())
        if (child->name != "cardBgUI" && child->name != "picUI") tweens().Fade(*child, 0, 0.25f);
    // Copied, because the card goes with its view before the place is dealt again.
    const int place = card.place;
    // The empty step makes this a plain timer, as long as the burning. Hand cards have place -1
    // and deal nothing; Play() has refilled the hand already.
    tweens().Run(view, seconds, [](float) {}).OnEnd([this, &view, place] {
        view.Destroy();
        if (place >= 0) Deal(place, 0.1f);
    });
}

bool RunPreview::Play(PreviewCard& card, Vec2 at) {
    // On false the caller sends the card home.
    if (!map_->ContainsWorld(at)) return false;
    // Must happen before FillHand(): the hand then counts one less and draws a new card, and
    // ArrangeHand() does not drag the burning one back.
    std::erase(hand_, engine::Ref<PreviewCard>(card));
    Effect("particleLightExplosion", card.object().worldPosition(), 1);
    Sound(SoundConfig::Effect::magic3);
    Burn(card);
    FillHand();
    ShowCounts();
    return true;
}

void RunPreview::FillHand() {
    while (static_cast<int>(hand_.size()) < handSize) {
        const PreviewFace& face = handPile[nextHand_++ % std::size(handPile)];
        Object& view = Make("SceneCardView", *handPanel_);
        auto& card = view.Add<PreviewCard>(*this, face);
        // New cards enter small from the right; ArrangeHand() then moves the whole hand, so the
        // older ones close up as well.
        view.SetLocalPosition({420, -120});
        view.SetScale(30);
        hand_.push_back(card);
    }
    ArrangeHand();
}

// Lays the hand out as a fan around its middle. With five cards side runs from -2 to 2: the
// leftmost lies at (-164, -20), turned by 13, and the middle one at (0, 0), upright.
void RunPreview::ArrangeHand() {
    const float middle = static_cast<float>(hand_.size() - 1) / 2;
    for (size_t i = 0; i < hand_.size(); ++i) {
        const float side = static_cast<float>(i) - middle;
        hand_[i]->home = {side * 82, -side * side * 5};
        hand_[i]->homeRotation = -side * 6.5f;
        hand_[i]->GoHome(0.5f);
    }
}

// Shows a template for a while and then hands it back to RM under the same name. The name is kept
// as a bare pointer until then, so pass a literal or something that lives as long.
void RunPreview::Effect(const char* name, Vec2 at, float seconds) {
    Object& effect = Make(name, *effects_);
    effect.SetWorldPosition(at);
    tweens().Run(effect, seconds, [](float) {}).OnEnd([name, &effect] { RM::BackToCache(name, effect); });
}

void RunPreview::Pop(Vec2 at, const std::string& text, Color color) {
    Object& number = Make("label", *effects_);
    auto* label = number.Get<engine::Text>();
    label->SetText(text);
    label->size = 52;
    label->outlineWidth = 4;
    label->color = color;
    number.SetWorldPosition(at);
    number.SetScale(0.3f);
    tweens().Scale(number, 1, 0.3f).SetEase(Ease::OutBack);
    tweens().MoveY(number, number.localPosition().y + 92, 0.9f).SetEase(Ease::OutCubic);
    // The fade starts at 0.55 and takes 0.35, so it ends with the rise at 0.9, and the label can
    // go.
    tweens().Fade(number, 0, 0.35f).SetDelay(0.55f).OnEnd([&number] { number.Destroy(); });
}

// The texts do not follow the numbers by themselves: call this after changing steps_ or hand_.
void RunPreview::ShowCounts() {
    const auto set = [&](const char* part, const std::string& text) {
        window_->FindPath(part)->Get<engine::Text>()->SetText(text);
    };
    set("footPanel/stepBtn/stepText", std::to_string(steps_));
    set("footPanel/hcBoxBtn/hcText", std::to_string(hand_.size()) + "/6");
}

// The landscape leans to the finger, and sways a little by itself; what is near moves more.
void RunPreview::OnFrame(float seconds) {
    time_ += seconds;
    const engine::Input& input = Engine::Get().input();
    const Vec2 canvas = object().size();
    const Vec2 wanted = input.held() ? input.pointer().world / (canvas.x / 2) : Vec2{};
    // Covers about 5% of the remaining way per frame at 60 frames a second. The limit of 1 keeps a
    // long frame from overshooting.
    lean_ += (wanted - lean_) * std::min(seconds * 3, 1.0f);
    // The two rates differ, so x and y do not sway in step. The lean is subtracted: the layers
    // move against the finger.
    const Vec2 way = Vec2{std::sin(time_ * 0.31f), std::sin(time_ * 0.23f)} * 0.35f - lean_;
    float depth = 9;
    for (const char* layer : {"far", "near"}) {
        Object& part = *backdrop_->FindPath(layer);
        // Moves sideways only and keeps the layer's height. The depth is 9 for the far layer and
        // 27 for the near one, so swaying alone shifts them by up to 3.15 and 9.45.
        part.SetLocalPosition({way.x * depth, part.localPosition().y});
        depth *= 3;
    }
}

}  // namespace duskvale
