#pragma once
#include <string>
#include <vector>

#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "engine/particles/Particles.h"
#include "engine/scene/Component.h"
#include "game/data/goods/GameGoods.h"

namespace duskvale {

// The cell that shows some goods in every list of rewards, prices or belongings. A tap tells more about them.
class RewardItem : public engine::Component {
  public:
    void SetData(const GameGoods& goods);
    const GameGoods& goods() const { return goods_; }

    // How all screens draw goods.
    static std::string BorderSprite(const GameGoods& goods);
    static void ShowStars(engine::Object& row, const GameGoods& goods);
    // As many small cells within the row as there are rewards.
    static void FillRow(engine::Object& row, const std::vector<RewardItemVo>& rewards);

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

  private:
    engine::Ref<engine::Image> bg, icon, isEx, light;
    engine::Ref<engine::Text> numText;
    engine::Ref<engine::Object> starsLayer, fragment;
    // Around what the player gets; not all templates show them.
    engine::Ref<engine::Particles> sparks;
    GameGoods goods_;
};

}  // namespace duskvale
