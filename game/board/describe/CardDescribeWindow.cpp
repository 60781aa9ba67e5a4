/*
 * Flies an enlarged copy of a card out of its place, lists its texts, and flies it back. SetData
 * and ShowCard each store two callbacks, one that hides the original and one that tells where it
 * is, and then FlyIn builds the copy and starts the flight. Close reverses the flight and ends in
 * PutBack and UIM::Close. OnClosed cleans up once more for a window that was closed without that
 * flight.
 */
#include "game/board/describe/CardDescribeWindow.h"

#include "engine/assets/Fields.h"
#include "engine/scene/PartOf.h"
#include "engine/tween/Tween.h"
#include "game/board/SceneResource.h"
#include "game/board/SceneRoleCard.h"
#include "game/board/effects/EffectLayers.h"
#include "game/board/effects/Ending.h"
#include "game/data/LangTools.h"
#include "game/data/TutorialCues.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/EM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/UIM.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/tags/BaseTag.h"

namespace duskvale {

using engine::Ease;
using engine::Object;
using engine::Vec2;

namespace {

constexpr float flight = 0.3f;
// How much larger the card is here than on the board.
constexpr float zoom = 2.2f;
// The name under which a line is taken and given back; both calls must use the same one.
constexpr const char* lineTemplate = "tagItem";

}  // namespace

void CardDescribeWindow::Describe(engine::Fields& fields) {
    fields("objTransform", objTransform)("cardBox", cardBox)("tagList", tagList)("nameText", nameText);
    fields("skillRemark", skillRemark)("lvBadge", lvText);
}

void CardDescribeWindow::OnCreated() {
    ins = this;
    UIButton& beside = Extends::AddClick(
        mask->object(), [this] { Close(); }, false);
    beside.playSound = false;
    beside.leadsBack = true;
    EM::Add<CardDetailsDone>(this, [this] { Close(); });
}

void CardDescribeWindow::OnDestroy() {
    // Cleared only while it still points here, so another window that has registered since then is
    // kept.
    if (ins == this) ins = nullptr;
    shown.reset();
    Window::OnDestroy();
}

void CardDescribeWindow::SetData(const ViewPtr& view) {
    const auto card = std::dynamic_pointer_cast<SceneBaseCard>(view);
    if (!card || !card->c) return;
    // Gives back the card of an earlier call while its callback is still known. Once hideOrigin is
    // overwritten, nothing could bring that card back.
    PutBack();
    hideOrigin = [card](bool hidden) { card->Lift(hidden); };
    // Asked again in Close, so the copy flies to where the card stands by then and not to where it
    // stood at opening.
    origin_ = [card] { return card->WorldPos(); };
    FlyIn(card->c, card->WorldPos(), false);
}

void CardDescribeWindow::ShowCard(const CardPtr& card, Vec2 from, std::function<void(bool)> hide) {
    PutBack();
    hideOrigin = std::move(hide);
    origin_ = [from] { return from; };
    FlyIn(card, from, true);
}

CountDown CardDescribeWindow::StartCd() {
    // One step is outstanding, and OnClosed takes it.
    return cd = CountDown::Start(1);
}

void CardDescribeWindow::FlyIn(const CardPtr& card, Vec2 from, bool isRemark) {
    if (card->IsRole())
        shown = std::make_shared<SceneRoleCard>(*cardBox);
    else
        shown = std::make_shared<SceneBaseCard>(*cardBox);
    shown->c = card;
    shown->isShow = true;
    shown->isRoleView = card->IsRole();
    shown->SetAddSortLayer(SceneBaseCard::SelectLayer);
    shown->DrawShow(CardDisplayType::None, 0);
    shown->LocalPos({});
    nameText->SetText(card->GetName());
    lvText->SetData(*card);
    skillRemark->SetSkillRemark(*card, isRemark);
    FillLines(*card);

    if (hideOrigin) hideOrigin(true);
    _isAnimation = true;
    mask->color.a = 0;
    Tweens().Tint(*mask, origin, flight);
    objTransform->SetAlpha(1);
    objTransform->SetWorldPosition(from);
    // 1 / 2.2 is about 0.45, so the copy starts at roughly the size of the card on the board and
    // grows to full size.
    objTransform->SetScale(1 / zoom);
    PlaySound(SoundConfig::Effect::swipe);
    Tweens().Scale(*objTransform, 1, flight).SetEase(Ease::OutBack);
    Ending(Tweens().Move(*objTransform, {0, 170}, flight).SetEase(Ease::OutCubic), [window = engine::Ref(*this)] {
        if (!window) return;
        // From here on Close is accepted. The window is held by a Ref, as it may be gone before
        // the flight ends.
        window->_isAnimation = false;
        EM::Send(TutorialCues::CardDetailsOpened);
    });
    // The words wait for the card.
    for (Object* words : Words()) {
        words->SetAlpha(0);
        // Starts after 0.21 s and takes 0.2 s, so the words are complete about 0.11 s after the
        // card has arrived.
        Tweens().Fade(*words, 1, 0.2f).SetDelay(flight * 0.7f);
    }
}

std::array<Object*, 4> CardDescribeWindow::Words() const {
    return {&nameText->object(), &lvText->object(), &skillRemark->object(), tagList.Get()};
}

void CardDescribeWindow::FillLines(const BaseData& card) {
    // The list is emptied first, since AddLine counts and stacks by what is in it.
    for (const auto& line : std::exchange(lines, {}))
        if (line) Return(lineTemplate, *line);
    constexpr float belowCard = -262, gap = 10;
    Object& remark = skillRemark->object();
    remark.SetLocalPosition({0, belowCard});
    // Needs the remark laid out already, so FlyIn calls SetSkillRemark first. A remark 80 high
    // puts the tags at -262 - 90 = -352; a hidden one has no height and leaves them at -262.
    tagList->SetLocalPosition({0, belowCard - (skillRemark->RealSize().y > 0 ? skillRemark->RealSize().y + gap : 0)});

    // The weapon comes before the tags, so it keeps its line when there are too many tags.
    if (const auto* role = dynamic_cast<const RoleCard*>(&card); role && role->NowWeapon) {
        const BaseWeapon& weapon = *role->NowWeapon;
        AddLine("w_" + weapon.Pic(), weapon.GetName(), LangTools::GetLocalSkillRemark(weapon));
    }
    for (const TagPtr& tag : card.GetTags()) {
        if (!tag->ShowDetail()) continue;
        AddLine(tag->Pic(), tag->GetName(),
                LangTools::TransformRemark(tag->GetRemark_ZH_CN(), RemarkTextColor::White, false));
    }
}

void CardDescribeWindow::AddLine(const std::string& picture, const std::string& name, const std::string& text) {
    constexpr std::size_t most = 6;
    // From the seventh on, lines are dropped without taking a template.
    Object* line = lines.size() < most ? RM::GetPrefab(lineTemplate) : nullptr;
    if (!line) return;
    Extends::SetParentInSpriteGroup(*line, *tagList);
    line->SetActive(true);
    engine::PartOf<engine::Image>(*line, "icon").sprite = SceneResource::GetSprite(picture);
    engine::Text& content = engine::PartOf<engine::Text>(*line, "content");
    content.SetText("<color=#FFD98A>" + name + ":</color> " + text);
    constexpr float smallest = 52, edge = 18;
    // A text 30 high would give 48 and is raised to 52; one 60 high gives 78.
    const float height = std::max(smallest, content.PreferredHeight(content.object().size().x) + edge);
    line->SetSize({line->size().x, height});
    float y = 0;
    // Adds up the lines above with a gap of 6 each: after lines of 52 and 78 the next one stands
    // at -(58 + 84) = -142.
    for (const auto& above : lines) y -= above->size().y + 6;
    line->SetLocalPosition({0, y});
    lines.push_back(line);
}

void CardDescribeWindow::Close() {
    // The flag _isLeaving keeps a second tap or a CardDetailsDone from starting the flight back
    // twice.
    if (_isAnimation || _isLeaving || !isOpen) return;
    _isLeaving = true;
    for (Object* words : Words()) Tweens().Fade(*words, 0, 0.1f);
    Tweens().Tint(*mask, origin.WithAlpha(0), flight);
    Tweens().Scale(*objTransform, 1 / zoom, flight).SetEase(Ease::OutCubic);
    const Vec2 home = origin_ ? origin_() : Vec2{};
    Ending(Tweens().MoveWorld(*objTransform, home, flight).SetEase(Ease::OutCubic), [window = engine::Ref(*this)] {
        if (!window) return;
        // The original reappears at the moment the copy lands on it. OnClosed may call PutBack
        // again, which then finds nothing to do.
        window->PutBack();
        UIM::Close(*window);
    });
}

void CardDescribeWindow::PutBack() {
    shown.reset();
    // The callback is taken out before it runs, so each original is given back once at most.
    if (const auto hide = std::exchange(hideOrigin, nullptr)) hide(false);
}

// Also when the window was closed by its key, in the middle of a flight.
void CardDescribeWindow::OnClosed() {
    _isAnimation = _isLeaving = false;
    PutBack();
    mask->color = origin;
    EM::Send(TutorialCues::CardDetailsClosed);
    // The token leaves the member before it moves on, so code that resumes here can call StartCd
    // again without losing its new token.
    std::exchange(cd, {}).Next();
}

}  // namespace duskvale
