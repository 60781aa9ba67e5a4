#include "game/rules/cards/RuleTools.h"

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <utility>

#include "game/data/LangTools.h"
#include "game/data/config/CardTables.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/tags/BaseTag.h"

namespace duskvale {

RolePtr AsRole(const CardPtr& card) {
    return card && card->IsRole() ? std::static_pointer_cast<RoleCard>(card) : nullptr;
}

int Distance(Cell a, Cell b) {
    return std::abs(a.row - b.row) + std::abs(a.col - b.col);
}

int Distance(const BaseData& a, const BaseData& b) {
    return Distance(a.Pos(), b.Pos());
}

bool IsWeapon(const BaseData& card) {
    return card.DataType() == CardType::Equip && card.SubType() == static_cast<int>(EquipType::Weapon);
}

std::vector<CardPtr> LivingCards(const std::function<bool(const BaseData&)>& filter) {
    return Run().GetBaseData(
        [&filter](const BaseData& card) { return !card.isDead && !card.IsRole() && (!filter || filter(card)); });
}

CardPtr FarthestFrom(const BaseData& card) {
    const std::vector<CardPtr> cards = LivingCards();
    const auto found = std::max_element(cards.begin(), cards.end(), [&card](const CardPtr& a, const CardPtr& b) {
        return Distance(card, *a) < Distance(card, *b);
    });
    return found == cards.end() || Distance(card, **found) == 0 ? nullptr : *found;
}

ValChangeResult ChangeValue(const CardPtr& card, const ValChangeInfo& change, bool playOtherEffect) {
    ViewPtr view = Board().GetCardView(card);
    if (!view) view = Board().GetHandView(card);
    const ValChangeResult result = card->ValChange(change);
    CardUtils::PlayValChangeText(view, change, result, playOtherEffect);
    return result;
}

void GiveTag(const CardPtr& card, const InitTagVo& tag) {
    card->AddTag(tag.tagId, tag.tagTurn, tag.addNow, tag.InitParam());
}

void GiveTags(const CardPtr& card, const std::vector<InitTagVo>& tags) {
    for (const InitTagVo& tag : tags) GiveTag(card, tag);
}

bool PurifyTag(const CardPtr& card, const std::string& tagId) {
    const TagPtr tag = card->GetTag(tagId);
    if (tag) tag->Purify(true);
    return tag != nullptr;
}

void PlaySound(const SoundPlayCfgVo* sound) {
    if (sound) Show().PlaySound(sound->soundName, sound->delay, sound->isFade);
}

void PlaySounds(const std::vector<SoundPlayCfgVo>& sounds) {
    for (const SoundPlayCfgVo& sound : sounds) PlaySound(&sound);
}

std::vector<CardPtr> CardsOf(const std::vector<ViewPtr>& views) {
    std::vector<CardPtr> cards;
    for (const ViewPtr& view : views) cards.push_back(view->c);
    return cards;
}

namespace {

// Finishes when the cards that are being struck together have all been struck. Finished while nobody is.
CountDown allStruck;

// The cards that are struck by the step belong to those. Answers what the step does.
template <class Step>
auto Among(const CountDown& struck, Step& step) {
    struct Outer {
        ~Outer() { allStruck = before; }
        CountDown before;
    } outer{std::exchange(allStruck, struck)};
    return step();
}

}  // namespace

void Volley::AtOnce(const std::function<void()>& blows) {
    // Part of a greater blow.
    if (!allStruck.IsFinished()) return blows();
    const CountDown struck = CountDown::Start(1);
    try {
        Among(struck, blows);
    } catch (...) {
        struck.Next();
        throw;
    }
    struck.Next();
}

CountDown Volley::End() {
    BaseMapData& run = Run();
    CountDown before = CountDown::Start({allStruck, run.lastBlow});
    if (shots.empty()) return run.Follow(before);
    const CountDown last = CountDown::Start(static_cast<int>(shots.size()));
    std::vector<CountDown> tokens;
    for (Shot& shot : std::exchange(shots, {})) {
        const CountDown struck = CountDown::Start(1);
        const auto after = std::make_shared<CountDown>();
        tokens.push_back(
            CountDown::Start({before, shot.picture})
                .End([effect = std::move(shot.effect), after, last]() mutable { *after = Among(last, effect); })
                .End([struck, last, after] {
                    struck.Next();
                    last.Next();
                    return *after;
                }));
        before = struck;
    }
    run.lastBlow = before;
    return run.Follow(CountDown::Start(tokens));
}

CountDown ApplyChanges(const CardPtr& source, const CardPtr& user, const std::vector<ChangeTypeValCfg>& changes,
                       const std::vector<PlayParticlesCfg>& particles) {
    const ViewPtr userView = Board().GetCardView(user);
    Volley volley;
    for (std::size_t i = 0; i < changes.size(); ++i) {
        const ChangeTypeValCfg& change = changes[i];
        const ValChangeInfo info(source, change.val, user, change.changeType, change.natureType, change.changeWay);
        for (const CardPtr& target : Run().GetBaseData(change.filter, user)) {
            if (!target->ValEnable()) continue;
            CountDown arrival;
            if (i < particles.size()) {
                arrival = Show().PlayParticles(particles[i], Board().GetCardView(target), userView);
            }
            volley.Add(arrival, [info, target] { return ChangeValue(target, info).cd; });
        }
    }
    return volley.End();
}

ColorTexts DescribeChanges(const std::vector<ChangeTypeValCfg>& changes) {
    ColorTexts text;
    for (const ChangeTypeValCfg& change : changes) {
        if (!text.empty()) text.push_back(",");
        text.push_back(change.filter.remark);
        if (change.val < 0) {
            text += {"造成", {-change.val, RemarkTextColor::Nerf}, "点伤害"};
        } else {
            text += {"增加", {change.val, RemarkTextColor::Buff}, "点数值"};
        }
    }
    return text;
}

ColorTexts TagNames(const std::vector<InitTagVo>& tags, const RemarkTextColor& color, const char* between) {
    ColorTexts text;
    for (const InitTagVo& tag : tags) {
        if (!text.empty()) text.push_back(between);
        text.push_back({tag.GetTagDisplayName(), color});
    }
    return text;
}

std::string TagName(const std::string& tagId) {
    const TagVo* tag = CardTables::GetTag(tagId);
    return tag ? LangTools::GetLocalString(tag->nameKey) : std::string();
}

}  // namespace duskvale
