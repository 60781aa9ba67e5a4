/*
 * Plays whole runs by computer and gathers what came of them. Play builds a Player, whose
 * constructor starts the game and whose Result then repeats a frame, a look around and a decision
 * until the run is over or a limit is reached. Customer answers the screens that a run opens,
 * while Pockets and the event listeners write finds and HP losses into the same PlayedRun.
 * LookAhead tries actions on the real run, so these recorders ask IsTrying first, or imagined
 * finds and deaths would count.
 */
#include "tools/balance/PlayedRun.h"

#include <algorithm>
#include <optional>

#include "game/data/config/JiYiCfgManager.h"
#include "game/data/ids/CardIds.h"
#include "game/framework/base/EM.h"
#include "game/framework/time/FM.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/GameLogic.h"
#include "game/rules/run/Quiz.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/RunStore.h"
#include "game/rules/run/Sight.h"
#include "game/rules/run/TurnFlow.h"
#include "game/rules/tags/BaseTag.h"
#include "tools/balance/LookAhead.h"

namespace duskvale::balance {
namespace {

// Buys what he can pay in the run's store, and has read some books; everything else gets the simplest answer.
class Customer : public RunScreen {
    // Takes the offers in their order and asks before each whether he can still pay, so the first
    // ones win when means are short.
    CountDown OpenStore(int) override {
        RunStore store;
        for (std::size_t i = 0; i < store.Offers().size() && RunStore::CanPay(); ++i) store.Buy(i);
        store.Leave();
        return {};
    }
    // Knows three answers of four. The step alone decides which, so that looking ahead sees what will happen.
    CountDown OpenQuiz(const NormalCardPtr& card, const CardPtr& user) override {
        const auto step = static_cast<std::size_t>(Run().stepCount);
        Quiz quiz(card, user, step % QuestionManage::List.size());
        // The comparison hands over the right answer or its opposite: at step 9 the remainder is 1
        // and he is right, at step 8 it is 0 and he is wrong.
        quiz.Answer(quiz.question().answer == (step % 4 != 0));
        return quiz.End();
    }
    CountDown BossTalk(const MonsterPtr&) override { return {}; }
    void ShowStore(const ViewPtr&) override {}
};

class Pockets : public Finds {
  public:
    explicit Pockets(PlayedRun& run) : run(run) { Use(this); }
    ~Pockets() override { Use(nullptr); }

  private:
    void Achievement(int id) override { Keep(run.achievements, id, "a"); }
    void Soul(int monster) override { Keep(run.souls, monster, "m"); }
    void Fragment(int id) override { Keep(run.fragments, id, "f"); }
    void CrystalFormula(int id) override {
        if (!LookAhead::IsTrying()) run.met.insert("x" + std::to_string(id));
    }
    // A find made twice stands twice in the list but once in `met`, which is a set.
    void Keep(std::vector<int>& list, int id, const char* kind) {
        if (LookAhead::IsTrying()) return;
        list.push_back(id);
        run.met.insert(kind + std::to_string(id));
    }

    PlayedRun& run;
};

bool IsLight(const CardPtr& card) {
    static const std::set<int> lights = {CardIds::HuoBa, CardIds::YingGuangCao, CardIds::LvYingJie};
    return !card->IsMonster() && !card->IsRole() && lights.contains(card->Id());
}

// In the dark, with nothing to be done about it.
bool IsBlind() {
    const std::vector<CardPtr> board = Run().GetBaseData();
    const auto& hand = RoleCard::Me->handCards;
    // A sight without a value does not equal 0, so it does not count as blind.
    return Sight::Of(*RoleCard::Me) == 0 && std::none_of(board.begin(), board.end(), IsLight) &&
           std::none_of(hand.begin(), hand.end(), IsLight);
}

// The letter keeps a monster and a card with the same number apart; NameOf in Reports.cpp reads it
// back.
std::string KeyOf(const BaseData& card) {
    return (card.IsMonster() ? "m" : "c") + std::to_string(card.Id());
}

Skill SkillOf(Mind mind) {
    if (mind == Mind::Thinking) return Skill::Thinking();
    return mind == Mind::Usual ? Skill::Usual() : Skill::Greedy();
}

// Learns the way through a maze of doors, as a player does: a wrong one leads back to the start.
class MazeMemory {
  public:
    // The best of the options that he does not know to be wrong.
    const PlayerAction& Choose(const std::vector<Option>& options) {
        const Cell here = RoleCard::Me->Pos();
        if (!start) start = here;
        // Where a move has led shows only at the next choice. Clearing `tried` afterwards keeps an
        // action of another kind from being learnt as a move.
        if (tried != MoveDir::None) Learn(here);
        tried = MoveDir::None;
        const auto isSensible = [&](const Option& option) {
            if (option.action.kind != PlayerAction::Kind::Move) return true;
            // On the known way only its next direction will do; at its end, whatever has not yet
            // led back.
            return place < way.size() ? option.action.dir == way[place] : !wrong.contains(option.action.dir);
        };
        // The options come best first, so the first sensible one is the best. If none is, the
        // front one is taken, so the list must not be empty.
        const auto best = std::find_if(options.begin(), options.end(), isSensible);
        const PlayerAction& action = (best == options.end() ? options.front() : *best).action;
        if (action.kind == PlayerAction::Kind::Move) tried = action.dir;
        return action;
    }

  private:
    // With `way` {Up} and `place` 1, a Left that ends at the start makes Left wrong and `place` 0.
    // Up then brings `place` back to 1 without clearing `wrong`, so Left is not tried there again.
    // Another door that leads on is appended, and `wrong` starts afresh for the next one.
    void Learn(Cell here) {
        if (here == *start) {
            if (place == way.size()) wrong.insert(tried);
            place = 0;
        } else if (place++ == way.size()) {
            way.push_back(tried);
            wrong.clear();
        }
    }

