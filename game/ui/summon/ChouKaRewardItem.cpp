#include "game/ui/summon/ChouKaRewardItem.h"

#include <algorithm>
#include <cstdlib>
#include <vector>

#include "engine/assets/Fields.h"
#include "engine/base/Log.h"
#include "engine/draw/Text.h"
#include "game/board/effects/CardEffectParticles.h"
#include "game/data/config/CardTables.h"
#include "game/framework/assets/AssetModule.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/UIM.h"
#include "game/ui/summon/ChouKaManager.h"

namespace duskvale {
namespace {

using engine::Ease;
using engine::Vec2;

constexpr std::size_t runeType = 1, roleType = 2;
constexpr engine::Color _typeColor[] = {{0.39f, 0.97f, 0.59f, 1}, {0.43f, 0.65f, 0.67f, 1}, {1, 0.87f, 0.03f, 1}};
constexpr const char* _typeText[] = {"卡牌", "符文", "角色"};

// Where the cards of a draw of five fly, and the control points of their ways.
constexpr Vec2 _fiveEndPos[] = {{0, 300}, {-180, 100}, {180, 100}, {-110, -240}, {110, -240}};
constexpr Vec2 _fivePivots[][2] = {{{0, 100}, {0, 200}},
                                   {{-40, 130}, {-150, 200}},
                                   {{40, 130}, {150, 200}},
                                   {{-100, -50}, {100, -50}},
                                   {{-210, -170}, {210, 170}}};

std::vector<Vec2> WayTo(std::size_t place) {
    constexpr int points = 60;
    const Vec2 a = _fivePivots[place][0], b = _fivePivots[place][1], end = _fiveEndPos[place];
    std::vector<Vec2> way;
    for (int i = 1; i <= points; ++i) {
        const float t = static_cast<float>(i) / points, s = 1 - t;
        way.push_back(a * (3 * s * s * t) + b * (3 * s * t * t) + end * (t * t * t));
    }
    return way;
}

}  // namespace

void ChouKaRewardItem::Describe(engine::Fields& fields) {
    fields("cardBox", cardBox)("cardIconBox", iconTypeBoxes[0])("runeIconBox", iconTypeBoxes[1]);
    fields("roleIconBox", iconTypeBoxes[2])("cardIcon", icons[0])("runeIcon", icons[1])("roleIcon", icons[2]);
    fields("border", border)("outline", outline)("typeBgImage", typeBgImage);
    fields("showName", showName)("typeText", typeText)("count", count);
}

void ChouKaRewardItem::OnDestroy() {
    if (outline) AssetModule::BackMaterial(outline->material);
}

void ChouKaRewardItem::SetData(const GameGoods& goods, int index, ChouKaType showType) {
    _data = goods;
    _posIndex = index;
    _showType = showType;
    SetView();
}

void ChouKaRewardItem::SetView() {
    _levelIndex = std::clamp(_data.Level(), 1, 5) - 1;
    _typeIndex = _data.type == GoodsType::Rune ? runeType : _data.type == GoodsType::RoleFragment ? roleType : 0;
    const std::string card = "icon_zhaohuan_kapai_lv" + std::to_string(_levelIndex + 1);
    border->sprite = outline->sprite = RM::GetSprite(card);
    const auto type = static_cast<std::size_t>(_typeIndex);
    for (std::size_t i = 0; i < iconTypeBoxes.size(); ++i) iconTypeBoxes[i]->object().SetActive(i == type);
    iconTypeBoxes[type]->sprite = RM::GetSprite(card + "_bg");
    typeBgImage->color = _typeColor[type];
    typeText->SetText(_typeText[type]);
    showName->SetText(_data.name);
    count->SetText("*" + std::to_string(_data.count));
    const RoleVo* role = type == roleType ? CardTables::GetRole(_data.subType) : nullptr;
    icons[type]->sprite = RM::GetSprite(role ? role->res + "_L" : _data.res);
    AssetModule::BackMaterial(outline->material);
    outline->material = GetBorderMaterial(_levelIndex);
    Init();
}

engine::MaterialPtr ChouKaRewardItem::GetBorderMaterial(int levelIndex) const {
    auto material = AssetModule::GetMaterial("shaders/materials/MTLightChouKa_" + std::to_string(levelIndex + 1));
    if (!material) engine::Log::Error("GetBorderMaterial error, level = " + std::to_string(levelIndex));
    return material;
}

void ChouKaRewardItem::Init() {
    Tweens().Stop(object());
    object().SetLocalPosition({});
    object().SetScale(0);
}

void ChouKaRewardItem::Show() {
    constexpr float seconds = 0.5f;
    constexpr int rareLevel = 4, rareMs = 500;
    Init();
    PlaySound(SoundConfig::Effect::light_x1);
    if (_data.Level() > rareLevel) rareGrowth = FM::Delay(rareMs, {this, [this] { ShowRare(); }});
    if (_showType == ChouKaType::Five) {
        const auto place = static_cast<std::size_t>(_posIndex) % std::size(_fiveEndPos);
        Tweens().MoveAlong(object(), WayTo(place), seconds).SetEase(Ease::OutCubic);
    }
    Tweens().Scale(object(), 1, seconds).SetEase(Ease::OutBack);
    if (!_shakeTween.IsRunning()) _shakeTween = Tweens().ShakePosition(*cardBox, 2, {5, 5}, 1).SetLoops(-1);
    _shakeTween.Pause(false);
}

void ChouKaRewardItem::ShowRare() {
    constexpr float grown = 1.5f, seconds = 0.2f;
    constexpr int order = 355;
    const bool isOne = _showType == ChouKaType::One;
    Tweens().Scale(object(), grown, seconds).SetEase(isOne ? Ease::OutCubic : Ease::InCirc).OnEnd([this, isOne] {
        Tweens().Scale(object(), 1, seconds).SetEase(isOne ? Ease::OutCubic : Ease::OutCirc);
        for (const auto sound :
             {SoundConfig::Effect::magic3, SoundConfig::Effect::explosive6, SoundConfig::Effect::flash_x3})
            PlaySound(sound);
        Tweens().ShakePosition(UIM::Layer(3), 0.3f, {20, 20}, isOne ? 5 : 8);
        CardEffectParticles::Play("particleLuckyExplosion", object().worldPosition(), 2, order);
    });
}

void ChouKaRewardItem::Hide() {
    constexpr float seconds = 0.3f;
    _shakeTween.Pause();
    FM::DelDelay(rareGrowth);
    Tweens().Stop(object());
    Tweens().Move(object(), {}, seconds).SetEase(Ease::OutCubic);
    Tweens().Scale(object(), 0, seconds).SetEase(Ease::OutCubic);
}

}  // namespace duskvale
