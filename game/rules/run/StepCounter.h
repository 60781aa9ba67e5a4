#pragma once
#include "engine/base/JsonMembers.h"
#include "game/framework/base/Integer.h"

namespace duskvale {

// A number that counts within one step of a run and starts anew in the next.
class GameTurnData {
  public:
    int Value(int step) const { return step == _lastStepCount ? _num.IntValue() : 0; }
    int Add(int step, int amount) {
        _num = Integer(Value(step)) + amount;
        _lastStepCount = step;
        return _num;
    }

    void Members(engine::JsonMembers& json) {
        json("lsc", _lastStepCount);
        json("v", _num);
    }

  private:
    Integer _lastStepCount;
    Integer _num;
};

// How often something happened in a row: in the same step or in steps that follow each other.
class GameContinuouslyData {
  public:
    int Add(int step) {
        const bool follows = _lastStepCount == step || _lastStepCount + 1 == step;
        _num = follows ? _num + 1 : Integer(1);
        _lastStepCount = step;
        return _num;
    }

    void Members(engine::JsonMembers& json) {
        json("lsc", _lastStepCount);
        json("v", _num);
    }

  private:
    int _lastStepCount = 0;
    Integer _num;
};

}  // namespace duskvale
