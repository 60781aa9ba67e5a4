#include "game/protocol/records/MailInfo.h"

#include "engine/base/Json.h"

namespace duskvale {

void to_json(engine::Json& out, const GoodsText& text) {
    out = text.goods.empty() ? "" : engine::ToJson(text.goods).dump();
}

void from_json(const engine::Json& in, GoodsText& text) {
    const auto list = in.get<std::string>();
    text.goods.clear();
    if (!list.empty()) engine::FromJson(engine::Json::parse(list), text.goods);
}

}  // namespace duskvale
