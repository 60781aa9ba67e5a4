#pragma once
#include <memory>
#include <string>
#include <vector>

#include "game/board/parts/CardPart.h"
#include "game/framework/base/Callback.h"
#include "game/framework/time/CountDown.h"
#include "game/rules/Fwd.h"

namespace duskvale {

// The icon of one tag, with the turns that it has left.
class CardTag : public CardPart {
  public:
    CardTag(engine::Object& parent, TagPtr tag);

    const std::string& Id() const;
    // The tag may be another one of the same id.
    void SetData(TagPtr tag);
    void Show(bool showNow);
    // Ends when the icon has gone.
    CountDown Hide();

  private:
    TagPtr baseTag;
    engine::Ref<SpriteText> turnText;
};

// The column of a card's tags: the first three that have an icon. One that ends goes with a shake, and whatever comes
// then takes its place.
class TagBox {
  public:
    static constexpr int MaxTagIcon = 3;

    explicit TagBox(engine::Object& parent) : parent(parent) {}

    // A change that comes while another is shown follows it.
    void UpdateTagIcon(bool animate, const CardPtr& card);

  private:
    enum class Status { Idle, Running, WaitingAtOnce, WaitingAnimated };

    void DoTagAnimation(const std::vector<TagPtr>& tags);
    void RefreshTagForce(const std::vector<TagPtr>& tags);
    void RefreshTagOver();
    CardTag* Find(const std::string& id) const;
    void Insert(const TagPtr& tag, bool showNow);
    void ResetPosition();

    engine::Ref<engine::Object> parent;
    // Empty places are taken again, the one that became free last first.
    std::vector<std::unique_ptr<CardTag>> icons;
    std::vector<std::size_t> freed;
    Status tagUpdateStatus = Status::Idle;
    CardPtr CardInfo;
    Lifetime life;
};

}  // namespace duskvale
