#include "tools/balance/Account.h"

#include <algorithm>
#include <map>

#include "game/framework/base/Tools.h"
#include "game/protocol/Codes.h"
#include "game/protocol/Requests.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Routes.h"
#include "server/handlers/Tasks.h"
#include "server/store/Tables.h"
#include "tools/balance/PlayedRun.h"

namespace duskvale::balance {

using engine::Json;
using server::Block;
namespace Codes = Constants::ReceiveEventCode;

Account::Account(const server::Catalogue& catalogue) : catalogue(catalogue) {
    server::PrepareTables(database, catalogue);
    Requests::Login login;
    login.channelId = 1;
    login.channelUserId = "player";
    login.sId = "session";
    login.zoneId = 1;
    const Json result = Ask(login, Codes::LoginResult);
    player.emplace(database, result.at("userId").get<int>());
}

Json Account::Ask(const HttpEventConfig& at, const std::string& text, int code) {
    server::Call call{database, accounts, catalogue, now, text};
    call.player = player ? &*player : nullptr;
    const bool isGet = at.method == HttpEventConfig::Get;
    if (isGet && !text.empty()) call.query = Json::parse(text);
    if (player) server::BeginTasks(call);
    try {
        server::FindRoute(isGet ? "GET" : "POST", at.path)->answer(call);
    } catch (const server::BadRequest&) {
        return nullptr;
    }
    if (player) player->Save();
    for (const Json& envelope : Json::parse(call.reply.Body())) {
        if (envelope["event"] != code || envelope["code"] != 0) continue;
        const std::string data = envelope["data"];
        return data.empty() ? Json() : Tools::DecodeStringDataJson(data);
    }
    return nullptr;
}

bool Account::CanPay(const OrderedMap<int, int>* price) const {
    return price && std::all_of(price->begin(), price->end(), [this](const auto& item) {
               return player->Number(Block::Goods, item.first) >= item.second;
           });
}

PlayerFacts Account::Facts() const {
    PlayerFacts facts;
    for (const auto& [card, level] : player->All(Block::Cards).items()) facts.cardLevels[std::stoi(card)] = level;
    for (const Json& role : player->All(Block::Roles)) facts.roleLevels[role["roleId"]] = role["lv"];
    for (const auto& [fragment, owned] : player->All(Block::Fragments).items())
        facts.fragments.insert(std::stoi(fragment));
    for (const auto& [monster, flags] : player->All(Block::Monsters).items()) {
        if (flags.get<int>() & server::soulFlag) facts.souls.insert(std::stoi(monster));
        if (flags.get<int>() & server::unlockedFlag) facts.monsters.insert(std::stoi(monster));
    }
    return facts;
}

std::optional<GameStartResult> Account::StartRun(int chapter, int node, int difficulty, int role) {
    Requests::GameStart request;
    request.gameMode = GameMode::Level;
    request.chapter = chapter;
    request.nodeNo = node;
    request.difficultyMode = static_cast<LevelDifficultyMode>(difficulty);
    request.roleId = role;
    request.cardSet = 1;
    const Json record = Ask(request, Codes::GameStart);
    if (record.is_null()) return {};
    auto start = engine::FromJson<GameStartResult>(record);
    start.player = Facts();
    return start;
}

void Account::Report(const GameStartResult& start, const PlayedRun& run) {
    for (const int id : run.achievements) Ask(Requests::AchieveComplete{id});
    for (const int id : run.fragments) Ask(Requests::JiYiPartCollect{id});
    for (const int id : run.souls) Ask(Requests::SoulCollect{id});

    constexpr int won = 1, died = 2;
    Requests::GameOver report;
    report.gameId = start.gameId;
    report.stepCount = run.steps;
    report.mapLv = run.level;
    report.overType = run.end == PlayedRun::Won ? won : died;
    report.exp = run.exp;
    report.unlockMonster = run.monsters;
    Ask(report, Codes::GameOver);
}

}  // namespace duskvale::balance
