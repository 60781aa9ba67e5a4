#include "game/data/goods/GameGoodsJsonConverter.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/protocol/records/RewardItemVo.h"

namespace duskvale {

engine::Json GameGoodsJsonConverter::WriteJson(const GameGoods& goods) {
    return {{"t", static_cast<int>(goods.type)}, {"st", goods.subType}, {"id", goods.goodsId}, {"q", goods.count}};
}

std::optional<GameGoods> GameGoodsJsonConverter::ReadJson(const engine::Json& in, const std::string& path) {
    if (!in.is_object()) {
        engine::Log::Error("游戏奖励读取失败");
        return {};
    }
    try {
        RewardItemVo item;
        item.type = static_cast<RewardType>(in.value("t", 0));
        item.id = in.value("id", 0);
        item.num = in.value("q", 0);
        return GameGoods::Create(item);
    } catch (const std::exception& error) {
        engine::Log::Error("处理GameGoods异常,path:" + path + ":" + error.what());
        return {};
    }
}

void to_json(engine::Json& out, const SavedAsGoods& goods) {
    out = engine::Json::array();
    for (const RewardItemVo& reward : goods.rewards)
        out.push_back(GameGoodsJsonConverter::WriteJson(GameGoods::Create(reward)));
}

void from_json(const engine::Json& in, const SavedAsGoods& goods) {
    goods.rewards.clear();
    for (std::size_t i = 0; i < in.size(); ++i) {
        const auto read = GameGoodsJsonConverter::ReadJson(in[i], "[" + std::to_string(i) + "]");
        if (!read || read->type == GoodsType::None) continue;
        RewardItemVo& reward = goods.rewards.emplace_back();
        reward.type = static_cast<RewardType>(read->type);
        reward.id = read->goodsId;
        reward.num = read->count;
    }
}

}  // namespace duskvale
