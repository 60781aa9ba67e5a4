#include "game/ui/run/ListCard.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "game/board/SceneBaseCard.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/NormalCard.h"

namespace duskvale {
namespace {

constexpr const char* name = "cardView";

// A mimic is another card next turn, so that lists show the mimic itself.
CardPtr Unmasked(const CardPtr& card) {
    const auto normal = std::dynamic_pointer_cast<NormalCard>(card);
    const bool isMimic = normal && normal->RealEffectCard() != normal;
    return isMimic ? CardManager::CreateCard(normal->Id(), normal->GetNowLv()) : card;
}

}  // namespace

void ListCard::Describe(engine::Fields& fields) {
    fields("face", face)("title", title);
}

void ListCard::OnDestroy() {
    picture.reset();
}

ListCard* ListCard::Create(const CardPtr& card, engine::Object& parent) {
    auto* made = RM::GetPrefab<ListCard>(name);
    if (!made) return nullptr;
    Extends::SetParentInSpriteGroup(made->object(), parent);
    made->object().SetActive(true);
    made->SetData(card);
    return made;
}

float ListCard::PanelHeight(std::size_t cards) {
    constexpr std::size_t inRow = 4, mostRows = 3;
    constexpr float row = 240, frame = 160;
    const std::size_t rows = std::clamp((cards + inRow - 1) / inRow, std::size_t{1}, mostRows);
    return frame + row * static_cast<float>(rows);
}

void ListCard::Back() {
    Hide();
    clickCall = nullptr;
    card_.reset();
    RM::BackToCache(name, object());
}

void ListCard::SetData(const CardPtr& card) {
    Hide();
    card_ = card;
    const CardPtr shown = Unmasked(card);
    title->SetText(shown->GetName());
    picture = std::make_shared<SceneBaseCard>(*face);
    picture->SetAddSortLayer(SceneBaseCard::SelectLayer);
    picture->c = shown;
}

void ListCard::Show(CardDisplayType type, float delay) {
    if (isShow_ || !picture) return;
    isShow_ = picture->isShow = true;
    picture->DrawShow(type, delay);
    picture->LocalPos({});
    title->object().SetAlpha(0);
    Tweens().Fade(title->object(), 1, 0.25f).SetDelay(delay);
}

void ListCard::Hide() {
    isShow_ = false;
    Tweens().Stop(title->object());
    title->object().SetAlpha(0);
    picture.reset();
}

CountDown ListCard::Burning(float seconds) {
    if (!isShow_) return {};
    isShow_ = picture->isShow = false;
    Tweens().Fade(title->object(), 0, seconds / 3);
    return picture->DrawBurning(seconds);
}

void ListCard::OnPointerClick(const engine::Pointer&) {
    if (clickCall) clickCall(*this);
}

}  // namespace duskvale
