#include "game/protocol/Codes.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/DateArray.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Chapters.h"
#include "server/RunCosts.h"
#include "server/Stamina.h"
#include "server/handlers/Challenges.h"
#include "server/handlers/Souls.h"
#include "server/matches/MatchServer.h"
#include "server/ranks/Ranks.h"
#include "server/store/Accounts.h"
#include "server/store/Player.h"

namespace duskvale::server {
namespace {

namespace Codes = Constants::ReceiveEventCode;

constexpr int byPhone = 1;  // a LoginVo's loginType

void Refuse(Call& call, const char* why) {
    call.reply.Fail(Codes::LoginResult, Constants::ReplyStatus::Refused, why);
}

std::optional<int> AuthenticatePhone(Call& call, const LoginVo& login) {
    const std::string refusal = call.accounts.codes.Refusal(PhoneCodes::toLogin, login.account, login.code, call.now);
    if (refusal.empty()) return call.accounts.OfPhone(login.account);
    Refuse(call, refusal.c_str());
    return std::nullopt;
}

// The account that the request proves to own; the reply says why when there is none.
std::optional<int> Authenticate(Call& call, const LoginVo& login) {
    if (login.loginType == byPhone) return AuthenticatePhone(call, login);
    std::optional<int> player;
    if (!login.channelUserId.empty() && !login.sId.empty()) {
        player = call.accounts.Find(login.channelId, login.channelUserId, login.sId);
        if (player) call.accounts.RememberDevice(login.deviceId, *player);
    } else if (login.channelUserId.empty() && !login.deviceId.empty()) {
        player = call.accounts.OfDevice(login.deviceId);
    }
    if (!player) Refuse(call, "账号验证失败");
    return player;
}

// Logins without a zone go to the current one.
bool IsOpen(const std::vector<ZoneStatusVo>& zones, int zoneId) {
    constexpr int closed = 3;
    for (const ZoneStatusVo& zone : zones)
        if (zoneId == 0 ? zone.isCurrent : zone.zoneId == zoneId) return zone.status != closed;
    return false;
}

// What somebody owns who plays for the first time.
void Begin(Player& player, const Catalogue& catalogue) {
    const NewPlayer& start = catalogue.Rules().newPlayer;
    const auto fill = [&](Block block, const engine::Json& entries) {
        for (const auto& [key, value] : entries.items()) player.Set(block, key, value);
    };
    fill(Block::User, start.user);
    fill(Block::Goods, start.goods);
    fill(Block::Cards, start.cards);
    fill(Block::Roles, start.roles);
    fill(Block::Chapters, start.chapters);
    fill(Block::CardSets, start.cardSets);
    fill(Block::Runes, start.runes);
}

}  // namespace

void Answer(Call& call, const Requests::LoginAccount& login) {
    if (Authenticate(call, login)) call.reply.Add(Codes::Zones, call.catalogue.Rules().sentZones);
}

void Answer(Call& call, const Requests::GetZones&) {
    call.reply.Add(Codes::Zones, call.catalogue.Rules().sentZones);
}

void Answer(Call& call, const Requests::Login& login) {
    const UpdateRule& update = call.catalogue.Rules().update;
    if (login.versionCode < update.LeastCode())
        return call.reply.Add(Codes::LoginResult, {{"updateUrl", update.address}});
    const std::optional<int> id = Authenticate(call, login);
    if (!id) return;
    if (!IsOpen(call.catalogue.Rules().zones, login.zoneId)) {
        return Refuse(call, "该区服暂未开放");
    }
    Player player(call.database, *id);
    if (player.All(Block::User).empty()) {
        Begin(player, call.catalogue);
        if (login.loginType == byPhone) player.Set(Block::User, "phoneNo", login.account);
    }
    OpenChapters(player, call.catalogue);
    OpenFloors(player, call.catalogue);
    const int givenBack = GiveBackUnplayedRuns(call, player);
    const engine::Json stamina = engine::ToJson(StaminaRecord(player, call.catalogue, call.now));
    DateTime lastSoulTime = LastSoulTime(player, call.now), challengeTime = ChallengeRewardTime(player, call.now);
    if (player.Save()) NoteRanks(call.database, player, call.catalogue);
    const engine::Json& guide = player.Get(Block::User, "guideState");
    call.reply.Add(Codes::LoginResult, {{"userId", *id},
                                        {"updateUrl", ""},
                                        {"account", call.accounts.NameOf(*id)},
                                        {"birthday", nullptr},
                                        {"token", call.accounts.OpenSession(*id, call.now)},
                                        {"hunHuo", stamina},
                                        {"givenBack", givenBack},
                                        {"hasMatch", call.matches && call.matches->Awaits(*id)},
                                        {"v", engine::ToJson(player.Versions())},
                                        {"lastSoulTime", DateArray{lastSoulTime}},
                                        {"challengeTime", DateArray{challengeTime}},
                                        {"guideState", guide.is_string() ? std::stoll(guide.get<std::string>()) : 0},
                                        {"cfg", call.catalogue.Rules().sentSettings}});
}

}  // namespace duskvale::server
