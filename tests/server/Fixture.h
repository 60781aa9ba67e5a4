/*
 * Gives the server tests a running GameServer, a client to talk to it and helpers to read what
 * comes back. Each test has a new folder whose database outlives a restart, so that a test can
 * replace the server and find its players again. A request goes out through Post, Get or Send,
 * Read unpacks the answer into envelopes, and Data picks one payload by its event number. Login
 * must come before requests that need a player, because it fills the token that Post and Get send
 * along.
 */
#pragma once
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "game/framework/base/Guid.h"
#include "game/framework/base/Tools.h"
#include "server/GameServer.h"
#include "tests/server/WebClient.h"

namespace duskvale::server {

// Two chapters: the first with two boss nodes, Normal and Nightmare, the second with one node.
inline engine::Json SmallTables() {
    // The outer lists of lvArray and fReward run side by side, one entry for each difficulty: two
    // in the first chapter, one in the second. Only node 1 of chapter 1 has a reward, and only in
    // its first entry.
    return engine::Json::parse(R"({
        "goods": [{"id": 2, "goodsType": 1, "subType": 0}, {"id": 3, "goodsType": 3, "subType": 0},
                  {"id": 7, "goodsType": 7, "subType": 2}],
        "role": [{"id": 1, "maxHp": [30, 35], "armor": [0, 1], "handCardCount": [3, 3], "unlockNeed": 0},
                 {"id": 2, "maxHp": [40], "armor": [2], "handCardCount": [4], "unlockNeed": 10}],
        "card": [{"id": 1}, {"id": 7}],
        "monster": [{"id": 5}, {"id": 9, "bossType": 1}],
        "achieve": [{"id": 1}, {"id": 84}],
        "jiyi": [{"id": 3}],
        "chapterCfg": [
            {"chapterId": 1, "cost": 5, "state": 2, "nodes": [
                {"no": 1, "lvArray": [[{"unlockCards": [{"cardId": 20}]}, {"unlockCards": [{"cardId": 21}]}], [{}]],
                 "fReward": [[{"type": 1, "id": 2, "num": 50}, {"type": 10002, "id": 2, "num": 1}], []]},
                {"no": 2, "lvArray": [[{}], [{}]], "fReward": [[], []]}]},
            {"chapterId": 2, "cost": 5, "state": 1, "nodes": [{"no": 1, "lvArray": [[{}]], "fReward": [[]]}]}]
    })");
}

// Tests take a copy and change single entries before they start a server, so a number altered here
// moves the expected sums in several test files, such as the 10 goods of id 2 a new player owns.
inline engine::Json SmallRules() {
    return engine::Json::parse(R"({
        "staminaMax": 20,
        "settings": {"hunHuoInterval": 300},
        "zones": [{"zoneId": 1, "name": "one", "status": 2, "isCurrent": "1"}, {"zoneId": 2, "name": "two", "status": 3}],
        "newPlayer": {"user": {"nickName": "", "guideState": "0", "maxHp": 2},
                      "goods": {"2": 10}, "cards": {"1": 1, "7": 1},
                      "roles": {"1": {"roleId": 1, "lv": 2, "exp": 0, "ss": 1}},
                      "chapters": {"1": {"i": 1, "um": 0, "un": 1, "sp": [], "sa": [], "el": 0, "nodes": []}},
                      "cardSets": {"1": {"id": 1, "setName": "a", "cardId": [1, 7], "isShow": 1, "isUsing": 1}}},
        "run": {"cardsPerLevel": 3, "maxExperience": 1000, "maxCardsByRunes": 10}
    })");
}

// A file of the game as it is shipped.
inline engine::Json ReadContent(const std::string& name) {
    // The path is relative, so the tests must run in the directory that holds content.
    std::ifstream file("content/" + name);
    return engine::Json::parse(file);
}

// The event says what kind of message it is, the code whether it went well: 0 is success in these
// tests. The data is null when the server sent an empty string.
struct Envelope {
    int event;
    int code;
    std::string msg;
    engine::Json data;
};

// A server over real HTTP with a database of its own, and a player's requests to it.
class ServerTest : public testing::Test {
  protected:
    // The new Guid keeps tests that run at the same time out of each other's database. The server
    // starts here and not in SetUp, so that constructors of derived fixtures can already replace
    // it and log in.
    ServerTest() : folder(std::filesystem::temp_directory_path() / ("duskvale-" + NewGuid())) {
        std::filesystem::create_directories(folder);
        Restart();
    }
    ~ServerTest() override {
        // The server goes first, as it works with the database in the folder that is removed next.
        server.reset();
        std::filesystem::remove_all(folder);
    }

