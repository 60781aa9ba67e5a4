#include "game/rules/monsters/BaseMonster.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/Log.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/config/TagVo.h"
#include "game/data/goods/GameGoodsJsonConverter.h"
#include "game/protocol/records/RewardItemVo.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/RandomTools.h"

namespace duskvale {
namespace {

// What a kind of monster is immune to.
enum InvalidAttack { None = 0, Weapons = 1, Magic = 2, Distance = 3, Everything = 4 };

}  // namespace

int BaseMonster::SubType() const {
    return _cfg->monsterGroup ? _cfg->monsterGroup->id : 0;
}

std::string BaseMonster::GetMonsterBorder(duskvale::MonsterType bossType) {
    switch (bossType) {
        case duskvale::MonsterType::Boss:
            return "cardbg_boss";
        case duskvale::MonsterType::Master:
            return "cardbg_jingying";
        default:
            return "cardbg_monster";
    }
}

BorderEffectType BaseMonster::GetBorderEffectType() const {
    const bool isMaster = MonsterType == duskvale::MonsterType::Master;
    return _cfg->borderEffect == BorderEffectType::None && isMaster ? BorderEffectType::Elite : _cfg->borderEffect;
}

// ---- Set-up -------------------------------------------------------------------------------------------------------

void BaseMonster::Init(const std::vector<int>& param) {
    if (BaseMapData::Instance) dataId = Run().NextId();
    lv = std::max(lv, 1);
    if (TagEnable()) {
        tags.Clear();
        InitTags(param);
    }
    if (ValEnable()) {
        InitVal(param);
        if (BaseMapData::Instance) Run().Strengthen(*this);
    }
}

void BaseMonster::InitTags(const std::vector<int>& /*param*/) {
    const std::vector<InitTagVo>* initial = _cfg->GetInitTag(lv);
    if (!initial) return;
    for (const InitTagVo& tag : *initial) AddTag(tag.tagId, tag.tagTurn, tag.addNow, tag.InitParam());
}

void BaseMonster::InitVal(const std::vector<int>& /*param*/) {
    val = _cfg->GetInitVal(lv);
}

void BaseMonster::InitEndlessVal(const std::vector<int>& /*initParams*/) {
    const BaseMapData& map = Run();
    const int grow = map.EndlessMonsterGrow();
    const int steps = grow == 0 ? 0 : map.stepCount / grow;
    const double grown = val * std::pow(1 + _cfg->endlessGrowBase, std::max(steps, 1));
    // A very long run must not turn the strongest monsters into the weakest.
    constexpr double top = std::numeric_limits<int>::max();
    val = static_cast<int>(std::nearbyint(std::clamp(grown, -top, top)));
}

void BaseMonster::ChangeToSuper() {
    BaseMapData& map = Run();
    const auto add = [this](RewardType type, int goodsId, int count) {
        RewardItemVo& item = reward.emplace_back();
        item.type = type;
        item.id = goodsId;
        item.num = count;
    };
    const GoodsCfg* coin = GoodsManager::GetByTypeAndSubType(GoodsType::Currency, 1);
    const int coins = map.Random.Next(20) + 10;
    add(RewardType::Currency, coin ? coin->id : 0, coins);

    const int step = map.EndlessSuperMonsterStep();
    const int count = (2 * map.chapterId + (step == 0 ? 0 : map.stepCount / step) + 1) * 2;
    if (map.Random.Next(4) == 0) {
        add(RewardType::Currency, GoodsManager::YiJieKa(), count);
    } else {
        // Which material it is does not touch play, and is drawn apart.
        const std::vector<int> materials = {GoodsManager::Equip(), GoodsManager::Food(), GoodsManager::Magic(),
                                            GoodsManager::Prop()};
        add(RewardType::UpgradeMaterial, RandomTools::RandomOne(materials), count);
    }
    MonsterType = duskvale::MonsterType::Master;
    val = static_cast<int>(std::nearbyint(std::min<double>(val * 2.5, std::numeric_limits<int>::max())));
}

void BaseMonster::OnShow(const ViewPtr& view) {
    BaseData::OnShow(view);
    Listen();
}

void BaseMonster::LoadSuc() {
    BaseData::LoadSuc();
    Listen();
}

// ---- What subclasses are made of ----------------------------------------------------------------------------------

TinyMT32Random& BaseMonster::Dice() {
    return Run().Random;
}

TinyMT32Random BaseMonster::Aside() const {
    return Run().Aside(*this);
}

ViewPtr BaseMonster::View() const {
    return Board().GetCardView(Self());
}

ValChangeInfo BaseMonster::Caused(int change, ChangeType type, NatureType nature, ChangeWay way) const {
    return {Self(), change, Self(), type, nature, way};
}

void BaseMonster::Say(const std::string& key, int count, TinyMT32Random* random) const {
    const int line = RandomTools::Next(count, random) + 1;
    Show().CardTalk(View(), key + std::to_string(line));
}

bool BaseMonster::IsByMe(const ValChangeInfo& change) {
    return RoleCard::Me && (change.sourceOwner == RoleCard::Me || change.changeSource == RoleCard::Me);
}

ValChangeResult BaseMonster::Harmless(const BaseData& user) {
    ValChangeResult result;
    result.before = user.GetFinalVal();
    return result;
}

// ---- Changes ------------------------------------------------------------------------------------------------------

ValChangeResult BaseMonster::DoValChange(const ValChangeInfo& info) {
    ValChangeResult refused;
    refused.before = GetFinalVal();
    if (info.val == 0) return refused;
    const bool isHurt = info.val < 0;
    const int immunity = _cfg->invalidAttackType;
    const bool isImmune =
        isHurt && ((immunity == Weapons && dynamic_cast<BaseWeapon*>(info.changeSource.get())) ||
                   (immunity == Magic && info.type == ChangeType::Magic) ||
                   (immunity == Distance && info.way == ChangeWay::Distance) || immunity == Everything);
    if (!isImmune) {
        const MonsterGroupVo* group = _cfg->monsterGroup;
        const double factor = !group   ? 1
                              : isHurt ? group->GetHurtFactor(info.natureType)
                                       : group->GetResumeFactor(info.natureType);
        // Only whole factors count: half damage is none.
        ValChangeInfo weighed = info;
        weighed.val = info.val * static_cast<int>(factor);
        if (weighed.val != 0) return BaseData::DoValChange(weighed);
    }
    refused.status = ResultStatus::Immune;
    return refused;
}

CountDown BaseMonster::AddTag(const std::string& tId, int turnCount, bool addNow, const std::vector<int>& initParam) {
    if (const MonsterGroupVo* group = _cfg->monsterGroup) {
        const auto& immune = group->immuneTags;
        if (std::find(immune.begin(), immune.end(), tId) != immune.end()) return {};
    }
    return BaseData::AddTag(tId, turnCount, addNow, initParam);
}

CountDown BaseMonster::Destroy(const CardPtr& source) {
    if (isDead) return BaseData::Destroy(source);
    engine::Log::Warning("卡片不能被摧毁");
    return {};
}

CountDown BaseMonster::Eaten(const CardPtr& user, Cell /*fromGrid*/) {
    if (isDead) return {};
    const ValChangeResult result = DoHurtWhenEaten(user);
    if (result.status == ResultStatus::Normal) {
        Show().PlayEffect(CardEffectName::Hurt, Board().GetCardView(user), 0.75f);
    }
    if (user->isDead) return {};
    return Die({user, -GetFinalVal(), user, ChangeType::Physical, NatureType::None, ChangeWay::Move});
}

ValChangeResult BaseMonster::DoHurtWhenEaten(const CardPtr& user) {
    const ValChangeInfo hit(Self(), -GetFinalVal(), Self());
    const ValChangeResult result = user->ValChange(hit);
    CardUtils::PlayValChangeText(Board().GetCardView(user), hit, result);
    return result;
}

// ---- Texts --------------------------------------------------------------------------------------------------------

std::string BaseMonster::GetGroupName() const {
    switch (SubType()) {
        case MonsterManager::DunDunGroup:
            return "墩墩家族：";
        case MonsterManager::HuoYanGroup:
            return "火焰生物：";
        case MonsterManager::LanYanGroup:
            return "蓝焰生物：";
        case MonsterManager::BeiTaGroup:
            return "贝塔家族：";
        case MonsterManager::DarkGroup:
            return "黑暗生物：";
        default:
            return {};
    }
}

ColorTexts BaseMonster::GetSkillRemark_ZH_CN() const {
    ColorTexts text = {GetGroupName(), "对攻击者造成", {GetFinalVal(), RemarkTextColor::Nerf}, "点伤害"};
    switch (_cfg->invalidAttackType) {
        case Weapons:
            text.push_back("，免疫武器伤害。");
            break;
        case Magic:
            text.push_back("，免疫魔法伤害。");
            break;
        case Distance:
            text.push_back("，免疫远程伤害。");
            break;
        case Everything:
            text.push_back("，免疫所有伤害。");
            break;
        default:
            break;
    }
    return text;
}

void BaseMonster::Members(engine::JsonMembers& json) {
    BaseData::Members(json);
    if (json.IsReading() || !reward.empty()) json("reward", SavedAsGoods{reward});
    json("lv", lv);
}

}  // namespace duskvale
