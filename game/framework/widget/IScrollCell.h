#pragma once
#include "engine/base/Geometry.h"
#include "engine/scene/Component.h"
#include "game/framework/widget/ScrollData.h"

namespace duskvale {

// The base of every cell of a Scroll. A screen's cell draws one entry in RefreshData.
class IScrollCell : public engine::Component {
  public:
    bool isDisplay = false;  // shows an entry
    int dataIndex = 0;       // of the entry, in the list

    // The cell is active and `dataIndex` set. `index` is -1 for an entry that was added one by one and is shown for the
    // first time; else it counts the cells that are drawn in the same go, so that they may appear one after the other.
    virtual void RefreshData(const ScrollData& data, int index);
    // Follows each RefreshData.
    virtual void SetAnchordPosition(engine::Vec2 position);

    const ScrollData& GetData() const { return _data; }
    void ClearData() { _data = nullptr; }

  protected:
    ScrollData _data;
};

}  // namespace duskvale
