#pragma once
#include <map>
#include <memory>

#include "engine/base/JsonMembers.h"

namespace duskvale {

// A condition on the running daily challenge as JSON: an object whose member "$_t_$" names its kind. So far only the
// tests read one; the goals of challenges are GameGoalNodes.
class IGameOverCheck {
  public:
    virtual ~IGameOverCheck() = default;
    virtual bool Check() const = 0;
    virtual void Members(engine::JsonMembers& json) = 0;

    // None for an unknown kind.
    static std::shared_ptr<IGameOverCheck> FromJson(const engine::Json& in);
};

// So many monsters of a kind have been killed.
struct MonsterKillCount : IGameOverCheck {
    int id = 0;
    int count = 0;
    bool Check() const override;
    void Members(engine::JsonMembers& json) override;
};

// So many turns have passed.
struct StepCount : IGameOverCheck {
    int step = 0;
    bool Check() const override;
    void Members(engine::JsonMembers& json) override;
};

// The board holds the given numbers of cards, for so many of the kinds.
struct MultiCardCount : IGameOverCheck {
    int sucCount = 0;
    std::map<int, int> condition;
    bool Check() const override;
    void Members(engine::JsonMembers& json) override;
};

// A kind of card has taken effect so many times.
struct CardEffectCount : IGameOverCheck {
    int id = 0;
    int count = 0;
    bool Check() const override;
    void Members(engine::JsonMembers& json) override;
};

}  // namespace duskvale
