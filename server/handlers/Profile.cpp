#include "game/protocol/Requests.h"
#include "server/Call.h"
#include "server/Player.h"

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

// A bit once set stays.
void Answer(Call& call, const Requests::GuideComplete& request) {
    const engine::Json& held = call.player->Get(Block::User, "guideState");
    const std::int64_t before = held.is_string() ? engine::FromJson<std::int64_t>(held) : 0;
    call.player->Set(Block::User, "guideState", std::to_string(before | request.guideState));
}

// Steps within a tutorial are told for statistics alone, which this server does not keep.
void Answer(Call&, const Requests::GuideStepComplete&) {}

}  // namespace duskvale::server
