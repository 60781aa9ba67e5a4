/*
 * Declares the window that upgrades one rune, opened by FuWenInfo with the rune that it was
 * showing.
 */
#pragma once
#include <memory>

#include "engine/draw/Text.h"
#include "game/framework/window/Window.h"

namespace duskvale {

class RewardItem;
class UIButton;
struct FuWenData;

// Raises a rune by a star, which adds to its properties.
class FuWenUpgrade : public Window {
  public:
    static inline const UICfg info{.name = "FuwenUpgrade",
                                   .path = "fuwenUpgrade",
                                   .layer = 2,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale,
                                   .resConfigs = Atlases({"shouji_atlas"})};

    // Draws the rune and makes it the one that the button upgrades; it also runs after each change
    // of runes that still includes this one.
    void OpenSuccess(const std::shared_ptr<FuWenData>& rune);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnClosed() override;

  private:
    void OnRunesChanged();
    void ShowCost();
    void Celebrate();

    engine::Ref<RewardItem> fuWenItem, expItem, yijiekaItem;
    engine::Ref<engine::Text> exp, yijieka, nameTxt, propertyName, propertyValue, propertyAddValue, fullText;
    engine::Ref<engine::Image> btnStar;
    engine::Ref<UIButton> upgradeBtn, closeBtn;
    engine::Ref<engine::Object> lightBurst, noProperties;
    // The rune as last drawn, from which OnRunesChanged measures the gain. Null before the first
    // OpenSuccess and again after closing.
    std::shared_ptr<FuWenData> data;
    // Counts the bursts, so that a delayed switch-off can tell whether its own is still the
    // latest.
    int celebrations = 0;
};

}  // namespace duskvale
