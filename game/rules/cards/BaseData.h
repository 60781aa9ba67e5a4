#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/JsonMembers.h"
#include "game/data/ColorText.h"
#include "game/data/config/Enums.h"
#include "game/framework/time/CountDown.h"
#include "game/rules/FlatMap.h"
#include "game/rules/run/ValChange.h"
#include "game/rules/tags/TagMap.h"

namespace duskvale {

struct Decoration;
struct TagSelectorCfg;

// Everything that can stand on the board: a role, a monster or any other card. Subclasses say what a card does by
// overriding the hooks; the run model calls them.
//
// A hook that may take time answers a token that ends when it has. Hooks change the model at once; only what the
// player sees takes time.
class BaseData : public std::enable_shared_from_this<BaseData> {
  public:
    virtual ~BaseData() = default;

    // What the card is.
    virtual CardType DataType() const = 0;
    virtual int SubType() const = 0;
    // Its id in the table of its kind.
    virtual int Id() const = 0;
    virtual std::string NameKey() const = 0;
    virtual std::string Pic() const = 0;
    virtual std::string Border() const = 0;
    virtual BorderEffectType GetBorderEffectType() const { return BorderEffectType::None; }
    virtual engine::Color BaseColor() const = 0;
    // The material of its outline's glow, empty for none.
    virtual std::string GlitterMaterial() const { return {}; }
    virtual std::string GetName() const;
    virtual ColorTexts GetRemark_ZH_CN() const = 0;
    virtual ColorTexts GetSkillRemark_ZH_CN() const = 0;

    bool IsRole() const { return DataType() == CardType::Role; }
    bool IsMonster() const { return DataType() == CardType::Monster; }
    bool IsBoss() const;

    // Its value: the base and what play has added to it.
    virtual bool ValEnable() const { return true; }
    virtual int GetBaseVal() const { return val; }
    virtual int ExtraVal() const;
    virtual int GetFinalVal() const;
    virtual std::string GetShowNum() const;
    // Whether the view marks the value as raised.
    virtual bool ShowBuffed() const { return false; }
    // The run waits for all that the change sets going, whether or not the caller does.
    ValChangeResult ValChange(const ValChangeInfo& info);
    // What the change does to this card. The result's token stands for what follows from it, such as a death's effects.
    virtual ValChangeResult DoValChange(const ValChangeInfo& info);
    // A card that it stands for, and that comes back in its place; none for most.
    virtual CardPtr Covered() const { return nullptr; }
    // Marks the card as dead; it stays in its cell, which then counts as free.
    virtual CountDown Die(const ValChangeInfo& changeInfo);
    // Takes the card off the board without death.
    virtual CountDown Destroy(const CardPtr& source);

    // The card's part in a turn, in this order.
    virtual CountDown TurnEffect() { return {}; }
    virtual CountDown DoTag();
    virtual CountDown TurnOver();

    virtual bool TagEnable() const { return true; }
    // A role that is moving gets the tag at the end of its turn, unless addNow is set.
    virtual CountDown AddTag(const std::string& tId, int turnCount, bool addNow = false,
                             const std::vector<int>& initParam = {});
    virtual void RemoveTag(const std::string& tagId);
    bool HasTag(const std::string& tagId) const { return tags.Has(tagId); }
    TagPtr GetTag(const std::string& tagId) const { return tags.Get(tagId); }
    // The tag of that id, when it is of that class.
    template <class Tag>
    std::shared_ptr<Tag> GetTag(const std::string& tagId) const {
        return std::dynamic_pointer_cast<Tag>(tags.Get(tagId));
    }
    // By index.
    std::vector<TagPtr> GetTags(const std::function<bool(const BaseTag&)>& filter = nullptr) const;
    std::vector<TagPtr> GetBadTags() const;
    // A selector with a count draws from the run's generator.
    std::vector<TagPtr> GetTags(const TagSelectorCfg* selector) const;
    // Starts the running DoTag anew with the tags that the card has now.
    void ResetTurnTag();

