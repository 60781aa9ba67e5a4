/*
 * Fills a row's child pictures with card sprites by position and hides those without a card.
 */
#include "game/ui/CardPictures.h"

#include "engine/draw/Image.h"
#include "engine/scene/Object.h"
#include "game/data/config/CardTables.h"
#include "game/framework/assets/RM.h"

namespace duskvale {

void ShowCardPictures(engine::Object& row, const std::vector<int>& cards) {
    std::size_t place = 0;
    for (const auto& picture : row.children()) {
        // Missing ids count as 0: three pictures with one id show one.
        const int id = place < cards.size() ? cards[place] : 0;
        ++place;
        picture->SetActive(id > 0);
        if (id > 0) picture->Get<engine::Image>()->sprite = RM::GetSprite(CardTables::GetCard(id).res);
    }
}

}  // namespace duskvale
