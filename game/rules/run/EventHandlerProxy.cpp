/*
 * Keeps the cards that listen for an event and passes it on to them. The first card added opens
 * the bus subscription; HandleEvent then drops cards that have left the run and calls the handler
 * for the others. Removing the last card leaves the subscription open until five events in a row
 * have found the list empty.
 */
#include "game/rules/run/EventHandlerProxy.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "game/framework/base/EM.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/BaseData.h"
#include "game/rules/run/CardsOfRun.h"

namespace duskvale {

CardSubscription::CardSubscription(std::string event, Handler handler, bool needsView, int score)
    : event(std::move(event)), handler(std::move(handler)), needsView(needsView), score(score) {}

void CardSubscription::Listening::Stop() {
    // The id is emptied before Remove runs, so a second Stop does nothing.
    if (!id.empty()) EM::Remove(std::exchange(id, {}));
}

void CardSubscription::AddCard(const CardPtr& card) {
    if (!card || std::find(now->cards.begin(), now->cards.end(), card) != now->cards.end()) return;
    now->cards.push_back(card);
    if (!now->id.empty()) return;
    now->id = EM::Add(event, score, [this](const std::string&, const std::any& sent) { HandleEvent(sent); });
    now->inVain = 0;
}

// Taken by value: a reference to an element of the list would change while the erase moves the
// others.
void CardSubscription::RemoveCard(CardPtr card) {
    std::erase(now->cards, card);
}

void CardSubscription::HandleEvent(const std::any& sent) {
    if (now->cards.empty()) {
        constexpr int patience = 5;
        if (++now->inVain >= patience) now->Stop();
        return;
    }
    now->inVain = 0;
    // Walks a copy, since a handler may add or remove cards. Those removed meanwhile are skipped
    // below; added ones wait for the next event.
    for (const CardPtr& card : std::vector(now->cards)) {
        if (std::find(now->cards.begin(), now->cards.end(), card) == now->cards.end()) continue;
        if (card->dataId == 0 || RunCards().GetCardByDataId(card->dataId) != card) {
            RemoveCard(card);
        } else if (!needsView || Board().GetCardView(card)) {
            handler(card, sent);
        } else if (Board().GetHandView(card)) {
            // Only a card of the board may listen so.
            return engine::Log::Error("不对");
        }
    }
}

}  // namespace duskvale