    void Restart() {
        // Without this the assignment in StartServer would build the new server while the old one
        // still had players.db open. Whoever calls StartServer directly has to do the same.
        server.reset();
        StartServer(SmallTables(), SmallRules());
    }
    void StartServer(const engine::Json& tables, const engine::Json& rules) {
        server = std::make_unique<GameServer>((folder / "players.db").string(), tables, rules);
        server->Start();
        // The address is asked for after Start, and the client is made anew because the old one
        // points to the former server.
        http = std::make_unique<WebClient>(server->Address());
    }

    WebClient::Answer Post(const std::string& path, const std::string& body, const std::string& requestId = {}) {
        WebClient::Headers headers = {{"clientToken", token}};
        // A repeated id brings back the stored answer of a purchase or draw, so the header is left
        // out unless a test wants just that.
        if (!requestId.empty()) headers["requestId"] = requestId;
        return http->Post("/server/client/" + path, headers, body);
    }
    WebClient::Answer Get(const std::string& path, const std::string& requestId = {}) {
        return http->Get("/server/client/" + path, {{"clientToken", token}, {"requestId", requestId}});
    }

    static std::vector<Envelope> Read(const WebClient::Answer& answer) {
        std::vector<Envelope> envelopes;
        if (answer.status != 200) {
            // The test is marked as failed but goes on with an empty list, in which Data finds
            // null.
            ADD_FAILURE() << "no answer, or status " << answer.status;
            return envelopes;
        }
        for (const engine::Json& item : engine::Json::parse(answer.body)) {
            // The payload is a string within the JSON, encoded once more, and needs its own
            // decoding.
            const std::string data = item["data"];
            envelopes.push_back({item["event"], item["code"], item["msg"],
                                 data.empty() ? engine::Json() : Tools::DecodeStringDataJson(data)});
        }
        return envelopes;
    }
    std::vector<Envelope> Send(const std::string& path, const engine::Json& body) {
        return Read(Post(path, body.dump()));
    }

    // Collects the event numbers, not the field named code.
    static std::vector<int> Codes(const std::vector<Envelope>& envelopes) {
        std::vector<int> codes;
        for (const Envelope& envelope : envelopes) codes.push_back(envelope.event);
        return codes;
    }
    // The payload of an envelope, null when there is none of that code.
    static engine::Json Data(const std::vector<Envelope>& envelopes, int event) {
        for (const Envelope& envelope : envelopes) {
            if (envelope.event == event) return envelope.data;
        }
        return nullptr;
    }

    static engine::Json Credentials(const std::string& user = "ann", const std::string& session = "secret") {
        return {{"channelId", 3}, {"channelUserId", user}, {"loginType", 0}, {"sId", session}, {"zoneId", 1}};
    }
    engine::Json Login(const std::string& user = "ann") {
        const engine::Json result = Data(Send("loginZone", Credentials(user)), 10000);
        // Later requests are sent as this player until the next Login.
        token = result.value("token", "");
        return result;
    }
    // Needs a Login before. The result is null when the answer has no event 30002, for example
    // after a refusal.
    engine::Json StartRun(int node = 1, int difficulty = 0) {
        return Data(Send("gameStart", {{"gameMode", 1},
                                       {"chapter", 1},
                                       {"nodeNo", node},
                                       {"roleId", 1},
                                       {"difficultyMode", difficulty},
                                       {"cardSet", 1}}),
                    30002);
    }
    // Takes the result of StartRun, whose id ties the report to that run. Of the two monsters 5 is
    // in SmallTables and 777 is not.
    static engine::Json Report(const engine::Json& start, int overType, int mapLv) {
        return {{"gameId", start["id"]},
                {"stepCount", 12},
                {"mapLv", mapLv},
                {"gameData", Tools::EncodeStringData({{"fwac", "4"}}, true)},
                {"overType", overType},
                {"exp", 25},
                {"unlockCard", engine::Json::array()},
                {"unlockMonster", {5, 777}}};
    }

    std::filesystem::path folder;
    std::unique_ptr<GameServer> server;
    std::unique_ptr<WebClient> http;
    std::string token;
};

}  // namespace duskvale::server
