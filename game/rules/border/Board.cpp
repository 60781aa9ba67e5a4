#include "game/rules/border/Board.h"

#include <algorithm>

#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/rules/border/Picture.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/RunLog.h"
#include "game/rules/run/Sight.h"
#include "game/rules/run/TurnFlow.h"
#include "game/rules/tags/BaseTag.h"

namespace duskvale {
namespace {

// What Show() answers; here that name is a step of the board.
Picture& Seen() {
    return Show();
}

PerPlayer<BoardViews> board;

std::size_t Index(Cell cell) {
    return static_cast<std::size_t>(cell.row * BaseMapData::ColCount + cell.col);
}

}  // namespace

BoardViews& Board() {
    return *board;
}

BoardViews::BoardViews() {
    CreateViews();
}

void BoardViews::Use(Picture* picture) {
    Picture::used = picture;
    runLogEnabled = picture != nullptr;
    roleViews.clear();
    handViews.clear();
    movies = std::make_shared<int>(0);
    dataVersion = -1;
    chooser = nullptr;
    CreateViews();
}

void BoardViews::CreateViews() {
    for (int row = 0; row < BaseMapData::RowCount; ++row) {
        for (int col = 0; col < BaseMapData::ColCount; ++col) {
            const ViewPtr view = Picture::InUse().NewView(false);
            view->gridPos = {row, col};
            cellViews[Index(view->gridPos)] = view;
        }
    }
}

bool BoardViews::IsUpToDate() const {
    return BaseMapData::Instance && dataVersion == Run().version;
}

// ---- Views ---------------------------------------------------------------------------------------------------------

ViewPtr BoardViews::GetRoleCardView(const RolePtr& role) const {
    for (const ViewPtr& view : roleViews) {
        if (view->c == role) return view;
    }
    return nullptr;
}

ViewPtr BoardViews::GetCellView(Cell cell) const {
    return BaseMapData::CheckRange(cell) ? cellViews[Index(cell)] : nullptr;
}

ViewPtr BoardViews::GetCardView(Cell cell) const {
    for (const ViewPtr& view : roleViews) {
        if (view->gridPos == cell) return view;
    }
    return GetCellView(cell);
}

ViewPtr BoardViews::GetCardView(const CardPtr& card) const {
    if (!card) return nullptr;
    if (card->IsRole()) return GetRoleCardView(std::static_pointer_cast<RoleCard>(card));
    ViewPtr own = GetCellView(card->Pos());
    if (!own || own->c == card) return own;
    const auto found =
        std::find_if(cellViews.begin(), cellViews.end(), [&card](const ViewPtr& view) { return view->c == card; });
    return found == cellViews.end() ? own : *found;
}

std::vector<ViewPtr> BoardViews::GetCards(const std::function<bool(const CardView&)>& filter) const {
    std::vector<ViewPtr> views;
    for (const ViewPtr& view : cellViews) {
        if (view->isShow && view->c && !view->c->isDead && (!filter || filter(*view))) views.push_back(view);
    }
    return views;
}

std::vector<ViewPtr> BoardViews::GetCardsByType(CardType type) const {
    return GetCards([type](const CardView& view) { return view.c->DataType() == type; });
}

std::vector<ViewPtr> BoardViews::GetAroundCards(const CardPtr& card) const {
    std::vector<ViewPtr> views;
    for (MoveDir dir : {MoveDir::Up, MoveDir::Down, MoveDir::Left, MoveDir::Right}) {
        const ViewPtr view = GetCellView(CardUtils::MoveToNext(card->Pos(), dir));
        if (view && view->isShow && view->c) views.push_back(view);
    }
    return views;
}

ViewPtr BoardViews::GetSpareView(const CardPtr& card) {
    ViewPtr view = Picture::InUse().NewView(false);
    view->c = card;
    Seen().DrawData(view);
    return view;
}

void BoardViews::Tell(const ViewPtr& view) {
    const CardPtr shown = view->isShow ? view->c : nullptr;
    if (shown == view->told) return;
    const CardPtr before = std::exchange(view->told, shown);
    if (shown) shown->ViewShow(view);
    if (before) before->ViewHide(view);
}

void BoardViews::SetData(const ViewPtr& view, const CardPtr& card) {
    view->c = card;
    Seen().DrawData(view);
    Tell(view);
}

CountDown BoardViews::Show(const ViewPtr& view, CardDisplayType type, float delay) {
    if (view->isShow) return {};
    view->isShow = true;
    Tell(view);
    return Seen().DrawShow(view, type, delay);
}

CountDown BoardViews::Hide(const ViewPtr& view, CardDisplayType type, float delay) {
    if (!view->isShow) return {};
    view->isShow = false;
    Tell(view);
    return Seen().DrawHide(view, type, delay);
}

CountDown BoardViews::Refresh(int delayMs, bool force) {
    // Only for the eye, so not the run's generator.
    const auto type = static_cast<CardDisplayType>(RandomTools::Next(1, 8));
    return Refresh(type, type, delayMs, force);
}

CountDown BoardViews::Refresh(CardDisplayType hide, CardDisplayType show, int delayMs, bool force) {
    if (!BaseMapData::Instance || (IsUpToDate() && !force)) return {};
    std::vector<ViewPtr> gone;
    std::vector<CardPtr> added;
    for (const ViewPtr& view : cellViews) {
        const CardPtr card = Run().GetBaseData(view->gridPos, true);
        if (view->isShow && view->c == card) continue;
        if (view->isShow) gone.push_back(view);
        if (card && !card->IsRole()) added.push_back(card);
    }
    RunLog("刷新界面,需要移除数量:", static_cast<int>(gone.size()), ",添加数量:", static_cast<int>(added.size()));
    dataVersion = Run().version;

    std::vector<CountDown> hidden;
    for (const ViewPtr& view : gone) {
        const float delay = static_cast<float>(delayMs) * static_cast<float>(hidden.size() + 1) / 1000;
        hidden.push_back(Hide(view, hide, delay));
    }
    return CountDown::Start(hidden).End([this, hold = HoldMovie(), added, show, delayMs]() mutable {
        const CountDown placed = PlaceRoles();
        hold.Release();
        if (!added.empty()) return CountDown::Start({AddAnimation(added, show, delayMs), placed});
        EM::Send(BoardRedrawn{});
        return CountDown();
    });
}

CountDown BoardViews::AddAnimation(const std::vector<CardPtr>& cards, CardDisplayType type, int delayMs) {
    std::vector<CountDown> shown;
    for (const CardPtr& card : cards) {
        // A rule may have moved it on while the views before it went.
        const ViewPtr view = GetCellView(card->Pos());
        if (!view) continue;
        SetData(view, card);
        const float delay = static_cast<float>(delayMs) * static_cast<float>(shown.size() + 1) / 1000;
        shown.push_back(Show(view, type, delay));
    }
    return CountDown::Start(shown).End([hold = HoldMovie()]() mutable {
        hold.Release();
        EM::Send(BoardRedrawn{});
    });
}

CountDown BoardViews::PlaceRoles() {
    std::vector<CountDown> tokens;
    for (const ViewPtr& view : roleViews) {
        if (view->gridPos == view->c->Pos()) continue;
        const Cell cell = view->c->Pos();
        view->gridPos = cell;
        tokens.push_back(
            Seen().DrawMove(view, cell, 0.5f, MoveEase::InOutCubic).End([this, view] { Seen().DrawCell(view); }));
    }
    return CountDown::Start(tokens);
}

void BoardViews::ResetRolesView() {
    const std::vector<RolePtr>& roles = Run().roleInfoList;
    while (roleViews.size() > roles.size()) {
        Hide(roleViews.back());
        roleViews.pop_back();
    }
    while (roleViews.size() < roles.size()) {
        roleViews.push_back(Picture::InUse().NewView(true));
        roleViews.back()->isRoleView = true;
    }
    for (std::size_t i = 0; i < roles.size(); ++i) {
        SetData(roleViews[i], roles[i]);
        RefreshRole(roleViews[i]);
        Show(roleViews[i]);
    }
}

void BoardViews::RefreshRole(const ViewPtr& view) {
    view->gridPos = view->c->Pos();
    Seen().DrawCell(view);
}

void BoardViews::RefreshRole() {
    for (const ViewPtr& view : roleViews) {
        const RolePtr role = Run().RoleOf(std::static_pointer_cast<RoleCard>(view->c)->userId);
        if (!role) continue;
        SetData(view, role);
        RefreshRole(view);
    }
}

void BoardViews::AutoMove(const PlayerAction& action, By by) {
    Seen().DrawWalk(action).End([action, by] { TurnFlow::Do(action, by); });
}

CountDown BoardViews::CardMove(const ViewPtr& view, Cell target, bool handOver, MoveEase ease) {
    const CountDown moved = Seen().DrawMove(view, target, 0.25f, ease);
    return handOver ? moved.End([this, view, target] { HandOver(view, target); }) : moved;
}

void BoardViews::HandOver(const ViewPtr& view, Cell target) {
    const ViewPtr taker = GetCardView(target);
    const CardPtr card = view->c;
    Seen().DrawCell(view);
    if (taker && !taker->isShow) {
        SetData(taker, card);
        Show(taker);
    }
    Hide(view);
}

CountDown BoardViews::SlideIn(const ViewPtr& view, Cell from) {
    Show(view);
    return Seen().DrawSlideIn(view, from);
}

CountDown BoardViews::DoCardJumps() {
    struct Jump {
        ViewPtr view, target;
        CardPtr card;
    };
    // All of them are read before the first lands, which takes the place of another's card.
    std::vector<Jump> jumps;
    for (const ViewPtr& view : cellViews) {
        if (!view->isShow || !view->c) continue;
        const ViewPtr target = GetCellView(view->c->Pos());
        if (target && target != view) jumps.push_back({view, target, view->c});
    }
    // They stay to be seen, also those whose old places others take before they land.
    for (const Jump& jump : jumps) jump.card->ViewShow(jump.target);
    MovieHold hold = HoldMovie();
    std::vector<CountDown> landed;
    for (const Jump& jump : jumps) {
        const CountDown flight = Seen().DrawMove(jump.view, jump.target->gridPos, 1, MoveEase::InOutCubic);
        landed.push_back(flight.End([this, jump] {
            Seen().DrawCell(jump.view);
            SetData(jump.target, jump.card);
            Show(jump.target);
        }));
    }
    return CountDown::Start(landed).End([jumps, hold = std::move(hold)]() mutable {
        for (const Jump& jump : jumps) jump.card->ViewHide(jump.target);
        hold.Release();
    });
}

void BoardViews::CardBack(const RolePtr& role, const CardPtr& target) {
    BaseMapData& run = Run();
    const Cell refused = target->Pos();
    run.RemoveCard(role);
    run.AddCard(role, run.roleLastPos);
    run.AddCard(target, refused);

    const ViewPtr view = GetRoleCardView(role);
    const ViewPtr place = GetCellView(refused);
    Seen().PlaySound("immune");
    Seen().PlayParticle("particleImmune", place);
    if (!view) return;
    view->gridPos = role->Pos();
    Seen()
        .DrawMove(view, role->Pos(), 0.25f, MoveEase::OutQuint)
        .End([this, view, place, hold = HoldMovie()]() mutable {
            Seen().DrawCell(view);
            Show(place);
            hold.Release();
        });
}

CountDown BoardViews::DoReplaceEffect(const ViewPtr& view, const CardPtr& newCard, engine::Color edge, bool sound) {
    view->c = newCard;
    Tell(view);
    return Seen().DrawReplace(view, newCard, edge, sound);
}

CountDown BoardViews::Burning(const ViewPtr& view, float seconds, engine::Color edge) {
    if (!view->isShow) return {};
    view->isShow = false;
    Tell(view);
    return Seen().DrawBurning(view, seconds, edge);
}

void BoardViews::SetTemperature(TemperatureEffect effect) {
    temperature = effect;
    Seen().DrawTemperature(effect);
}

void BoardViews::ForgetCards() {
    for (const ViewPtr& view : cellViews) view->told = nullptr;
    for (const auto* views : {&handViews, &roleViews}) {
        for (const ViewPtr& view : *views) view->told = nullptr;
    }
}

void BoardViews::Clear() {
    movies = std::make_shared<int>(0);
    for (const auto* views : {&handViews, &roleViews}) {
        for (const ViewPtr& view : std::vector<ViewPtr>(*views)) Hide(view);
    }
    for (const ViewPtr& view : cellViews) {
        Hide(view);
        SetData(view, nullptr);
    }
    handViews.clear();
    roleViews.clear();
    dataVersion = -1;
    temperature = {};
    Picture::InUse().DrawCleared();
}

// ---- The hand ------------------------------------------------------------------------------------------------------

void BoardViews::RefreshHand() {
    std::vector<ViewPtr> before;
    before.swap(handViews);
    if (RoleCard::Me) {
        for (const NormalCardPtr& card : RoleCard::Me->handCards) {
            const auto held =
                std::find_if(before.begin(), before.end(), [&card](const ViewPtr& view) { return view->c == card; });
            if (held == before.end()) {
                handViews.push_back(std::make_shared<CardView>());
                handViews.back()->c = card;
                handViews.back()->isShow = true;
            } else {
                handViews.push_back(*held);
                before.erase(held);
            }
        }
    }
    for (const ViewPtr& view : before) view->isShow = false;
    for (const ViewPtr& view : before) Tell(view);
    for (const ViewPtr& view : std::vector<ViewPtr>(handViews)) Tell(view);
    RunScreen::Now().DrawHand();
}

ViewPtr BoardViews::GetHandView(const CardPtr& card) const {
    const auto found =
        std::find_if(handViews.begin(), handViews.end(), [&card](const ViewPtr& view) { return view->c == card; });
    return found == handViews.end() ? nullptr : *found;
}

CountDown BoardViews::AddHandCard(const RolePtr& role, const NormalCardPtr& card, const Spot& from) {
    // A deck may have nothing to give.
    if (!card) return {};
    if (role != RoleCard::Me) {
        Run().AddToHand(role, card);
        return {};
    }
    card->isDead = false;
    for (const TagPtr& tag : card->GetTags()) {
        if (tag->ClearInHand()) card->RemoveTag(tag->TagId());
    }
    card->SetPos({});
    const bool accepted = Run().AddToHand(role, card);
    RunScreen::Now().DrawHandCard(card, from, accepted);
    return {};
}

// ---- The player's choice -------------------------------------------------------------------------------------------

// The player is asked only for what the record of his action does not tell.
Pick BoardViews::Ask(const RolePtr& user, const std::vector<ViewPtr>& candidates, int count, int iconType,
                     bool places) {
    ActionLog& log = Run().actions;
    const std::size_t most = std::min(candidates.size(), static_cast<std::size_t>(std::max(count, 0)));
    Pick pick;
    if (const std::optional<Choice> answer = log.Answer(most)) {
        std::vector<ViewPtr>& taken = *pick.views;
        for (int place : *answer) {
            const auto chosen = std::find_if(candidates.begin(), candidates.end(), [place](const ViewPtr& view) {
                return BaseMapData::PlaceOf(view->gridPos) == place;
            });
            // A changed game may name one twice.
            const bool isNew =
                chosen != candidates.end() && std::find(taken.begin(), taken.end(), *chosen) == taken.end();
            if (isNew) taken.push_back(*chosen);
        }
    } else if (!log.IsFromRecord() || (user == RoleCard::Me && !BaseMapData::isFastMode)) {
        pick = Choose(user, candidates, count, iconType, places);
    }
    pick.cd = pick.cd.End([views = pick.views] {
        Choice choice;
        for (const ViewPtr& view : *views) choice.push_back(BaseMapData::PlaceOf(view->gridPos));
        Run().actions.Note(std::move(choice));
    });
    return pick;
}

Pick BoardViews::GetTargets(const RolePtr& user, const std::vector<ViewPtr>& candidates, int count, int iconType) {
    return Ask(user, candidates, count, iconType, false);
}

Pick BoardViews::GetTargets(const RolePtr& user, const std::vector<CardPtr>& candidates, int count, int iconType) {
    std::vector<ViewPtr> views;
    for (const CardPtr& card : candidates) {
        if (ViewPtr view = GetCardView(card)) views.push_back(std::move(view));
    }
    return Ask(user, views, count, iconType, false);
}

Pick BoardViews::GetTargets(const RolePtr& user, const std::vector<Cell>& candidates, int count, int iconType) {
    std::vector<ViewPtr> views;
    for (Cell cell : candidates) {
        if (ViewPtr view = GetCardView(cell)) views.push_back(std::move(view));
    }
    return Ask(user, views, count, iconType, true);
}

Pick BoardViews::Choose(const RolePtr& user, std::vector<ViewPtr> candidates, int count, int iconType, bool places) {
    const bool isAny = !candidates.empty();
    std::erase_if(candidates, [&user](const ViewPtr& view) { return !Sight::Reaches(*user, view->gridPos); });
    if (isAny && candidates.empty()) {
        Sight::Complain(user);
        return {};
    }
    if (!chooser) {
        if (std::optional<Pick> chosen = Seen().Choose(candidates, count, iconType, places)) return *chosen;
    }
    Pick pick;
    if (chooser) {
        *pick.views = chooser(candidates, count);
    } else {
        const auto size = std::min(candidates.size(), static_cast<std::size_t>(std::max(count, 0)));
        pick.views->assign(candidates.begin(), candidates.begin() + static_cast<std::ptrdiff_t>(size));
    }
    return pick;
}

// ---- Time ----------------------------------------------------------------------------------------------------------

MovieHold BoardViews::HoldMovie() {
    ++*movies;
    MovieHold held;
    held.hold = std::shared_ptr<void>(movies.get(), [movies = movies](void*) { --*movies; });
    return held;
}

}  // namespace duskvale
