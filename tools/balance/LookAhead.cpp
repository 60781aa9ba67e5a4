#include "tools/balance/LookAhead.h"

#include <algorithm>
#include <set>

#include "game/framework/base/EM.h"
#include "game/framework/time/FM.h"
#include "game/rules/cards/CardEvents.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/modes/LevelMapData.h"
#include "game/rules/run/BaseCardGenerator.h"
#include "game/rules/run/Sight.h"
#include "game/rules/run/TurnFlow.h"
#include "tools/balance/Judgement.h"

namespace duskvale::balance {
namespace {

bool isTrying = false;

// Without a picture the board needs a moment of its own before it takes the next action.
void Rest() {
    for (int i = 0; i < 3 && !TurnFlow::CanOperate(); ++i) TurnFlow::Idle();
}

}  // namespace

std::vector<PlayerAction> AllActions() {
    std::vector<PlayerAction> all;
    const RolePtr me = RoleCard::Me;
    constexpr MoveDir directions[] = {MoveDir::Up, MoveDir::Right, MoveDir::Down, MoveDir::Left};
    for (const MoveDir dir : directions) {
        if (Run().CheckMove(*me, dir)) all.push_back(PlayerAction::Move(*me, dir));
    }
    for (const MoveDir dir : directions) {
        if (TurnFlow::Aim(me, dir)) all.push_back(PlayerAction::Attack(*me, dir));
    }
    std::set<int> kinds;
    for (const NormalCardPtr& card : me->handCards) {
        if (Sight::AllowsCard(me, *card) && kinds.insert(card->Id()).second)
            all.push_back(PlayerAction::HandCard(*me, card));
    }
    return all;
}

void Act(const PlayerAction& action) {
    TurnFlow::Do(action, By::Player);
    Rest();
}

// Tries actions on the run itself and takes them back with its history. What the history does not hold is kept aside
// for as long as the object lives, so that the run goes on as if nobody had looked. Begin it only after a frame, when
// nothing of the last action is left to be told.
class Rehearsal {
  public:
    Rehearsal()
        : run(*BaseMapData::Instance),
          chapter(std::dynamic_pointer_cast<LevelMapData>(BaseMapData::Instance)),
          steps(run.GetStep()),
          random(run.Random),
          deck(run.cardGenerator->deck),
          actions(run.actions),
          unlockedMonsters(run.unlockMonsterIds),
          knownMonsters(run.knowMonsterIds),
          player(run.player),
          levelCoin(chapter ? chapter->levelCoin : 0),
          darknessLayer(run.darknessLayer) {
        isTrying = true;
        run.AddHistory();
    }
    ~Rehearsal() {
        // What the tries have left for the next frame finds a run that is over, and is taken back with them.
        run.gameStatus = GameStatus::Suc;
        FM::Update();
        run.gameStatus = GameStatus::Normal;
        run.RecoverStep(run.GetStep() - steps);
        Rest();
        run.Random = random;
        run.cardGenerator->deck = deck;
        run.actions = actions;
        run.unlockMonsterIds = unlockedMonsters;
        run.knowMonsterIds = knownMonsters;
        run.player = player;
        if (chapter) chapter->levelCoin = levelCoin;
        run.darknessLayer = darknessLayer;
        isTrying = false;
    }
    Rehearsal(const Rehearsal&) = delete;

    // From here on the run draws other numbers, and other cards of the deck.
    void Imagine(std::uint32_t seed) {
        run.Random = TinyMT32Random(seed, true);
        run.cardGenerator->deck = DeckQueue(run.useCardIds, seed);
    }

    // Carries an action out, looks, and takes it back.
    template <class Look>
    void Try(const PlayerAction& action, Look look) {
        const int steps = run.GetStep();
        Act(action);
        look();
        if (run.GetStep() > steps) run.RecoverStep(run.GetStep() - steps);
        run.gameStatus = GameStatus::Normal;
        RoleCard::Me->gameState = RoleGameState::Playing;
        Rest();
    }

  private:
    BaseMapData& run;
    // None in another mode.
    const std::shared_ptr<LevelMapData> chapter;
    const int steps;
    const TinyMT32Random random;
    const DeckQueue deck;
    const ActionLog actions;
    const std::set<int> unlockedMonsters, knownMonsters;
    const PlayerFacts player;
    const int levelCoin, darknessLayer;
};

LookAhead::LookAhead(const Skill& skill) : skill(skill) {
    EM::Add<CardDieData>(life, [this](const CardDieData& death) {
        if (death.card->IsBoss()) ++bossesBeaten;
    });
}

bool LookAhead::IsTrying() {
    return isTrying;
}

std::vector<Option> LookAhead::Options(std::uint32_t seed) {
    std::vector<Option> options;
    for (const PlayerAction& action : AllActions()) options.push_back({action});
    Rehearsal rehearsal;
    for (int sample = 0; sample < skill.samples; ++sample) {
        rehearsal.Imagine(seed + static_cast<std::uint32_t>(sample));
        const int before = RoleCard::Me->nowHp + RoleCard::Me->armor;
        for (Option& option : options) {
            bossesBeaten = 0;
            rehearsal.Try(option.action, [&] {
                const RoleCard& me = *RoleCard::Me;
                option.loss += static_cast<double>(before - me.nowHp - me.armor) / skill.samples;
                option.death += (me.IsOutOfHp() ? 1.0 : 0.0) / skill.samples;
                option.worth += Best(rehearsal, skill.depth - 1) / skill.samples;
            });
        }
    }
    std::stable_sort(options.begin(), options.end(),
                     [](const Option& a, const Option& b) { return a.worth > b.worth; });
    return options;
}

// The worth of the best that can follow.
double LookAhead::Best(Rehearsal& rehearsal, int depth) {
    const auto chapter = std::dynamic_pointer_cast<LevelMapData>(BaseMapData::Instance);
    const bool isLevelOver = chapter && RoleCard::Me->StepLeft() == 0 && !chapter->bossMode;
    const bool isEnd = depth == 0 || isLevelOver || !TurnFlow::CanOperate();
    const std::vector<PlayerAction> actions = isEnd ? std::vector<PlayerAction>() : AllActions();
    // A beaten boss is worth more than those into which it may have split.
    constexpr double perBoss = 16;
    if (actions.empty()) return Judge(skill.plans) + perBoss * bossesBeaten;
    double best = 2 * lost;
    for (const PlayerAction& action : actions) {
        const int beaten = bossesBeaten;
        rehearsal.Try(action, [&] { best = std::max(best, Best(rehearsal, depth - 1)); });
        bossesBeaten = beaten;
    }
    return best;
}

}  // namespace duskvale::balance