    std::optional<Cell> start;
    std::vector<MoveDir> way;
    std::set<MoveDir> wrong;  // behind the known way
    std::size_t place = 0;
    MoveDir tried = MoveDir::None;
};

class Player {
  public:
    Player(const GameStartResult& start, Mind mind)
        : mind(mind), random(static_cast<std::uint32_t>(start.seed)), lookAhead(SkillOf(mind)), pockets(result) {
        // The listeners are added before the game starts, so that they also hear what its start
        // tells.
        EM::Add<RunOver>(life, [this] { isOver |= !LookAhead::IsTrying(); });
        EM::Add<RoleHpChangeData>(life, [this](const RoleHpChangeData& change) {
            if (LookAhead::IsTrying() || change.changeVal >= 0) return;
            // Each real loss overwrites the one before, so at death the last one remains.
            result.killer = change.changeSource ? KeyOf(*change.changeSource) : "tag";
        });
        GameLogic::StartNewGame(start);
        TurnFlow::Open();
    }
    ~Player() {
        TurnFlow::Close();
        FM::Update();
    }

    // Good for one call, as it moves the record out.
    PlayedRun Result() {
        constexpr int tooLong = 20;
        const BaseMapData& run = Run();
        // Decisions have a limit of their own, 1200 or 6000, because some take no step and would
        // never reach the limit of steps.
        const int endless = run.GameMode == GameMode::EndLess ? 2000 : 400;
        for (int idle = 0; !isOver && idle < tooLong && result.decisions < 3 * endless && run.stepCount < endless;) {
            // A frame comes before each decision, as a Rehearsal may begin only after one.
            FM::Update();
            TurnFlow::Idle();
            if (isOver) break;
            LookAround();
            PickUp();
            // A decision sets the count back; 20 rounds in a row without one end the loop, and
            // `end` then stays Endless.
            idle = TurnFlow::CanOperate() && Decide() ? 0 : idle + 1;
        }
        const RoleCard& me = *RoleCard::Me;
        if (isOver) {
            result.end = run.gameStatus == GameStatus::Suc   ? PlayedRun::Won
                         : run.gameStatus == GameStatus::Die ? PlayedRun::Died
                                                             : PlayedRun::Stuck;
        }
        if (result.end != PlayedRun::Died) result.killer.clear();
        result.level = run.mapLevel;
        result.steps = run.stepCount;
        result.hp = me.nowHp;
        result.maxHp = me.MaxHp();
        result.exp = run.exp;
        result.monsters.assign(run.unlockMonsterIds.begin(), run.unlockMonsterIds.end());
        return std::move(result);
    }

  private:
    void LookAround() {
        for (const CardPtr& card : Run().GetBaseData()) {
            // The role's own affixes count as met, though the role itself does not.
            for (const TagPtr& tag : card->tags) result.met.insert("t" + tag->TagId());
            if (!card->IsRole()) result.met.insert(KeyOf(*card));
        }
        for (const NormalCardPtr& card : RoleCard::Me->handCards) result.met.insert(KeyOf(*card));
    }

    // The memory fragment that lies in the level, once no card covers it.
    void PickUp() {
        if (!BaseMapData::InChapter()) return;
        BaseMapData& run = Run();
        const JiYiPartCfg* part = JiYiCfgManager::GetPart(run.chapterId, run.nodeNo, run.mapLevel);
        if (!part || run.player.fragments.contains(part->id)) return;
        // A part without a cell of its own is found at once.
        if (!part->grid || !run.GetBaseData(BaseMapData::CellOf(*part->grid))) run.FoundFragment(part->id);
    }

    // False when there is nothing to do.
    bool Decide() {
        std::vector<PlayerAction> best;
        if (mind == Mind::Random) {
            best = AllActions();
            // Only the front is acted on, so one swap is choice enough.
            if (!best.empty()) std::swap(best.front(), best[random.Next(static_cast<int>(best.size()))]);
        } else {
            // The seed comes from the player's own generator, so that deciding draws nothing from
            // the run's.
            const std::vector<Option> options = lookAhead.Options(random.NextUInt());
            for (const Option& option : options) best.push_back(option.action);
            // `met` never shrinks during a run, so the memory stays in use once this card has been
            // seen.
            if (mind == Mind::Thinking && result.met.contains("c" + std::to_string(CardIds::TaoTuoChuKou)) &&
                !best.empty())
                best.front() = maze.Choose(options);
            // HP are the measure.
            if (options.size() > 1 && options[0].worth - options[1].worth >= 2) ++result.mattered;
        }
        if (best.empty()) return false;
        ++result.decisions;
        if (IsBlind()) ++result.blind;
        if (best.front().kind == PlayerAction::Kind::HandCard) ++result.handCards;
        Act(best.front());
        return true;
    }

    const Mind mind;
    // Must stand before `pockets`, which holds a reference to it: members are destroyed in reverse
    // order.
    PlayedRun result;
    TinyMT32Random random;
    LookAhead lookAhead;
    MazeMemory maze;
    Pockets pockets;
    Lifetime life;
    bool isOver = false;
};

}  // namespace

void OpenBoard() {
    // Static, because RunScreen is given a pointer to it that has to hold beyond this call.
    static Customer customer;
    RunScreen::Use(&customer);
    GameLogic::Init();
}

PlayedRun Play(const GameStartResult& start, Mind mind) {
    return Player(start, mind).Result();
}

}  // namespace duskvale::balance
