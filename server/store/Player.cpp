#include "server/store/Player.h"

#include <algorithm>
#include <limits>

#include "game/framework/text/FlagText.h"
#include "game/protocol/Codes.h"
#include "game/protocol/records/LoginRecords.h"
#include "server/Reply.h"
#include "server/store/Sql.h"

namespace duskvale::server {
namespace {

using engine::Json;
namespace Codes = Constants::ReceiveEventCode;

// How a block looks on the wire: whole, and when it has changed.
enum class Form {
    Record,     // the record; the record
    Map,        // id -> number; the changed entries in the same form
    LevelMap,   // id -> number; pairs [id, number]
    Bits,       // one bit an id; the changed ids
    FlagPairs,  // two bits an id; pairs [id, flags]
    List,       // the records; the changed records
    Private,
};

struct Kind {
    const char* name;
    int SaveDataVersion::*version;
    int wholeCode;
    int changeCode;
    Form form;
};

constexpr Kind kinds[] = {
    {"user", &SaveDataVersion::userInfoVersion, Codes::UserInfo, Codes::UserInfo, Form::Record},
    {"cards", &SaveDataVersion::cardInfoVersion, Codes::UserCardData, Codes::UserCardChange, Form::LevelMap},
    {"goods", &SaveDataVersion::gameGoodsVersion, Codes::UserGameGoodsData, Codes::UserGoodsChangeResult, Form::Map},
    {"achievements", &SaveDataVersion::achieveVersion, Codes::UserAchieveData, Codes::UserAchieveChange, Form::Bits},
    {"monsters", &SaveDataVersion::monsterVersion, Codes::UserMonsterData, Codes::UserMonsterChange, Form::FlagPairs},
    {"fragments", &SaveDataVersion::jyPartVersion, Codes::UserJiYiData, Codes::UserJiYiChange, Form::Bits},
    {"roles", &SaveDataVersion::roleInfoVersion, Codes::UserRoleData, Codes::UserRoleChange, Form::List},
    {"chapters", &SaveDataVersion::chapterInfoVersion, Codes::UserChapterData, Codes::UserChapterChange, Form::List},
    {"runes", &SaveDataVersion::fuWenVersion, Codes::UserFuWenData, Codes::UserFuWenChange, Form::List},
    {"collection", &SaveDataVersion::collectVersion, Codes::UserCollectData, Codes::UserCollectChange, Form::Bits},
    {"cardSets", &SaveDataVersion::cardSetVersion, Codes::UserCardSetData, Codes::UserCardSetChange, Form::List},
    {"stamina", nullptr, 0, 0, Form::Private},
    {"souls", nullptr, 0, 0, Form::Private},
    {"counters", nullptr, 0, 0, Form::Private},
    {"purchases", nullptr, 0, 0, Form::Private},
    {"ads", nullptr, 0, 0, Form::Private},
    {"lottery", nullptr, 0, 0, Form::Private},
    {"tasks", nullptr, 0, 0, Form::Private},
    {"mail", nullptr, 0, 0, Form::Private},
    {"challenge", nullptr, 0, 0, Form::Private},
    {"matches", nullptr, 0, 0, Form::Private},
    {"matchReports", nullptr, 0, 0, Form::Private},
};
static_assert(std::size(kinds) == static_cast<std::size_t>(Block::Count));

std::string BitText(const Json& data, int bitsEach) {
    int highest = -1;
    for (const auto& [key, value] : data.items()) highest = std::max(highest, std::stoi(key));
    std::vector<int> values(static_cast<std::size_t>(highest + 1));
    for (const auto& [key, value] : data.items()) values[static_cast<std::size_t>(std::stoi(key))] = value.get<int>();
    return FlagText::Write(values, bitsEach);
}

Json Whole(const Json& data, Form form) {
    if (form == Form::Bits) return BitText(data, 1);
    if (form == Form::FlagPairs) return BitText(data, 2);
    if (form != Form::List) return data;
    Json list = Json::array();
    for (const Json& record : data) list.push_back(record);
    return list;
}

Json Changes(const Json& data, const std::set<std::string>& changed, Form form) {
    if (form == Form::Record) return data;
    Json changes = form == Form::Map ? Json::object() : Json::array();
    for (const std::string& key : changed) {
        if (!data.contains(key)) continue;
        const Json& value = data[key];
        if (form == Form::Map) {
            changes[key] = value;
        } else if (form == Form::List) {
            changes.push_back(value);
        } else if (form == Form::Bits) {
            changes.push_back(std::stoi(key));
        } else {
            changes.push_back(Json::array({std::stoi(key), value}));
        }
    }
    return changes;
}

}  // namespace

int IntOf(const Json& entry, const char* member, int otherwise) {
    const Json& value = MemberOf(entry, member);
    return value.is_number_integer() ? value.get<int>() : otherwise;
}

const Json& MemberOf(const Json& entry, const char* member) {
    static const Json nothing;
    if (!entry.is_object()) return nothing;
    const auto found = entry.find(member);
    return found == entry.end() ? nothing : *found;
}

Player::Player(Database& database, int id) : database(database), id(id) {
    Statement rows = database.Prepare("SELECT name, version, data FROM blocks WHERE player = ?", id);
    while (rows.Step()) {
        const std::string name = rows.Text(0);
        const auto kind =
            std::find_if(std::begin(kinds), std::end(kinds), [&](const Kind& k) { return name == k.name; });
        if (kind == std::end(kinds)) continue;
        State& state = blocks[static_cast<std::size_t>(kind - std::begin(kinds))];
        state.version = static_cast<int>(rows.Integer(1));
        state.data = Json::parse(rows.Text(2));
    }
}

const Json& Player::Get(Block block, const std::string& key) const {
    return MemberOf(At(block).data, key.c_str());
}

int Player::Number(Block block, int key) const {
    const Json& value = Get(block, key);
    return value.is_number_integer() ? value.get<int>() : 0;
}

void Player::Set(Block block, const std::string& key, Json value) {
    State& state = blocks[static_cast<std::size_t>(block)];
    if (state.changed.empty()) ++state.version;
    state.changed.insert(key);
    state.data[key] = std::move(value);
}

void Player::RemoveRune(int rune) {
    Set(Block::Runes, rune, nullptr);
    blocks[static_cast<std::size_t>(Block::Runes)].data.erase(std::to_string(rune));
}

void Player::AddGoods(int goods, int count) {
    const std::int64_t sum = std::int64_t{Number(Block::Goods, goods)} + count;
    Set(Block::Goods, goods, std::clamp<std::int64_t>(sum, 0, std::numeric_limits<int>::max()));
}

bool Player::Pay(const OrderedMap<int, int>& price) {
    for (const auto& [goods, count] : price)
        if (Number(Block::Goods, goods) < count) return false;
    for (const auto& [goods, count] : price) AddGoods(goods, -count);
    return true;
}

void Player::SendChanges(Reply& reply) const {
    for (std::size_t i = 0; i < blocks.size(); ++i) {
        const State& state = blocks[i];
        if (state.changed.empty() || kinds[i].form == Form::Private) continue;
        const Json data = Changes(state.data, state.changed, kinds[i].form);
        Json change = {{"data", data}, {"version", state.version}};
        for (const std::string& key : state.changed) {
            if (!state.data.contains(key)) change["remove"].push_back(std::stoi(key));
        }
        reply.Add(kinds[i].changeCode, std::move(change));
    }
}

void Player::SendStale(Reply& reply, const SaveDataVersion& held) const {
    for (std::size_t i = 0; i < blocks.size(); ++i) {
        const State& state = blocks[i];
        if (kinds[i].form == Form::Private) continue;
        if (held.*kinds[i].version == state.version) continue;
        reply.Add(kinds[i].wholeCode, {{"data", Whole(state.data, kinds[i].form)}, {"version", state.version}});
    }
}

SaveDataVersion Player::Versions() const {
    SaveDataVersion versions;
    versions.userId = id;
    for (std::size_t i = 0; i < blocks.size(); ++i) {
        if (kinds[i].form != Form::Private) versions.*kinds[i].version = blocks[i].version;
    }
    return versions;
}

bool Player::Save() {
    bool hasChanged = false;
    for (std::size_t i = 0; i < blocks.size(); ++i) {
        State& state = blocks[i];
        if (state.changed.empty()) continue;
        database.Run("INSERT OR REPLACE INTO blocks (player, name, version, data) VALUES (?, ?, ?, ?)", id,
                     std::string(kinds[i].name), state.version, state.data.dump());
        state.changed.clear();
        hasChanged = true;
    }
    return hasChanged;
}

}  // namespace duskvale::server
