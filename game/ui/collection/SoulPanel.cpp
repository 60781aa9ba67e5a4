#include "game/ui/collection/SoulPanel.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "engine/particles/Particles.h"
#include "engine/scene/PartOf.h"
#include "game/data/TutorialCues.h"
#include "game/data/stores/SoulData.h"
#include "game/data/stores/UserCollectInfo.h"
#include "game/data/stores/UserMonsterData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/EM.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/net/NetEvents.h"
#include "game/net/Payload.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/TaskRecords.h"
#include "game/ui/RewardItem.h"
#include "game/ui/SoulHelp.h"
#include "game/ui/collection/Collected.h"
#include "game/ui/collection/JiyiOriginPanel.h"
#include "game/ui/collection/ShoujiRewardPanel.h"
#include "game/ui/lobby/LobbyWindow.h"

namespace duskvale {
namespace {

constexpr const char* itemName = "soulRewardItem";
constexpr std::int64_t hourMs = 3600000, mostHours = 7;

constexpr const char* rules =
    "<size=36>怪物之魂规则：</size>\n\n"
    "1、战胜怪物有概率获得怪物之魂。\n"
    "2、怪物之魂每<color=#FFFF00>1</color>小时产出并累积<color=#FFFF00>游戏材料</color>，"
    "超过<color=#FFFF00>7</color>小时后将不再累积。\n"
    "3、boss之魂比普通怪物魂要大很多。同时boss之魂会产出更多<color=#FFFF00>稀有材料</color>。\n"
    "4、一种怪物只能获得一个魂，魂越多材料产出数量越多。\n"
    "5、<color=#FFFF00>划重点：记得常回来收获！</color>";

// Unix milliseconds; 0 until the player takes something for the first time.
std::int64_t lastRewardTime = 0;
const ResetWithPlayer reset(lastRewardTime);

bool HasSouls() {
    return UserMonsterData::BossCount + UserMonsterData::NormalCount > 0;
}

// How long the souls have gathered; without any nothing does.
std::int64_t Passed() {
    if (!HasSouls()) return 0;
    return std::max(std::int64_t{0}, TimeUtil::GetNowTime() - lastRewardTime);
}

// Wisps a second: every soul adds to them, later ones less.
float Wisps(int souls, int strong, float most) {
    constexpr float first = 0.2f, later = 0.1f;
    const int early = std::min(souls, strong);
    return std::min(most, first * static_cast<float>(early) + later * static_cast<float>(souls - early));
}

std::string Count(const char* name, int souls) {
    return std::string(name) + ": <color=#ffff00>" + std::to_string(souls) + "</color>";
}

}  // namespace

void SoulPanel::UpdateSoulTime(const DateTime& time) {
    lastRewardTime = time == DateTime() ? 0 : TimeUtil::LocalTimeToUtcLong(time);
    if (auto* window = UIM::Get<SoulPanel>()) window->RefreshTime();
}

void SoulPanel::SoulRewardTaken(const NetEventData& event) {
    const auto result = PayloadOf<SoulRewardResult>(event);
    if (!result) return;
    UpdateSoulTime(result->lastTime);
    if (!result->msg.empty()) GameTips::Open(result->msg);
}

bool SoulPanel::HasReward() {
    return Passed() >= hourMs;
}

float SoulPanel::GetRewardMaxPro() {
    return static_cast<float>(std::min(Passed() / hourMs, mostHours)) / static_cast<float>(mostHours);
}

void SoulPanel::Describe(engine::Fields& fields) {
    fields("closeBtn", closeBtn)("helpBtn", helpBtn)("originBtn", originBtn)("rewardBtn", rewardBtn);
    fields("guaJiJiangLiBtn", guaJiJiangLiBtn)("text", text)("otherSoul", otherSoul)("bossSoul", bossSoul);
    fields("monsterRewardItemLayer", monsterRewardItemLayer)("bossRewardItemLayer", bossRewardItemLayer);
    fields("progress", progress)("noOthers", noOthers)("noBosses", noBosses);
    fields("soulMonster", soulMonster)("soulBoss", soulBoss)("soulEffect", soulEffect);
}

void SoulPanel::OnCreated() {
    LeaveWith(*closeBtn, *this, [] { UIM::Switch<LobbyWindow>(); });
    helpBtn->SetClick([] { UIM::Open<SoulHelp>([](SoulHelp& help) { help.SetContent(rules); }); });
    originBtn->SetClick([] { UIM::Open<JiyiOriginPanel>([](JiyiOriginPanel& list) { list.OpenOrigin(); }); });
    rewardBtn->SetClick([] { UIM::Open<ShoujiRewardPanel>([](ShoujiRewardPanel& list) { list.OpenSoulReward(); }); });
    guaJiJiangLiBtn->SetClick([] { SendEventLogic::Ask(Requests::GetSoulReward{}); });
}

void SoulPanel::OnOpen() {
    Listen<SoulProductionChanged>([this] { RefreshData(); });
    Listen<SoulsChanged>([this] { RefreshCounts(); });
    Listen<CollectRewardsChanged>([this] { RefreshRewardRed(); });
    Listen<PlayerSynced>([] { SendEventLogic::Ask(Requests::SycSoulReward{}); });
    SendEventLogic::Ask(Requests::SycSoulReward{});
    PlayMusic(SoundConfig::Bg::bg_story_c_1);
    RefreshData();
    RefreshCounts();
    RefreshTime();
    EM::Send(TutorialCues::SoulsOpened);
}

void SoulPanel::OnFrame(float) {
    if (isOpen) RefreshTime();
}

void SoulPanel::RefreshData() {
    for (const auto& item : RewardItems) RM::BackToCache(itemName, item->object());
    RewardItems.clear();
    if (!SoulData::ins) return;
    for (const auto& [kind, items] : SoulData::ins->data) {
        for (const RewardItemVo& produced : items) {
            auto* item = RM::GetPrefab<RewardItem>(itemName);
            if (!item) return;
            const bool isBoss = kind == SoulData::Boss;
            Extends::SetParentInSpriteGroup(item->object(), isBoss ? *bossRewardItemLayer : *monsterRewardItemLayer);
            item->object().SetActive(true);
            item->SetData(GameGoods::Create(produced));
            engine::PartOf<engine::Text>(item->object(), "text")
                .SetText("+" + std::to_string(produced.num) + "/每小时");
            RewardItems.push_back(item);
        }
    }
}

void SoulPanel::RefreshCounts() {
    const int bosses = UserMonsterData::BossCount, others = UserMonsterData::NormalCount;
    otherSoul->SetText(Count("普通怪物之魂", others));
    bossSoul->SetText(Count("BOSS怪物之魂", bosses));
    noOthers->SetActive(others == 0);
    noBosses->SetActive(bosses == 0);
    soulBoss->rate = Wisps(bosses, 5, 6);
    soulMonster->rate = Wisps(others, 20, 10);
    soulEffect->rate = static_cast<float>(std::min(bosses + others, 1) + std::min(bosses + others, 60) / 60);
    RefreshRewardRed();
}

void SoulPanel::RefreshTime() {
    const std::int64_t passed = Passed();
    const std::string time = passed >= mostHours * hourMs ? "7:00:00(满)" : TimeUtil::ConvertTime(passed);
    text->SetText("<color=#fff>挂机时间:</color> " + time);
    SetBar(*progress, GetRewardMaxPro());
    guaJiJiangLiBtn->SetNew(HasReward());
}

void SoulPanel::RefreshRewardRed() {
    rewardBtn->SetNew(HasNewReward(CollectionCfg::Monsters));
}

}  // namespace duskvale
