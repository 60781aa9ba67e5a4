#pragma once
#include <vector>

#include "engine/draw/Text.h"
#include "game/framework/window/Window.h"

namespace duskvale {

class ListCard;

// A level has ended with too many cards in the hand: the player taps those that he takes along, and the rest burns.
class DelCardPanel : public Window {
  public:
    static inline const UICfg info{
        .name = "DelCardPanel", .path = "delCardPanel", .layer = 2, .openMovie = WindowOpenMovie::Scale};

    static void Open();

    void Describe(engine::Fields& fields) override;
    void OnOpen() override;
    void OnClosed() override;

  private:
    void SetData();
    void ChoiceCard(ListCard& chosen);
    void RefreshNum();
    // The hand is full, or nothing is left to take.
    void CheckComplete();
    void ClearCards();

    engine::Ref<engine::Text> numText;
    engine::Ref<engine::Object> cardParent;
    std::vector<engine::Ref<ListCard>> cards;
    bool isComplete = false;
};

}  // namespace duskvale
