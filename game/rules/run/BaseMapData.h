#pragma once
#include <any>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/base/JsonMembers.h"
#include "game/data/config/Enums.h"
#include "game/framework/base/Callback.h"
#include "game/framework/time/CountDown.h"
#include "game/protocol/records/RunStart.h"
#include "game/rules/run/ActionLog.h"
#include "game/rules/run/CardsOfRun.h"
#include "game/rules/run/RunCounts.h"
#include "game/rules/run/RunFacts.h"

namespace duskvale {

class GameData;
struct DailyChallengeCfg;
struct FuWenData;
struct MapHistory;

enum class GameStatus {
    Normal = 0,
    Suc = 1,
    Die = 2,
    Moving = 3,
    NoWayOut = 4,
    Discard = 5,
    NewGame = 6,
    BuffSelect = 7
};

// The state of one run: its cards, its turns and its counters. It draws nothing; the board follows it by events and by
// `version`. Each game mode has a subclass, whose one object lives until the player leaves and is used again for every
// run of that mode.
class BaseMapData : public CardsOfRun, public RunFacts, public RunCounts {
  public:
    // The run model of the mode that was activated last; null before the first.
    static std::shared_ptr<BaseMapData> Instance;
    // A match is being caught up: the board shows nothing, and every effect ends at once.
    static bool isFastMode;
    // The window of a run is open. Cards get their numbers in the run only then.
    static bool isGaming;
    static duskvale::GameMode NowGameMode() { return Instance ? Instance->GameMode : duskvale::GameMode::None; }
    // A chapter is played, or a match. Also for what is described without a run.
    static bool InChapter() { return Instance && Instance->IsChapter(); }
    static bool InMatch() { return Instance && Instance->IsMatch(); }

    BaseMapData();
    ~BaseMapData() override;

    // ---- Numbers -------------------------------------------------------------------------------------------------

    // The next number of a card in the run, from 1.
    int NextId() { return ++_idIndex; }
    // The next number in the running run, or 0 without one.
    static int NextIdOrNone() { return Instance ? Instance->NextId() : 0; }
    // For choices that must not move on the run's own numbers, and yet come out alike whenever the run is played again.
    TinyMT32Random Aside(const BaseData& card) const;
    int AddExp(int addVal);
    // Reports what the player has got for good, and remembers it for the rest of the run.
    void FoundSoul(int monsterId);
    void FoundFragment(int id);
    int SetQuestionCombo(bool isCombo = true);
    virtual int GetCardLv(int cId) const;
    // Of a card that comes from the player's deck.
    virtual int GetDeckCardLv(int cId) const { return GetCardLv(cId); }
    // What an endless run adds to the value of every card of this card's type for a while.
    virtual int GetTempTypeValAdd(const BaseData& /*card*/) const { return 0; }
    // Steps of an endless run after which its monsters have grown once; 0 elsewhere.
    virtual int EndlessMonsterGrow() const { return 0; }
    // Steps from one elite monster of an endless run to the next; 0 elsewhere.
    virtual int EndlessSuperMonsterStep() const { return 0; }
    // What the report of the run adds to its fixed members.
    virtual std::map<std::string, std::string> GetGameData() const;
    const StartRoleInfo* GetGameUserCfg(int userId) const;
    // The daily challenge that is played, else null.
    virtual const DailyChallengeCfg* Challenge() const { return nullptr; }
    bool IsChallenge() const override { return Challenge() != nullptr; }
    virtual bool IsNewMonster(const BaseMonster& monster) const;
    virtual bool CanRevive() const { return false; }

    // ---- What only some modes know -------------------------------------------------------------------------------

