/*
 * Lists the player's runes in a grid, by kind, to open them or to tick them for taking apart. A
 * change of kind, mode or store goes through Refresh, which rebuilds the scroll's data. Two
 * members carry state across a rebuild: entries holds what each cell remembers, and delFuWenId the
 * ticked runes. Choose instead edits the finished list, adding gaps as room for the bubble, and
 * the next Refresh drops them.
 */
#include "game/ui/runes/FuWenMainPanel.h"

#include <algorithm>
#include <tuple>

#include "engine/assets/Fields.h"
#include "engine/scene/PartOf.h"
#include "game/data/TutorialCues.h"
#include "game/data/config/CfgManager.h"
#include "game/data/stores/UserFuWenData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/EM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/UIM.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/ui/runes/FuWenCell.h"
#include "game/ui/runes/FuWenInfo.h"

namespace duskvale {
namespace {

// Cells in a row. Choose and ShowTips work out rows and columns with it, so it must agree with the
// scroll's own layout.
constexpr int across = 4;

// Worn ones first, then the better ones.
std::vector<std::shared_ptr<FuWenData>> InOrder() {
    std::vector<std::shared_ptr<FuWenData>> runes;
    for (const auto& [id, rune] : UserFuWenData::Instance->items) runes.push_back(rune);
    const auto rank = [](const FuWenData& rune) {
        // The tuple compares from left to right, so quality matters only between runes with the
        // same wearer. Raising negative ids to 0 puts all unworn runes on one level: rid 5 with
        // quality 1 comes before rid -1 with quality 3, which ties on the first field with rid 0.
        return std::tuple(std::max(rune.rid, 0), rune.quality, rune.star, rune.fuWenCfgId);
    };
    std::stable_sort(runes.begin(), runes.end(), [&](const auto& a, const auto& b) { return rank(*a) > rank(*b); });
    return runes;
}

}  // namespace

void FuWenMainPanel::Describe(engine::Fields& fields) {
    fields("list", list)("closeBtn", closeBtn)("huiShouBtn", huiShouBtn)("huiShouText", huiShouText);
    fields("fastHuiShouBtn", fastHuiShouBtn)("fastHuiShouText", fastHuiShouText)("emptyText", emptyText);
    fields("fuWenScroll", fuWenScroll)("fuWenTips", fuWenTips)("fastHuiShou", fastHuiShou);
}

void FuWenMainPanel::OnCreated() {
    MakeTypes();
    CloseWith(*closeBtn, *this);
    huiShouBtn->SetClick([this] {
        // Neither mode starts with ticks left over from before.
        delFuWenId.clear();
        Refresh(true, currentPanelType == Mode::Browse ? Mode::Recycle : Mode::Browse, true);
    });
    fastHuiShouBtn->SetClick([this] { ClickFast(); });
}

void FuWenMainPanel::OnOpen() {
    delFuWenId.clear();
    // Forgets where the runes stood, so that the first list after opening appears in place instead
    // of gliding from old positions.
    entries.clear();
    fastHuiShou->Close();
    Listen<RunesChanged>([this] {
        // A change in the store leaves the scroll position and the mode alone, and the cells jump
        // to their places.
        Refresh(false, currentPanelType, false);
        if (fastHuiShou->isOpen) fastHuiShou->Refresh();
    });
}

void FuWenMainPanel::OpenSuccess(int roleId, int slot) {
    // FuWenInfo reads rid and index to build its equip request, so they are set before a rune can
    // be tapped.
    rid = roleId;
    index = slot;
    // Goes before Refresh, which filters by the chosen kind.
    Select(0);
    Refresh(true, Mode::Browse, true);
    // The lesson that leads here first goes on with the tap.
    EM::Send(TutorialCues::RunesOpened, {}, false);
}

// --- The kinds

void FuWenMainPanel::MakeTypes() {
    constexpr float first = -38, step = 75;
    const auto add = [this](int kind, const std::string& name) {
        engine::Object* made = RM::GetPrefab("fuWenType");
        if (!made) return;
        Extends::SetParentInSpriteGroup(*made, *list);
        // The number of buttons made so far gives the height: the first stands at -38, the third
        // at -38 - 2 * 75 = -188. So the button may join types only after this line.
        made->SetAnchoredPosition({0, first - step * static_cast<float>(types.size())});
        engine::PartOf<engine::Text>(*made, "label").SetText(name);
        auto* button = made->Get<UIButton>();
        button->SetClick([this, kind] {
            // A tap on the kind already chosen would only throw the player back to the top.
            if (kind == currentSelect) return;
            Select(kind);
            Refresh(true, currentPanelType, true);
        });
        types.emplace_back(kind, button);
    };
    add(0, "全部");
    for (const auto& [id, kind] : CfgManager::GetAllFuWen()) add(id, kind.name);
}

void FuWenMainPanel::Select(int kind) {
    currentSelect = kind;
    for (const auto& [each, button] : types)
        button->image()->sprite = RM::GetSprite(each == kind ? "button_gold" : "panel_dim");
}

// --- The runes

void FuWenMainPanel::Refresh(bool toTop, Mode mode, bool glide) {
    const bool isRecycling = mode == Mode::Recycle;
    currentPanelType = mode;
    // The bubble was placed for the old list, and its row of gaps vanishes with the rebuild.
    fuWenTips->object().SetActive(false);
    huiShouText->SetText(isRecycling ? "取消" : "符文回收");
    fastHuiShouText->SetText(isRecycling ? "回收" : "一键回收");
    // Nobody comes here first of all to take runes apart.
    fastHuiShouBtn->image()->sprite = RM::GetSprite(isRecycling ? "button_gold" : "button_plain");
    if (toTop) fuWenScroll->scroll->JumpToStart();

    std::set<int> shown;
    fuWenScroll->datas.clear();
    for (const auto& rune : InOrder()) {
        if (currentSelect != 0 && rune->fuWenCfgId != currentSelect) continue;
        // Worn runes can't be ticked, as they don't appear in this mode.
        if (isRecycling && rune->rid > 0) continue;
        shown.insert(rune->itemId);
        // Reusing the entry keeps its dataPosition, from which the cell glides. A rune seen for
        // the first time gets a null pointer here, filled on the next line.
        auto& entry = entries[rune->itemId];
        if (!entry) entry = std::make_shared<FuwenCellData>();
        // Set on every rebuild, because the store may have a new object under the same id.
        entry->vo = rune;
        entry->isRecycling = isRecycling;
        entry->isMovie2 = glide;
        entry->isSelect = delFuWenId.contains(rune->itemId);
        fuWenScroll->datas.emplace_back(entry);
    }
    // Nobody takes apart what he doesn't see.
    std::erase_if(delFuWenId, [&shown](int id) { return !shown.contains(id); });
    emptyText->object().SetActive(shown.empty());
    fuWenScroll->ForceRefresh();
}

void FuWenMainPanel::ClickCell(FuwenCellData& cell) {
    // The same tap ticks a rune in one mode and opens it in the other.
    if (currentPanelType == Mode::Recycle) return Choose(cell);
    UIM::Open<FuWenInfo>([rune = cell.vo](FuWenInfo& window) { window.OpenSuccess(rune); });
}

// --- Taking apart

void FuWenMainPanel::Choose(FuwenCellData& cell) {
    // The flag in the entry and the id in delFuWenId must change together: the cell draws the
    // first, while the request and the next Refresh use the second.
    cell.isSelect = !cell.isSelect;
    if (cell.isSelect) {
        delFuWenId.insert(cell.vo->itemId);
    } else {
        delFuWenId.erase(cell.vo->itemId);
    }
    auto& datas = fuWenScroll->datas;
    // Gaps from an earlier tap would shift the count and give the wrong row, so they go before the
    // place is sought.
    std::erase_if(datas, [](const ScrollData& data) { return !data; });
    const auto found =
        std::find_if(datas.begin(), datas.end(), [&cell](const ScrollData& data) { return data.Get() == &cell; });
    const int place = found == datas.end() ? 0 : static_cast<int>(found - datas.begin());
    // No check for null is needed while the gaps are out; this loop can't move below the
    // insertion.
    for (const ScrollData& data : datas) data.As<FuwenCellData>()->isMovie2 = true;
    // A row opens below for the bubble; the last row may lack cells.
    const std::size_t below = static_cast<std::size_t>(place / across + 1) * across;
    // With 6 runes and a tap on place 5, below is 8: two empty cells fill the row, then four more
    // form the gap. A tap on place 1 gives 4, and the runes at 4 and 5 move to 8 and 9.
    datas.resize(std::max(datas.size(), below));
    datas.insert(datas.begin() + static_cast<std::ptrdiff_t>(below), across, ScrollData());
    fuWenScroll->ForceRefresh();
    // ShowTips asks the scroll for positions right away, so the new list has to be worked in
    // first.
    fuWenScroll->UpdateNow();
    ShowTips(*cell.vo, place);
}

void FuWenMainPanel::ShowTips(const FuWenData& rune, int place) {
    constexpr float below = 45, room = 145, above = 100, seconds = 0.25f;
    fuWenTips->Show(rune, place % across);
    const float y = fuWenScroll->GetIndexPosition(place).y - below;
    fuWenTips->object().SetAnchoredPosition({fuWenTips->object().anchoredPosition().x, y});
    fuWenTips->object().MoveToFront();

    engine::Object& content = *fuWenScroll->scroll->content;
    const engine::Vec2 at = content.anchoredPosition();
    // Positions in the content fall below zero going down, while the content's own y grows as it
    // scrolls. This is how far the bubble reaches past the lower edge: y -700, content at 100 and
    // a view of 600 give 700 - 100 + 145 - 600 = 145, so the content moves to 245.
    const float missing = -y - at.y + room - fuWenScroll->scroll->Viewport().size().y;
    float target = at.y;
    if (missing > 0) {
        target = at.y + missing;
    } else if (at.y > -(y + above)) {
        // The cell lies too near the upper edge or beyond it. With y -200 the content goes back to
        // 100 if it was further on, and it stops at 0 for the first row.
        target = std::max(0.f, -(y + above));
    }
    if (target == at.y) return;
    Tweens().Stop(content);
    Tweens().MoveAnchored(content, {at.x, target}, seconds);
}

void FuWenMainPanel::ClickFast() {
    // One button, two jobs: while browsing it opens or closes the choice by quality, and while
    // recycling it sends the ticked runes.
    if (currentPanelType == Mode::Browse) {
        if (fastHuiShou->isOpen) return fastHuiShou->Close();
        return fastHuiShou->Open(fastHuiShouBtn->object());
    }
    if (delFuWenId.empty()) return;
    SendEventLogic::Ask(Requests::FuWenHuiShou{{delFuWenId.begin(), delFuWenId.end()}});
    // The request has its own copy of the ids; emptying the set keeps a second tap from sending
    // them again.
    delFuWenId.clear();
}

}  // namespace duskvale
