#pragma once
#include <vector>

#include "game/rules/tags/BaseTag.h"

namespace duskvale {

// One application of a stacking tag.
struct TagData {
    // Below 0: for good.
    int TurnLeft = 0;
    int Val = 0;
    // The run's data id taken when the stack was made.
    int Index = 0;

    void Members(engine::JsonMembers& json) {
        json("t", TurnLeft);
        json("v", Val);
        json("i", Index);
    }
};

// A tag whose applications live on side by side, each with its own turns and value.
class StackableTag : public BaseTag {
  public:
    StackableTag(const TagVo& cfg, int turnCount) : BaseTag(cfg, turnCount), tags{{turnCount, 0, 0}} {}

    // The longest stack's.
    int GetTurnCount() const override;
    int GetTagLevel() const override { return static_cast<int>(tags.size()); }
    // The sum of all stacks.
    int GetVal() const override;
    std::string GetName() const override;

    void Init(const std::vector<int>& initParam) override;
    CountDown Append(int tagTurnCount, const std::vector<int>& initParam) override;
    CountDown TurnAdd(int val) override;
    void Purify(bool all) override;

    void OwnMembers(engine::JsonMembers& json) override;

    // Oldest first.
    std::vector<TagData> tags;

  protected:
    // A stack has run out or was purified.
    virtual void OnInvalid(int /*turnLeft*/, int /*val*/) {}
    virtual CountDown OnAppend(int turnCount, int val) = 0;
    // The value of a new stack: the first parameter, or 1.
    virtual int InitVal(const std::vector<int>& initParam) const { return initParam.empty() ? 1 : initParam[0]; }

  private:
    // After stacks have gone: the tag goes with the last one.
    void Settle();
};

}  // namespace duskvale