    // Kills bring experience and souls.
    virtual bool HasKillRewards() const { return false; }
    // The hand may hold more cards than the role can keep: it is sorted out at the end of the level.
    virtual bool MayOverfillHand() const { return true; }
    // A monster comes onto the board of a run that grows harder with every step.
    virtual void Strengthen(BaseMonster& /*monster*/) const {}
    // A monster has fallen to the player; what it carried flies from the view.
    virtual void MasterMonsterKilled(const BaseMonster& /*monster*/, const ViewPtr& /*view*/) {}
    // The boss of the level, none in a run without levels.
    virtual MonsterPtr Boss() const { return nullptr; }
    virtual void SetBoss(const MonsterPtr& /*boss*/) {}
    // The boss of the level was beaten. For bosses of levels that do not end by themselves.
    virtual void BossModeSuc(const MonsterPtr& /*boss*/) {}
    // The next level, or the end of the run.
    virtual void NextLevel() {}
    // On by so many levels.
    virtual void JumpLevel(int /*jumpCount*/) {}

    // ---- The player ----------------------------------------------------------------------------------------------

    // Whom a tag means that speaks of the player: in a match its carrier, or the two devices would differ.
    RolePtr PlayerBehind(const RolePtr& carrier) const;
    // The local player may act. Only a match makes him wait for another.
    bool IsMyTurn() const;

    // ---- The run and its turns -----------------------------------------------------------------------------------

    // Consequences that nobody may wait for by himself, such as what a death sets going. The turn goes on only when all
    // of them have ended, so that they come in the same order however long their pictures take.
    CountDown Follow(const CountDown& consequence);
    CountDown Settled();
    bool IsSettled() const { return openConsequences == 0; }
    // Ends when the last of the blows has landed that are on their way. They land one after the other.
    CountDown lastBlow;

    void NewGame(const GameStartResult& startInfo);
    virtual void InitRole(const GameStartResult& startInfo);
    virtual void ResetData();
    // The window has opened: the first board is dealt and the first turn starts.
    virtual void GameStart();
    void NewLevelAddCard();
    virtual void NewLvAddCardsSuc() {}
    // Remembers the monsters that are new to the player.
    bool SetData(const CardPtr& card, Cell cell) override;
    virtual void TryTurnStart();
    // The card that the role has stepped onto; none when the move is not allowed.
    virtual CardPtr PlayerMove(const RolePtr& roleCard, MoveDir direction);
    // The role died on that card: both go back to where they were.
    void MoveBackWhenDie(const RolePtr& roleCard, const CardPtr& backCard);
    // Refills the board behind a role that has left `pos`.
    CountDown PlayerMoveEndAddCards(Cell pos, MoveDir dir);
    virtual MoveEndAddCardWay GetAddCardWay(Cell /*pos*/, MoveDir /*dir*/) const { return MoveEndAddCardWay::None; }
    virtual CountDown MoveEnd(const RolePtr& roleCard, bool isTimeout);
    virtual CountDown RoleTurnOver(const RolePtr& roleCard);
    virtual CountDown TurnOver();
    virtual CountDown SendTurnEnd() { return {}; }
    // The local player has done something: a match tells the other side. `at` as in ToMessage.
    virtual void Tell(const PlayerAction& /*action*/, Cell /*at*/) {}
    // The modes decide victory here.
    virtual CountDown CheckGameOver() { return {}; }
    virtual CountDown OperateComplete() { return CheckGameOver(); }
    // Won or lost. A revival may still take it back.
    bool IsOver() const {
        return gameStatus == GameStatus::Suc || gameStatus == GameStatus::Die || gameStatus == GameStatus::NoWayOut;
    }
    // Whether the role is out of HP. That ends the run.
    virtual bool CheckDead(const RolePtr& roleCard);
    virtual void CheckNoWayOut(const RolePtr& roleCard);
    bool CheckNext(const RolePtr& roleCard) const;

    virtual void UseHandCard(const RolePtr& roleCard, NormalCardPtr card);
    bool HasRoomInHand(const RoleCard& role) const;
    // False when the hand is full.
    bool AddToHand(const RolePtr& roleCard, const NormalCardPtr& card);
    void RemoveHandCard(const RolePtr& roleCard, NormalCardPtr card);

    // ---- History -------------------------------------------------------------------------------------------------

