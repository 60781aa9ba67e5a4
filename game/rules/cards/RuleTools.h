#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/data/ColorText.h"
#include "game/data/config/AttributeValues.h"
#include "game/framework/time/CountDown.h"
#include "game/rules/Fwd.h"
#include "game/rules/run/ValChange.h"

// Small steps that the effects of many cards and monsters are made of.
namespace duskvale {

// The card, when it is a role.
RolePtr AsRole(const CardPtr& card);
// Steps from cell to cell, without diagonals.
int Distance(Cell a, Cell b);
int Distance(const BaseData& a, const BaseData& b);
bool IsWeapon(const BaseData& card);
// The living cards of the board, roles apart, row by row.
std::vector<CardPtr> LivingCards(const std::function<bool(const BaseData&)>& filter = nullptr);
// The first of those that are farthest away; none when all are there.
CardPtr FarthestFrom(const BaseData& card);

// Changes the card's value and shows what came of it, on the board or in the hand.
ValChangeResult ChangeValue(const CardPtr& card, const ValChangeInfo& change, bool playOtherEffect = true);
// What the views show now. A blow is meant for a card: by the time it lands, another may lie in its place.
std::vector<CardPtr> CardsOf(const std::vector<ViewPtr>& views);

void GiveTag(const CardPtr& card, const InitTagVo& tag);
void GiveTags(const CardPtr& card, const std::vector<InitTagVo>& tags);
// Takes the whole tag off the card. False when it had none.
bool PurifyTag(const CardPtr& card, const std::string& tagId);

void PlaySound(const SoundPlayCfgVo* sound);
void PlaySounds(const std::vector<SoundPlayCfgVo>& sounds);

// Effects of several pictures that play at once, such as missiles that each strike a card. None begins before all have
// been added, and each waits for its picture and for the effects before it: what they do must not depend on how long
// the pictures take. The run waits for them, whether or not the caller does.
class Volley {
  public:
    template <class F>
    void Add(const CountDown& picture, F effect) {
        if constexpr (std::is_void_v<std::invoke_result_t<F&>>) {
            shots.push_back({picture, [effect = std::move(effect)]() mutable {
                                 effect();
                                 return CountDown();
                             }});
        } else {
            shots.push_back({picture, std::move(effect)});
        }
    }
    std::size_t Count() const { return shots.size(); }
    // Finishes with all that the effects have set going. Without any, when a blow that it is part of has landed.
    CountDown End();
    // A single effect that a blow sets going, and that takes its turn among others of the kind.
    template <class F>
    static CountDown One(const CountDown& picture, F effect) {
        Volley volley;
        volley.Add(picture, std::move(effect));
        return volley.End();
    }

    // Strikes several cards at one moment, without pictures of their own. What these send out, as some do in death,
    // waits until all have been struck.
    static void AtOnce(const std::function<void()>& blows);

  private:
    struct Shot {
        CountDown picture;
        CountDown::Continuation effect;
    };
    std::vector<Shot> shots;
};

// Applies each change to the cards that its filter selects for the user, who is credited with it. The particles belong
// to the changes by their places in the list.
CountDown ApplyChanges(const CardPtr& source, const CardPtr& user, const std::vector<ChangeTypeValCfg>& changes,
                       const std::vector<PlayParticlesCfg>& particles);

// What the changes do: "敌人造成3点伤害,武器牌增加1点数值".
ColorTexts DescribeChanges(const std::vector<ChangeTypeValCfg>& changes);
// The tags' names with something between them.
ColorTexts TagNames(const std::vector<InitTagVo>& tags, const RemarkTextColor& color, const char* between);
// The name in the player's language; empty for an unknown tag.
std::string TagName(const std::string& tagId);

// Lets texts be put together piece by piece: text += {"造成", {3, RemarkTextColor::Nerf}, "点伤害"}.
inline ColorTexts& operator+=(ColorTexts& text, const ColorTexts& more) {
    text.insert(text.end(), more.begin(), more.end());
    return text;
}

}  // namespace duskvale
