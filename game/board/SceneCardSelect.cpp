/*
 * Runs one choice of cards or places at a time. Start keeps the candidates, raises the veil and
 * has SceneMap send taps on the board to AddSelect, which adds to or takes from a list shared with
 * the returned Pick. Once enough is picked, SelectCompleted shows it for a moment and then counts
 * down the token the caller waits on. CancelSelect counts down the same token with the list
 * emptied, while Clear closes the choice and leaves the token alone.
 */
#include "game/board/SceneCardSelect.h"

#include <algorithm>

#include "game/board/BoardPicture.h"
#include "game/board/SceneMap.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/RoleCard.h"

namespace duskvale {

SceneCardSelect::SceneCardSelect(engine::Object& veil) : veil(veil) {
    veil.SetActive(false);
}

void SceneCardSelect::Mark(const ViewPtr& view, bool isPicked) {
    SceneBaseCard* picture = BoardPicture::Of(view);
    if (!picture) return;
    if (isPicked) {
        picture->SetSelect(_iconType);
        return picture->Bounce();
    }
    picture->ResetSelect();
    // A place without a card shows a frame, or it could not be seen that it may be chosen.
    if (view->isShow)
        picture->SetAddSortLayer(SceneBaseCard::SelectLayer);
    else
        picture->SetSelect(1);
}

void SceneCardSelect::Unmark(const ViewPtr& view) {
    if (SceneBaseCard* picture = BoardPicture::Of(view)) picture->ResetSelect();
}

Pick SceneCardSelect::Start(const std::vector<ViewPtr>& candidates, int count, int iconType, bool places) {
    // A choice still pending is answered with an empty list first, so its waiter is released
    // before the fields are used again.
    CancelSelect();
    Pick pick;
    const ViewPtr me = Board().GetRoleCardView(RoleCard::Me);
    if (candidates.empty()) Show().CardTalk(me, places ? "好像没有可以传送的地方" : "没有找到目标");
    if (candidates.empty() || count <= 0) return pick;
    _canSelectCardBoxes = candidates;
    pick.cd = CountDown::Start(1);
    _nowSelect = pick.views;
    countDown = pick.cd;
    isComplete = false;
    // Asked for 3 of 2 candidates, the choice is complete after 2 picks. Without this cap it could
    // never be completed by tapping.
    max = std::min(static_cast<std::size_t>(count), _canSelectCardBoxes.size());
    _iconType = iconType;
    for (const ViewPtr& view : _canSelectCardBoxes) Mark(view, false);
    veil->SetActive(true);
    SceneMap::OpenSelectCard([this](const ViewPtr& view) { AddSelect(view); });
    return pick;
}

void SceneCardSelect::AddSelect(const ViewPtr& view) {
    if (!IsOpen()) return;
    const auto& candidates = _canSelectCardBoxes;
    if (std::find(candidates.begin(), candidates.end(), view) == candidates.end()) return;
    // A second tap on a picked card takes it back, and it no longer counts towards max.
    if (std::erase(*_nowSelect, view) > 0) return Mark(view, false);
    _nowSelect->push_back(view);
    Mark(view, true);
    if (_nowSelect->size() >= max) SelectCompleted();
}

void SceneCardSelect::SelectCompleted() {
    isComplete = true;
    constexpr float pause = 0.35f;
    // A choice that was cancelled meanwhile has another token, or none.
    Show().Wait(pause).End([this, picked = _nowSelect] {
        if (_nowSelect != picked) return;
        for (const ViewPtr& view : *picked) {
            if (view->c) Show().PlayBurst(Burst::CardTurn, view, view->c->BaseColor());
        }
        Show().PlaySound("magic8");
        // First, since what follows may ask for the next choice.
        const CountDown chosen = countDown;
        CloseVeil();
        chosen.Next();
    });
}

void SceneCardSelect::CancelSelect() {
    if (!IsPending()) return;
    // The Pick given to the caller shares this list, so emptying it here is what tells the caller
    // that nothing was chosen.
    _nowSelect->clear();
    // Copied, because CloseVeil resets the member before the waiter is called.
    const CountDown chosen = countDown;
    CloseVeil();
    chosen.Next();
}

void SceneCardSelect::Clear() {
    if (IsPending()) CloseVeil();
}

void SceneCardSelect::CloseVeil() {
    countDown = {};
    _nowSelect = nullptr;
    SceneMap::CloseSelectCard();
    if (veil) veil->SetActive(false);
    for (const ViewPtr& view : std::exchange(_canSelectCardBoxes, {})) Unmark(view);
}

}  // namespace duskvale
