#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/JsonMembers.h"
#include "game/data/ColorText.h"
#include "game/data/config/TagVo.h"
#include "game/framework/time/CountDown.h"
#include "game/rules/run/ValChange.h"

namespace duskvale {

class IShield;

// A status effect or affix of a card. The row of its id names its class; see TagFactory.
//
// A hook may take the tag off its card, even in the middle: whoever calls a hook holds the tag meanwhile.
class BaseTag : public std::enable_shared_from_this<BaseTag> {
  public:
    // 0 turns are for good, like -1.
    BaseTag(const TagVo& cfg, int turnCount) : cfg(&cfg), turnCount(turnCount == 0 ? -1 : turnCount) {}
    virtual ~BaseTag() = default;

    const std::string& TagId() const { return cfg->tagId; }
    // The card that has the tag; none before it was added and once the card is gone.
    CardPtr Owner() const { return owner.lock(); }
    // The owner, when it is a role.
    RolePtr OwnerRole() const;
    void SetOwner(const CardPtr& card) { owner = card; }

    virtual std::string Pic() const { return cfg->res; }
    virtual bool ShowIcon() const { return cfg->showIcon == 1; }
    virtual bool ShowDetail() const { return cfg->showDetail == 1; }
    virtual bool CanPurify() const { return cfg->canPurify == 1; }
    virtual bool ClearInHand() const { return cfg->keepInHand == 0; }
    virtual TagType GetTagType() const { return cfg->tagType; }
    virtual std::string NameKey() const { return cfg->nameKey; }
    // Tags with a lower number act first in a turn.
    virtual int TagCallSort() const { return cfg->callSort; }
    // The number on the icon.
    virtual int ShowVal() const = 0;
    // -1: for good.
    virtual int GetTurnCount() const { return turnCount; }
    virtual int GetTagLevel() const { return 1; }
    virtual int GetVal() const { return 0; }
    virtual std::string GetName() const;
    virtual ColorTexts GetRemark_ZH_CN() const = 0;

    // Once, before the tag has an owner; not when it is read from JSON or copied.
    virtual void Init(const std::vector<int>& /*initParam*/) {}
    // The tag has come onto a card that had none of its id.
    virtual CountDown OnAdd() { return {}; }
    // Its id is given to the card again.
    virtual CountDown Append(int tagTurnCount, const std::vector<int>& initParam) = 0;
    // The tag's part in its owner's turn.
    virtual CountDown OnTurnOver();
    // More or fewer turns; at 0 the tag leaves its card.
    virtual CountDown TurnAdd(int val);
    // The owner died of this change.
    virtual CountDown OnDie(const ValChangeInfo& /*source*/) { return {}; }
    // The tag has been taken off its card; not when the card died.
    virtual void OnRemoved() {}
    // Something cleans the card; `all` takes every stack of a stacking tag.
    virtual void Purify(bool all);
    // The owner was restored, from JSON or from the history.
    virtual void LoadSuc() {}
    // Set for tags that take damage off a role.
    virtual IShield* AsShield() { return nullptr; }

    TagPtr DeepCopy() const { return copier(*this); }

    virtual void Members(engine::JsonMembers& json);
    // None for a tag that the table does not know. Init is not called.
    static TagPtr FromJson(const engine::Json& in);

    const TagVo* cfg;
    int turnCount;
    // The numbers that the tag was made with, where its class keeps them.
    std::vector<int> tagParas;
    // Orders tags that act in the same place: 0, or the data id taken by a stacking tag's oldest stack.
    int index = 0;

  protected:
    BaseTag(const BaseTag&) = default;

    // What the class saves besides the members of every tag.
    virtual void OwnMembers(engine::JsonMembers& /*json*/) {}

    // Takes the tag off its owner, if it has one.
    void RemoveSelf();
    // A share of the owner's base value in points, at least 1.
    int PercentOfBase(int percent) const;
    // The owner's view on the board, if it has one.
    ViewPtr OwnerView() const;
    // Changes a card's value in the owner's name and shows it.
    ValChangeResult ChangeCard(const CardPtr& card, int val, ChangeType type, NatureType nature = NatureType::None,
                               ChangeWay way = ChangeWay::Space) const;
    // Ways to be purified: with sound and light, or with the sound alone. Both ignore CanPurify.
    void PurifyWithEffect();
    void PurifyWithSound();

  private:
    template <class Tag>
    friend std::shared_ptr<Tag> NewTag(const TagVo& cfg, int turnCount);

    std::weak_ptr<BaseData> owner;
    // Copies an object of the tag's own class.
    TagPtr (*copier)(const BaseTag&) = nullptr;
};

// The only way to make a tag: it can then be copied.
template <class Tag>
std::shared_ptr<Tag> NewTag(const TagVo& cfg, int turnCount) {
    auto tag = std::make_shared<Tag>(cfg, turnCount);
    tag->copier = [](const BaseTag& of) -> TagPtr { return std::make_shared<Tag>(static_cast<const Tag&>(of)); };
    return tag;
}

}  // namespace duskvale
