#include <charconv>

#include "server/Call.h"
#include "server/Handlers.h"
#include "server/Player.h"

namespace duskvale::server {

// A nickname is two ids of name parts, such as 3_17.
void ChangeNickname(Call& call) {
    const std::size_t cut = call.text.find('_');
    const auto isId = [](const std::string& text) {
        return !text.empty() && text.size() <= 6 && text.find_first_not_of("0123456789") == std::string::npos;
    };
    if (cut == std::string::npos || !isId(call.text.substr(0, cut)) || !isId(call.text.substr(cut + 1))) {
        throw BadRequest("昵称无效");
    }
    call.player->Set(Block::User, "nickName", call.text);
    call.player->SendChanges(call.reply);
}

// The tutorials that the player has finished, one bit each. A bit once set stays.
void GuideState(Call& call) {
    const auto number = [](const std::string& text) {
        std::int64_t mask = 0;
        const char* end = text.data() + text.size();
        const auto [last, error] = std::from_chars(text.data(), end, mask);
        if (error != std::errc() || last != end) throw BadRequest("请求无法识别");
        return mask;
    };
    const engine::Json& held = call.player->Get(Block::User, "guideState");
    const std::int64_t before = held.is_string() ? number(held.get<std::string>()) : 0;
    call.player->Set(Block::User, "guideState", std::to_string(before | number(call.text)));
}

// Steps within a tutorial are told for statistics alone, which this server does not keep.
void GuideStep(Call&) {}

}  // namespace duskvale::server
