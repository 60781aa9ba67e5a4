/*
 * Keeps the fan of the player's hand in step with the board's views and turns a drag on a card
 * into a move. DrawHand compares the views the board holds with those on screen, then
 * RefreshHandCard computes the resting places and CardsUnfold moves the cards there. A touch picks
 * its card from these same places, so the layout and the hit test share one list. A card let go
 * high enough waits in playing until TryPlay can start it, and Play then takes it out of the fan
 * and hands the move to TurnFlow. Until ClearPlay runs, no second card can be played.
 */
#include "game/ui/run/HandCardPanel.h"

#include <algorithm>
#include <cmath>

#include "engine/Engine.h"
#include "engine/input/Input.h"
#include "game/board/SceneCardManager.h"
#include "game/board/SceneMap.h"
#include "game/board/effects/CardEffects.h"
#include "game/data/TutorialCues.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/UIM.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/run/AutoModeHandler.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/TurnFlow.h"
#include "game/ui/guide/GuideManager.h"
#include "game/ui/run/GameWindow.h"

namespace duskvale {

using engine::Engine;
using engine::Vec2;

namespace {

constexpr float unfoldSeconds = 0.5f;
constexpr float degrees = 3.14159265f / 180;

// Moving counts as running, so a card may be let go while the board is still in motion; TryPlay
// then waits for the right moment.
bool IsRunning() {
    const GameStatus status = Run().gameStatus;
    return BaseMapData::isGaming && (status == GameStatus::Normal || status == GameStatus::Moving);
}

}  // namespace

// ---- The fan -------------------------------------------------------------------------------------------------------

Vec2 HandCardPanel::CardCenter() const {
    constexpr float aboveEdge = 150;
    // Local y is zero at the top edge and falls to minus the height at the bottom, so a panel 1000
    // high has its centre at y = -850.
    return {object().size().x / 2, aboveEdge - object().size().y};
}

void HandCardPanel::OnOpen() {
    // The waiting card, the held one and the old views must be gone before DrawHand, which would
    // otherwise keep old views or leave out the one still marked as played.
    ClearPlay();
    currentMoveCard = {};
    canUseHandCard = true;
    guideCompleted = GuideManager::IsComplete(GuideManager::HandCards);
    if (operationGuide) operationGuide->Stop();
    for (const auto& view : std::exchange(handCards, {}))
        if (view) view->Remove();
    if (HandCardView* shown = std::exchange(shownCard, {}).Get(); shown && shown->card()) shown->Remove();
    DrawHand();
}

// Runs in two passes: the first drops or rebinds views whose data the board no longer holds, the
// second builds the fan in the board's order and makes what is missing. When neither the set nor
// the order changed, the cards are not laid out again.
void HandCardPanel::DrawHand() {
    const std::vector<ViewPtr> views = Board().HandViews();
    const auto isHeld = [&views](const auto& shown) {
        return std::find(views.begin(), views.end(), shown->data()) != views.end();
    };
    bool isChanged = false;
    // Goes over a copy because the body erases from handCards; the copy also keeps the erased view
    // alive until it is discarded.
    for (const auto& shown : std::vector(handCards)) {
        if (isHeld(shown)) continue;
        // Where a step was taken back, the same card is another object.
        const auto same = std::find_if(views.begin(), views.end(), [&shown](const ViewPtr& view) {
            return view->c->dataId == shown->card()->dataId;
        });
        if (same != views.end()) {
            shown->SetData(*same);
            continue;
        }
        std::erase(handCards, shown);
        isChanged = true;
        if (shown == currentMoveCard) currentMoveCard = {};
        // It was to be played as soon as the board came to rest.
        if (shown == playing) ClearPlay();
        // At the end of a level the cards only move to where the player chooses from them.
        IsRunning() ? shown->Discard() : shown->Remove();
    }
    std::vector<engine::Ref<HandCardView>> fan;
    for (const ViewPtr& view : views) {
        // The board may still list a card whose play is under way. Its view has left the fan, and
        // without this check a second one would be made for it.
        if (view == played) continue;
        const auto shown = std::find_if(handCards.begin(), handCards.end(),
                                        [&view](const auto& each) { return each->data() == view; });
        if (shown != handCards.end()) {
            fan.push_back(*shown);
        } else if (HandCardView* made = Make(view, object().ToWorld(CardCenter()))) {
            fan.push_back(made);
            isChanged = true;
        }
    }
    // Comparing the lists also catches a mere change of order, which neither pass reports.
    isChanged = isChanged || fan != handCards;
    handCards = std::move(fan);
    for (const auto& shown : handCards) shown->ShowGlow();
    if (!isChanged) return;
    RefreshHandCard();
    CardsUnfold();
}

HandCardView* HandCardPanel::Make(const ViewPtr& view, Vec2 world) {
    auto* made = RM::GetPrefab<HandCardView>("handCardView");
    if (!made) return nullptr;
    Extends::SetParentInSpriteGroup(made->object(), object());
    made->object().SetActive(true);
    made->object().SetWorldPosition(world);
    made->SetData(view);
    return made;
}

// An accepted card must already have its view, made by DrawHand, or nothing is shown. It is put at
// the starting point and glides to the place the fan gave it. A refused card gets a passing view
// that never enters handCards, so it takes no place in the fan.
void HandCardPanel::DrawHandCard(const NormalCardPtr& card, Vec2 from, bool accepted) {
    if (!accepted) {
        auto refused = std::make_shared<CardView>();
        refused->c = card;
        if (HandCardView* burning = Make(refused, from)) burning->Burn(CardCenter());
        return;
    }
    const auto shown =
        std::find_if(handCards.begin(), handCards.end(), [&card](const auto& each) { return each->card() == card; });
    if (shown == handCards.end()) return;
    (*shown)->object().SetWorldPosition(from);
    (*shown)->DoPositionAndRotationAndScale(unfoldSeconds);
    PlaySound(SoundConfig::Effect::cardMove1);
}

CountDown HandCardPanel::ShowPlayed(const NormalCardPtr& card, Vec2 from) {
    auto view = std::make_shared<CardView>();
    view->c = card;
    HandCardView* shown = Make(view, from);
    if (!shown) return {};
    shownCard = shown;
    // One step is awaited, and it is counted when the presentation ends. If the run's life is over
    // by then, the callback touches neither the panel nor the count.
    const CountDown done = CountDown::Start(1);
    shown->Present(from, {}).End([this, alive = WeakOwner(Session::RunLife()), done] {
        if (!alive.IsAlive()) return;
        shownCard = {};
        done.Next();
    });
    return done;
}

// On a circle, as cards lie in a hand: ten degrees apart, and closer when there are many.
void HandCardPanel::RefreshHandCard() {
    constexpr float radius = 375, widest = 45, most = 10, above = 30;
    const auto count = static_cast<float>(handCards.size());
    // The whole fan spans at most 45 degrees: five cards would get 11.25 each and are held to 10,
    // ten cards get 5. A single card takes the other branch, which avoids dividing by zero.
    const float step = handCards.size() > 1 ? std::min(widest / (count - 1), most) : most;
    // The circle's centre lies one radius below its top, so the middle of the fan is 30 above
    // CardCenter.
    const Vec2 middle = CardCenter() + Vec2{0, above - radius};
    places.clear();
    for (std::size_t i = 0; i < handCards.size(); ++i) {
        // Angles fall from left to right around 90, which is straight up. Three cards stand at
        // 100, 90 and 80 and are tilted by 10, 0 and -10.
        const float angle = 90 + step * (count - 1) / 2 - step * static_cast<float>(i);
        const Vec2 place = middle + Vec2{std::cos(angle * degrees), std::sin(angle * degrees)} * radius;
        places.push_back({place, angle});
        handCards[i]->SetInitPosition(place, angle - 90);
        // Going to the front in turn lays later cards over earlier ones; GetTouchMoveCardId
        // searches from the end to match.
        handCards[i]->object().MoveToFront();
    }
}

void HandCardPanel::CardsUnfold() {
    for (const auto& card : handCards) card->DoPositionAndRotationAndScale(unfoldSeconds);
}

void HandCardPanel::OnResize() {
    if (handCards.empty()) return;
    RefreshHandCard();
    CardsUnfold();
}

void HandCardPanel::Refresh(const CardPtr& card, HandChange change) {
    for (const auto& shown : handCards)
        if (shown->card() == card) shown->Refresh(change);
}

void HandCardPanel::CardUpgrade(int cardId) {
    for (const auto& shown : handCards) {
        if (shown->card()->Id() != cardId) continue;
        shown->Refresh();
        CardEffects::PlayBurst(Burst::Upgrade, shown->object().worldPosition(), {0, 1, 1, 1});
        PlaySound(SoundConfig::Effect::flash6);
    }
}

// Compares the view's address, not the card, and gives nothing for a view outside the fan, such as
// one being played.
std::optional<Vec2> HandCardPanel::PlaceOf(const CardView& view) const {
    for (const auto& shown : handCards)
        if (shown->data().get() == &view) return shown->object().worldPosition();
    return {};
}

// ---- The finger ----------------------------------------------------------------------------------------------------

Vec2 HandCardPanel::Finger() const {
    return object().ToLocal(Engine::Get().input().pointer().world);
}

// Tests the resting places, not where a raised or moving card is drawn. The result indexes
// handCards too, so both lists must keep the same order; -1 means no card.
int HandCardPanel::GetTouchMoveCardId(Vec2 point) const {
    const Vec2 half = Vec2{70, 90} * HandCardView::handScale;
    for (std::size_t i = places.size(); i-- > 0;) {
        // Turns the point back by the card's tilt, so that an upright box can be tested: a card at
        // 100 degrees is tilted by 10, and turn is -10.
        const float turn = (90 - places[i].angle) * degrees;
        const Vec2 way = point - places[i].position;
        const float x = way.x * std::cos(turn) - way.y * std::sin(turn);
        const float y = way.x * std::sin(turn) + way.y * std::cos(turn);
        if (std::abs(x) <= half.x && std::abs(y) <= half.y) return static_cast<int>(i);
    }
    return -1;
}

// The target only tells that some hand card was hit; the places decide which one. False leaves the
// panel without a newly held card.
bool HandCardPanel::TouchBegin(engine::Object& target) {
    if (!target.Get<HandCardView>()) return false;
    const Vec2 finger = Finger();
    const int touched = GetTouchMoveCardId(finger);
    if (touched < 0) return false;
    HandCardView& card = *handCards[static_cast<std::size_t>(touched)];
    if (card.selected()) return false;
    currentMoveCard = card;
    card.Raise();
    previousTouchPos = finger;
    return true;
}

void HandCardPanel::TouchMove() {
    if (!currentMoveCard) return;
    const Vec2 finger = Finger();
    // Height of the finger above the panel's bottom edge, the measure for both activeLine and
    // useLine.
    const float height = finger.y + object().size().y;
    const bool isSideways = std::abs(finger.y - previousTouchPos.y) < std::abs(finger.x - previousTouchPos.x);
    previousTouchPos = finger;
    // Once a card follows the finger it goes on doing so below the line, and the hand can no
    // longer be leafed through.
    if (height > activeLine || currentMoveCard->isFollowing()) {
        currentMoveCard->Follow(finger);
    } else if (isSideways) {
        // Sliding along the fan leafs through it.
        const int touched = GetTouchMoveCardId(finger);
        HandCardView* next = touched < 0 ? nullptr : handCards[static_cast<std::size_t>(touched)].Get();
        if (next && next != currentMoveCard.Get()) {
            currentMoveCard->SendBack();
            currentMoveCard = next;
            next->Raise();
        }
    }
    SetCanUse(height >= useLine && canUseHandCard);
}

// Called on each move of a held card, so it acts only on a change: the looping sound is started
// once and kept until the card can no longer be used.
void HandCardPanel::SetCanUse(bool can) {
    if (currentMoveCard && currentMoveCard->canUse() != can) currentMoveCard->SetCanUse(can);
    if (!can) {
        if (holdAudioSource) holdAudioSource->Stop(false, 0);
        holdAudioSource = {};
    } else if (!holdAudioSource && SoundManager::Instance) {
        holdAudioSource = SoundManager::Instance->PlayEffect(SoundConfig::Effect::hold, true, true);
    }
}

void HandCardPanel::TouchEnd() {
    // The held card is let go first, so the SetCanUse(false) below only stops the sound and leaves
    // the card's own state alone.
    HandCardView* card = std::exchange(currentMoveCard, {}).Get();
    if (!card) return SetCanUse(false);
    const bool isMeant = card->canUse() && canUseHandCard;
    const bool isPlayed = isMeant && Run().IsMyTurn() && IsRunning();
    SetCanUse(false);
    if (!isPlayed) {
        PlaySound(SoundConfig::Effect::magicFail);
        if (isMeant) SceneMap::Cards()->TellWhoseTurn();
        return card->SendBack();
    }
    card->SetCanUse(true);
    canUseHandCard = false;
    playing = card;
    // Remembers the state of the turn at the moment of release. It is checked while the card waits
    // and again just before the move is made.
    stands = TurnFlow::Standing();
    TryPlay();
}

// ---- Playing a card ------------------------------------------------------------------------------------------------

void HandCardPanel::OnFrame(float) {
    // Tries again each frame until the card is played or sent back.
    if (playing) TryPlay();
    if (!guideCompleted) ShowHint();
}

void HandCardPanel::ShowHint() {
    const bool isDue = !handCards.empty() && !playing && (currentMoveCard || TurnFlow::CanOperate());
    if (!isDue) {
        if (operationGuide) operationGuide->Stop();
        return;
    }
    constexpr float above = 30;
    if (!operationGuide) operationGuide = OperationGuide::Make(object(), CardCenter() + Vec2{0, above});
    if (!operationGuide) return;
    operationGuide->SetHandCardGuide(currentMoveCard ? OperationGuide::Slip : OperationGuide::ShowFocus);
}

void HandCardPanel::TryPlay() {
    // A match may have gone on without it, and a move before it may have ended the level or the role's senses.
    if (!stands.IsAlive() || !IsRunning() || AutoModeHandler::NowHandler()) {
        playing->SendBack();
        return ClearPlay();
    }
    // In the store the player may make room for what he buys.
    auto* run = UIM::Get<GameWindow>();
    // Emptying playing before Play keeps OnFrame from starting the same card twice, while the
    // exchanged reference keeps the view alive during the call.
    if (TurnFlow::CanOperate() || (run && run->store().isOpen())) Play(*std::exchange(playing, {}));
}

void HandCardPanel::Play(HandCardView& view) {
    // Set before the view leaves the fan, so that a DrawHand during the move does not bring the
    // card back.
    played = view.data();
    std::erase(handCards, engine::Ref<HandCardView>(view));
    RefreshHandCard();
    CardsUnfold();
    const auto card = std::static_pointer_cast<NormalCard>(view.card());
    const WeakOwner alive(Session::RunLife());
    // The hold on the board's movie spans the card's own animation and is released only after
    // TurnFlow::Do was called. If the turn no longer stands, the move is skipped, but the chain
    // still reaches the clean-up below.
    view.Use()
        .End([card, stands = stands, hold = Board().HoldMovie()]() mutable {
            const CountDown turn =
                stands.IsAlive() ? TurnFlow::Do(PlayerAction::HandCard(*RoleCard::Me, card), By::Player) : CountDown();
            hold.Release();
            return turn;
        })
        .End([self = engine::Ref(*this), alive] {
            if (!self || !alive.IsAlive()) return;
            // Must come before DrawHand, which leaves out the view marked as played.
            self->ClearPlay();
            EM::Send(TutorialCues::HandCardPlayed);
            GuideManager::SetComplete(GuideManager::HandCards);
            self->guideCompleted = true;
            if (self->operationGuide) self->operationGuide->Stop();
            // One that was taken back lies in the fan again.
            self->DrawHand();
        });
}

void HandCardPanel::ClearPlay() {
    playing = {};
    played.reset();
    canUseHandCard = true;
}

}  // namespace duskvale
