#pragma once
#include <vector>

#include "game/data/goods/GameGoods.h"
#include "game/framework/time/FM.h"
#include "game/framework/window/Window.h"

namespace duskvale {

class ChouKaRewardItem;

// Reveals the prizes one after another. A touch shows what is still to come at once, the next one closes the window.
class ChouKaRewardPanel : public Window {
  public:
    static inline const UICfg info{.name = "ChouKaRewardPanel",
                                   .path = "choukaRewardPanel",
                                   .layer = 3,
                                   .resConfigs = Atlases({"chouka_atlas", "role_atlas"})};

    void SetData(const std::vector<GameGoods>& list);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnPopup() override;
    void OnClosed() override;

  private:
    void ShowNext();
    void ShowRest();
    void Finish();
    void OnClickMask();

    engine::Ref<engine::Object> contentBox, conText;
    std::vector<ChouKaRewardItem*> rewardList;  // live as long as this; kept from draw to draw
    std::size_t prizes = 0, shown = 0;
    FM::Timer next;
    bool effectState = false;  // all prizes are shown
    bool isLeaving = false;
};

}  // namespace duskvale
