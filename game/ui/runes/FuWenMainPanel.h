#pragma once
#include <map>
#include <memory>
#include <set>
#include <vector>

#include "engine/draw/Text.h"
#include "engine/ui/ScrollView.h"
#include "game/framework/widget/Scroll.h"
#include "game/framework/window/Window.h"
#include "game/ui/runes/FuWenFastHuiShou.h"
#include "game/ui/runes/FuWenTips.h"

namespace duskvale {

class UIButton;
struct FuWenData;
struct FuwenCellData;

// The player's runes, opened for a slot of a role: to put one there, to raise it, or to take some apart.
class FuWenMainPanel : public Window {
  public:
    static inline const UICfg info{.name = "FuwenPanel",
                                   .path = "fuwenMainPanel",
                                   .layer = 1,
                                   .resConfigs = Atlases({"fuwen_atlas", "role_atlas"})};

    void OpenSuccess(int roleId, int slot);
    // A tap on a rune's cell.
    void ClickCell(FuwenCellData& cell);

    int rid = 0, index = 0;

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;

  private:
    enum class Mode { Browse, Recycle };
    void MakeTypes();
    void Select(int kind);
    void Refresh(bool toTop, Mode mode, bool glide);
    void Choose(FuwenCellData& cell);
    void ShowTips(const FuWenData& rune, int place);
    void ClickFast();

    engine::Ref<engine::Object> list;
    engine::Ref<UIButton> closeBtn, huiShouBtn, fastHuiShouBtn;
    engine::Ref<engine::Text> huiShouText, fastHuiShouText, emptyText;
    engine::Ref<Scroll> fuWenScroll;
    engine::Ref<FuWenTips> fuWenTips;
    engine::Ref<FuWenFastHuiShou> fastHuiShou;
    std::vector<std::pair<int, UIButton*>> types;  // live as long as this; the kind 0 stands for all
    int currentSelect = 0;
    Mode currentPanelType = Mode::Browse;
    std::set<int> delFuWenId;
    // By item id, so that a rune's cell knows where it stood.
    std::map<int, std::shared_ptr<FuwenCellData>> entries;
};

}  // namespace duskvale
