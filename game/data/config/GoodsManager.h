#pragma once
#include <string>
#include <vector>

#include "engine/base/JsonMembers.h"
#include "game/data/config/Enums.h"
#include "game/framework/base/OrderedMap.h"

namespace duskvale {

// Anything that a player can own so many of.
struct GoodsCfg {
    int id = 0;
    std::string res;
    std::string goodsName;
    GoodsType goodsType = GoodsType::None;
    // For card fragments the card's id.
    int subType = 0;
    std::string remark;
    // Where players get it, for those who lack some.
    std::string source;

    int Id() const { return id; }
    void Members(engine::JsonMembers& json) {
        json("id", id);
        json("res", res);
        json("goodsName", goodsName);
        json("goodsType", goodsType);
        json("subType", subType);
        json("remark", remark);
        json("source", source);
    }
};

class GoodsManager {
  public:
    // The premium currency, stamina, the lottery's ticket, the pseudo-goods of a price in money, rune experience.
    static constexpr int Diamond = 15;
    static constexpr int HunHuo = 1;
    static constexpr int Zhaohuan = 79;
    static constexpr int RMB = 1000;
    static constexpr int FuWenExp = 80;

    static const GoodsCfg* GetGameGoods(int goodsId);
    static std::vector<const GoodsCfg*> GetAllByType(GoodsType type);
    static const GoodsCfg* GetByTypeAndSubType(GoodsType type, int subType);
    // The display grade.
    static int GetGoodsLv(int goodsId);

    // Ids of special goods, 0 when the table lacks them: otherworld cards, role experience, and the upgrade materials
    // of food, props, equipment and magic.
    static int YiJieKa();
    static int RoleExp();
    static int Food();
    static int Prop();
    static int Equip();
    static int Magic();

    static const OrderedMap<int, GoodsCfg>& InitGoodsCfg();
};

}  // namespace duskvale
