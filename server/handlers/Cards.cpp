#include <algorithm>
#include <set>

#include "game/framework/text/Utf8.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Handlers.h"
#include "server/Player.h"

namespace duskvale::server {
namespace {

using engine::Json;

constexpr int deckInUse = 20026;

// As many different cards as a deck holds, all owned.
bool IsDeck(const Player& player, const Json& cards) {
    constexpr std::size_t size = 9;
    if (!cards.is_array() || cards.size() != size) return false;
    std::set<int> different;
    for (const Json& card : cards) {
        if (!card.is_number_integer() || player.Number(Block::Cards, card.get<int>()) < 1) return false;
        different.insert(card.get<int>());
    }
    return different.size() == size;
}

int NewDeckId(const Call& call) {
    const Json& decks = call.player->All(Block::CardSets);
    const int most = IntOf(MemberOf(call.catalogue.Rules(), "settings"), "cardSetMaxCount");
    if (static_cast<int>(decks.size()) >= most) throw BadRequest("卡组数量已达上限");
    int highest = 0;
    for (const Json& deck : decks) highest = std::max(highest, IntOf(deck, "id"));
    return highest + 1;
}

}  // namespace

void CardUpgrade(Call& call) {
    constexpr int upgradeResult = 10001;
    constexpr int notEnoughGoods = 500;
    const Json body = call.Body();
    if (!At(body, 0).is_number_integer() || !At(body, 1).is_number_integer()) throw BadRequest("请求无法识别");
    const int card = body[0], level = body[1];
    // The level in the request keeps a second one from paying for a second step.
    if (level < 0 || call.player->Number(Block::Cards, card) != level) throw BadRequest("卡牌等级已变化");
    const Json& price = call.catalogue.Cost("cardUpgrade", card, level);
    if (price.is_null() || level >= IntOf(call.catalogue.Row("card", card), "maxLv")) throw BadRequest("卡牌已满级");
    if (!call.player->Pay(price)) return call.reply.Fail(upgradeResult, notEnoughGoods, "物品数量不足");
    call.player->Set(Block::Cards, card, level + 1);
    call.player->SendChanges(call.reply);
    call.reply.Add(upgradeResult, true);
}

void EditCardSet(Call& call) {
    constexpr std::size_t longestName = 4;
    const Json body = call.Object();
    const Json &cards = MemberOf(body, "cardId"), &name = MemberOf(body, "setName");
    if (!IsDeck(*call.player, cards)) throw BadRequest("卡组无效");
    const std::size_t letters = name.is_string() ? Utf8ToCodePoints(name.get<std::string>()).size() : 0;
    if (letters == 0 || letters > longestName) throw BadRequest("卡组名称无效");

    const int id = IntOf(body, "id");
    Json deck;
    if (id < 0)
        deck = {{"id", NewDeckId(call)}, {"isShow", 1}, {"isUsing", 0}};
    else
        deck = call.player->Get(Block::CardSets, id);
    if (deck.is_null()) throw BadRequest("卡组不存在");
    deck["setName"] = name;
    deck["cardId"] = cards;
    call.player->Set(Block::CardSets, deck["id"].get<int>(), deck);
    call.player->SendChanges(call.reply);
}

void ChangeCardSet(Call& call) {
    const int id = call.Integer();
    if (call.player->Get(Block::CardSets, id).is_null()) throw BadRequest("卡组不存在");
    const Json decks = call.player->All(Block::CardSets);
    for (Json deck : decks) {
        const int isUsing = IntOf(deck, "id") == id ? 1 : 0;
        if (IntOf(deck, "isUsing") == isUsing) continue;
        deck["isUsing"] = isUsing;
        call.player->Set(Block::CardSets, deck["id"].get<int>(), deck);
    }
    call.player->SendChanges(call.reply);
    call.reply.Add(deckInUse, id);
}

}  // namespace duskvale::server
