#pragma once
#include <optional>

#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "game/framework/window/Window.h"

namespace duskvale {

// A small board on which a lesson shows how the turns of a match go.
class PvpGuidePanel : public Window {
  public:
    static inline const UICfg info{.name = "PvpGuideWindow",
                                   .path = "pvpGuide",
                                   .layer = 2,
                                   .resConfigs = Atlases({"game_atlas", "pvp_window_atlas", "role_atlas"})};

    void ShowSelfTurn() { ShowTurn(true); }
    void ShowOtherTurn() { ShowTurn(false); }
    // The player's role makes its step.
    void Move();

    void Describe(engine::Fields& fields) override;
    void OnOpen() override;

  private:
    void ShowTurn(bool isMine);

    engine::Ref<engine::Image> roleHeadImage, roleHeadBorder, roleCardImage, roleCardBorder;
    engine::Ref<engine::Text> nameTxt;
    engine::Ref<engine::Object> selfTurn, otherTurn, selfMark, otherMark, selfRole, targetMark;
    engine::Ref<engine::Image> timeFill;
    std::optional<engine::Vec2> start;  // where the player's role stands at first
};

}  // namespace duskvale
