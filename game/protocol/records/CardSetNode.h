#pragma once
#include <string>
#include <vector>

#include "engine/base/JsonMembers.h"

namespace duskvale {

// A deck.
struct CardSetNode {
    // -1 while the server has not numbered it.
    int id = 0;
    std::string setName;
    std::vector<int> cardId;
    int isShow = 0;
    // 1 for the deck in use.
    int isUsing = 0;

    // Whether name and cards are the same. The text of ToString does not tell [1, 12] from [11, 2].
    bool HasSameContent(const CardSetNode& other) const { return setName == other.setName && cardId == other.cardId; }
    std::string ToString() const {
        std::string text = setName;
        for (int card : cardId) text += std::to_string(card);
        return text;
    }

    void Members(engine::JsonMembers& json) {
        json("id", id);
        json("setName", setName);
        json("cardId", cardId);
        json("isShow", isShow);
        json("isUsing", isUsing);
    }
};

}  // namespace duskvale
