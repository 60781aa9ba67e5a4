#include "game/rules/cards/generic/GenericCards.h"

#include <cstdlib>

#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/CardIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardClasses.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/run/BaseCardGenerator.h"
#include "game/rules/run/CardsOfRun.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/tags/BaseTag.h"

namespace duskvale {

const std::vector<NormalCardClass>& GenericCardClasses() {
    static const std::vector<NormalCardClass> classes = {
        NormalCardClass::Of<AddHandCard>("AddHandCard"),     NormalCardClass::Of<AddMaxHpCard>("AddMaxHpCard"),
        NormalCardClass::Of<AddTagCard>("AddTagCard"),       NormalCardClass::Of<AddTagTurnCard>("AddTagTurnCard"),
        NormalCardClass::Of<CoinCard>("CoinCard"),           NormalCardClass::Of<TransCard>("TransCard"),
        NormalCardClass::Of<ValChangeCard>("ValChangeCard"),
    };
    return classes;
}

// ---- AddHandCard --------------------------------------------------------------------------------------------------

CountDown AddHandCard::CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) {
    const RolePtr role = AsRole(user);
    const CardGenCfg* gen = CfgAttr<CardGenCfg>("gen");
    if (!role || !gen) return {};
    CardsOfRun& map = RunCards();
    int count = IntAttr("count");
    const double extra = map.Random.NextDouble();
    if (extra < DoubleAttr("pro")) ++count;
    const ViewPtr view = Board().GetCardView(role);
    // A card that deals from the deck may, rarely, deal itself.
    constexpr int fromDeck = 2;
    const bool maySelf = gen->randomType == fromDeck && map.Random.NextFloat() < 0.05f;
    const std::vector<int> except = maySelf ? std::vector<int>() : std::vector{Id()};
    for (int i = 0; i < count; ++i) {
        CardPtr drawn = map.cardGenerator->RandomData(*gen, role->userId, except, true);
        if (!drawn) drawn = map.cardGenerator->RandomData(*gen, role->userId, {}, true);
        const auto card = std::dynamic_pointer_cast<NormalCard>(drawn);
        if (!card) continue;
        Board().AddHandCard(role, card, view);
        if (role == RoleCard::Me && card->Id() == Id() && Id() == CardIds::MoFaShu)
            Finds::Now().Achievement(AchieveIds::BookFromBook);
    }
    PlaySounds(ListAttr<SoundPlayCfgVo>("sound"));
    return {};
}

ColorTexts AddHandCard::GetSkillRemark_ZH_CN() const {
    const CardGenCfg* gen = CfgAttr<CardGenCfg>("gen");
    ColorTexts text = {"将随机",
                       {IntAttr("count"), RemarkTextColor::Nerf},
                       "张",
                       {gen ? gen->remark : "", RemarkTextColor::Special},
                       "加入你的手牌"};
    if (const double pro = DoubleAttr("pro"); pro > 0) {
        text.push_back(",有");
        text.push_back(static_cast<int>(pro * 100));
        text.push_back("%几率额外获得1张");
    }
    return text;
}

// ---- AddMaxHpCard -------------------------------------------------------------------------------------------------

CountDown AddMaxHpCard::CardEffect(const ViewPtr& cardView, const CardPtr& user) {
    const RolePtr role = AsRole(user);
    return role ? CardUtils::AddMaxHp(IntAttr("maxHp"), IntAttr("hpVal"), cardView, role) : CountDown();
}

ColorTexts AddMaxHpCard::GetSkillRemark_ZH_CN() const {
    ColorTexts text = {"增加", {IntAttr("maxHp"), RemarkTextColor::Buff}, "点生命值上限"};
    if (const int hpVal = IntAttr("hpVal"); hpVal > 0) {
        text.push_back(",并恢复");
        text.push_back({hpVal, RemarkTextColor::Buff});
        text.push_back("点生命");
    }
    return text;
}

// ---- AddTagCard ---------------------------------------------------------------------------------------------------

CountDown AddTagCard::CardEffect(const ViewPtr& cardView, const CardPtr& user) {
    PlaySounds(ListAttr<SoundPlayCfgVo>("sound"));
    std::vector<CountDown> tokens;
    const ViewPtr userView = Board().GetCardView(user);
    for (const PlayParticlesCfg& particle : ListAttr<PlayParticlesCfg>("particles")) {
        tokens.push_back(Show().PlayParticles(particle, cardView, userView));
    }
    GiveTags(user, ListAttr<InitTagVo>("tags"));
    return CountDown::Start(tokens);
}

ColorTexts AddTagCard::GetSkillRemark_ZH_CN() const {
    ColorTexts text = {"添加"};
    for (const InitTagVo& tag : ListAttr<InitTagVo>("tags")) {
        text.push_back({tag.GetTagDisplayName(), RemarkTextColor::Buff});
        if (tag.tagTurn > 0) {
            text.push_back("持续");
            text.push_back(tag.tagTurn);
            text.push_back("回合");
        }
        text.push_back(",");
    }
    text.pop_back();
    return text;
}

