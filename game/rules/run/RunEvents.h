#pragma once
#include <memory>
#include <vector>

#include "game/framework/time/CountDown.h"
#include "game/rules/Fwd.h"
#include "game/rules/run/QuestionManage.h"

// What the bus tells of the course of a run.
namespace duskvale {

enum class OperatorType { TurnStart = 0, UseHandCard = 1, Attack = 2, Revive = 3, OpenGameWindow = 4, DelHandCard = 5 };

// An operation has ended, and the next may begin.
struct OperatorData {
    static constexpr const char* Name = "opComplete";
    RolePtr role;
    OperatorType type = OperatorType::TurnStart;
};

struct AttackCompleted {
    static constexpr const char* Name = "AttackComplete";
};

struct MoveCompleted {
    static constexpr const char* Name = "MoveComplete";
    RolePtr role;
};

struct NowTurnRoleChanged {
    static constexpr const char* Name = "nowTurnUserChange";
    RolePtr role;
};

// The board shows the cards that the run has.
struct BoardRedrawn {
    static constexpr const char* Name = "mapDataChange";
};

// Steps have been undone.
struct RunRecovered {
    static constexpr const char* Name = "MapRecoverComplete";
};

struct RolesReplaced {
    static constexpr const char* Name = "RoleInfoChange";
    RolePtr role;
};

struct NextLevelReached {
    static constexpr const char* Name = "nextLevel";
};

struct RoleExpChanged {
    static constexpr const char* Name = "RoleExpChange";
    // The role's kind, 0 for none.
    int roleId = 0;
    int changeVal = 0;
};

// The player may go on with the run that was lost.
struct ReviveGranted {
    static constexpr const char* Name = "resurrection";
};

struct RunOver {
    static constexpr const char* Name = "gameOver";
};

struct RunLeft {
    static constexpr const char* Name = "ExitGame";
};

// A quiz has been answered. Whoever reacts adds a token; the quiz ends with the last of them.
struct AnswerData {
    static constexpr const char* Name = "AnswerCompleted";
    Question question;
    // False also when the time has run out.
    bool isCorrect = false;
    // The one who opened the quiz.
    CardPtr user;
    std::shared_ptr<std::vector<CountDown>> reactions = std::make_shared<std::vector<CountDown>>();
};

// A step of the spider queen's talk makes her give a crystal.
struct BossActionAlamasu {
    static constexpr const char* Name = "BossActionAlamasu";
};

}  // namespace duskvale
