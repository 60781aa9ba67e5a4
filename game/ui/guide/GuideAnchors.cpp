/*
 * Turns the number of a guide target into something on the screen that can be pointed at and
 * tested for touches. Get takes low numbers as places on the board, then looks among the cards
 * registered by SetTarget, then in the table of controls, and last lets FindCell search by what a
 * cell shows. The result is a GuideAnchor, which answers for cards and controls alike. It is empty
 * when the target is not on show at the moment of asking.
 */
#include "game/ui/guide/GuideAnchors.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <map>

#include "engine/base/Log.h"
#include "game/board/BoardPicture.h"
#include "game/data/GuideTargets.h"
#include "game/data/ids/CardIds.h"
#include "game/framework/base/Session.h"
#include "game/framework/window/UIM.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/run/BaseMapData.h"
#include "game/ui/collection/SJRewardCell.h"
#include "game/ui/decks/EditCardGroup.h"
#include "game/ui/tasks/DayPanel.h"

namespace duskvale {
namespace {

// The highest number that means a cell of the board. Get treats greater numbers as names.
constexpr int cells = BaseMapData::RowCount * BaseMapData::ColCount;

// Where the controls are found: the key of their window, and the object's name in its template, or a path that begins
// with a name.
struct Control {
    int id;
    const char* window;
    const char* name;
};
// The first row with a matching number wins. Window keys and object names must agree with the
// templates: nothing checks them when the program is built, and a wrong one shows only as an empty
// anchor and a line in the log.
constexpr Control controls[] = {
    {GuideTargetId::STEP, "game", "stepBtn"},
    {GuideTargetId::HC, "game", "hcBoxBtn"},
    {GuideTargetId::HP, "game", "hpBar"},
    {GuideTargetId::EndlessStar, "game", "stepStarts"},
    {GuideTargetId::EndlessBox, "game", "lootBody"},
    {GuideTargetId::EndlessRewardClose, "game", "jieSuanBtn"},
    {GuideTargetId::EndlessBuffItems, "endlessBuffPanel", "itemListBox"},
    {GuideTargetId::EndlessBuffNextBtn, "endlessBuffPanel", "refreshButton"},
    {GuideTargetId::QianghuaShuxingPanelCloseBtn, "QianghuaShuxingPanel", "closeBtn"},
    {GuideTargetId::EndlessSelectRewardList, "EndlessSelectWindow", "itemsLayer"},
    {GuideTargetId::EndlessSelectRankBtn, "EndlessSelectWindow", "RankBtn"},
    {GuideTargetId::EndlessSelectStars, "EndlessSelectWindow", "starsLayer"},
    {GuideTargetId::EndlessSelectCeng, "EndlessSelectWindow", "cellName"},
    {GuideTargetId::EndlessSelectTiaozhan, "EndlessSelectWindow", "ok"},
    {GuideTargetId::EndlessShilian, "game", "taskButton"},
    {GuideTargetId::LobbyWindowUpgradeBtn, "lobby", "upgradeBtn"},
    {GuideTargetId::LobbyWindowWJMS, "lobby", "endlessBtn"},
    {GuideTargetId::MainUIPartBtn, "lobby", "jyspBtn"},
    {GuideTargetId::MainUISoulBtn, "lobby", "gwzhBtn"},
    {GuideTargetId::LobbyWindowTaskBtn, "lobby", "taskBtn"},
    {GuideTargetId::LobbyWindowLevelBtn, "lobby", "newGameBtn"},
    {GuideTargetId::LobbyWindowChouKaBtn, "lobby", "choukaBtn"},
    {GuideTargetId::DayMainPanelOk, "DayMainPanel", "chakanBtn"},
    {GuideTargetId::DayMainPanel, "DayPanel", "window"},
    {GuideTargetId::SelectChapgerLevel, "ChapterSelectWindow", "levelSelect"},
    {GuideTargetId::SelectChapgerNandu, "ChapterSelectWindow", "nandu"},
    {GuideTargetId::SelectChapgerHunhuo, "ChapterSelectWindow", "hunHuoGroup"},
    {GuideTargetId::SelectChapgerEnter, "ChapterSelectWindow", "enter"},
    {GuideTargetId::SelectChapgerWindow, "ChapterSelectWindow", "selectChapterGroup"},
    {GuideTargetId::SelectChapgerBOSS, "ChapterSelectWindow", "bossCover"},
    {GuideTargetId::SelectChapgerBack, "ChapterSelectWindow", "back"},
    {GuideTargetId::SelectChapgerBossReward, "ChapterSelectWindow", "boss1/rewardObj"},
    {GuideTargetId::Role1Fuwen1Btn, "roleSelect", "view3/content/runes/rune1"},
    {GuideTargetId::RoleSelectStartBtn, "roleSelect", "startBtn"},
    {GuideTargetId::RoleSelectUpgradeBtn, "roleSelect", "view3/content/level/upgrade"},
    {GuideTargetId::RoleSelectViewGroupBtn, "roleSelect", "cardGroup"},
    {GuideTargetId::FuwenPanel_Rune, "FuwenPanel", "fuWenCell"},
    {GuideTargetId::RoleUpgrade_shuxing, "UpgradeRolePanel", "proprety"},
    {GuideTargetId::RoleUpgrade_jingyan, "UpgradeRolePanel", "pro"},
    {GuideTargetId::RoleUpgrade_wuping, "UpgradeRolePanel", "costItem"},
    {GuideTargetId::RoleUpgrade_shengjianniu, "UpgradeRolePanel", "upgradeBtn"},
    {GuideTargetId::CardGroupAddGroup, "CardGroupWindow", "group1"},
    {GuideTargetId::CardGroupCardList, "CardGroupEditWindow", "cardScroll"},
    {GuideTargetId::CardGroupFilter, "CardGroupEditWindow", "cardFilter"},
    {GuideTargetId::CardGroupIn, "CardGroupEditWindow", "strip"},
    {GuideTargetId::CardGroupClose, "CardGroupEditWindow", "back"},
    {GuideTargetId::UpgradeStoreConfirm_Card, "UpgradeConfirm", "cardBox"},
    {GuideTargetId::UpgradeStoreConfirm_Now, "UpgradeConfirm", "level1"},
    {GuideTargetId::UpgradeStoreConfirm_Next, "UpgradeConfirm", "levels"},
    {GuideTargetId::UpgradeStoreConfirm_Cost, "UpgradeConfirm", "cailiaoBox"},
    {GuideTargetId::UpgradeStoreConfirm_RemarkList, "UpgradeConfirm", "describe"},
    {GuideTargetId::UpgradeStoreConfirm_PushToGroup, "UpgradeConfirm", "groupBtn"},
    {GuideTargetId::UpgradeStoreConfirm_Qianghua, "UpgradeConfirm", "btn"},
    {GuideTargetId::UpgradeStoreConfirm_Close, "UpgradeConfirm", "closeButton"},
    {GuideTargetId::UnlockCardList, "UnlockCardPanel", "window"},
    {GuideTargetId::UnlockCardCloseBtn, "UnlockCardPanel", "textTips"},
    {GuideTargetId::ChouKaOneBtn, "ChouKaPanel", "oneBtn"},
    {GuideTargetId::ChouKaRole, "ChouKaPanel", "role"},
    {GuideTargetId::ChouKaBook, "ChouKaPanel", "book"},
    {GuideTargetId::ShoujiPanelOriginBtn, "SJPanel", "originBtn"},
    {GuideTargetId::ShoujiPanelRewardBtn, "SJPanel", "rewardBtn"},
    {GuideTargetId::SoulPanelHelpBtn, "SoulPanel", "helpBtn"},
    {GuideTargetId::SoulPanelOriginBtn, "SoulPanel", "originBtn"},
    {GuideTargetId::SoulPanelRewardBtn, "SoulPanel", "rewardBtn"},
    {GuideTargetId::PvpSelectRoleBtn, "PvpWindow", "btnRoleSelect"},
    {GuideTargetId::PvpSelectCardGroup, "PvpWindow", "btnCardGroup"},
    {GuideTargetId::PvpStartBtn, "PvpWindow", "btnMatch"},
    {GuideTargetId::PvpGuideGameWindow, "PvpGuideWindow", "window"},
    {GuideTargetId::PvpGuideGameSelfRole, "PvpGuideWindow", "selfRole"},
    {GuideTargetId::PvpGuideGameOtherRole, "PvpGuideWindow", "otherRole"},
    {GuideTargetId::PvpGuideGameOtherInfo, "PvpGuideWindow", "otherRoleInfo"},
    {GuideTargetId::PvpGuideGameTime, "PvpGuideWindow", "timePanel"},
    {GuideTargetId::CardDescribeWindowValueBg, "CardDescribeWindow", "valueBgUI"},
    {GuideTargetId::CardDescribeWindowText, "CardDescribeWindow", "nameText"},
    {GuideTargetId::CardDescribeWindowSkill, "CardDescribeWindow", "skillRemark"},
    {GuideTargetId::CardDescribeWindowClose, "CardDescribeWindow", "mask"},
    {GuideTargetId::CardDescribeWindowBufferList, "CardDescribeWindow", "tagList"},
};

using Cards = std::map<int, std::weak_ptr<SceneBaseCard>>;
// Held weakly, so that being a target does not keep a card alive after the board has dropped it.
PerPlayer<Cards> cards;

std::shared_ptr<SceneBaseCard> Shown(const ViewPtr& view) {
    // An empty pointer and a view of another type both come out of the cast as null, so callers
    // may pass on whatever they got.
    auto card = std::dynamic_pointer_cast<SceneBaseCard>(view);
    return card && card->object() && card->isShow ? card : nullptr;
}

ViewPtr OnBoard(int id) {
    // Outside a run the board is not asked at all.
    if (!BaseMapData::isGaming) return nullptr;
    if (id == 0) return Board().GetRoleCardView(RoleCard::Me);
    // Cells count from 1, rows and columns from 0. With four columns, cell 7 is row 6 / 4 = 1 and
    // column 6 % 4 = 2.
    return Board().GetCardView(Cell{(id - 1) / BaseMapData::ColCount, (id - 1) % BaseMapData::ColCount});
}

engine::Object* Find(const Control& control) {
    // A window that is not shown counts as missing, even if it could still be fetched.
    Window* window = UIM::IsShow(control.window) ? UIM::GetWindow(control.window) : nullptr;
    if (!window) return nullptr;
    const std::string_view path = control.name;
    // In "boss1/rewardObj" the slash is at 5: boss1 is searched for throughout the window, and
    // rewardObj is then followed as a path from there. Without a slash, end is npos, the first
    // part is the whole name, and the object found is already the answer.
    const std::size_t end = path.find('/');
    engine::Object* found = window->object().FindDeep(path.substr(0, end), false);
    return found && end != path.npos ? found->FindPath(path.substr(end + 1)) : found;
}

// The order of the list decides between several matches. The pointers are followed without a test,
// so none may be null. Cell is the template's parameter here, not the cell of the board.
template <class Cell>
engine::Object* FirstOf(const std::vector<Cell*>& cells, const std::function<bool(const Cell&)>& isWanted) {
    const auto found = std::find_if(cells.begin(), cells.end(), [&](const Cell* cell) { return isWanted(*cell); });
    return found == cells.end() ? nullptr : &(*found)->object();
}

// Cells that are wanted for what they show.
engine::Object* FindCell(int id) {
    if (const auto* days = UIM::Get<DayPanel>(); days && days->isOpen && id == GuideTargetId::Day7Btn1) {
        auto cells = days->object().GetAllBelow<SJRewardCell>(false);
        // Turned round so that, of several claimable days, the last in the panel's order is
        // pointed at.
        std::reverse(cells.begin(), cells.end());
        return FirstOf<SJRewardCell>(cells, [](const SJRewardCell& day) { return day.IsClaimable(); });
    }
    if (const auto* editor = UIM::Get<EditCardGroup>(); editor && editor->isOpen) {
        const auto cards = editor->object().GetAllBelow<UpgradeItem>(false);
        if (id == GuideTargetId::CardGroupCardDuanJian)
            return FirstOf<UpgradeItem>(
                cards, [](const UpgradeItem& item) { return item.card()->cardData->Id() == CardIds::DuanJian; });
        // It need not be a certain card: the first one that can be upgraded will do.
        if (id == GuideTargetId::CardGroupRedPoint)
            return FirstOf<UpgradeItem>(cards, [](const UpgradeItem& item) { return item.CanUpgrade(); });
    }
    return nullptr;
}

}  // namespace

engine::Object* GuideAnchor::object() const {
    // The card goes first in all these methods. Get fills one of the two at most, so they cannot
    // disagree.
    return card ? card->object() : control.Get();
}

engine::Vec2 GuideAnchor::Place() const {
    if (card) return card->WorldPos();
    // The centre of the rectangle is used because a control's own origin need not lie in its
    // middle. An empty anchor gives a default vector, so test the anchor before using its place.
    return control ? control->ToWorld(control->rect().Center()) : engine::Vec2();
}

float GuideAnchor::HalfHeight() const {
    if (card || !control) return 0;
    const engine::Rect rect = control->rect();
    // Both corners are taken to the canvas first, so scaling counts: a control 100 high shown at
    // half size gives 25. The absolute value covers a control that is flipped. Cards and empty
    // anchors give 0.
    return std::abs(control->ToWorld(rect.Max()).y - control->ToWorld(rect.Min()).y) / 2;
}

bool GuideAnchor::Contains(engine::Vec2 place) const {
    if (!card) return control && control->ContainsWorld(place);
    // A card is tested against a fixed box of 150 by 200 around its position, edges included. A
    // touch 70 to the side and 90 up is inside; one 80 to the side is not. Controls use their own
    // area instead.
    constexpr float halfWidth = 75, halfHeight = 100;
    const engine::Vec2 way = place - card->WorldPos();
    return std::abs(way.x) <= halfWidth && std::abs(way.y) <= halfHeight;
}

GuideAnchor GuideAnchors::Get(int id) {
    GuideAnchor anchor;
    if (id <= cells) {
        anchor.card = Shown(OnBoard(id));
    } else if (const auto named = cards->find(id); named != cards->end()) {
        // A registered number goes no further. When its card is gone or hidden the anchor stays
        // empty, and the table is not tried.
        anchor.card = Shown(named->second.lock());
    } else {
        const auto* control =
            std::find_if(std::begin(controls), std::end(controls), [id](const Control& each) { return each.id == id; });
        // FindCell is asked only for numbers without a row in the table.
        engine::Object* found = control == std::end(controls) ? FindCell(id) : Find(*control);
        // An open window can hold controls that are switched off; those are not worth pointing at.
        if (found && found->activeInScene()) anchor.control = *found;
    }
    // Finding nothing is an ordinary outcome, so it is logged as information and the caller gets
    // an empty anchor.
    if (!anchor) engine::Log::Info("guideTarget" + std::to_string(id) + "=null");
    return anchor;
}

// A later call for the same number replaces the earlier card. Null, or a view that is no
// SceneBaseCard, leaves an entry that gives no anchor. Numbers up to cells have no effect here,
// because Get takes them for the board first.
void GuideAnchors::SetTarget(int id, const ViewPtr& view) {
    (*cards)[id] = std::dynamic_pointer_cast<SceneBaseCard>(view);
}

}  // namespace duskvale
