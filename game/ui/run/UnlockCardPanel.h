#pragma once
#include <functional>
#include <vector>

#include "game/framework/window/Window.h"

namespace duskvale {

class ListCard;

// The cards that a run has unlocked.
class UnlockCardPanel : public Window {
  public:
    static inline const UICfg info{.name = "UnlockCardPanel",
                                   .path = "unlockCardPanel",
                                   .layer = 1,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale};

    // Runs `closed` at once when the run has unlocked nothing.
    static void Open(std::function<void()> closed);
    // Every card that the player owns, for the tutorial.
    static void OpenGuideCard();

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnPopup() override;
    void OnClosed() override;

  private:
    static void OpenWith(std::vector<int> cardIds, std::function<void()> closed);
    void SetData(const std::vector<int>& cardIds);

    engine::Ref<engine::Object> cardParent;
    std::vector<engine::Ref<ListCard>> cards;
    std::function<void()> closed;
};

}  // namespace duskvale
