#pragma once
#include <memory>
#include <vector>

#include "engine/draw/Text.h"
#include "game/framework/window/Window.h"
#include "game/protocol/records/CardSetNode.h"

namespace duskvale {

class UIButton;

// A place for a deck: its cards and whether it is in use, or the offer to make one.
class CardGroupBtn : public engine::Component {
  public:
    void SetGroupData(std::shared_ptr<CardSetNode> deck);

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

  private:
    void OnClick();

    engine::Ref<engine::Object> deckBox, addBox, useState, cards;
    engine::Ref<engine::Text> groupName;
    engine::Ref<UIButton> useBtn;
    std::shared_ptr<CardSetNode> data;
};

// The player's decks: which one goes into the next run, and the way to change them.
class CardGroupList : public Window {
  public:
    static inline const UICfg info{.name = "CardGroupWindow",
                                   .path = "cardGroupList",
                                   .layer = 2,
                                   .resConfigs = Atlases({"card_group_atlas", "upgrade_store_atlas", "cards_atlas"})};

    // Until it closes, the way back leads to the lobby of matches.
    void ReturnToMatches() { isForMatches = true; }

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnClosed() override { isForMatches = false; }

  private:
    void RefreshGroupData();
    void RefreshCardScore();
    void OnClickClose();

    std::vector<CardGroupBtn*> groupBtns;  // live as long as this
    engine::Ref<UIButton> btn;
    engine::Ref<engine::Text> scoreText;
    bool isForMatches = false;
};

}  // namespace duskvale
