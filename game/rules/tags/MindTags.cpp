#include "game/rules/tags/MindTags.h"

#include <algorithm>
#include <cmath>

#include "game/data/ids/AchieveIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/run/AutoModeHandler.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/RunLog.h"
#include "game/rules/tags/TagIds.h"
#include "game/rules/tags/TagTexts.h"

namespace duskvale {

void CrazyTag::Init(const std::vector<int>& initParam) {
    if (BaseMapData::InMatch()) pvpHurtVal = initParam.empty() ? 30 : initParam[0];
}

CountDown CrazyTag::OnAdd() {
    // No move lies between this step and the first one that is forced.
    if (OwnerRole()) Run().Seal(BaseMapData::Undo::Madness);
    Show().ShowMadness(Madness::Stroke);
    Show().PlaySound("stroke1");
    const auto self = std::static_pointer_cast<CrazyTag>(shared_from_this());
    // Before its picture, which the server does not see: whoever asks for the tag must hear the same there.
    if (BaseMapData::InMatch()) Strike();
    // The player has no move left in between.
    return Show().Wait(1.5f).End([self, hold = Board().HoldMovie()] { self->TakeHold(); });
}

void CrazyTag::TakeHold() {
    // The role may have been healed, or replaced by a rollback, while madness was coming over it.
    const CardPtr owner = Owner();
    if (!owner || owner->GetTag(TagId()).get() != this || !owner->IsRole()) return;
    AutoModeHandler::AddHandler(&CrazyAutoMode::Instance);
    RunLog("设置自动模式");
}

void CrazyTag::Strike() {
    if (const ViewPtr view = OwnerView()) {
        Show().PlaySound("mace");
        Show().PlaySound("explosive5");
        Show().PlayParticle("particleDarkSpark", view);
    }
    ChangeCard(Owner(), -PercentOfBase(pvpHurtVal), ChangeType::Soul);
    RemoveSelf();
}

CountDown CrazyTag::TurnAdd(int val) {
    BaseTag::TurnAdd(val);
    if (turnCount > 0) return {};
    if (GameData::ResetCrazyBeHit() == 0) Finds::Now().Achievement(AchieveIds::CalmThroughMadness);
    CleanUp();
    return {};
}

CountDown CrazyTag::OnDie(const ValChangeInfo& /*source*/) {
    CleanUp();
    return {};
}

void CrazyTag::Purify(bool /*all*/) {
    PurifyWithEffect();
    CleanUp();
}

void CrazyTag::LoadSuc() {
    if (OwnerRole() && !BaseMapData::InMatch()) AutoModeHandler::AddHandler(&CrazyAutoMode::Instance);
}

void CrazyTag::CleanUp() const {
    Show().ShowMadness(Madness::None);
    if (OwnerRole()) AutoModeHandler::RemoveHandler(&CrazyAutoMode::Instance);
}

ColorTexts CrazyTag::GetRemark_ZH_CN() const {
    if (BaseMapData::InMatch())
        return {"(受到生命上限", {std::to_string(pvpHurtVal) + "%", RemarkTextColor::Nerf}, "的伤害)"};
    return {"失去控制", {turnCount, RemarkTextColor::Nerf}, "回合"};
}

float CorrodeTag::RateOfLevel(int level) {
    return 2 * std::atan(static_cast<float>(level) / 5) / 3.1415927f;
}

bool CorrodeTag::CheckCrazy() {
    const CardPtr owner = Owner();
    if (!owner || !owner->HasTag(TagIds::QinShi) || owner->HasTag(TagIds::DianKuang)) return false;
    const double draw = Run().Random.NextDouble();
    if (draw >= GetRateVal()) return false;
    owner->AddTag(TagIds::DianKuang, crazyTurn, true);
    ReduceLevel(std::max(1, level / 2));
    return true;
}

CountDown CorrodeTag::OnAdd() {
    CheckCrazy();
    ++level;
    return {};
}

CountDown CorrodeTag::Append(int /*tagTurnCount*/, const std::vector<int>& /*initParam*/) {
    if (!CheckCrazy()) ++level;
    return {};
}

void CorrodeTag::Purify(bool /*all*/) {
    PurifyWithEffect();
    level = 0;
}

void CorrodeTag::ReduceLevel(int n) {
    level -= n;
    if (level > 0) return;
    level = 0;
    RemoveSelf();
}

ColorTexts CorrodeTag::GetRemark_ZH_CN() const {
    const float rate = GetRateVal();
    ColorTexts text = {"下一次侵蚀有"};
    if (rate > 0) text.push_back({std::to_string(static_cast<int>(rate * 100)) + "%", RemarkTextColor::Nerf});
    return text += {"几率使玩家",
                    {"癫狂", RemarkTextColor::Special},
                    BaseMapData::InMatch() ? "(受到生命上限" + std::to_string(pvpHurtRateVal) + "%的伤害)"
                                           : "(不受控制移动" + std::to_string(crazyTurn) + "回合)"};
}

CountDown XuanYunTag::Append(int tagTurnCount, const std::vector<int>& /*initParam*/) {
    turnCount = tagTurnCount;
    return {};
}

ColorTexts XuanYunTag::GetRemark_ZH_CN() const {
    return {"无法行动，持续：", TextOrX(turnCount, RemarkTextColor::Buff)};
}

}  // namespace duskvale
