#include "game/board/parts/TagBox.h"

#include <algorithm>

#include "engine/tween/Tween.h"
#include "game/board/effects/CardEffectParticles.h"
#include "game/board/effects/Ending.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/cards/BaseData.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/tags/BaseTag.h"

namespace duskvale {

using engine::Ease;
using engine::Object;

CardTag::CardTag(Object& parent, TagPtr tag) : CardPart("CardTag", parent) {
    turnText = Digits("contentUI/textUI", 160);
    SetData(std::move(tag));
}

const std::string& CardTag::Id() const {
    return baseTag->TagId();
}

void CardTag::SetData(TagPtr tag) {
    baseTag = std::move(tag);
    SetSprite("contentUI/iconUI", baseTag->Pic());
    const int turns = baseTag->GetTurnCount();
    turnText->SetText(turns > 0 ? std::to_string(turns) : "");
}

void CardTag::Show(bool showNow) {
    Object& content = Part("contentUI");
    content.SetAlpha(1);
    content.SetScale(1);
    if (showNow) return;
    content.SetAlpha(0);
    content.SetScale(0.0f);
    Tweens().Fade(content, 1, 0.25f);
    Tweens().Scale(content, 1, 0.35f).SetEase(Ease::OutBack);
}

CountDown CardTag::Hide() {
    Object& content = Part("contentUI");
    CardEffectParticles::Play("particleTagPurify", object().worldPosition());
    Tweens().ShakePosition(content, 0.3f, {0.1f, 0.1f}, 15).SetDelay(0.15f);
    Tweens().Fade(content, 0, 0.25f).SetDelay(0.45f);
    return Ending(Tweens().Scale(content, 0.0f, 0.25f).SetEase(Ease::InOutCubic).SetDelay(0.45f));
}

void TagBox::UpdateTagIcon(bool animate, const CardPtr& card) {
    CardInfo = card;
    if (tagUpdateStatus != Status::Idle) {
        tagUpdateStatus = animate ? Status::WaitingAnimated : Status::WaitingAtOnce;
        return;
    }
    std::vector<TagPtr> tags = card->GetTags([](const BaseTag& tag) { return tag.ShowIcon(); });
    if (tags.size() > MaxTagIcon) tags.resize(MaxTagIcon);
    if (BaseMapData::isGaming) {
        for (const TagPtr& tag : tags) RunScreen::Now().TagShown(*tag);
    }
    animate ? DoTagAnimation(tags) : RefreshTagForce(tags);
}

CardTag* TagBox::Find(const std::string& id) const {
    const auto found =
        std::find_if(icons.begin(), icons.end(), [&id](const auto& icon) { return icon && icon->Id() == id; });
    return found == icons.end() ? nullptr : found->get();
}

void TagBox::RefreshTagForce(const std::vector<TagPtr>& tags) {
    // Most of the time nothing but the turns has changed.
    const auto isShown = [this](const TagPtr& tag) { return Find(tag->TagId()) != nullptr; };
    const auto shown = std::count_if(icons.begin(), icons.end(), [](const auto& icon) { return icon != nullptr; });
    if (static_cast<std::size_t>(shown) == tags.size() && std::all_of(tags.begin(), tags.end(), isShown)) {
        for (const TagPtr& tag : tags) Find(tag->TagId())->SetData(tag);
        return;
    }
    icons.clear();
    freed.clear();
    for (const TagPtr& tag : tags) Insert(tag, true);
    ResetPosition();
}

void TagBox::DoTagAnimation(const std::vector<TagPtr>& tags) {
    tagUpdateStatus = Status::Running;
    std::vector<CountDown> hides;
    std::vector<std::string> ended;
    for (const auto& icon : icons) {
        if (!icon) continue;
        const auto stays =
            std::find_if(tags.begin(), tags.end(), [&](const TagPtr& tag) { return tag->TagId() == icon->Id(); });
        if (stays != tags.end()) {
            icon->SetData(*stays);
        } else {
            hides.push_back(icon->Hide());
            ended.push_back(icon->Id());
        }
    }
    // The card may drop its tags meanwhile.
    CountDown::Start(hides).End([this, tags, ended, alive = WeakOwner(life)] {
        if (!alive.IsAlive()) return;
        for (std::size_t i = 0; i < icons.size(); ++i) {
            if (!icons[i] || std::find(ended.begin(), ended.end(), icons[i]->Id()) == ended.end()) continue;
            icons[i].reset();
            freed.push_back(i);
        }
        for (const TagPtr& tag : tags)
            if (!Find(tag->TagId())) Insert(tag, false);
        ResetPosition();
        RefreshTagOver();
    });
}

void TagBox::Insert(const TagPtr& tag, bool showNow) {
    auto icon = std::make_unique<CardTag>(*parent, tag);
    icon->Show(showNow);
    if (freed.empty()) {
        icons.push_back(std::move(icon));
    } else {
        icons[freed.back()] = std::move(icon);
        freed.pop_back();
    }
}

void TagBox::ResetPosition() {
    const float side = CardInfo->IsRole() ? -1.05f : 1.05f;
    constexpr float top = 1.4f, step = 0.68f;
    int place = 0;
    for (const auto& icon : icons)
        if (icon) icon->object().SetLocalPosition({side, top - step * static_cast<float>(place++)});
}

void TagBox::RefreshTagOver() {
    const Status before = std::exchange(tagUpdateStatus, Status::Idle);
    if (before == Status::Running) return;
    UpdateTagIcon(before == Status::WaitingAnimated, CardInfo);
}

}  // namespace duskvale
