#pragma once
#include <cstdint>
#include <vector>

#include "game/framework/window/Window.h"

namespace engine {
class Particles;
class Text;
}  // namespace engine

namespace duskvale {

class RewardItem;
class UIButton;
struct DateTime;
struct NetEventData;

// The souls of beaten monsters, and the materials that they produce by the hour until the player takes them.
class SoulPanel : public Window {
  public:
    static inline const UICfg info{
        .name = "SoulPanel", .path = "SoulPanel", .layer = 2, .resConfigs = Atlases({"shouji_atlas"})};

    // When the player took them last, as the server says; no date if he never did.
    static void UpdateSoulTime(const DateTime& time);
    // The server's answer to GetSoulReward.
    static void SoulRewardTaken(const NetEventData& event);
    // Something waits to be taken.
    static bool HasReward();
    // How far the souls have come, hour by hour, towards the most that they hold: from 0 to 1.
    static float GetRewardMaxPro();

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    void RefreshData();
    void RefreshCounts();
    void RefreshTime();
    void RefreshRewardRed();

    engine::Ref<UIButton> closeBtn, helpBtn, originBtn, rewardBtn, guaJiJiangLiBtn;
    engine::Ref<engine::Object> monsterRewardItemLayer, bossRewardItemLayer, progress, noOthers, noBosses;
    engine::Ref<engine::Particles> soulMonster, soulBoss, soulEffect;
    engine::Ref<engine::Text> text, otherSoul, bossSoul;
    std::vector<engine::Ref<RewardItem>> RewardItems;
};

}  // namespace duskvale
