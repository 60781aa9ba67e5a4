#include <gtest/gtest.h>

#include <filesystem>
#include <iostream>

#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "engine/net/Http.h"
#include "game/framework/base/Tools.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/RunEnd.h"
#include "tests/trials/Ways.h"

// Answers that no sound server gives. Afterwards the player must get to the lobby and into a run, now and after a
// restart, with nothing but the buttons that the game offers.

using engine::HttpResponse;
using engine::Json;

namespace {

// Every envelope of the answer gets another payload.
void Payload(HttpResponse& response, const std::string& data) {
    Json envelopes = Json::parse(response.body, nullptr, false);
    if (!envelopes.is_array()) return;
    for (Json& envelope : envelopes) envelope["data"] = data;
    response.body = envelopes.dump();
}
void Payload(HttpResponse& response, const Json& data) {
    Payload(response, duskvale::Tools::EncodeStringData(data, true));
}
// With the versions that the game expects, and nothing that it can use.
void Hollow(HttpResponse& response, const Json& data) {
    Json envelopes = Json::parse(response.body, nullptr, false);
    if (!envelopes.is_array()) return;
    for (Json& envelope : envelopes) {
        const std::string text = envelope["data"];
        if (text.empty()) continue;
        Json block = duskvale::Tools::DecodeStringDataJson(text);
        if (block.is_object() && block.contains("data")) block["data"] = data;
        envelope["data"] = duskvale::Tools::EncodeStringData(block, true);
    }
    response.body = envelopes.dump();
}
void Body(HttpResponse& response, const std::string& body) {
    response.status = 200;
    response.body = body;
}
void Status(HttpResponse& response, int status) {
    response.status = status;
    response.body = "<html>";
}

const std::pair<const char*, void (*)(HttpResponse&)> kinds[] = {
    {"no answer", [](HttpResponse& r) { Status(r, 0); }},
    {"401", [](HttpResponse& r) { Status(r, 401); }},
    {"404", [](HttpResponse& r) { Status(r, 404); }},
    {"500", [](HttpResponse& r) { Status(r, 500); }},
    {"502", [](HttpResponse& r) { Status(r, 502); }},
    {"nothing", [](HttpResponse& r) { Body(r, ""); }},
    {"null", [](HttpResponse& r) { Body(r, "null"); }},
    {"[]", [](HttpResponse& r) { Body(r, "[]"); }},
    {"{}", [](HttpResponse& r) { Body(r, "{}"); }},
    {"[null, 7]", [](HttpResponse& r) { Body(r, "[null, 7, {}, [[]]]"); }},
    {"a page", [](HttpResponse& r) { Body(r, "<html>log in to this network</html>"); }},
    {"deep", [](HttpResponse& r) { Body(r, std::string(100000, '[')); }},
    {"half", [](HttpResponse& r) { r.body.resize(r.body.size() / 2); }},
    {"a changed letter",
     [](HttpResponse& r) {
         if (!r.body.empty()) r.body[r.body.size() * 2 / 3] ^= 3;
     }},
    {"empty payloads", [](HttpResponse& r) { Payload(r, std::string()); }},
    {"payload 7", [](HttpResponse& r) { Payload(r, Json(7)); }},
    {"payload {}", [](HttpResponse& r) { Payload(r, Json::object()); }},
    {"payload [[]]", [](HttpResponse& r) { Payload(r, Json::parse("[[]]")); }},
    {"hollow {}", [](HttpResponse& r) { Hollow(r, Json::object()); }},
    {"hollow []", [](HttpResponse& r) { Hollow(r, Json::array()); }},
    {"refused", [](HttpResponse& r) { Body(r, R"([{"event":0,"code":1,"msg":"no"}])"); }},
};

const char* const requests[] = {"configFileInfo", "loginAccount", "loginZone",       "sd/syncData",
                                "sd/lottery",     "sd/hunhuo",    "nickname",        "/guide",
                                "gameStart",      "gameOver",     "achieveComplete", "soul",
                                "jyPart",         "roleUpgrade",  "cardset",         "changeCardSet"};

// One request of each kind that a player in the lobby may send.
void AskForAll(Game& game) {
    namespace Requests = duskvale::Requests;
    using duskvale::SendEventLogic;
    SendEventLogic::Ask(Requests::GetHunHuo{});
    SendEventLogic::Ask(Requests::GuideComplete{1});
    duskvale::GameOverReq report;
    report.gameId = 1;
    SendEventLogic::GameOver(report, {});
    SendEventLogic::Ask(Requests::AchieveComplete{1});
    SendEventLogic::Ask(Requests::SoulCollect{1});
    SendEventLogic::Ask(Requests::JiYiPartCollect{1});
    SendEventLogic::Ask(Requests::RoleUpgrade{});
    SendEventLogic::Ask(Requests::SwitchCardSet{1});
    duskvale::CardSetNode deck;
    deck.id = 1;
    deck.setName = "a";
    SendEventLogic::Ask(Requests::EditCardSet{deck});
    game.Wait(3);
}

// Plays from nothing, or from what there is, into a run.
void Play(Game& game) {
    ReachLobby(game);
    AskForAll(game);
    ReachRun(game);
}

}  // namespace

