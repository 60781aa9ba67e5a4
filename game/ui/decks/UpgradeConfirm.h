#pragma once

#include "engine/draw/Text.h"
#include "game/framework/window/Window.h"
#include "game/ui/decks/UpgradeItem.h"

namespace duskvale {

class UIButton;
struct NetEventData;

// A card from near: what it does at every level, what the next one costs, and its place in the deck.
class UpgradeConfirm : public Window {
  public:
    static inline const UICfg info{
        .name = "UpgradeConfirm", .path = "upgradeConfirm", .layer = 3, .openMovie = WindowOpenMovie::Scale};

    // The server's answer.
    static void CardUpgradeResult(const NetEventData& event);

    void SetData(UpgradeItem& opener);
    void UpgradeResult(bool success, int before);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnPopup() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    void Refresh();
    void SetLevelData();
    void SetCostData();
    void SetUpgradeButton();
    void ShowTags(int level);
    void ClickUpgrade();
    void ClickGroup();
    void ClickClose();

    DeckCard card;
    engine::Ref<UpgradeItem> item, cardBox;  // the cell that opened this, and the large card here
    engine::Ref<UIButton> btn, closeButton, groupBtn, helpBtn;
    engine::Ref<engine::Text> describe, btnText, groupText, PlusInfoText;
    engine::Ref<engine::Object> contentBox, cailiaoBox, PlusInfoBox;
    int playerLv = 0;
    bool _isAnimation = false;  // from the request to the end of its effect
    bool _isPlusInfoBoxShow = false;
};

}  // namespace duskvale
