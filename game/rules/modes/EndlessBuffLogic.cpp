#include "game/rules/modes/EndlessBuffLogic.h"

#include <algorithm>
#include <vector>

#include "game/data/LangTools.h"
#include "game/data/config/CardTables.h"
#include "game/data/stores/FuWenData.h"
#include "game/framework/base/Session.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/modes/EndLessMapData.h"
#include "game/rules/run/BaseCardGenerator.h"
#include "game/rules/run/FuwenManager.h"
#include "game/rules/run/RandomTools.h"

namespace duskvale {
namespace {

constexpr int EnergyStartStep = 5;
constexpr int EnergyPreAdd = 2;
constexpr int EnergyMaxStep = 50;
constexpr int BestRuneQuality = 4;

constexpr std::array TypeNames = {"MaxHp",      "Rune",        "ResumeHp",  "MaxHandCard", "CardLv",
                                  "ExArmorVal", "ExWeaponVal", "ExFoodVal", "Hurt",        "AddArmor"};

std::vector<EndlessBuffVo> _allBuffVo;
const ResetWithPlayer reset(_allBuffVo);
// Which tier an offer comes from is no part of the seeded run.
TinyMT32Random _random;

std::string NameOf(EndlessBuffType type) {
    return TypeNames.at(static_cast<std::size_t>(type));
}

void ReplaceAll(std::string& text, std::string_view what, const std::string& with) {
    for (std::size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += with.size()) {
        text.replace(at, what.size(), with);
    }
}

void AddOffers(const EndlessBuffCfg& row, EndlessBuffVo offer) {
    offer.type = row.buffType;
    for (std::size_t i = 0; i < std::min(row.num.size(), row.lv.size()); ++i) {
        offer.num = row.num[i];
        offer.lv = row.lv[i];
        if (EndlessBuffLogic::CheckMax(offer)) _allBuffVo.push_back(offer);
    }
}

using Tiers = std::array<std::vector<EndlessBuffVo>, 4>;

std::optional<EndlessBuffVo> RandomOne(Tiers& tiers) {
    const int roll = _random.Next(100);
    int tier = 0;
    if (roll <= 14 && !tiers[3].empty()) {
        tier = 3;
    } else if (roll <= 44 && !tiers[2].empty()) {
        tier = 2;
    } else if (!tiers[1].empty()) {
        tier = 1;
    } else {
        std::vector<EndlessBuffVo> all = tiers[2];
        all.insert(all.end(), tiers[3].begin(), tiers[3].end());
        return all.empty() ? std::nullopt : std::optional(RandomTools::RandomOne(all, &_random));
    }
    auto& offers = tiers[static_cast<std::size_t>(tier)];
    const int index = EndLessMapData::Instance()->Random.Next(static_cast<int>(offers.size()));
    const EndlessBuffVo offer = offers[static_cast<std::size_t>(index)];
    return offer;
}

}  // namespace

std::string EndlessBuffVo::GetRemark() const {
    const EndlessBuffCfg* cfg = Cfg();
    if (!cfg) return "";
    std::string name;
    if (type == EndlessBuffType::CardLv) name = LangTools::GetLocalString(CardTables::GetCard(cId).nameKey);
    if (type == EndlessBuffType::Rune) {
        if (const RuneCfg* rune = CfgManager::GetFuWenCfg(fuWenCfgId)) name = rune->name;
    }
    std::string text = cfg->remark;
    ReplaceAll(text, "{num}", std::to_string(num));
    ReplaceAll(text, "{name}", name);
    return text;
}

void EndlessBuffLogic::Init() {
    _random = TinyMT32Random();
    _allBuffVo.clear();
    for (const auto& [id, row] : CfgManager::GetAllEndlessBuffVo()) {
        EndlessBuffVo offer;
        if (row.buffType == EndlessBuffType::Rune) {
            for (const auto& [runeId, rune] : CfgManager::GetAllFuWen()) {
                const FuWenTriggerType trigger = FuwenManager::GetTriggerType(runeId);
                if (trigger == FuWenTriggerType::None || trigger == FuWenTriggerType::RoleInit) continue;
                offer.fuWenCfgId = runeId;
                AddOffers(row, offer);
            }
        } else if (row.buffType == EndlessBuffType::CardLv) {
            for (int cardId : EndLessMapData::Instance()->cardGenerator->deck.CardIds()) {
                offer.cId = cardId;
                AddOffers(row, offer);
            }
        } else {
            AddOffers(row, offer);
        }
    }
}

EndlessBuffLogic::Offers EndlessBuffLogic::RandomBuff() {
    // What has gone over its limit never comes back within it.
    std::erase_if(_allBuffVo, [](const EndlessBuffVo& offer) { return !CheckMax(offer); });
    Tiers tiers;
    for (const EndlessBuffVo& offer : _allBuffVo) {
        if (offer.lv >= 1 && offer.lv < static_cast<int>(tiers.size())) {
            tiers[static_cast<std::size_t>(offer.lv)].push_back(offer);
        }
    }
    Offers offers;
    for (auto& offer : offers) {
        offer = RandomOne(tiers);
        if (!offer) continue;
        const std::string key = GetBuffKey(*offer);
        for (auto& tier : tiers) {
            std::erase_if(tier, [&key](const EndlessBuffVo& other) { return GetBuffKey(other) == key; });
        }
    }
    return offers;
}

bool EndlessBuffLogic::CheckMax(const EndlessBuffVo& offer) {
    const EndLessMapData& run = *EndLessMapData::Instance();
    const RoleCard& role = *RoleCard::Me;
    switch (offer.type) {
        case EndlessBuffType::MaxHp:
            return role.MaxHp() + offer.num < 100;
        case EndlessBuffType::Rune:
            return RuneQuality(offer.fuWenCfgId) + offer.num <= BestRuneQuality;
        case EndlessBuffType::MaxHandCard:
            return role.maxHandCards + offer.num < 21;
        case EndlessBuffType::CardLv:
            return run.GetCardLv(offer.cId) + offer.num <= CardTables::GetCard(offer.cId).maxLv;
        case EndlessBuffType::ExArmorVal:
        case EndlessBuffType::ExWeaponVal:
        case EndlessBuffType::ExFoodVal:
            return run.GetBuffVal(GetBuffKey(offer)) + offer.num < 61;
        default:
            return true;
    }
}

std::string EndlessBuffLogic::GetBuffKey(const EndlessBuffVo& offer) {
    if (offer.type == EndlessBuffType::CardLv) return GetCardLvBuffKey(offer.cId);
    if (offer.type == EndlessBuffType::Rune) return NameOf(offer.type) + "_" + std::to_string(offer.fuWenCfgId);
    return NameOf(offer.type);
}

std::string EndlessBuffLogic::GetCardLvBuffKey(int cardId) {
    return NameOf(EndlessBuffType::CardLv) + "_" + std::to_string(cardId);
}

int EndlessBuffLogic::RuneQuality(int runeId) {
    const auto* worn = RoleCard::Me->nowFuWen.Get(runeId);
    return worn ? (*worn)->quality : -1;
}

int EndlessBuffLogic::GetNextEnergy(int buffLevel) {
    return std::min(EnergyMaxStep, buffLevel * EnergyPreAdd + EnergyStartStep);
}

}  // namespace duskvale