class Answers : public testing::TestWithParam<const char*> {};

TEST_P(Answers, ThatMakeNoSenseLeaveAWayOn) {
    int tried = 0, survived = 0;
    for (const auto& [kind, change] : kinds) {
        SCOPED_TRACE(kind);
        std::cout << GetParam() << ": " << kind << std::endl;  // the last one, should it end the program
        ++tried;
        int left = 3;
        Game::onAnswer = [&, change = change](const std::string& url, HttpResponse& response) {
            if (url.find(GetParam()) != std::string::npos && left-- > 0) change(response);
        };
        try {
            Game game;
            game.Expect("");
            Play(game);
            game.Restart();
            Play(game);
            ++survived;
        } catch (const std::exception& error) {
            ADD_FAILURE() << error.what();
        }
    }
    Game::onAnswer = nullptr;
    std::cout << tried << " answers, " << survived << " survived\n";
}
INSTANTIATE_TEST_SUITE_P(To, Answers, testing::ValuesIn(requests));

TEST(Network, MayGoAtAnyMoment) {
    constexpr int steps = 16;
    int survived = 0;
    for (int step = 0; step < steps; ++step) {
        SCOPED_TRACE(step);
        int answer = 0;
        Game::onAnswer = [&](const std::string&, HttpResponse& response) {
            if (answer >= step && answer < step + 8) Status(response, 0);
            ++answer;
        };
        try {
            Game game;
            game.Expect("");
            Play(game);
            ++survived;
        } catch (const std::exception& error) {
            ADD_FAILURE() << error.what();
        }
    }
    Game::onAnswer = nullptr;
    std::cout << steps << " losses of the server, " << survived << " survived\n";
}

TEST(Clock, MayJumpAtAnyMoment) {
    constexpr std::int64_t day = 86400000;
    int tried = 0, survived = 0;
    for (const std::int64_t jump : {day, -day, 365 * day, -365 * day}) {
        for (int step = 0; step < 12; ++step) {
            SCOPED_TRACE(std::to_string(jump / day) + " days at " + std::to_string(step));
            ++tried;
            int answer = 0;
            Game::onAnswer = [&](const std::string&, HttpResponse&) {
                if (answer++ == step) engine::Clock::Hold(engine::Clock::UnixMs() + jump);
            };
            try {
                Game game;
                game.Expect("");
                Play(game);
                ++survived;
            } catch (const std::exception& error) {
                ADD_FAILURE() << error.what();
            }
        }
    }
    Game::onAnswer = nullptr;
    std::cout << tried << " jumps of the clock, " << survived << " survived\n";
}
