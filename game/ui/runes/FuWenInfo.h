/*
 * Declares the window for a single rune, which FuWenMainPanel opens for a tapped cell and which
 * leads on to FuWenUpgrade.
 */
#pragma once
#include <memory>

#include "engine/draw/Text.h"
#include "game/framework/window/Window.h"

namespace duskvale {

class RewardItem;
class UIButton;
struct FuWenData;

// One rune: what it does, and the ways to wear it and to raise it.
class FuWenInfo : public Window {
  public:
    static inline const UICfg info{.name = "FuwenInfo",
                                   .path = "fuwenInfo",
                                   .layer = 2,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale,
                                   .resConfigs = Atlases({"shouji_atlas"})};

    // Has to follow the opening of the window, and runs again on RunesChanged to redraw the same
    // rune.
    void OpenSuccess(const std::shared_ptr<FuWenData>& rune);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;

  private:
    void ClickEquip();

    engine::Ref<RewardItem> item;
    engine::Ref<engine::Text> nameTxt, remark, yongyou, propertyName, propertyValue, useText;
    engine::Ref<UIButton> equipBtn, upgradeBtn, closeBtn;
    engine::Ref<engine::Object> noProperties;
    // The rune on show, null until the first OpenSuccess. Sharing it keeps it alive here even if
    // the store lets go of it.
    std::shared_ptr<FuWenData> data;
};

}  // namespace duskvale
