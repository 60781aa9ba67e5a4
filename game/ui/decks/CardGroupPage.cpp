#include "game/ui/decks/CardGroupPage.h"

#include "engine/scene/Object.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Extends.h"

namespace duskvale {

engine::Object* CardGroupPage::Make() {
    engine::Object& made = RM::cacheCon().AddChild("cardGroupPage");
    made.SetPivot({0, 1});
    made.SetSize({width, cardHeight});
    made.Add<CardGroupPage>();
    return &made;
}

bool CardGroupPage::AddItem() {
    auto* item = RM::GetPrefab<UpgradeItem>("upgradeItem");
    if (!item) return false;
    const auto place = static_cast<int>(items.size());
    Extends::SetParentInSpriteGroup(item->object(), object());
    item->object().SetAnchors({0, 1}, {0, 1});
    item->object().SetAnchoredPosition({(static_cast<float>(place % columns) + 0.5f) * width / columns,
                                        -(static_cast<float>(place / columns) + 0.5f) * cardHeight});
    items.push_back(item);
    return true;
}

void CardGroupPage::RefreshData(const ScrollData& data, int index) {
    IScrollCell::RefreshData(data, index);
    const auto* cards = data.As<Cards>();
    const std::size_t count = cards ? cards->size() : 0;
    while (items.size() < count && AddItem()) {
    }
    for (std::size_t i = 0; i < items.size(); ++i) {
        const bool isShown = i < count;
        items[i]->object().SetActive(isShown);
        if (isShown) items[i]->SetData((*cards)[i], UpgradeItem::Collection);
    }
}

}  // namespace duskvale
