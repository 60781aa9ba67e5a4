#include "game/data/config/GoodsManager.h"
#include "game/protocol/Codes.h"
#include "game/protocol/Requests.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/ranks/Ranks.h"
#include "server/store/Player.h"

namespace duskvale::server {

void Answer(Call& call, const Requests::UpdateNickname& request) {
    const std::string& name = request.nickname;
    const std::size_t cut = name.find('_');
    const auto isId = [](const std::string& text) {
        return !text.empty() && text.size() <= 6 && text.find_first_not_of("0123456789") == std::string::npos;
    };
    if (cut == std::string::npos || !isId(name.substr(0, cut)) || !isId(name.substr(cut + 1))) {
        throw BadRequest("昵称无效");
    }
    call.player->Set(Block::User, "nickName", name);
    call.player->SendChanges(call.reply);
}

// Of goods that the player owns, each of its kind.
void Answer(Call& call, const Requests::UpdateAdornment& request) {
    const auto wear = [&](const char* place, int goods, GoodsType type) {
        const bool isRight = call.catalogue.Row<GoodsCfg>(goods).goodsType == type;
        if (!isRight || call.player->Number(Block::Goods, goods) < 1) throw BadRequest("尚未拥有该装扮");
        call.player->Set(Block::User, place, goods);
    };
    wear("avatar", request.avatar, GoodsType::Avatar);
    wear("avatarBorder", request.avatarBorder, GoodsType::Border);
    wear("roleBorder", request.roleBorder, GoodsType::RoleBorder);
    call.player->SendChanges(call.reply);
}

void Answer(Call& call, const Requests::CardScore&) {
    call.reply.Add(Constants::ReceiveEventCode::CardScore, ResultsOf(*call.player, call.catalogue).cards);
}

// A bit once set stays.
void Answer(Call& call, const Requests::GuideComplete& request) {
    const engine::Json& held = call.player->Get(Block::User, "guideState");
    const std::int64_t before = held.is_string() ? engine::FromJson<std::int64_t>(held) : 0;
    call.player->Set(Block::User, "guideState", std::to_string(before | request.guideState));
}

// Steps within a tutorial are told for statistics alone, which this server does not keep.
void Answer(Call&, const Requests::GuideStepComplete&) {}

}  // namespace duskvale::server
