#pragma once
#include <memory>
#include <vector>

#include "engine/draw/Text.h"
#include "game/framework/window/Window.h"
#include "game/protocol/records/CardSetNode.h"

namespace duskvale {

class UIButton;

// A deck to choose: a line of the picker.
class CardGroupBtn2 : public engine::Component {
  public:
    // Without a deck the line is hidden.
    void SetGroupData(std::shared_ptr<CardSetNode> deck, bool isSelected);

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

  private:
    engine::Ref<UIButton> setting, current;
    engine::Ref<engine::Object> selected;
    engine::Ref<engine::Text> groupName;
    std::shared_ptr<CardSetNode> data;
};

// Chooses the deck for the next run, without leaving the screen for the list of all decks.
class SelectCardGroup : public Window {
  public:
    static inline const UICfg info{.name = "CardGroupSelectList",
                                   .path = "cardGroupSelectList",
                                   .layer = 3,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale,
                                   .resConfigs = Atlases({"card_group_atlas", "upgrade_store_atlas", "cards_atlas"})};

    // With the deck of that id marked.
    void Open(int deckId);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;

  private:
    engine::Ref<UIButton> closeBtn;
    std::vector<CardGroupBtn2*> groupBtns;  // live as long as this
};

}  // namespace duskvale
