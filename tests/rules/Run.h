/*
 * Builds a run by hand for tests of single rules, with its own small tables in place of the
 * shipped content. The constructor loads the tables, installs a new BaseMapData as the global
 * instance and seeds it; after that a test puts roles, monsters and cards on cells of its choice.
 * The helpers write through run, which is the same object that the rules reach as
 * BaseMapData::Instance, and refresh the board so that what was placed counts at once. Hit builds
 * the change to apply, and Watch collects the events that follow from it.
 */
#pragma once
#include <gtest/gtest.h>

#include <any>
#include <memory>
#include <string>
#include <vector>

#include "game/rules/border/Board.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/BaseCardGenerator.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/EventHandlerProxy.h"
#include "game/rules/run/GameLogic.h"
#include "game/rules/run/TurnTempData.h"
#include "game/rules/tags/BaseTag.h"
#include "game/rules/tags/TagIds.h"
#include "tests/data/Bundle.h"
#include "tests/rules/RunTables.h"

namespace duskvale {

// A run in which a test places each card itself. Monster 1 is plain with value 10, 2 is a boss, and 13 and 14 belong to
// the groups 3 and 4; higher levels change nothing.
class RulesTest : public BundleTest {
  protected:
    // Deals from the test's tables: the plain monster for the board, card 1 for the rest.
    class Generator : public BaseCardGenerator {
        // With one node in each list there is nothing to choose between, whatever the seed.
        LvConfigVo GetNowLevelConfig() override {
            RandomNode monster, card;
            monster.score = monster.cardId = card.score = card.cardId = 1;
            card.type = RandomNode::Card;
            LvConfigVo level;
            level.monsterNodes = {monster};
            level.cardNodes = {card};
            return level;
        }
        StoreCfgVo GetNowStore() override { return {}; }
    };

    // The tables come first, because cards are created by their ids in them, and Seed comes after
    // run exists, because it writes into it.
    RulesTest() {
        Load(RunTables());
        run = std::make_shared<BaseMapData>();
        BaseMapData::Instance = run;
        BaseMapData::isGaming = true;
        Seed(1);
        run->chapterId = 1;
    }
    // May be called again in the middle of a test. Random is replaced before NewGame, which is
    // handed the new one, and Draws then counts from the new generator.
    void Seed(std::uint32_t seed) {
        run->Random = TinyMT32Random(seed, true);
        run->cardGenerator = std::make_shared<Generator>();
        run->cardGenerator->NewGame(run->Random, {1});
    }
    int Draws() const { return run->Random.count; }

    // Maximum and current health both become hp. Only the first role becomes Me; later ones are
    // further players.
    RolePtr AddRole(Cell cell, int hp = 20, int id = 1) {
        const RolePtr role = CardFactory::CreateRole(id);
        role->originalMaxHp = role->nowHp = hp;
        role->maxHandCards = 5;
        run->roleInfoList.push_back(role);
        if (!RoleCard::Me) RoleCard::Me = role;
        run->SetData(role, cell);
        Board().ResetRolesView();
        return role;
    }
    // A val of 0 keeps the value of the table, such as 10 for monster 1.
    MonsterPtr AddMonster(Cell cell, int id = 1, int val = 0) {
        const MonsterPtr monster = CardFactory::CreateMonster(id);
        if (val > 0) monster->val = val;
        run->AddCard(monster, cell);
        ShowAll();
        return monster;
    }
    NormalCardPtr AddCard(Cell cell, int id, int lv = 1) {
        const NormalCardPtr card = CardFactory::CreateCard(id, lv);
        run->AddCard(card, cell);
        ShowAll();
        return card;
    }
    static void ShowAll() { Board().Refresh(CardDisplayType::None, CardDisplayType::None, 0, true); }

    // Damage is given as a positive number and stored as a loss: 5 becomes -5.
    static ValChangeInfo Hit(const CardPtr& source, int damage, ChangeType type = ChangeType::Physical,
                             ChangeWay way = ChangeWay::Near) {
        return {source, -damage, source, type, NatureType::None, way};
    }

    // The events of a kind, from now on.
    template <class Event>
    std::shared_ptr<std::vector<Event>> Watch() {
        // Shared with the handler, which goes on filling it after Watch has returned.
        auto seen = std::make_shared<std::vector<Event>>();
        EM::Add<Event>({}, [seen](const Event& event) { seen->push_back(event); });
        return seen;
    }

    std::shared_ptr<BaseMapData> run;
};

}  // namespace duskvale
