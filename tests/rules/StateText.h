/*
 * Turns the current run into text: the board row by row, then the role's numbers, its weapon and
 * its hand. Everything is read through BaseMapData::Instance and RoleCard::Me, so both must be set
 * before the call.
 */
#pragma once
#include <sstream>
#include <string>

#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/tags/BaseTag.h"

namespace duskvale {

// All that a player could see of the run, so that a test can say where two runs part.
inline std::string StateText() {
    const BaseMapData& run = *BaseMapData::Instance;
    std::ostringstream text;
    const auto add = [&text](const BaseData* card) {
        // An empty cell still leaves a mark, so a card that has moved by one cell changes the
        // text.
        if (!card) return void(text << "- ");
        text << (card->IsMonster() ? 'm' : card->IsRole() ? 'r' : 'c') << card->Id() << '=' << card->GetFinalVal();
        if (card->isDead) text << '+';
        for (const TagPtr& tag : card->tags) text << ',' << tag->TagId() << tag->GetTurnCount();
        text << ' ';
    };
    for (const auto& row : run.data) {
        for (const CardPtr& card : row) add(card.get());
        text << '\n';
    }
    const RoleCard& me = *RoleCard::Me;
    text << "experience " << run.exp << " crystals ";
    for (const int color : me.Crystals()) text << color;
    // The count of draws shows that two runs have used chance differently even while their boards
    // still look alike.
    text << " hp " << me.nowHp << '/' << me.MaxHp() << " armour " << me.armor << " coins " << me.coins << " steps "
         << me.StepLeft() << " level " << run.mapLevel << " turn " << run.stepCount << " draws " << run.Random.count
         << "\nweapon ";
    add(me.NowWeapon.get());
    text << "hand ";
    for (const NormalCardPtr& card : me.handCards) add(card.get());
    return text.str();
}

}  // namespace duskvale
