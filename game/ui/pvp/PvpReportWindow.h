#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "game/framework/widget/IScrollCell.h"
#include "game/framework/window/Window.h"

namespace duskvale {

class Scroll;
class UIButton;
struct NetEventData;
struct UserPvpReportInfo;
struct UserPvpReportResult;

// A row of the list: a past match, or below it the cards that both sides played.
struct PvpReportItemData {
    const UserPvpReportResult* data = nullptr;
    bool isDetail = false;
    // Where it last stood, so that it moves from there when another row opens or closes.
    std::optional<engine::Vec2> dataPosition = {};
    bool movie = false;
};

class PvpReportItem : public IScrollCell {
  public:
    void RefreshData(const ScrollData& data, int index) override;
    void SetAnchordPosition(engine::Vec2 position) override;

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

  private:
    struct Side {
        engine::Ref<engine::Image> avatar, border, TierStar;
        engine::Ref<engine::Text> name, StarVal;
        engine::Ref<engine::Object> popularCardBox;
    };
    static void Show(const Side& side, const UserPvpReportInfo& info);

    engine::Ref<engine::Object> content, detail, line;
    engine::Ref<UIButton> playBtn;
    engine::Ref<engine::Image> bg, resultImage;
    Side me, opponent;
};

// The player's latest matches.
class PvpReportWindow : public Window {
  public:
    static inline const UICfg info{.name = "PvpReportWindow",
                                   .path = "pvpReportWindow",
                                   .layer = 2,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale,
                                   .resConfigs = Atlases({"pvp_window_atlas"})};

    // Asks the server for them first.
    static void Show();
    static void UpdatePvpReportData(const NetEventData& event);

    // Opens the cards of a match, and closes those of another; or closes them.
    void Select(const PvpReportItemData& report);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnPopup() override;

  private:
    using Row = std::shared_ptr<PvpReportItemData>;
    void SetData();

    engine::Ref<UIButton> btnClose;
    engine::Ref<Scroll> scroll;
    engine::Ref<engine::Object> noReports;
    std::vector<Row> pvpReports;
    const UserPvpReportResult* selected = nullptr;
};

}  // namespace duskvale
