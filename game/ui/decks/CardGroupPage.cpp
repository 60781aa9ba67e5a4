#include "game/ui/decks/CardGroupPage.h"

#include "engine/scene/Object.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Extends.h"

namespace duskvale {

engine::Object* CardGroupPage::Make(int rows) {
    constexpr float gap = (width - columns * cardWidth) / columns;
    engine::Object& made = RM::cacheCon().AddChild("cardGroupPage");
    made.SetPivot({0, 1});
    made.SetSize({width, static_cast<float>(rows) * cardHeight});
    CardGroupPage& page = made.Add<CardGroupPage>();
    for (int i = 0; i < rows * columns; ++i) {
        auto* item = RM::GetPrefab<UpgradeItem>("upgradeItem");
        if (!item) return nullptr;
        Extends::SetParentInSpriteGroup(item->object(), made);
        item->object().SetAnchors({0, 1}, {0, 1});
        item->object().SetAnchoredPosition({(static_cast<float>(i % columns) + 0.5f) * (cardWidth + gap),
                                            -(static_cast<float>(i / columns) + 0.5f) * cardHeight});
        page.items.push_back(item);
    }
    return &made;
}

void CardGroupPage::RefreshData(const ScrollData& data, int index) {
    IScrollCell::RefreshData(data, index);
    const auto* cards = data.As<Cards>();
    for (std::size_t i = 0; i < items.size(); ++i) {
        const bool isShown = cards && i < cards->size();
        items[i]->object().SetActive(isShown);
        if (isShown) items[i]->SetData((*cards)[i], UpgradeItem::Collection);
    }
}

}  // namespace duskvale
