#pragma once
#include <array>
#include <set>
#include <string>

#include "engine/base/Json.h"
#include "game/framework/base/OrderedMap.h"

namespace duskvale {
struct SaveDataVersion;
}

namespace duskvale::server {

class Database;
class Reply;

// The blocks of a player's data, in the order in which the game wants to receive them.
enum class Block {
    User,          // the profile, one record
    Cards,         // card id -> level
    Goods,         // goods id -> count
    Achievements,  // id -> 1
    Monsters,      // monster id -> flags, see below
    Fragments,     // id -> 1
    Roles,         // role id -> record
    Chapters,      // chapter id -> record
    Runes,         // item id -> record
    Collection,    // milestone id -> 1
    CardSets,      // set id -> record
    Stamina,       // the server's own, sent with code 20011 and at the login
    Souls,         // the server's own: since when they have produced
    Counters,      // name -> amount; sent with code 20020 at the login, with 20021 as it grows
    Purchases,     // the server's own: offer id -> what was bought of it; "stock" of the mystery shop
    Ads,           // the server's own: what the player has had for advertisements
    Lottery,       // the server's own: lottery id -> the player's draws
    Tasks,         // the server's own: each list of the running day, week and month, and the last other ones
    Mail,          // the server's own: letter id -> when it was sent, and its status
    Challenge,     // the server's own: when the last daily trial was "begun", and whose "rewards" he has
    Matches,       // the server's own: how the player stands in matches
    MatchReports,  // the server's own: his last matches
    Count,
};

// A member of an entry, or a default when it is absent or null.
int IntOf(const engine::Json& entry, const char* member, int otherwise = 0);
const engine::Json& MemberOf(const engine::Json& entry, const char* member);

// Flags of Block::Monsters.
constexpr int soulFlag = 1;
constexpr int unlockedFlag = 2;

// One player's data while a request is handled. A change is remembered, told to the game by SendChanges and written
// to the database by Save.
class Player {
  public:
    Player(Database& database, int id);

    int Id() const { return id; }
    // Null when there is no such entry.
    const engine::Json& Get(Block block, const std::string& key) const;
    const engine::Json& Get(Block block, int key) const { return Get(block, std::to_string(key)); }
    int Number(Block block, int key) const;
    const engine::Json& All(Block block) const { return At(block).data; }

    void Set(Block block, const std::string& key, engine::Json value);
    void Set(Block block, int key, engine::Json value) { Set(block, std::to_string(key), std::move(value)); }
    // Runes alone can go.
    void RemoveRune(int id);
    void AddGoods(int id, int count);
    // Takes a price, goods id to count. False, and nothing is taken, when the player has too little.
    bool Pay(const OrderedMap<int, int>& price);

    // What this request has changed, each block in its own form.
    void SendChanges(Reply& reply) const;
    // Every block whose version differs from the one that the game holds.
    void SendStale(Reply& reply, const SaveDataVersion& held) const;
    SaveDataVersion Versions() const;
    // False when there was nothing to write.
    bool Save();

  private:
    struct State {
        engine::Json data = engine::Json::object();
        int version = 1;
        std::set<std::string> changed;
    };
    const State& At(Block block) const { return blocks[static_cast<std::size_t>(block)]; }

    Database& database;
    int id;
    std::array<State, static_cast<std::size_t>(Block::Count)> blocks;
};

}  // namespace duskvale::server
