#include "game/board/CardSelectPanel.h"

#include "engine/scene/PartOf.h"
#include "game/board/BoardPicture.h"
#include "game/board/SceneMap.h"
#include "game/board/SceneRoleCard.h"
#include "game/board/parts/CardPart.h"
#include "game/data/ids/CardIds.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/Confirm.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/NormalCard.h"

namespace duskvale {

using engine::Object;

namespace {

// What stands for a place without a card.
CardPtr EmptyPlace() {
    // Only shown: the run must not count it.
    const NormalCardPtr card = CardManager::CreateCard(CardIds::GuoLuShi, 1);
    card->Init({});
    return card;
}

}  // namespace

// A candidate's copy, which glows once it is picked.
class CanSelectCardBox : public CardPart {
  public:
    CanSelectCardBox(Object& parent, const ViewPtr& view) : CardPart("canSelectCardBox", parent) {
        const SceneBaseCard& original = *BoardPicture::Of(view);
        object().SetLocalPosition(original.LocalPos());
        object().SetScale(1);
        Part("selectedImage").SetAlpha(0);
        button().SetClick([view] { SceneMap::OnSelect(view); });

        Object& box = Part("box");
        if (view->IsRoleView())
            copy = std::make_shared<SceneRoleCard>(box);
        else
            copy = std::make_shared<SceneBaseCard>(box);
        copy->c = view->isShow ? view->c : EmptyPlace();
        copy->isShow = true;
        copy->SetAddSortLayer(SceneBaseCard::SelectLayer);
        copy->DrawShow(CardDisplayType::None, 0);
        copy->LocalPos({});
        Picture("selectedImage").color = copy->c->BaseColor();
    }
    ~CanSelectCardBox() override {
        copy.reset();
        button().ClearClick();
        Tweens().Stop(object());
    }

    void SetSelected(bool on) {
        if (std::exchange(selected, on) == on) return;
        constexpr float seconds = 0.25f, grown = 1.05f;
        Tweens().Scale(object(), on ? grown : 1, seconds).SetEase(engine::Ease::OutCubic);
        Tweens().Fade(Part("selectedImage"), on ? 1 : 0, seconds);
        Show().PlaySound(on ? "select1" : "select2");
    }

  private:
    UIButton& button() const { return *object().Get<UIButton>(); }

    std::shared_ptr<SceneBaseCard> copy;
    bool selected = false;
};

CardSelectPanel::CardSelectPanel(Object& cardLayer, Object& veil)
    : SceneCardSelect(veil), cardLayer(cardLayer), confirmButton(engine::PartOf<UIButton>(veil, "confirmButton")) {
    confirmButton->ClearClick();
    confirmButton->SetClick([this] { ClickConfirm(); });
}

CardSelectPanel::~CardSelectPanel() {
    if (confirmButton) confirmButton->ClearClick();
}

Pick CardSelectPanel::Start(const std::vector<ViewPtr>& candidates, int count, int iconType, bool places) {
    choice.Renew();
    confirmButton->object().SetActive(places && count > 1);
    return SceneCardSelect::Start(candidates, count, iconType, places);
}

void CardSelectPanel::Mark(const ViewPtr& view, bool isPicked) {
    std::unique_ptr<CanSelectCardBox>& box = boxes[view];
    if (!box) box = std::make_unique<CanSelectCardBox>(*cardLayer, view);
    box->SetSelected(isPicked);
}

void CardSelectPanel::Unmark(const ViewPtr& view) {
    boxes.erase(view);
}

void CardSelectPanel::ClickConfirm() {
    if (!IsOpen()) return;
    Confirm::Open(
        "还可以选择更多目标，确认释放？",
        [this, asked = WeakOwner(choice)](bool isOk) {
            if (isOk && asked.IsAlive() && IsOpen()) SelectCompleted();
        },
        true);
}

}  // namespace duskvale
