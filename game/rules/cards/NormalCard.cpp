#include "game/rules/cards/NormalCard.h"

#include <algorithm>

#include "engine/base/Json.h"
#include "game/data/stores/UserCardsData.h"
#include "game/framework/base/GameColors.h"
#include "game/rules/run/BaseMapData.h"

namespace duskvale {

std::string NormalCard::Border() const {
    switch (cfg->cardType) {
        case CardType::Food:
            return "cardbg_food";
        case CardType::Prop:
            return "cardbg_prop";
        case CardType::Equip:
            return "cardbg_equip";
        case CardType::Magic:
            return "cardbg_magic";
        case CardType::Special:
        case CardType::Floor:
            return "cardbg_special";
        default:
            return {};
    }
}

engine::Color NormalCard::BaseColor() const {
    switch (cfg->cardType) {
        case CardType::Food:
            return GameColors::springGreen;
        case CardType::Prop:
            return GameColors::goldenrod;
        case CardType::Equip:
            return GameColors::violet;
        case CardType::Magic:
            return GameColors::deepSkyBlue;
        case CardType::Special:
            return GameColors::pink;
        case CardType::Floor:
            return GameColors::tan;
        default:
            return GameColors::transparentBlack;
    }
}

std::string NormalCard::GlitterMaterial() const {
    const std::string start = "shaders/materials/MTLightOutline";
    switch (cfg->cardType) {
        case CardType::Food:
            return start + "Food";
        case CardType::Prop:
            return start + "Prop";
        case CardType::Equip:
            return start + "Equip";
        case CardType::Magic:
            return start + "Magic";
        case CardType::Special:
            return start + "Special";
        case CardType::Floor:
            return start + "Floor";
        default:
            return {};
    }
}

NormalCardPtr NormalCard::RealEffectCard() const {
    return std::static_pointer_cast<NormalCard>(Self());
}

int NormalCard::GetNowLv() const {
    int level = baseLv;
    if (level <= 0) {
        const bool inRun = BaseMapData::isGaming && BaseMapData::Instance;
        level = inRun ? Run().GetCardLv(cfg->id) : std::max(1, UserCardsData::GetUserCardLv(cfg->id));
    }
    return std::min(level, cfg->maxLv);
}

CountDown NormalCard::EffectEnd(const CardPtr& caster, bool isHandCard) {
    return Die(
        {caster, 0, caster, ChangeType::Physical, NatureType::None, isHandCard ? ChangeWay::Space : ChangeWay::Move});
}

void NormalCard::ResetExVal(int exVal) {
    if (ValEnable()) extraVal = exVal;
}

void NormalCard::Members(engine::JsonMembers& json) {
    BaseData::Members(json);
    json("bLv", baseLv);
}

NormalCardPtr NormalCard::FromJson(const engine::Json& in) {
    return std::dynamic_pointer_cast<NormalCard>(BaseData::FromJson(in));
}

}  // namespace duskvale
