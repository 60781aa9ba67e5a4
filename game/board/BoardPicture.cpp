#include "game/board/BoardPicture.h"

#include "engine/Engine.h"
#include "engine/tween/Tween.h"
#include "game/board/SceneRoleCard.h"
#include "game/board/effects/CardEffectParticles.h"
#include "game/board/effects/CardEffects.h"
#include "game/board/effects/EffectLayers.h"
#include "game/board/effects/Ending.h"
#include "game/board/effects/NumberEffects.h"
#include "game/board/effects/ScreenUtil.h"
#include "game/board/effects/TalkBox.h"
#include "game/board/effects/TextType.h"
#include "game/data/config/CfgManager.h"
#include "game/data/stores/FuWenData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/save/PathUtil.h"
#include "game/framework/sound/GlobalVolumeManager.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/cards/CardEvents.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/RunEvents.h"

namespace duskvale {

using engine::Color;
using engine::Ease;
using engine::Object;
using engine::Vec2;

namespace {

Ease EaseOf(MoveEase ease) {
    static constexpr Ease eases[] = {Ease::OutCubic, Ease::InBack, Ease::InOutCubic, Ease::OutQuint};
    return eases[static_cast<int>(ease)];
}

template <class Event, class Step>
void On(const Lifetime& life, Step step) {
    EM::Add<Event>(life, [step](const Event& event) {
        if (!BaseMapData::isFastMode) step(event);
    });
}

SceneRoleCard* RolePicture(const ViewPtr& view) {
    return dynamic_cast<SceneRoleCard*>(view.get());
}

}  // namespace

BoardPicture::BoardPicture(Object& cardLayer) : cardLayer(cardLayer), decorations(cardLayer) {
    Listen();
}

BoardPicture::~BoardPicture() {
    BoardPicture::StopVoice();
    BoardPicture::ShowMadness(Madness::None);
}

SceneBaseCard* BoardPicture::Of(const ViewPtr& view) {
    return dynamic_cast<SceneBaseCard*>(view.get());
}

// What changes on a role or a card without a step of the run.
void BoardPicture::Listen() {
    On<RoleTagChanged>(life, [](const RoleTagChanged& change) {
        if (SceneRoleCard* view = RolePicture(Board().GetRoleCardView(change.roleCard))) view->UpdateTagIcon(true);
    });
    On<CrystalAdded>(life, [](const CrystalAdded& change) {
        if (SceneRoleCard* view = RolePicture(Board().GetRoleCardView(change.roleCard))) view->RefreshCrystal();
    });
    On<WeaponValueChanged>(life, [](const WeaponValueChanged& change) {
        if (SceneRoleCard* view = RolePicture(Board().GetRoleCardView(change.roleCard))) view->WeaponValueChange();
    });
    On<RoleArmorChangeData>(life, [](const RoleArmorChangeData& change) {
        if (SceneRoleCard* view = RolePicture(Board().GetRoleCardView(change.roleCard)))
            view->UpdateArmor(change.changeVal);
    });
    On<RoleWeaponChangeData>(life, [](const RoleWeaponChangeData& change) {
        if (SceneRoleCard* view = RolePicture(Board().GetRoleCardView(change.roleCard))) view->RefreshWeapon();
    });
    On<CardTagChanged>(life, [](const CardTagChanged& change) {
        SceneBaseCard* view = Of(Board().GetCardView(change.card));
        if (view && view->c == change.card) view->UpdateTagIcon(true);
    });
    On<CardValChangeData>(life, [](const CardValChangeData& change) {
        SceneBaseCard* view = Of(Board().GetCardView(change.card));
        if (view && view->c == change.card) view->RefreshValue(true);
    });
    On<CardDieData>(life, [this](const CardDieData& death) { RefreshDecorations(death.card); });
    On<BoardRedrawn>(life, [this](const BoardRedrawn&) { RefreshAllDecorations(); });
}

CountDown BoardPicture::InRun(const CountDown& token) const {
    if (token.IsFinished()) return {};
    const CountDown guarded = CountDown::Start(1);
    token.End([guarded, alive = WeakOwner(Session::RunLife())] {
        if (alive.IsAlive()) guarded.Next();
    });
    return guarded;
}

void BoardPicture::DrawCleared() {
    decorations.Clear();
    TalkBox::CloseAll();
    StopVoice();
    ShowMadness(Madness::None);
    DrawTemperature({});
}

void BoardPicture::ResetDisplay() {
    for (int row = 0; row < BaseMapData::RowCount; ++row) {
        for (int col = 0; col < BaseMapData::ColCount; ++col) Of(Board().GetCellView({row, col}))->ResetDisplay();
    }
    for (const ViewPtr& view : Board().RoleViews()) Of(view)->ResetDisplay();
    DrawTemperature(Board().Temperature());
    RefreshAllDecorations();
}

// ---- Places --------------------------------------------------------------------------------------------------------

std::optional<Vec2> BoardPicture::PlaceOf(const Spot& spot) const {
    if (!cardLayer) return {};
    if (spot.part == Spot::Goals) return RunScreen::Now().PlaceOfGoals();
    if (spot.part == Spot::Centre) return cardLayer->ToWorld(spot.offset);
    const auto* view = dynamic_cast<const SceneBaseCard*>(spot.view);
    const RoleCard* role = spot.role;
    if (!role && view && spot.part >= Spot::Avatar) role = dynamic_cast<const RoleCard*>(view->c.get());
    if (role) {
        if (const auto place = RunScreen::Now().PlaceOf(*role, spot.part)) return place;
        // Without a panel the role itself stands for it.
        for (const ViewPtr& each : Board().RoleViews())
            if (each->c.get() == role) return Of(each)->WorldPos() + spot.offset;
        return {};
    }
    if (view) return view->WorldPos(spot.part) + spot.offset;
    if (spot.view) return RunScreen::Now().PlaceOf(*spot.view);
    return {};
}

// ---- Effects -------------------------------------------------------------------------------------------------------

// The boss tears itself away in light.
CountDown BoardPicture::PlayBossExit(const MonsterPtr& boss) {
    const ViewPtr view = Board().GetCardView(boss);
    const auto at = PlaceOf(view);
    if (!at) return {};
    PlaySound("magic3");
    CardEffectParticles::Play("particleIllusionMoveOut", *at, 1);
    return PlayEffect(CardEffectName::MoveIn, view, 1.2f);
}

CountDown BoardPicture::Wait(float seconds) {
    if (!cardLayer) return {};
    return InRun(After(*cardLayer, seconds));
}

CountDown BoardPicture::PlayEffect(CardEffectName name, const Spot& at, float scale) {
    const auto place = PlaceOf(at);
    return place ? InRun(CardEffects::PlayEffect(name, *place, scale)) : CountDown();
}

CountDown BoardPicture::PlayMissile(Missile missile, const Spot& from, const Spot& to) {
    const auto start = PlaceOf(from), end = PlaceOf(to);
    return start && end ? InRun(CardEffects::PlayMissile(missile, *start, *end)) : CountDown();
}

CountDown BoardPicture::PlayHammer(const Spot& at) {
    const auto place = PlaceOf(at);
    return place ? InRun(CardEffects::PlayHammerEff(*place)) : CountDown();
}

void BoardPicture::PlayStamp(Stamp stamp, const Spot& at) {
    if (const auto place = PlaceOf(at)) CardEffects::PlayStamp(stamp, *place);
}

void BoardPicture::PlayNumber(int value, NumberStyle style, const Spot& at) {
    const auto place = PlaceOf(at);
    if (!place) return;
    if (style == NumberStyle::Doll) {
        for (const ViewPtr& view : Board().RoleViews())
            if (view.get() == at.view) return NumberEffects::PlayPlayerNumber(view, value, style);
    }
    // Great changes are written large.
    constexpr float most = 1.6f;
    const float size = std::min(1 + 0.02f * static_cast<float>(std::abs(value)), most);
    CardEffects::PlayNumberEffect(value, TextType::Of(style), *place + NumberEffects::NextRow(at), size);
}

CountDown BoardPicture::PlayBurst(Burst burst, const Spot& at, Color color) {
    const auto place = PlaceOf(at);
    return place ? InRun(CardEffects::PlayBurst(burst, *place, color)) : CountDown();
}

CountDown BoardPicture::PlayCoins(int count, const Spot& from, const Spot& to) {
    const auto start = PlaceOf(from), end = PlaceOf(to);
    return start && end ? InRun(CardEffects::PlayCoinEff(count, *start, *end)) : CountDown();
}

void BoardPicture::PlayRune(const FuWenData& rune, const Spot& at) {
    const auto place = PlaceOf(at);
    const RuneCfg* cfg = CfgManager::GetFuWenCfg(rune.fuWenCfgId);
    if (!place || !cfg) return;
    CardEffects::PlayRoleRunesEffect(*place, rune.quality, cfg->res + std::to_string(rune.quality + 1), cfg->name);
}

CountDown BoardPicture::PlayMirror(const RoleCard& role, float seconds) {
    const auto armor = PlaceOf(Spot(role, Spot::ArmorBar)), hp = PlaceOf(Spot(role, Spot::HpBar));
    return armor && hp ? InRun(CardEffects::PlayMirrorEffect(*armor, *hp, seconds)) : CountDown();
}

CountDown BoardPicture::PlayParticle(const char* name, const Spot& at, float seconds, int layer) {
    const auto place = PlaceOf(at);
    return place ? InRun(CardEffectParticles::Play(name, *place, seconds, layer)) : CountDown();
}

CountDown BoardPicture::PlayTail(const char* name, const Spot& from, const Spot& to, float seconds) {
    const auto start = PlaceOf(from), end = PlaceOf(to);
    return start && end ? InRun(CardEffectParticles::PlayTail(name, *start, *end, seconds)) : CountDown();
}

void BoardPicture::PlayStreak(const char* name, const Spot& from, const Spot& to, float seconds, float part) {
    const auto start = PlaceOf(from), end = PlaceOf(to);
    if (!start || !end) return;
    CardEffectParticles::Play(name, *start + (*end - *start) * part, seconds, CardEffectParticles::usualLayer,
                              MathUtil::GetAngle(*start, *end));
}

CountDown BoardPicture::PlayParticles(const PlayParticlesCfg& cfg, const ViewPtr& target, const ViewPtr& user) {
    const auto place = [&](int type) {
        if (type == 2) return PlaceOf(Spot(user, Spot::Avatar));
        return PlaceOf(type == 1 ? user : target);
    };
    const auto from = place(cfg.posType);
    if (!from) return {};
    const float seconds = cfg.during == 0 ? CardEffectParticles::usualSeconds : cfg.during;
    const int layer = cfg.layer == 0 ? CardEffectParticles::usualLayer : cfg.layer;
    const auto to = cfg.toPos ? place(*cfg.toPos) : std::nullopt;
    CountDown end;
    if (to) {
        // Those with an angle of their own are not turned to where they fly.
        const float turn = cfg.angle ? 0 : MathUtil::GetAngle(*from, *to);
        end = CardEffectParticles::PlayTail(cfg.name, *from, *to, seconds, turn, true);
    } else {
        end = CardEffectParticles::Play(cfg.name, *from, seconds, layer);
    }
    return cfg.needWait == 1 ? InRun(end) : CountDown();
}

// ---- Sound and speech ----------------------------------------------------------------------------------------------

void BoardPicture::PlaySound(const std::string& name, float delay, bool fade) {
    if (!SoundManager::Instance) return;
    SoundManager::Instance->PlayEffect(name, false, fade, 1, delay);
}

void BoardPicture::PlayVoice(const std::string& name) {
    StopVoice();
    if (SoundManager::Instance) voice = SoundManager::Instance->PlayVoice(name);
}

void BoardPicture::StopVoice() {
    if (voice) voice->Stop(true, 0.1f);
    voice = {};
}

void BoardPicture::CardTalk(const ViewPtr& view, const std::string& text, int frames) {
    if (const SceneBaseCard* speaker = Of(view)) TalkBox::CardTalkNew(*speaker, text, frames);
}

void BoardPicture::ShowMadness(Madness look) {
    if (look == Madness::Stroke) {
        if (PlaceOf(Spot::Middle())) CardEffectParticles::Play("particleDarkCrazyStroke", {}, 1.5f);
        return;
    }
    constexpr const char* name = "particleDarkCrazyAll";
    constexpr float quiet = 0.25f;
    const bool on = look == Madness::Full;
    if (on == static_cast<bool>(madness)) return;
    SoundManager* sounds = SoundManager::Instance;
    if (on) {
        madness = TakeEffect(name, 1, {});
        if (!sounds) return;
        sounds->ChangeBgVolume(quiet);
        madnessSound = sounds->PlayEffect(SoundConfig::Effect::darkCrazy, true, true);
    } else {
        Return(name, *madness);
        madness = {};
        if (madnessSound) madnessSound->Stop(true, 0.5f);
        if (sounds) sounds->ResetBgVolume();
    }
}

// ---- What changes on a card ----------------------------------------------------------------------------------------

CountDown BoardPicture::PlayLunge(const ViewPtr& view, const ViewPtr& target, float seconds) {
    SceneBaseCard* card = Of(view);
    const auto to = PlaceOf(target);
    return card && to ? InRun(card->Lunge(*to, seconds)) : CountDown();
}

void BoardPicture::Bounce(const ViewPtr& view) {
    if (SceneBaseCard* card = Of(view))
        card->Bounce();
    else if (view)
        RunScreen::Now().RefreshHandCard(view->c, HandChange::Bounces);
}

void BoardPicture::ShakeScreen(float seconds, float strength) {
    if (cardLayer) ScreenUtil::Shake(*cardLayer->parent(), seconds, strength * CardEffects::cardWidth);
}

void BoardPicture::DrawTemperature(TemperatureEffect effect) {
    if (GlobalVolumeManager::Instance) GlobalVolumeManager::Instance->SetTemperature(effect);
}

void BoardPicture::RefreshDecorations(const CardPtr& card) {
    const ViewPtr view = Board().GetCardView(card);
    const bool isSeen = view && view->c == card && view->isShow && !card->isDead;
    decorations.Show(card, isSeen ? card->Decorations() : std::vector<Decoration>());
}

void BoardPicture::RefreshAllDecorations() {
    // Of cards that have gone, too.
    for (const CardPtr& card : decorations.Cards()) RefreshDecorations(card);
    for (const ViewPtr& view : Board().GetCards()) RefreshDecorations(view->c);
}

void BoardPicture::Shake(const ViewPtr& view) {
    SceneBaseCard* card = Of(view);
    if (!card) return;
    card->Shake();
    card->Flash({2.4f, 1.5f, 1.3f, 1});
    // The player's own wounds are felt by the whole board.
    if (view->c && view->c == RoleCard::Me && cardLayer) ScreenUtil::Shake(*cardLayer->parent(), 0.28f, 9);
}

void BoardPicture::UpdateTagIcon(const ViewPtr& view, bool animate) {
    if (SceneBaseCard* card = Of(view)) card->UpdateTagIcon(animate);
}

void BoardPicture::RefreshTagTurn() {
    for (int row = 0; row < BaseMapData::RowCount; ++row) {
        for (int col = 0; col < BaseMapData::ColCount; ++col) Of(Board().GetCellView({row, col}))->RefreshTagTurn();
    }
    for (const ViewPtr& view : Board().RoleViews()) Of(view)->RefreshTagTurn();
}

void BoardPicture::RefreshValue(const ViewPtr& view, bool animate) {
    if (SceneBaseCard* card = Of(view))
        card->RefreshValue(animate);
    else if (view)
        RunScreen::Now().RefreshHandCard(view->c);
}

void BoardPicture::SetFreezeEffect(const ViewPtr& view) {
    if (SceneBaseCard* card = Of(view)) card->SetFreezeEffect();
}

void BoardPicture::RefreshCrystal(const ViewPtr& view) {
    if (SceneRoleCard* card = RolePicture(view)) card->RefreshCrystal();
}

// ---- The pictures of the base's steps ------------------------------------------------------------------------------

ViewPtr BoardPicture::NewView(bool forRole) {
    if (forRole) return std::make_shared<SceneRoleCard>(*cardLayer);
    return std::make_shared<SceneBaseCard>(*cardLayer);
}

void BoardPicture::DrawData(const ViewPtr& view) {
    if (SceneBaseCard* card = Of(view)) card->DrawData();
}

CountDown BoardPicture::DrawShow(const ViewPtr& view, CardDisplayType type, float delay) {
    SceneBaseCard* card = Of(view);
    if (!card) return {};
    const CountDown shown = card->DrawShow(type, delay);
    if (view->c) RefreshDecorations(view->c);
    const auto boss = std::dynamic_pointer_cast<BaseMonster>(view->c);
    const bool enters = boss && boss->IsBoss() && !boss->isDead && BaseMapData::isGaming && BaseMapData::InChapter();
    return InRun(enters ? shown.End([this, boss] { return BossIn(boss); }) : shown);
}

CountDown BoardPicture::DrawHide(const ViewPtr& view, CardDisplayType type, float delay) {
    SceneBaseCard* card = Of(view);
    if (!card) return {};
    if (view->c) RefreshDecorations(view->c);
    // What was killed does not fade: it burns, and its ashes fly.
    if (type != CardDisplayType::None && view->c && view->c->isDead && view->c->IsMonster()) {
        constexpr float seconds = 0.45f;
        CardEffectParticles::Play("cardAshes", card->WorldPos(), 1.6f);
        return InRun(card->DrawBurning(seconds, FireEdge));
    }
    return InRun(card->DrawHide(type, delay));
}

void BoardPicture::DrawCell(const ViewPtr& view) {
    if (SceneBaseCard* card = Of(view)) card->DrawCell();
}

CountDown BoardPicture::DrawMove(const ViewPtr& view, Cell target, float seconds, MoveEase ease) {
    SceneBaseCard* card = Of(view);
    if (!card) return {};
    return InRun(card->DrawMove(target, seconds, EaseOf(ease)));
}

CountDown BoardPicture::DrawSlideIn(const ViewPtr& view, Cell from) {
    SceneBaseCard* card = Of(view);
    return card ? InRun(card->DrawSlideIn(from)) : CountDown();
}

CountDown BoardPicture::DrawReplace(const ViewPtr& view, const CardPtr& newCard, Color edge, bool sound) {
    if (sound) PlaySound("dissolve");
    SceneBaseCard* card = Of(view);
    if (!card) {
        RunScreen::Now().RefreshHandCard(newCard, HandChange::Roasted);
        return {};
    }
    return InRun(card->DrawReplace(edge));
}

CountDown BoardPicture::DrawBurning(const ViewPtr& view, float seconds, Color edge) {
    SceneBaseCard* card = Of(view);
    if (!card) return {};
    PlaySound("dissolve");
    return InRun(card->DrawBurning(seconds, edge));
}

}  // namespace duskvale
