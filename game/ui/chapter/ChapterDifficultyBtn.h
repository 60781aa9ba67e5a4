#pragma once
#include <functional>

#include "engine/scene/Component.h"
#include "engine/scene/Object.h"

namespace duskvale {

// One of a chapter's difficulties: locked, open or chosen.
class ChapterDifficultyBtn : public engine::Component {
  public:
    std::function<void()> onClick;

    void SetLock();
    void SetSelect(bool selected);
    void SetUnlock();
    // The lock springs open.
    void SetUnlockEffect();

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

  private:
    engine::Ref<engine::Object> darkGo, lightGo, locked;
    bool isLocked = false;
};

}  // namespace duskvale
