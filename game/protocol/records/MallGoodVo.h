#pragma once
#include <string>
#include <vector>

#include "game/protocol/MallKinds.h"
#include "game/protocol/records/RewardItemVo.h"

namespace duskvale {

// An offer of the shops.
struct MallGoodVo {
    int id = 0;
    std::string title;
    // How often it may be bought: the period's kind and the number of times.
    int limitsType = 0;
    int limitsNum = 0;
    int price = 0;
    // The reduced price, or -1.
    int promotion = -1;
    std::string res;
    // The goods that it is paid with.
    int goodId = 0;
    std::vector<RewardItemVo> items;
    // The shop that offers it.
    int mallType = 0;
    int deliveryType = 0;

    int Id() const { return id; }
    int GetNowPrice() const { return promotion >= 0 ? promotion : price; }
    float GetDiscount() const { return promotion < 0 || price == 0 ? 1.0f : static_cast<float>(promotion) / price; }

    // What the mystery shop sells counts anew with each stock; its gifts, and all others, with the days.
    bool IsOfStock() const { return mallType == static_cast<int>(MallType::ShenMi) && GetNowPrice() > 0; }
    // Tells whoever has had all that he may when there will be more.
    const char* SoldOutText() const {
        if (IsOfStock()) return "已售罄，换货后再来";
        switch (static_cast<LimitsType>(limitsType)) {
            case LimitsType::Day:
                return GetNowPrice() > 0 ? "今天已买完，明天再来" : "今天已领取，明天再来";
            case LimitsType::Week:
                return "本周已买完，下周再来";
            case LimitsType::Month:
                return "本月已买完，下月再来";
            default:
                return limitsNum == 1 ? "只能购买一次" : "已达到购买次数上限";
        }
    }

    void Members(engine::JsonMembers& json) {
        json("id", id);
        json("title", title);
        json("limitsType", limitsType);
        json("limitsNum", limitsNum);
        json("price", price);
        json("promotion", promotion);
        json("res", res);
        json("goodId", goodId);
        json("items", items);
        json("mallType", mallType);
        json("deliveryType", deliveryType);
    }
};

}  // namespace duskvale
