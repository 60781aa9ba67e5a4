#include "game/ui/rank/RankPanel.h"

#include "engine/assets/Fields.h"
#include "engine/ui/ScrollView.h"
#include "game/data/stores/UserInfoData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/time/FM.h"
#include "game/framework/widget/Scroll.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/framework/window/UIWait.h"
#include "game/net/NetEvents.h"
#include "game/ui/GoodsImage.h"
#include "game/ui/SoulHelp.h"

namespace duskvale {
namespace {

constexpr int pageSize = 10;
constexpr std::size_t endlessTab = 3, matchTab = 4;

constexpr const char* endlessHelp =
    "<color=#FFFF00>无尽试炼</color>是根据无尽模式最高步数计算评分。\n排名越高奖励越高。\n"
    "<color=#FFFF00>无尽试炼</color>排行榜奖励：\n"
    "1-3名：幻石*700，随机彩色符文*5，随机卡牌碎片*50\n"
    "4-10名：幻石*500，随机彩色符文*3，随机卡牌碎片*30\n"
    "11-50名：幻石*300，随机彩色符文*1，随机卡牌碎片*15\n"
    "以上排行榜奖励将会在每周一00：00通过邮件发放（如遇其他因素则奖励发放时间顺延）";
constexpr const char* matchHelp =
    "<color=#FFFF00>世界排名</color>是根据玩家在帐内对弈中的段位、星级、胜率等综合数据计算排名";
constexpr const char* generalHelp =
    "<color=#FFFF00>综合实力</color>是根据成就数量、记忆碎片数量、卡牌强化、怪物之魂综合计算而得。\n"
    "每日可以领取综合实力的奖励。\n"
    "<color=#FFFF00>无尽试炼</color>是根据无尽模式所有关卡的最高步数计算评分。\n"
    "每日可领取排名奖励，排名越高奖励越高。\n"
    "<color=#FFFF00>卡牌评分</color>是根据所有的卡牌实力计算评分\n"
    "<color=#FFFF00>综合实力、卡牌评分</color>分数不清零\n"
    "<color=#FFFF00>无尽试炼</color>每周分数清零\n";

}  // namespace

// ---- A place -------------------------------------------------------------------------------------------------------

void RankUserCell::Describe(engine::Fields& fields) {
    fields("dataBox", dataBox)("loadBox", loadBox)("loadIcon", loadIcon)("pvpInfoBox", pvpInfoBox)("wu", wu);
    fields("computer", computer)("bg", bg)("topIcon", topIcon)("head", head)("headBorder", headBorder);
    fields("pvpTierImage", pvpTierImage)("rankText", rankText)("nameText", nameText)("pingFen", pingFen);
    fields("pvpStarText", pvpStarText);
}

void RankUserCell::RefreshData(const ScrollData& data, int index) {
    IScrollCell::RefreshData(data, index);
    const auto* entry = data.As<const RankVo>();
    dataBox->SetActive(entry != nullptr);
    loadBox->SetActive(entry == nullptr);
    const RankPanel* panel = UIM::Get<RankPanel>();
    if (entry && panel) Show(*entry, panel->type(), panel->unit());
}

void RankUserCell::Show(const RankVo& entry, GameRankType type, const std::string& unit) {
    constexpr int medals = 3, mostShown = 9999;
    const bool hasPlace = entry.ranking >= 0, hasMedal = hasPlace && entry.ranking < medals;
    const std::string place = std::to_string(entry.ranking + 1);
    bg->sprite = RM::GetSprite("paihangbang_bg_no" + (hasMedal ? place : "4"));
    topIcon->object().SetActive(hasMedal);
    if (hasMedal) topIcon->sprite = RM::GetSprite("paihangbang_icon_no" + place);
    head->object().SetActive(ShowGoods(*head, entry.avatar));
    headBorder->object().SetActive(ShowGoods(*headBorder, entry.border));
    nameText->SetText(UserInfoData::GetName(entry.nickName));
    computer->SetActive(entry.userId < 0);
    wu->SetActive(!hasPlace);
    rankText->object().SetActive(hasPlace && !hasMedal);
    rankText->SetText(entry.ranking > mostShown ? std::to_string(mostShown) + "+" : place);

    const bool hasScore = entry.score != -1, isMatch = type == GameRankType::Pvp && hasScore;
    pvpInfoBox->SetActive(isMatch);
    pingFen->object().SetActive(!isMatch);
    pingFen->SetText(unit + (hasScore ? std::to_string(entry.score) : "无数据"));
    if (!isMatch) return;
    const auto [tier, star] = RankManager::GetPvpTierAndStar(entry.score);
    pvpTierImage->sprite = RM::GetSprite("pvp_star_lv" + std::to_string(tier));
    pvpStarText->SetText(std::to_string(star));
}

void RankUserCell::OnFrame(float) {
    constexpr float degrees = 5;
    if (loadBox->activeSelf()) loadIcon->SetRotation(loadIcon->rotation() + degrees);
}

// ---- The window ----------------------------------------------------------------------------------------------------

void RankPanel::Describe(engine::Fields& fields) {
    for (std::size_t i = 0; i < toggles.size(); ++i) fields(("tab" + std::to_string(i)).c_str(), toggles[i]);
    fields("closeBtn", closeBtn)("helpBtn", helpBtn)("titleText", titleText)("scroll", scroll)("self", self)("nobody",
                                                                                                             nobody);
}

void RankPanel::OnCreated() {
    CloseWith(*closeBtn, *this);
    helpBtn->SetClick([this] { OpenHelp(); });
    scroll->OnDataChange = {this, [this](const ScrollData& data) { OnDataChange(data); }};
    for (std::size_t i = 0; i < endlessTab; ++i) {
        toggles[i]->onChange = [this, i](bool isOn) {
            if (isOn) SetIndex(i);
        };
    }
}

void RankPanel::OnOpen() {
    Listen<PlayerSynced>([this] {
        if (isUnanswered) Ask(nextStart);
    });
}

void RankPanel::OnClosed() {
    ++question;
    scroll->ClearData();
}

void RankPanel::SetType(GameRankType type, int ofChapter, int floor) {
    gameRankType = type;
    chapter = ofChapter;
    const std::size_t chosen = type == GameRankType::Pvp ? matchTab : type == GameRankType::Endless ? endlessTab : 0;
    for (std::size_t i = 0; i < toggles.size(); ++i) {
        const bool isGeneral = i < endlessTab;
        toggles[i]->object().SetActive(type == GameRankType::Default ? isGeneral : i == chosen);
        toggles[i]->Set(i == chosen, false);
    }
    danwei = type == GameRankType::Pvp ? "" : type == GameRankType::Endless ? "步数: " : "评分: ";
    titleText->SetText(type == GameRankType::Endless ? "无尽试炼第 " + std::to_string(floor) + " 层" : "排行榜");
    SetIndex(chosen);
}

void RankPanel::SetIndex(std::size_t index) {
    const std::array boards = {static_cast<int>(RankType::Strength), static_cast<int>(RankType::Endless),
                               static_cast<int>(RankType::Cards), chapter, static_cast<int>(RankType::Match)};
    constexpr int seconds = 10;
    scroll->ClearData();
    nobody->SetActive(false);
    scroll->object().Get<engine::ScrollView>()->JumpToStart();
    serverType = boards[index];
    UIWait::Open(seconds, "");
    Ask(0);
}

void RankPanel::Ask(int start) {
    nextRequestMark = nullptr;
    nextStart = start;
    isUnanswered = true;
    const auto receive = [asked = ++question, start, me = engine::Ref(*this)](const std::vector<RankVo>* list,
                                                                              const RankVo& own) {
        if (!me || !me->isOpen || asked != me->question) return;
        if (start == 0) UIWait::Close();
        me->self->Show(own, me->gameRankType, me->danwei);
        me->scroll->RemoveData([](const ScrollData& data) { return !data; });
        me->scroll->ForceRefresh();
        if (!list) return GameTips::Open("数据请求失败，请重试");
        me->isUnanswered = false;
        me->Receive(*list, start);
    };
    RankManager::GetRankData(serverType, receive, start, start + pageSize - 1, gameRankType);
}

void RankPanel::Receive(const std::vector<RankVo>& list, int start) {
    if (start == 0) nobody->SetActive(list.empty());
    std::vector<ScrollData> entries;
    for (const RankVo& entry : list) entries.push_back(ScrollData::Of(entry));
    const int key = RankManager::KeyOf(serverType, gameRankType);
    if (!entries.empty() && !RankManager::CheckEnd(key, start + pageSize - 1)) {
        nextRequestMark = entries.back();
        nextStart = start + pageSize;
        entries.emplace_back();
    }
    scroll->AddDataList(entries);
}

void RankPanel::OnDataChange(const ScrollData& data) {
    // The list is just being drawn.
    if (data && data == nextRequestMark) FM::Nextframe({this, [this] { Ask(nextStart); }});
}

void RankPanel::OpenHelp() {
    const char* text = gameRankType == GameRankType::Endless ? endlessHelp
                       : gameRankType == GameRankType::Pvp   ? matchHelp
                                                             : generalHelp;
    UIM::Open<SoulHelp>([text](SoulHelp& help) { help.SetContent(text); });
}

}  // namespace duskvale
