#include "game/framework/widget/Scroll.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/Fields.h"
#include "engine/base/Log.h"
#include "engine/scene/Object.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "game/framework/assets/AssetModule.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/IScrollCell.h"

namespace duskvale {

using engine::Object;
using engine::Vec2;

void IScrollCell::RefreshData(const ScrollData& data, int) {
    _data = data;
}

void IScrollCell::SetAnchordPosition(Vec2 position) {
    object().SetAnchoredPosition(position);
}

void Scroll::Describe(engine::Fields& fields) {
    fields.Optional("scroll", scroll)("dataDir", dataDir)("cellCount", cellCount)("startX", startX)("startY", startY);
    fields("spaceX", spaceX)("spaceY", spaceY)("extendSize", extendSize)("cell", cell);
}

// --- Entries

void Scroll::AddData(ScrollData data, int index) {
    if (data) waitList.insert(data.Get());
    const bool atEnd = index < 0 || index > static_cast<int>(datas.size());
    datas.insert(atEnd ? datas.end() : datas.begin() + index, std::move(data));
    isChanged = true;
    RefreshContentSize();
}

void Scroll::AddDataList(const std::vector<ScrollData>& list) {
    datas.insert(datas.end(), list.begin(), list.end());
    isChanged = true;
    RefreshContentSize();
}

void Scroll::ClearData() {
    datas.clear();
    waitList.clear();
    lastPosi = INT_MIN;
    for (IScrollCell* each : cells) Hide(*each);
}

void Scroll::RemoveData(const std::function<bool(const ScrollData&)>& filter) {
    std::erase_if(datas, filter);
}

void Scroll::ForceRefresh() {
    waitList.clear();
    isForceUpdate = isChanged = true;
    RefreshContentSize();
}

void Scroll::UpdateNow() {
    if (cellInited) RefreshData();
}

void Scroll::Hide(IScrollCell& each) {
    each.isDisplay = false;
    each.ClearData();
    each.object().SetActive(false);
}

// --- Geometry

engine::ScrollView* Scroll::View() {
    if (!scroll) scroll = object().Get<engine::ScrollView>();
    return scroll && scroll->content ? scroll.Get() : nullptr;
}

int Scroll::GetCellNum() {
    if (cellCount > 0) return cellCount;
    const Vec2 window = scroll->Viewport().size();
    const float room =
        dataDir == 1 ? (window.y - startY) / (cellSize.y + spaceY) : (window.x - startX) / (cellSize.x + spaceX);
    return cellCount = std::max(1, static_cast<int>(room));
}

void Scroll::InitCell() {
    if (cellInited || !View()) return;
    if (dataDir == 0) dataDir = scroll->horizontal ? 1 : 2;
    engine::Relayout(scroll->object());

    cellInited = MakeCell();
    FillWindow();
}

bool Scroll::MakeCell() {
    Object* made = makeCell ? makeCell() : AssetModule::GetPrefab(cell);
    IScrollCell* part = made ? made->Get<IScrollCell>() : nullptr;
    if (!part) {
        engine::Log::Error("the list " + object().name + " has no cells: \"" + cell + "\"");
        return false;
    }
    if (cells.empty()) {
        engine::Relayout(*made);
        cellSize = made->size();
        cellPivot = made->pivot();
    }
    made->SetActive(false);
    Extends::SetParentInSpriteGroup(*made, *scroll->content);
    made->SetAnchors({0, 1}, {0, 1});
    made->SetSize(cellSize);
    cells.push_back(part);
    return true;
}

void Scroll::FillWindow() {
    if (!cellInited || !View()) return;
    const Vec2 window = scroll->Viewport().size();
    const float lines = dataDir == 1 ? window.x / (cellSize.x + spaceX) : window.y / (cellSize.y + spaceY);
    // One line more than can be seen whole, so that scrolling by a line draws only the line that left the view.
    const int count = GetCellNum() * (static_cast<int>(std::ceil(lines)) + 1);
    while (static_cast<int>(cells.size()) < count && MakeCell()) {
    }
    isChanged = true;
}

void Scroll::RefreshContentSize() {
    InitCell();
    if (!cellInited) return;
    const int across = GetCellNum();
    const float lines = static_cast<float>((static_cast<int>(datas.size()) + across - 1) / across);
    Object& content = *scroll->content;
    const float extra = static_cast<float>(extendSize);
    if (dataDir == 1)
        content.SetSize({startX + (spaceX + cellSize.x) * lines - spaceX + extra, content.size().y});
    else
        content.SetSize({content.size().x, startY + (spaceY + cellSize.y) * lines - spaceY + extra});
}

Vec2 Scroll::GetIndexPosition(int index) {
    InitCell();
    if (!cellInited) return {};
    const int across = GetCellNum();
    const float place = static_cast<float>(index % across), line = static_cast<float>(index / across);
    const Vec2 step = cellSize + Vec2{spaceX, spaceY};
    const Vec2 slot = dataDir == 1 ? Vec2{line, place} : Vec2{place, line};
    return {startX + step.x * slot.x + cellSize.x * cellPivot.x,
            -startY - step.y * slot.y - cellSize.y * (1 - cellPivot.y)};
}

// --- Showing

void Scroll::RefreshData() {
    if (isRefreshing || !View()) return;  // a cell may move the list while it is drawn
    const Vec2 at = scroll->content->anchoredPosition();
    const int offset = std::max(0, static_cast<int>(dataDir == 1 ? -at.x : at.y));
    if (offset == lastPosi && !isChanged) return;
    isRefreshing = true;
    lastPosi = offset;
    // Taken first: cells may change the list, which then waits for the next frame.
    const bool force = isForceUpdate;
    isChanged = isForceUpdate = false;

    const float start = dataDir == 1 ? startX : startY;
    const float step = dataDir == 1 ? cellSize.x + spaceX : cellSize.y + spaceY;
    const int first = std::max(0, static_cast<int>((static_cast<float>(offset) - start) / step)) * GetCellNum();
    const int pool = static_cast<int>(cells.size());
    int count = 0;
    for (int j = 0; j < pool; ++j) {
        const int index = first + j;
        IScrollCell& each = *cells[static_cast<size_t>(index % pool)];
        if (index >= static_cast<int>(datas.size())) {
            if (each.isDisplay) Hide(each);
            continue;
        }
        const ScrollData data = datas[static_cast<size_t>(index)];
        const bool isNew = waitList.erase(data.Get()) > 0;
        if (each.isDisplay && each.GetData() == data && each.dataIndex == index && !isNew && !force) continue;
        each.dataIndex = index;
        each.isDisplay = true;
        each.object().SetActive(true);
        // A cell that cannot draw its entry must not stop the list.
        engine::Log::Guard([&] { each.RefreshData(data, isNew ? -1 : count); });
        each.SetAnchordPosition(GetIndexPosition(index));
        ++count;
        OnDataChange(data);
    }
    isRefreshing = false;
}

}  // namespace duskvale
