#pragma once
#include <cstdint>
#include <stdexcept>
#include <string>

#include "engine/base/Json.h"
#include "server/Reply.h"

namespace duskvale::server {

class Accounts;
class Catalogue;
class Database;
class MatchServer;
class Player;

// A request that no honest game sends. The player reads the text.
struct BadRequest : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// One request on its way through its handler.
struct Call {
    Database& database;
    Accounts& accounts;
    const Catalogue& catalogue;
    // Unix milliseconds.
    std::int64_t now;
    // The body as it came.
    std::string text;
    // The query of a GET, whose values are texts.
    engine::Json query = engine::Json::object();
    // Null before the login.
    Player* player = nullptr;
    // None when there are no live matches.
    const MatchServer* matches = nullptr;
    Reply reply = {};
};

}  // namespace duskvale::server
