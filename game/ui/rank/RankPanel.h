#pragma once
#include <array>
#include <string>
#include <vector>

#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "engine/ui/Toggle.h"
#include "game/framework/widget/IScrollCell.h"
#include "game/framework/window/Window.h"
#include "game/ui/rank/RankManager.h"

namespace duskvale {

class Scroll;
class UIButton;

// A place of a leaderboard. Without an entry it stands for those that are still loaded.
class RankUserCell : public IScrollCell {
  public:
    void RefreshData(const ScrollData& data, int index) override;
    void Show(const RankVo& entry, GameRankType type, const std::string& unit);

    void Describe(engine::Fields& fields) override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    engine::Ref<engine::Object> dataBox, loadBox, loadIcon, pvpInfoBox, wu, computer;
    engine::Ref<engine::Image> bg, topIcon, head, headBorder, pvpTierImage;
    engine::Ref<engine::Text> rankText, nameText, pingFen, pvpStarText;
};

// One leaderboard at a time, with the player's own place below it. It loads on as the player scrolls.
class RankPanel : public Window {
  public:
    static inline const UICfg info{.name = "RankPanel",
                                   .path = "rankPanel",
                                   .layer = 2,
                                   .resConfigs = Atlases({"rank_atlas", "pvp_window_atlas"})};

    // The chapter and the floor of an endless board.
    void SetType(GameRankType type, int chapter = 0, int floor = 0);
    GameRankType type() const { return gameRankType; }
    const std::string& unit() const { return danwei; }

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnClosed() override;

  private:
    void SetIndex(std::size_t index);
    void Ask(int start);
    void Receive(const std::vector<RankVo>& list, int start);
    void OnDataChange(const ScrollData& data);
    void OpenHelp();

    std::array<engine::Ref<engine::Toggle>, 5> toggles;
    engine::Ref<UIButton> closeBtn, helpBtn;
    engine::Ref<engine::Text> titleText;
    engine::Ref<engine::Object> nobody;
    engine::Ref<Scroll> scroll;
    engine::Ref<RankUserCell> self;
    GameRankType gameRankType = GameRankType::Default;
    std::string danwei;
    int chapter = 0;
    // As the server knows it.
    int serverType = 0;
    // The entry whose appearance asks for the next page, and that page's first place.
    ScrollData nextRequestMark;
    int nextStart = 0;
    bool isUnanswered = false;  // that page was asked for
    // Answers to earlier questions are not shown any more.
    int question = 0;
};

}  // namespace duskvale