    void AddHistory();
    const std::vector<MapHistory>& GetHistory() const { return mapHistory; }
    // The number of steps that can be undone. Not stepCount, which counts whole turns.
    int GetStep() const;
    virtual void RecoverStep(int count);
    virtual void ReplaceRole(const RolePtr& roleCard, const StartRoleInfo* startRoleInfo = nullptr);

    // Whether the player may take his last step back, or why he may not. From Gain on it is what the step has brought.
    enum class Undo { Possible, Never, NoStep, Used, Gain, Store, Answer, Fall, Madness };
    virtual Undo CanUndo() const { return Undo::Never; }
    virtual void UndoStep() { RecoverStep(1); }
    // The player can't take back the step that is being made, and is told this reason.
    void Seal(Undo why) {
        sealedSteps = GetStep();
        sealedBy = why;
    }

    // ---- What the statistics ask ---------------------------------------------------------------------------------

    int StepCount() const override { return stepCount; }
    int TurnInLevel() const override { return turnInLevel; }
    bool HasLivingMonster() const override;
    bool IsRoleDead() const override;
    int RoleArmor() const override;
    int RoleMaxHp() const override;
    bool RoleHasTag(const std::string& tagId) const override;

    virtual void Members(engine::JsonMembers& json);

    duskvale::GameMode GameMode = duskvale::GameMode::Level;
    std::uint32_t seed = 0;
    PlayerFacts player;
    int gameId = 0;
    // The level within the chapter's node, from 1.
    int mapLevel = 1;
    int nodeNo = 0;
    int chapterId = -1;
    LevelDifficultyMode levelDifficultyMode = LevelDifficultyMode::Normal;
    GameStatus gameStatus = GameStatus::Normal;
    ActionLog actions;
    std::shared_ptr<GameData> gameData;
    int darknessLayer = -1;
    std::set<int> unlockCardIds;
    std::set<int> unlockMonsterIds;
    std::set<int> knowMonsterIds;
    std::vector<int> useCardIds;

  protected:
    // The one model of a mode, made on its first use.
    template <class Model>
    static std::shared_ptr<Model> ModelOf(duskvale::GameMode mode) {
        std::shared_ptr<BaseMapData>& model = HeldModel(mode);
        if (!model) {
            model = std::make_shared<Model>();
            model->GameMode = mode;
        }
        return std::static_pointer_cast<Model>(model);
    }

    // The run leads through the levels of a chapter, with their bosses and their story.
    virtual bool IsChapter() const { return false; }
    // Two players share the run, each at a device that plays it for itself.
    virtual bool IsMatch() const { return false; }
    // What a mode counts besides the board and must have back when steps are undone.
    virtual std::any ModeState() const { return {}; }
    virtual void SetModeState(const std::any& /*state*/) {}
    // Runs a step in the next frame, unless the run has ended by then.
    static void Later(std::function<void()> step);

    std::map<int, StartRoleInfo> _userInfos;
    std::vector<MapHistory> mapHistory;
    // So many of them are not the player's to take back.
    int sealedSteps = 0;
    Undo sealedBy = Undo::Possible;
    // Ends the model's listeners with it.
    Lifetime life;

    static std::vector<std::shared_ptr<FuWenData>> RunesOf(const StartRoleInfo& info);

  private:
    void GiveTurn(const RolePtr& role);
    template <class Step>
    CountDown EachCard(bool includeHide, bool includeRoles, Step step);
    CountDown DoCardTurn();
    CountDown DoCardTag();
    CountDown FillBehind(Cell pos, MoveDir back);
    // Shows refilled cards; ends when they and the given tokens have.
    CountDown ShowAdded(const std::vector<CardPtr>& added, std::vector<CountDown> tokens);
    bool TakeFromHand(RoleCard& role, NormalCardPtr card);
    void Restore(const MapHistory& snap);

    static std::shared_ptr<BaseMapData>& HeldModel(duskvale::GameMode mode);
    // Consequences that still go on, and who waits for their end.
    int openConsequences = 0;
    std::vector<CountDown> settledTokens;
};

// The model of the latest run. There must have been one.
inline BaseMapData& Run() {
    return *BaseMapData::Instance;
}

}  // namespace duskvale
