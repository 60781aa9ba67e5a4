#pragma once
#include <array>

#include "engine/draw/Image.h"
#include "engine/tween/Tween.h"
#include "game/data/goods/GameGoods.h"
#include "game/framework/time/FM.h"

namespace engine {
class Text;
}

namespace duskvale {

enum class ChouKaType;

// A prize: a card that flies out of the portal.
class ChouKaRewardItem : public engine::Component {
  public:
    void SetData(const GameGoods& goods, int index, ChouKaType showType);
    // In the middle, too small to be seen.
    void Init();
    void Show();
    void Hide();

    void Describe(engine::Fields& fields) override;
    void OnDestroy() override;

  private:
    void SetView();
    engine::MaterialPtr GetBorderMaterial(int levelIndex) const;
    void ShowRare();

    engine::Ref<engine::Object> cardBox;
    std::array<engine::Ref<engine::Image>, 3> iconTypeBoxes, icons;  // card, rune, role
    engine::Ref<engine::Image> border, outline, typeBgImage;
    engine::Ref<engine::Text> showName, typeText, count;

    GameGoods _data;
    int _typeIndex = 0, _levelIndex = 0, _posIndex = 0;
    ChouKaType _showType{};
    engine::Tween _shakeTween;
    FM::Timer rareGrowth;
};

}  // namespace duskvale
