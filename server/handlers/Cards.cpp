#include <algorithm>
#include <set>

#include "engine/base/Utf8.h"
#include "game/data/config/CardVo.h"
#include "game/protocol/Codes.h"
#include "game/protocol/Counters.h"
#include "game/protocol/Requests.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Count.h"
#include "server/store/Player.h"

namespace duskvale::server {
namespace {

using engine::Json;

namespace Codes = Constants::ReceiveEventCode;

// As many different cards as a deck holds, all owned.
bool IsDeck(const Player& player, const std::vector<int>& cards) {
    constexpr std::size_t size = 9;
    const bool areOwned =
        std::all_of(cards.begin(), cards.end(), [&](int card) { return player.Number(Block::Cards, card) >= 1; });
    return areOwned && cards.size() == size && std::set<int>(cards.begin(), cards.end()).size() == size;
}

int NewDeckId(const Call& call) {
    const Json& decks = call.player->All(Block::CardSets);
    if (static_cast<int>(decks.size()) >= call.catalogue.Rules().settings.cardSetMaxCount)
        throw BadRequest("卡组数量已达上限");
    int highest = 0;
    for (const Json& deck : decks) highest = std::max(highest, IntOf(deck, "id"));
    return highest + 1;
}

}  // namespace

void Answer(Call& call, const Requests::CardUpgrade& request) {
    const int card = request.cardId, level = request.level;
    // The level in the request keeps a second one from paying for a second step.
    if (level < 0 || call.player->Number(Block::Cards, card) != level) throw BadRequest("卡牌等级已变化");
    const auto* price = call.catalogue.PriceOf(Upgrade::Card, card, level);
    if (!price || level >= call.catalogue.Row<CardVo>(card).maxLv) throw BadRequest("卡牌已满级");
    if (!call.player->Pay(*price)) {
        return call.reply.Fail(Codes::UpgradeCardResult, Constants::ReplyStatus::GoodsMissing, "物品数量不足");
    }
    call.player->Set(Block::Cards, card, level + 1);
    call.player->SendChanges(call.reply);
    Count(call, Counters::Upgrades);
    call.reply.Add(Codes::UpgradeCardResult, true);
}

void Answer(Call& call, const Requests::EditCardSet& set) {
    constexpr std::size_t longestName = 4;
    if (!IsDeck(*call.player, set.cardId)) throw BadRequest("卡组无效");
    const std::size_t letters = engine::Utf8ToCodePoints(set.setName).size();
    if (letters == 0 || letters > longestName) throw BadRequest("卡组名称无效");

    Json deck;
    if (set.id < 0)
        deck = {{"id", NewDeckId(call)}, {"isShow", 1}, {"isUsing", 0}};
    else
        deck = call.player->Get(Block::CardSets, set.id);
    if (deck.is_null()) throw BadRequest("卡组不存在");
    deck["setName"] = set.setName;
    deck["cardId"] = set.cardId;
    call.player->Set(Block::CardSets, deck["id"].get<int>(), deck);
    call.player->SendChanges(call.reply);
    Count(call, Counters::DeckEdits);
}

void Answer(Call& call, const Requests::SwitchCardSet& request) {
    const int id = request.setId;
    if (call.player->Get(Block::CardSets, id).is_null()) throw BadRequest("卡组不存在");
    const Json decks = call.player->All(Block::CardSets);
    for (Json deck : decks) {
        const int isUsing = IntOf(deck, "id") == id ? 1 : 0;
        if (IntOf(deck, "isUsing") == isUsing) continue;
        deck["isUsing"] = isUsing;
        call.player->Set(Block::CardSets, deck["id"].get<int>(), deck);
    }
    call.player->SendChanges(call.reply);
    call.reply.Add(Codes::SwitchCardSet, id);
}

}  // namespace duskvale::server
