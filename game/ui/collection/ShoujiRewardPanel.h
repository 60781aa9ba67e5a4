#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "game/data/config/CollectionCfgManager.h"
#include "game/framework/window/Window.h"

namespace duskvale {

class Scroll;
class UIButton;

// The rewards for collecting: memory fragments, souls of monsters or achievements. Whoever opens it says which.
//
//     UIM::Open<ShoujiRewardPanel>([](ShoujiRewardPanel& panel) { panel.OpenAchieveReward(); });
class ShoujiRewardPanel : public Window {
  public:
    static inline const UICfg info{
        .name = "SJRewardPanel", .path = "shoujiRewardPanel", .layer = 3, .resConfigs = Atlases({"shouji_atlas"})};

    void OpenJiYiReward() { Fill(CollectionCfg::Fragments); }
    void OpenSoulReward() { Fill(CollectionCfg::Monsters); }
    void OpenAchieveReward() { Fill(CollectionCfg::Achievements); }

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnRefresh() override;

  private:
    void Fill(CollectionCfg::Type type);
    void OnClickRewardAll();

    engine::Ref<Scroll> scroll;
    engine::Ref<UIButton> closeBtn, rewardAll;
    engine::Ref<engine::Text> proTxt;
    engine::Ref<engine::Image> icon;
    CollectionCfg::Type type = CollectionCfg::Fragments;
};

}  // namespace duskvale