// ---- AddTagTurnCard -----------------------------------------------------------------------------------------------

CountDown AddTagTurnCard::CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) {
    const ViewPtr view = Board().GetCardView(user);
    const int turns = IntAttr("turn");
    for (const TagPtr& tag : user->GetTags(CfgAttr<TagSelectorCfg>("tags"))) {
        if (tag->GetTurnCount() <= 0) continue;
        tag->TurnAdd(turns);
        if (user->IsRole()) Show().UpdateTagIcon(view, true);
    }
    PlaySounds(ListAttr<SoundPlayCfgVo>("sound"));
    for (const PlayParticlesCfg& particle : ListAttr<PlayParticlesCfg>("effect")) {
        Show().PlayParticles(particle, view, view);
    }
    return {};
}

ColorTexts AddTagTurnCard::GetSkillRemark_ZH_CN() const {
    const int turns = IntAttr("turn");
    const TagSelectorCfg* selector = CfgAttr<TagSelectorCfg>("tags");
    ColorTexts text = {"自身"};
    if (selector && selector->count > 0) {
        text.insert(text.end(), {"随机", selector->count, "个"});
    } else {
        text.push_back("所有");
    }
    text.insert(text.end(), {selector ? selector->remark : "",
                             "效果的回合数",
                             {turns > 0 ? "+" : "-", RemarkTextColor::Buff},
                             {std::abs(turns), RemarkTextColor::Buff}});
    return text;
}

// ---- CoinCard -----------------------------------------------------------------------------------------------------

CountDown CoinCard::CardEffect(const ViewPtr& cardView, const CardPtr& user) {
    if (const RolePtr role = AsRole(user)) {
        CardUtils::AddRoleCoin(role, IntAttr("coinCount"), GetFinalVal(), cardView);
    }
    return {};
}

ColorTexts CoinCard::GetSkillRemark_ZH_CN() const {
    return {"获得", {GetFinalVal(), RemarkTextColor::Buff}, "个金币"};
}

// ---- TransCard ----------------------------------------------------------------------------------------------------

CountDown TransCard::CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) {
    const RolePtr role = AsRole(user);
    const int count = IntAttr("count");
    if (!role || count == 0) return {};
    const auto& from = ListAttr<CardFilterCfg>("from");
    const auto& to = ListAttr<CardGenCfg>("to");
    const auto& particles = ListAttr<PlayParticlesCfg>("particles");
    const auto& effectTypes = ListAttr<int>("effectType");

    CardsOfRun& map = RunCards();
    const std::size_t pairs = std::min(from.size(), to.size());
    std::vector<std::vector<CardPtr>> candidates;
    for (std::size_t i = 0; i < pairs; ++i) candidates.push_back(map.GetBaseData(from[i], user));

    const ViewPtr userView = Board().GetCardView(user);
    std::vector<CountDown> tokens;
    for (std::size_t i = 0; i < pairs; ++i) {
        if (count > 0) candidates[i] = RandomTools::Sampling(candidates[i], count, &map.Random);
        for (const CardPtr& old : candidates[i]) {
            const CardPtr fresh = map.cardGenerator->RandomData(to[i], role->userId, {}, false);
            const Cell cell = old->Pos();
            if (!fresh || !map.ReplaceCard(old, fresh)) continue;
            const ViewPtr view = Board().GetCardView(cell);
            if (i < particles.size()) tokens.push_back(Show().PlayParticles(particles[i], view, userView));
            const bool isTeleport = i < effectTypes.size() && effectTypes[i] != 0;
            tokens.push_back(isTeleport ? CardUtils::CardReplace(view, fresh) : Board().DoReplaceEffect(view, fresh));
        }
    }
    if (!tokens.empty()) PlaySounds(ListAttr<SoundPlayCfgVo>("sound"));
    return CountDown::Start(tokens);
}

ColorTexts TransCard::GetSkillRemark_ZH_CN() const {
    const int count = IntAttr("count");
    ColorTexts text = {"将场上"};
    if (count < 0) {
        text.push_back("所有");
    } else {
        text.push_back(std::to_string(count) + "张");
    }
    const auto& from = ListAttr<CardFilterCfg>("from");
    const auto& to = ListAttr<CardGenCfg>("to");
    for (std::size_t i = 0; i < std::min(from.size(), to.size()); ++i) {
        text.insert(text.end(), {from[i].remark, "转化为", to[i].remark, ","});
    }
    text.pop_back();
    return text;
}

// ---- ValChangeCard ------------------------------------------------------------------------------------------------

CountDown ValChangeCard::CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) {
    const CountDown token =
        ApplyChanges(Self(), user, ListAttr<ChangeTypeValCfg>("changeCfg"), ListAttr<PlayParticlesCfg>("particles"));
    PlaySounds(ListAttr<SoundPlayCfgVo>("effSound"));
    return token;
}

ColorTexts ValChangeCard::GetSkillRemark_ZH_CN() const {
    ColorTexts text = {"对场上所有"};
    return text += DescribeChanges(ListAttr<ChangeTypeValCfg>("changeCfg"));
}

}  // namespace duskvale
