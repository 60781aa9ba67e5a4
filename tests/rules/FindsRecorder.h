#pragma once
#include <utility>
#include <vector>

#include "game/rules/border/Finds.h"

namespace duskvale {

// Notes what runs find, in its order.
class FindsRecorder : public Finds {
  public:
    FindsRecorder() { Use(this); }
    ~FindsRecorder() override { Use(nullptr); }
    FindsRecorder(const FindsRecorder&) = delete;

    void Achievement(int id) override { achievements.push_back(id); }
    void Fragment(int id) override { fragments.push_back(id); }
    void Soul(int monsterId) override { souls.push_back(monsterId); }
    void CrystalFormula(int id) override { formulas.push_back(id); }

    // The achievements since the last call.
    std::vector<int> Take() { return std::exchange(achievements, {}); }

    std::vector<int> souls, fragments, formulas;

  private:
    std::vector<int> achievements;
};

}  // namespace duskvale
