#pragma once
#include <gmock/gmock.h>

#include <deque>
#include <string>
#include <vector>

#include "game/data/config/CardTables.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/CardClasses.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/modes/LevelMapData.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/TurnFlow.h"
#include "game/rules/tags/BaseTag.h"
#include "tests/rules/RunFixture.h"

namespace duskvale {

// A run of the chapter whose board a test lays out itself. Cards and monsters are made of the attributes that the test
// gives them, so that the tables of the game may change freely.
class BoardTest : public testing::Test {
  protected:
    static constexpr int Stumpling = 1;

    // Cards that leave the board may still read their rows, which go with this object.
    ~BoardTest() override { Board().Clear(); }

    void Start(const GameStartResult& start = RunWorld::Start(1)) {
        GameLogic::StartNewGame(start);
        TurnFlow::Open();
        EM::Add<RunOver>({}, [this] { ++gameOvers; });
    }
    // Leaves only the role, in that cell.
    void Empty(Cell me) {
        Run().RemoveAllCards();
        Run().AddCard(Me(), me);
        Redraw();
    }
    MonsterPtr Monster(Cell cell, int value, int id = Stumpling) {
        const MonsterPtr monster = CardFactory::CreateMonster(id);
        monster->val = value;
        return Put(monster, cell);
    }

    struct Kind {
        int id = 9000;
        // Its family.
        int group = 1;
        MonsterType rank = MonsterType::Normal;
        std::vector<int> init = {};
        int level = 1;
    };
    // A monster of that class, which is not on the board.
    MonsterPtr NewMonster(const std::string& className, const engine::Json& attributes, const Kind& kind) {
        MonsterVo& cfg = monsters.emplace_back();
        cfg.id = kind.id;
        cfg.className = className;
        cfg.bossType = kind.rank;
        cfg.attrConfig.text = attributes.dump();
        cfg.attrConfig.owner = "test" + std::to_string(++rows);
        for (const auto& [id, other] : CardTables::AllMonsters()) {
            if (other.groupId == kind.group) cfg.monsterGroup = other.monsterGroup;
        }
        const MonsterPtr monster = ClassOf(MonsterClasses(), className).make(cfg);
        monster->lv = kind.level;
        monster->Init(kind.init);
        return monster;
    }
    MonsterPtr Monster(Cell cell, const std::string& className, const engine::Json& attributes, const Kind& kind) {
        return Put(NewMonster(className, attributes, kind), cell);
    }
    MonsterPtr Monster(Cell cell, const std::string& className, const engine::Json& attributes) {
        return Monster(cell, className, attributes, Kind());
    }

    NormalCardPtr Card(const std::string& className, const engine::Json& attributes, CardType type = CardType::Prop,
                       int subType = 0, int id = 9000, const std::string& settings = "{}") {
        CardVo& cfg = cards.emplace_back();
        cfg.id = id;
        cfg.className = className;
        cfg.cardType = type;
        cfg.subType = subType;
        cfg.maxLv = 5;
        cfg.canInHand = true;
        cfg.typeAttr = settings;
        cfg.lvConfig.text = attributes.dump();
        cfg.lvConfig.owner = "test" + std::to_string(++rows);
        const bool isGeneric = Find(GenericCardClasses(), className) != nullptr;
        NormalCardPtr card = ClassOf(isGeneric ? GenericCardClasses() : ItemClasses(), className).make(cfg);
        card->baseLv = 1;
        card->Init({});
        card->dataId = Run().NextId();
        return card;
    }
    template <class AnyCard>
    AnyCard Put(const AnyCard& card, Cell cell) {
        Run().AddCard(card, cell);
        Redraw();
        return card;
    }
    // Uses a card for the role, as from the hand.
    void Use(const NormalCardPtr& card) {
        GameLogic::DoHandCardEffect(card, Me());
        Redraw();
    }
    void Move(MoveDir dir) {
        TurnFlow::Do(PlayerAction::Move(*Me(), dir), By::Player);
        for (int frame = 0; frame < 3; ++frame) {
            FM::Update();
            TurnFlow::Idle();
        }
    }
    // False when the weapon reaches nothing there.
    bool Attack(MoveDir dir) {
        if (!TurnFlow::Aim(Me(), dir)) return false;
        TurnFlow::Do(PlayerAction::Attack(*Me(), dir), By::Player);
        return true;
    }
    static void Redraw() { Board().Refresh(0, true); }
    // The board's values, row by row; 0 for an empty cell or a dead card.
    static std::vector<int> Values() {
        std::vector<int> values;
        for (const auto& row : Run().data) {
            for (const CardPtr& card : row) values.push_back(card && !card->isDead ? card->GetFinalVal() : 0);
        }
        return values;
    }

    static LevelMapData& Run() { return *LevelMapData::Instance(); }
    static RolePtr Me() { return RoleCard::Me; }

    RunWorld world;
    int gameOvers = 0;

  private:
    template <class Class>
    static const Class* Find(const std::vector<Class>& classes, const std::string& name) {
        const auto found = std::find_if(classes.begin(), classes.end(), [&](const Class& c) { return c.name == name; });
        return found == classes.end() ? nullptr : &*found;
    }
    template <class Class>
    static const Class& ClassOf(const std::vector<Class>& classes, const std::string& name) {
        const Class* found = Find(classes, name);
        if (!found) throw std::runtime_error("no class is called " + name);
        return *found;
    }

    std::deque<CardVo> cards;
    std::deque<MonsterVo> monsters;
    // Parsed attributes are kept by the name of their row.
    static inline int rows = 0;
};

}  // namespace duskvale