    // A view begins or ceases to show the card. OnShow and OnHide run for the first and the last of them, in a run.
    virtual void ViewShow(const ViewPtr& view);
    virtual void ViewHide(const ViewPtr& view);
    virtual void OnShow(const ViewPtr& /*view*/) {}
    virtual void OnHide(const ViewPtr& /*view*/) {}
    // What else of the card is seen on the board. Tell Picture::RefreshDecorations when it changes.
    virtual std::vector<Decoration> Decorations() const;

    // The card was read from JSON, or is a copy from the history that has come back into play: tags take up their
    // duties again, and cards that listen to the bus register here.
    virtual void LoadSuc();
    // For the history the copy is the same card (data id, death); a copy in play is a new, living one.
    virtual CardPtr DeepCopy(bool isHistory) const;

    // Whether that card, or any card of its kind, has changed this one's value by a net amount.
    bool CheckEffectedByDId(int dataId) const { return _effectedByDataIds.contains(dataId); }
    bool CheckEffectedByCId(const BaseData& card) const { return _effectedByCIds.contains(card.ConfigKey()); }

    Cell Pos() const { return {row, col}; }
    void SetPos(Cell cell) {
        row = cell.row;
        col = cell.col;
    }

    // Whether a card of that type can be held in the hand at all.
    static bool CanInHandCard(CardType type) { return type >= CardType::Food && type <= CardType::Magic; }

    virtual void Members(engine::JsonMembers& json);
    // The member that names its kind ("_dt_") and its id choose the class. None for anything else.
    static CardPtr FromJson(const engine::Json& in);
    // Such a card before its members are read.
    static CardPtr MakeFor(const engine::Json& in);
    // In a snapshot of a run, cards are numbers (see CardReferences).
    static bool WriteReference(engine::Json& out, BaseData* card);

    // Where the card's view in the hand was when it was last played: its effects start there.
    engine::Vec2 usePosition;
    // Both -1 before the card is dealt and in the player's own hand. Elsewhere off the board it may keep its last cell.
    int row = -1;
    int col = -1;
    int val = 0;
    int extraVal = 0;
    // The card's number in the run, 0 for none. The index of the run finds the card by it.
    int dataId = 0;
    bool isDead = false;
    TagMap tags;

    struct WaitTagItem {
        std::string tId;
        int turnCount;
        std::vector<int> initParams;
    };
    // Tags given to a role while it was moving.
    std::vector<WaitTagItem> waitTag;

  protected:
    BaseData() = default;
    BaseData(const BaseData&) = default;

    CardPtr Self() const { return std::const_pointer_cast<BaseData>(shared_from_this()); }
    int ShowCount() const { return _showCount; }

  private:
    template <class Card, class Cfg>
    friend std::shared_ptr<Card> NewCard(Cfg&& cfg);

    // "r_", "m_" or "c_" and the id.
    std::string ConfigKey() const;
    void RecordSource(const BaseData& source, int val);
    void SendTagChange() const;

    // The views that show the card now.
    int _showCount = 0;
    // A copy in the history of a card that was shown. When it comes back into play LoadSuc has woken it already, so
    // its first showing is no news.
    bool _wasShown = false;
    CountDown DoNextTag();
    // Tags that the running DoTag has still to call.
    std::vector<TagPtr> _turnTagCallList;
    // What other cards have changed in sum, by data id and by kind.
    FlatMap<int, int> _effectedByDataIds;
    FlatMap<std::string, int> _effectedByCIds;
    // Copies an object of the card's own class.
    CardPtr (*copier)(const BaseData&) = nullptr;
};

// The only way to make a card: it can then be copied. Rules use CardFactory, which also readies it for the run.
template <class Card, class Cfg>
std::shared_ptr<Card> NewCard(Cfg&& cfg) {
    auto card = std::make_shared<Card>(std::forward<Cfg>(cfg));
    card->copier = [](const BaseData& of) -> CardPtr { return std::make_shared<Card>(static_cast<const Card&>(of)); };
    return card;
}

}  // namespace duskvale
