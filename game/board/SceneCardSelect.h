#pragma once
#include <vector>

#include "engine/scene/Object.h"
#include "game/board/SceneBaseCard.h"
#include "game/rules/border/Board.h"

namespace duskvale {

// Lets the player choose cards or places on the board. Candidates rise above a veil over the rest; taps pick them and
// put them back, until there are enough.
class SceneCardSelect {
  public:
    explicit SceneCardSelect(engine::Object& veil);
    virtual ~SceneCardSelect() = default;

    virtual Pick Start(const std::vector<ViewPtr>& candidates, int count, int iconType, bool places);
    // The match has moved on without the choice: whoever waits for it gets nothing.
    void CancelSelect();
    // Without an answer, at the end of a run.
    void Clear();
    bool IsPending() const { return !countDown.IsFinished(); }

  protected:
    // How a candidate looks, picked or not, and how it looks again after the choice.
    virtual void Mark(const ViewPtr& view, bool isPicked);
    virtual void Unmark(const ViewPtr& view);
    // With what has been picked until now.
    void SelectCompleted();
    // Taps still count.
    bool IsOpen() const { return IsPending() && !isComplete; }

  private:
    void AddSelect(const ViewPtr& view);
    // Puts the board back as it was.
    void CloseVeil();

    engine::Ref<engine::Object> veil;
    std::vector<ViewPtr> _canSelectCardBoxes;
    std::size_t max = 0;
    int _iconType = 0;
    // Enough has been picked; it is shown for a moment more.
    bool isComplete = false;
    std::shared_ptr<std::vector<ViewPtr>> _nowSelect;
    CountDown countDown;
};

}  // namespace duskvale
