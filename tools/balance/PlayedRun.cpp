#include "tools/balance/PlayedRun.h"

#include <algorithm>

#include "game/framework/base/EM.h"
#include "game/framework/time/FM.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/run/Finds.h"
#include "game/rules/run/GameLogic.h"
#include "game/rules/run/LevelMapData.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/RunScreen.h"
#include "game/rules/run/RunStore.h"
#include "game/rules/run/TurnFlow.h"
#include "game/rules/tags/BaseTag.h"
#include "tools/balance/LookAhead.h"

namespace duskvale::balance {
namespace {

// Buys what he can pay in the run's store; everything else gets the simplest answer.
class Customer : public RunScreen {
    CountDown OpenStore(int) override {
        RunStore store;
        for (std::size_t i = 0; i < store.Offers().size() && RunStore::CanPay(); ++i) store.Buy(i);
        store.Leave();
        return {};
    }
    CountDown BossTalk(const MonsterPtr&) override { return {}; }
    void ShowStore(const ViewPtr&) override {}
    void SetPart(const JiYiPartCfg*) override {}
};

class Pockets : public Finds {
  public:
    explicit Pockets(PlayedRun& run) : run(run) { Use(this); }
    ~Pockets() override { Use(nullptr); }

  private:
    void Achievement(int id) override { Keep(run.achievements, id); }
    void Soul(int monster) override { Keep(run.souls, monster); }
    void Fragment(int id) override { Keep(run.fragments, id); }
    static void Keep(std::vector<int>& list, int id) {
        if (!LookAhead::IsTrying()) list.push_back(id);
    }

    PlayedRun& run;
};

std::string KeyOf(const BaseData& card) {
    return (card.IsMonster() ? "m" : "c") + std::to_string(card.Id());
}

Skill SkillOf(Mind mind) {
    if (mind == Mind::Thinking) return Skill::Thinking();
    return mind == Mind::Usual ? Skill::Usual() : Skill::Greedy();
}

class Player {
  public:
    Player(const GameStartResult& start, Mind mind)
        : mind(mind), random(static_cast<std::uint32_t>(start.seed)), lookAhead(SkillOf(mind)), pockets(result) {
        EM::Add<RunOver>(life, [this] { isOver |= !LookAhead::IsTrying(); });
        EM::Add<RoleHpChangeData>(life, [this](const RoleHpChangeData& change) {
            if (LookAhead::IsTrying() || change.changeVal >= 0) return;
            result.killer = change.changeSource ? KeyOf(*change.changeSource) : "tag";
        });
        GameLogic::StartNewGame(start);
        TurnFlow::Open();
    }
    ~Player() {
        TurnFlow::Close();
        FM::Update();
    }

    PlayedRun Result() {
        constexpr int endless = 400, tooLong = 20;
        const LevelMapData& run = *LevelMapData::Instance();
        for (int idle = 0; !isOver && idle < tooLong && result.decisions < 3 * endless && run.stepCount < endless;) {
            FM::Update();
            TurnFlow::Idle();
            if (isOver) break;
            LookAround();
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
        for (const CardPtr& card : BaseMapData::Instance->GetBaseData()) {
            for (const TagPtr& tag : card->tags) result.met.insert("t" + tag->TagId());
            if (!card->IsRole()) result.met.insert(KeyOf(*card));
        }
        for (const NormalCardPtr& card : RoleCard::Me->handCards) result.met.insert(KeyOf(*card));
    }

    // False when there is nothing to do.
    bool Decide() {
        std::vector<PlayerAction> best;
        if (mind == Mind::Random) {
            best = AllActions();
            if (!best.empty()) std::swap(best.front(), best[random.Next(static_cast<int>(best.size()))]);
        } else {
            const std::vector<Option> options = lookAhead.Options(random.NextUInt());
            for (const Option& option : options) best.push_back(option.action);
            // HP are the measure.
            if (options.size() > 1 && options[0].worth - options[1].worth >= 2) ++result.mattered;
        }
        if (best.empty()) return false;
        ++result.decisions;
        if (best.front().kind == PlayerAction::Kind::HandCard) ++result.handCards;
        Act(best.front());
        return true;
    }

    const Mind mind;
    PlayedRun result;
    TinyMT32Random random;
    LookAhead lookAhead;
    Pockets pockets;
    Lifetime life;
    bool isOver = false;
};

}  // namespace

void OpenBoard() {
    static Customer customer;
    RunScreen::Use(&customer);
    GameLogic::Init();
}

PlayedRun Play(const GameStartResult& start, Mind mind) {
    return Player(start, mind).Result();
}

}  // namespace duskvale::balance
