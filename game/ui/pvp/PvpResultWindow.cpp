#include "game/ui/pvp/PvpResultWindow.h"

#include <algorithm>
#include <string>
#include <utility>

#include "engine/assets/Fields.h"
#include "game/board/describe/CardDescribeWindow.h"
#include "game/board/effects/CardEffectParticles.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/Confirm.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/net/pvp/PvpEvents.h"
#include "game/net/pvp/PvpManagement.h"
#include "game/rules/border/PvpLink.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/modes/PvpMapData.h"
#include "game/ui/pvp/PvpViews.h"
#include "game/ui/rank/RankManager.h"
#include "game/ui/run/GameWindow.h"
#include "game/ui/run/Modes.h"

namespace duskvale {
namespace {

using engine::Ease;

constexpr engine::Color better{0.45f, 0.95f, 0.4f, 1}, worse{1, 0.36f, 0.32f, 1};

void ShowChange(engine::Text& text, int change) {
    text.object().SetActive(change != 0);
    text.SetText((change > 0 ? "+" : "") + std::to_string(change));
    text.color = change > 0 ? better : worse;
}

// How far the player is on his way to the next reward for playing.
float PartOf(const UserPvpInfo& standing) {
    return static_cast<float>(standing.exp % standing.upgradeExp) / static_cast<float>(standing.upgradeExp);
}

std::string WhoWasHealthier(bool isWon) {
    // The board of somebody who was away stands as he left it.
    if (PvpMapData::Instance()->HasRoundsLeft()) return "回合用尽，生命较多的一方获胜";
    const RoleCard& me = *RoleCard::Me;
    const auto isOther = [](const RolePtr& role) { return role != RoleCard::Me; };
    const RoleCard& other = **std::ranges::find_if(Run().roleInfoList, isOther);
    const bool isEven = me.nowHp == other.nowHp;
    if (isEven && me.armor == other.armor) return "回合用尽，生命和护甲都相同，先手获胜";
    const int mine = isEven ? me.armor : me.nowHp, his = isEven ? other.armor : other.nowHp;
    return "回合用尽，你的" + std::string(isEven ? "护甲" : "生命") + (isWon ? "较多：" : "较少：") +
           std::to_string(mine) + "比" + std::to_string(his);
}

std::string WhyOver(bool isWon) {
    const std::string loser = isWon ? "对手" : "你";
    switch (PvpManagement::LastEnd()) {
        case MatchEnd::Fall:
            return isWon || RoleCard::Me->IsOutOfHp() ? loser + "的生命归零" : "你离开太久，生命归零";
        case MatchEnd::LastRound:
            return WhoWasHealthier(isWon);
        case MatchEnd::GivenUp:
            return loser + "认输了";
        default:
            return "";
    }
}

bool IsMatchOpen() {
    return BaseMapData::InMatch() && UIM::IsShow<GameWindow>() && !PvpLink::Now().IsPlayback();
}

}  // namespace

void PvpResultWindow::Init() {
    EM::Add<PvpMatchLost>({}, [] {
        if (!IsMatchOpen() || Run().IsOver()) return;
        UIM::Close<Confirm>();
        UIM::Close<CardDescribeWindow>();
        Mode::Of(GameMode::PvP).leave();
        GameTips::Open("服务器中断，本场不计胜负");
    });
    EM::Add<PvpMatchOver>({}, [](const PvpMatchOver& over) {
        RankManager::SetRankOld(static_cast<int>(RankType::Match));
        UIM::Close<Confirm>();
        UIM::Close<CardDescribeWindow>();
        // With a result the run ends first.
        if (!over.result && IsMatchOpen()) Mode::Of(GameMode::PvP).leave();
        // It ended while his game was closed.
        if (std::exchange(PvpManagement::hasMatch, false) && over.result && !IsMatchOpen())
            GameTips::Open(std::string("上一场对战的结果：") + (over.result->win ? "胜利" : "失败"));
    });
}

void PvpResultWindow::Show(bool isWon) {
    UIM::Open<PvpResultWindow>([isWon](PvpResultWindow& window) { window.SetData(isWon); });
}

void PvpResultWindow::Describe(engine::Fields& fields) {
    fields("winEffectBox", winEffectBox)("loseEffectBox", loseEffectBox)("resultWin", resultWin);
    fields("resultLose", resultLose)("panelEffectBox", panelEffectBox)("StreakBox", StreakBox)("expBox", expBox);
    fields("expSlider", expSlider)("levelStarUpdateText", levelStarUpdateText)("StreakText", StreakText);
    fields("expUpdateText", expUpdateText)("tier", tier)("reason", reason);
}

void PvpResultWindow::OnCreated() {
    Extends::AddClick(
        mask->object(), [this] { Leave(); }, false)
        .leadsBack = true;
}

void PvpResultWindow::Leave() {
    UIM::Close(*this);
    Mode::Of(GameMode::PvP).leave();
}

void PvpResultWindow::SetData(bool isWon) {
    const UserPvpInfo& now = *PvpManagement::CurrData();
    const UserPvpInfo* before = PvpManagement::PrevData();
    tier->Refresh();
    PvpInfoTextBox::RefreshAll(object());
    reason->SetText(WhyOver(isWon));
    ShowStars(now, before);
    ShowStreak(now);
    ShowExp(now, before);
    ShowEffect(isWon);
    if (before && before->tier < now.tier) {
        CardEffectParticles::Play("particleTierLevelUp" + std::to_string(now.tier), panelEffectBox->worldPosition(),
                                  CardEffectParticles::usualSeconds, 220);
        PlaySound(SoundConfig::Effect::flash_x3);
        PlaySound(SoundConfig::Effect::light_x2);
    }
    PlaySound(isWon ? SoundConfig::Effect::pvpWin : SoundConfig::Effect::lose);
}

void PvpResultWindow::ShowStars(const UserPvpInfo& now, const UserPvpInfo* before) {
    const bool isSameTier = before && before->tier == now.tier;
    ShowChange(*levelStarUpdateText, isSameTier ? now.star - before->star : 0);
}

void PvpResultWindow::ShowStreak(const UserPvpInfo& now) {
    StreakBox->SetActive(now.winStreak > 1);
    if (now.winStreak <= 1) return;
    StreakText->SetText(std::to_string(now.winStreak) + " 连胜");
    CardEffectParticles::Play("particleStarBurst", StreakText->object().worldPosition(),
                              CardEffectParticles::usualSeconds, 220);
    PlaySound(SoundConfig::Effect::star3);
    PlaySound(SoundConfig::Effect::cheer);
}

void PvpResultWindow::ShowExp(const UserPvpInfo& now, const UserPvpInfo* before) {
    constexpr float seconds = 2;
    expBox->SetActive(now.upgradeExp > 0);
    if (now.upgradeExp <= 0) return;
    const int change = before ? now.exp - before->exp : 0;
    ShowChange(*expUpdateText, change);
    const float to = PartOf(now);
    if (change == 0 || before->upgradeExp <= 0) return SetBar(*expSlider, to);
    // What has gone once around begins anew.
    const float known = PartOf(*before), from = change > 0 && known > to ? 0 : known;
    SetBar(*expSlider, from);
    Tweens()
        .Run(*expSlider, seconds, [this, from, to](float t) { SetBar(*expSlider, from + (to - from) * t); })
        .SetEase(Ease::OutCirc);
    PlaySound(SoundConfig::Effect::flash_x2);
}

void PvpResultWindow::ShowEffect(bool isWon) {
    constexpr float growth = 0.35f;
    winEffectBox->SetActive(isWon);
    loseEffectBox->SetActive(!isWon);
    resultWin->SetActive(isWon);
    resultLose->SetActive(!isWon);
    if (!isWon) return;
    resultWin->SetScale(0.0f);
    PlaySound(SoundConfig::Effect::fireBall1);
    Tweens().Scale(*resultWin, 1, growth).SetEase(Ease::OutBack).OnEnd([this] {
        CardEffectParticles::Play("particleBlastWarn", resultWin->worldPosition(), CardEffectParticles::usualSeconds,
                                  219);
        PlaySound(SoundConfig::Effect::explosive3);
    });
}

}  // namespace duskvale
