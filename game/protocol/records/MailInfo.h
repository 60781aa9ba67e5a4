#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/base/JsonMembers.h"
#include "game/framework/time/DateTime.h"
#include "game/protocol/records/DateArray.h"
#include "game/protocol/records/RewardItemVo.h"

namespace duskvale {

// Wraps a list of rewards that is JSON text within its record; an empty list is an empty text.
struct GoodsText {
    std::vector<RewardItemVo>& goods;
};
void to_json(engine::Json& out, const GoodsText& text);
void from_json(const engine::Json& in, GoodsText& text);

// A letter in the player's mail box. In the list of all letters, `content` is still empty.
class MailInfo {
  public:
    enum Status { Unread = 0, Read = 1, Done = 2 };  // Done: nothing is left in it, and it may be thrown away

    int id = 0;
    int mailType = 0;
    std::string title;
    int status = Unread;
    std::string content;
    DateTime invalidTime;  // from then on it is gone
    DateTime createTime;

    // What came with it.
    const std::vector<RewardItemVo>& GetRewards() const { return _rewards; }
    void SetGoods(std::vector<RewardItemVo> goods) { _rewards = std::move(goods); }
    bool HasGoods() const { return !_rewards.empty(); }
    // Something in it waits to be taken.
    bool HasGift() const { return HasGoods() && status != Done; }

    void Members(engine::JsonMembers& json) {
        json("id", id);
        json("mailType", mailType);
        json("title", title);
        json("status", status);
        json("content", content);
        json("invalidTime", DateArray{invalidTime});
        json("createTime", DateArray{createTime});
        json("goods", GoodsText{_rewards});
    }

  private:
    std::vector<RewardItemVo> _rewards;
};

}  // namespace duskvale
