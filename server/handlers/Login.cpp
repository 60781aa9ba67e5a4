#include "server/Accounts.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Handlers.h"
#include "server/Player.h"
#include "server/Stamina.h"

namespace duskvale::server {
namespace {

constexpr int loginResult = 10000;
constexpr int zones = 30021;

std::string TextOf(const engine::Json& object, const char* member) {
    const engine::Json& value = MemberOf(object, member);
    return value.is_string() ? value.get<std::string>() : "";
}

// The account that the request proves to own; the reply says why when there is none.
std::optional<int> Authenticate(Call& call, const engine::Json& login) {
    if (IntOf(login, "loginType") != 0) {
        call.reply.Fail(loginResult, 1, "此服务器不支持手机号登录");
        return std::nullopt;
    }
    const std::string user = TextOf(login, "channelUserId");
    const std::string session = TextOf(login, "sId");
    if (user.empty() || session.empty()) {
        call.reply.Fail(loginResult, 1, "缺少账号信息");
        return std::nullopt;
    }
    const std::optional<int> player = call.accounts.Find(IntOf(login, "channelId"), user, session);
    if (!player) call.reply.Fail(loginResult, 1, "账号验证失败");
    return player;
}

bool IsOpen(const engine::Json& zoneList, int zoneId) {
    for (const engine::Json& zone : zoneList) {
        if (IntOf(zone, "zoneId") == zoneId) return IntOf(zone, "status") != 3;
    }
    return false;
}

// What somebody owns who plays for the first time.
void Begin(Player& player, const Catalogue& catalogue) {
    const engine::Json& start = MemberOf(catalogue.Rules(), "newPlayer");
    const auto fill = [&](Block block, const char* member) {
        const engine::Json& entries = MemberOf(start, member);
        if (!entries.is_object()) return;
        for (const auto& [key, value] : entries.items()) player.Set(block, key, value);
    };
    fill(Block::User, "user");
    fill(Block::Goods, "goods");
    fill(Block::Cards, "cards");
    fill(Block::Roles, "roles");
    fill(Block::Chapters, "chapters");
    fill(Block::CardSets, "cardSets");
}

}  // namespace

void LoginAccount(Call& call) {
    if (Authenticate(call, call.Object())) call.reply.Add(zones, MemberOf(call.catalogue.Rules(), "zones"));
}

void LoginZone(Call& call) {
    const engine::Json login = call.Object();
    const std::optional<int> id = Authenticate(call, login);
    if (!id) return;
    if (!IsOpen(MemberOf(call.catalogue.Rules(), "zones"), IntOf(login, "zoneId"))) {
        call.reply.Fail(loginResult, 1, "该区服暂未开放");
        return;
    }
    Player player(call.database, *id);
    if (player.All(Block::User).empty()) Begin(player, call.catalogue);
    player.Save();
    const engine::Json& guide = player.Get(Block::User, "guideState");
    call.reply.Add(loginResult, {{"userId", *id},
                                 {"updateUrl", ""},
                                 {"account", TextOf(login, "channelUserId")},
                                 {"birthday", nullptr},
                                 {"token", call.accounts.OpenSession(*id)},
                                 {"hunHuo", StaminaRecord(player, call.catalogue, call.now)},
                                 {"v", player.Versions()},
                                 {"lastSoulTime", nullptr},
                                 {"challengeTime", nullptr},
                                 {"guideState", guide.is_string() ? std::stoll(guide.get<std::string>()) : 0},
                                 {"cfg", MemberOf(call.catalogue.Rules(), "settings")}});
}

}  // namespace duskvale::server
