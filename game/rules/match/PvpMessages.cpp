#include "game/rules/match/PvpMessages.h"

#include <algorithm>
#include <sstream>

#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/tags/BaseTag.h"

namespace duskvale {
namespace {

// Of the player himself everything is known, also when the match is caught up after he had left it.
int PlaceInHand(const PvpActionVo& message) {
    const RoleCard& me = *RoleCard::Me;
    int place = -1;
    for (const NormalCardPtr& card : me.handCards) {
        const CardRef held = PlayerAction::HandCard(me, card).card;
        if (held.id != message.card || held.level != message.cardLv) continue;
        // Of two with the same name it may be the other one.
        if (held.extraVal == message.cardExVal && held.isRoast == message.cardRoast) return held.place;
        if (place < 0) place = held.place;
    }
    return place;
}

}  // namespace

PvpActionVo ToMessage(const PlayerAction& action, Cell at) {
    PvpActionVo message;
    message.actionPlayer = action.userId;
    const auto addCell = [&message](Cell cell) { message.target.push_back({cell.row, cell.col}); };
    if (action.kind == PlayerAction::Kind::HandCard) {
        message.type = PvpActionType::Player_Use_Card;
        message.card = action.card.id;
        message.cardLv = action.card.level;
        message.cardExVal = action.card.extraVal;
        message.cardRoast = action.card.isRoast;
    } else {
        const bool isAttack = action.kind == PlayerAction::Kind::Attack;
        message.type = isAttack ? PvpActionType::Player_Attack : PvpActionType::Player_Move;
        addCell(at);
    }
    message.choices = action.choices;
    for (const Choice& choice : action.choices) {
        for (int place : choice)
            if (BaseMapData::CheckRange(BaseMapData::CellOf(place))) addCell(BaseMapData::CellOf(place));
    }
    return message;
}

std::optional<PlayerAction> FromMessage(const PvpActionVo& message) {
    const BaseMapData& run = Run();
    const RolePtr role = run.RoleOf(message.actionPlayer);
    if (!role) return std::nullopt;
    Choice places;
    for (const std::vector<int>& cell : message.target) {
        if (cell.size() != 2 || !BaseMapData::CheckRange({cell[0], cell[1]})) return std::nullopt;
        places.push_back(BaseMapData::PlaceOf({cell[0], cell[1]}));
    }
    PlayerAction action;
    switch (message.type) {
        case PvpActionType::Player_Time_Out:
            if (message.step < 0 || message.step > run.GetStep()) return std::nullopt;
            return PlayerAction::Timeout(*role, message.step);
        case PvpActionType::Player_Use_Card:
            action = {.kind = PlayerAction::Kind::HandCard,
                      .userId = role->userId,
                      .card = {message.card, message.cardLv, message.cardExVal, message.cardRoast}};
            if (role == RoleCard::Me && (action.card.place = PlaceInHand(message)) < 0) return std::nullopt;
            break;
        case PvpActionType::Player_Move:
        case PvpActionType::Player_Attack: {
            if (places.empty()) return std::nullopt;
            const MoveDir dir = CardUtils::CalDirByPos(role->Pos(), BaseMapData::CellOf(places.front()));
            places.erase(places.begin());
            action = message.type == PvpActionType::Player_Move ? PlayerAction::Move(*role, dir)
                                                                : PlayerAction::Attack(*role, dir);
            break;
        }
        default:
            return std::nullopt;
    }
    if (!message.choices.empty())
        action.choices = message.choices;
    else if (!places.empty())
        action.choices.push_back(std::move(places));
    return action;
}

PlayerStateVo StateOf(const RoleCard& role) {
    const auto cut = [](auto number) { return static_cast<std::int16_t>(number); };
    return {cut(role.handCards.size()), cut(role.MaxHp()), cut(role.nowHp), cut(role.armor)};
}

std::string MatchDigest() {
    const BaseMapData& run = Run();
    std::ostringstream text;
    for (const CardPtr& card : run.GetBaseData()) {
        text << card->dataId << ":" << card->Pos().row << card->Pos().col << (card->IsMonster() ? 'm' : 'c')
             << card->Id() << '=' << card->GetFinalVal();
        for (const TagPtr& tag : card->tags) text << ',' << tag->TagId() << tag->GetTurnCount();
        text << ' ';
    }
    for (const RolePtr& role : run.roleInfoList) {
        text << "| " << role->nowHp << '/' << role->MaxHp() << ' ' << role->armor << ' ' << role->handCards.size()
             << ' ' << (role->NowWeapon ? role->NowWeapon->GetFinalVal() : 0) << ' ';
    }
    text << "| " << run.Random.count;
    return text.str();
}

}  // namespace duskvale
