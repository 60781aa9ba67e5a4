#pragma once
#include <climits>
#include <functional>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/scene/Component.h"
#include "game/framework/base/Callback.h"
#include "game/framework/widget/ScrollData.h"

namespace engine {
class ScrollView;
}

namespace duskvale {

class IScrollCell;

// A long list or grid that shows its entries through few cells: when the view scrolls, those that left it come back at
// the other end. The content of the scroll view must hang on its viewport's top left corner by its own.
class Scroll : public engine::Component {
  public:
    engine::Ref<engine::ScrollView> scroll;  // none: the one on the same object
    int dataDir = 0;                         // 1: grows to the right, 2: downwards, 0: as the scroll view moves
    int cellCount = 0;                       // cells in a line across the list; 0: as many as fit
    float startX = 0, startY = 0;            // from the content's left and upper edge to the first cell
    float spaceX = 0, spaceY = 0;            // between cells
    int extendSize = 0;                      // more content after the last line
    // The template of the cells, which carries the screen's IScrollCell. A screen that builds its cells by hand sets
    // `makeCell` instead.
    std::string cell;
    std::function<engine::Object*()> makeCell;
    BasicCallback<const ScrollData&> OnDataChange;  // told of every entry that is drawn anew

    // Screens may change it directly; ForceRefresh then shows the changes.
    std::vector<ScrollData> datas;

    void AddData(ScrollData data, int index = -1);  // -1: at the end
    void AddDataList(const std::vector<ScrollData>& list);
    void ClearData();
    // Changes nothing on screen until ForceRefresh.
    void RemoveData(const std::function<bool(const ScrollData&)>& filter);
    // Draws all visible cells anew with the next frame, or with UpdateNow().
    void ForceRefresh();
    void UpdateNow();
    engine::Vec2 GetIndexPosition(int index);  // anchored, of that entry's cell
    void InitCell();
    const std::vector<IScrollCell*>& GetCells() const { return cells; }

    void Describe(engine::Fields& fields) override;
    void OnResize() override { FillWindow(); }
    bool WantsFrames() const override { return true; }
    void OnLateFrame(float) override { UpdateNow(); }

  private:
    engine::ScrollView* View();
    int GetCellNum();
    bool MakeCell();
    void FillWindow();  // a larger window needs more cells
    void RefreshContentSize();
    void RefreshData();
    void Hide(IScrollCell& cell);

    std::vector<IScrollCell*> cells;  // they live on the content, below this object
    engine::Vec2 cellSize, cellPivot;
    int lastPosi = INT_MIN;
    bool isChanged = false, isForceUpdate = false, cellInited = false, isRefreshing = false;
    std::unordered_set<const void*> waitList;  // added one by one and not shown yet
};

}  // namespace duskvale
