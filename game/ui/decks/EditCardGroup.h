#pragma once
#include <vector>

#include "engine/tween/Tween.h"
#include "game/framework/window/Window.h"
#include "game/protocol/records/CardSetNode.h"
#include "game/ui/decks/UpgradeItem.h"

namespace duskvale {

class CardFilter;
class Scroll;

// Edits one deck: the collection in pages above, the deck's cards in a strip below. Nothing is kept until the player
// leaves with a whole deck.
class EditCardGroup : public Window {
  public:
    static inline const UICfg info{.name = "CardGroupEditWindow", .path = "cardGroupEdit", .layer = 2};

    static constexpr std::size_t maxCard = 9;
    static constexpr const char* fullTip = "卡组只能装配9张卡牌，先长按下面的一张换下";
    static constexpr float scale = 0.75f;  // of the cards in the strip

    // A new deck when there is none yet; `index` counts the decks that the player has.
    void OpenSuccess(const CardSetNode* deck, int index);

    bool IsFull() const { return inGroupCards.size() >= maxCard; }
    // What flies between collection and deck, and to where.
    engine::Object& EffectBox() const { return *effectBox; }
    engine::Vec2 GetCardGroupFirstPos() const;
    engine::Vec2 CollectionPos() const;

    // A guide fills the deck with what the player owns, and keeps it.
    void AddGuideCard();
    void CloseAndSend();

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnClosed() override;
    void OnResize() override;

  private:
    void BuildAllCards();
    std::vector<DeckCard> ShownCards() const;
    void RefreshList(bool backToStart);
    void ShowPage(int page);
    void ShowPageNum();
    void RefreshCaiLiao();
    void RefreshInGroup(bool animated);
    void ShowDeck(bool animated);
    void EquipCard(const DeckCard& card);
    void UnloadCard(const DeckCard& card);
    void ClickClose();
    void AskToSendAgain();

    CardSetNode stored, setNode;  // as it was, and as it is being edited
    CardSetNode sent;             // as the server was last asked to keep it
    std::vector<DeckCard> _allCards, inGroupCards;
    std::vector<engine::Ref<UpgradeItem>> inGroupItem;  // in the same order
    int curPage = 0, maxPage = 0;
    engine::Tween pageTween;

    engine::Ref<engine::Text> groupName, groupCount;
    engine::Ref<engine::Object> ingroup, effectBox, hideObj, stripHint, caiLiaoGroup, pageNum;
    engine::Ref<CardFilter> cardFilter;
    engine::Ref<Scroll> cardScroll;
    engine::Ref<UIButton> rename, back, next, previous;
};

}  // namespace duskvale
