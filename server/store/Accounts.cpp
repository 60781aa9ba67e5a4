#include "server/store/Accounts.h"

#include <openssl/crypto.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

#include <array>
#include <stdexcept>

#include "server/store/Sql.h"

namespace duskvale::server {
namespace {

// Those that have ended. A device that was left open must find out that another took its place, or it would take the
// login back.
constexpr std::int64_t keptSessionsMs = 60LL * 24 * 3'600'000;
constexpr int keptAnswers = 50;
// Of accounts to which only a phone leads.
constexpr int noChannel = 0;

std::string Hex(const unsigned char* bytes, std::size_t count) {
    static const char digits[] = "0123456789abcdef";
    std::string text;
    for (std::size_t i = 0; i < count; ++i) text += {digits[bytes[i] >> 4], digits[bytes[i] & 15]};
    return text;
}

std::string Digest(const std::string& secret) {
    std::array<unsigned char, SHA256_DIGEST_LENGTH> digest;
    SHA256(reinterpret_cast<const unsigned char*>(secret.data()), secret.size(), digest.data());
    return Hex(digest.data(), digest.size());
}

std::string Secret() {
    std::array<unsigned char, 32> random;
    if (RAND_bytes(random.data(), random.size()) != 1) throw std::runtime_error("no random numbers for a secret");
    return Hex(random.data(), random.size());
}

}  // namespace

Accounts::Accounts(Database& database) : database(database) {
    database.Run(
        "CREATE TABLE IF NOT EXISTS players (id INTEGER PRIMARY KEY AUTOINCREMENT, channel INTEGER NOT NULL,"
        " platform_user TEXT NOT NULL, secret TEXT NOT NULL, UNIQUE (channel, platform_user))");
    database.Run(
        "CREATE TABLE IF NOT EXISTS sessions (id INTEGER PRIMARY KEY AUTOINCREMENT, token TEXT NOT NULL UNIQUE,"
        " player INTEGER NOT NULL REFERENCES players (id))");
    // When another took its place. Files of earlier versions lack it.
    if (!database.Prepare("SELECT 1 FROM pragma_table_info('sessions') WHERE name = 'ended'").Step())
        database.Run("ALTER TABLE sessions ADD COLUMN ended INTEGER");
    database.Run(
        "CREATE TABLE IF NOT EXISTS blocks (player INTEGER NOT NULL REFERENCES players (id), name TEXT NOT NULL,"
        " version INTEGER NOT NULL, data TEXT NOT NULL, PRIMARY KEY (player, name)) WITHOUT ROWID");
    database.Run(
        "CREATE TABLE IF NOT EXISTS runs (id INTEGER PRIMARY KEY AUTOINCREMENT,"
        " player INTEGER NOT NULL REFERENCES players (id), start TEXT NOT NULL, result TEXT)");
    database.Run(
        "CREATE TABLE IF NOT EXISTS run_costs (run INTEGER PRIMARY KEY, player INTEGER NOT NULL REFERENCES players "
        "(id),"
        " stamina INTEGER NOT NULL, given_back INTEGER NOT NULL DEFAULT 0)");
    database.Run(
        "CREATE TABLE IF NOT EXISTS answers (id INTEGER PRIMARY KEY AUTOINCREMENT,"
        " player INTEGER NOT NULL REFERENCES players (id), request TEXT NOT NULL, body TEXT NOT NULL,"
        " UNIQUE (player, request))");
    database.Run(
        "CREATE TABLE IF NOT EXISTS devices (device TEXT PRIMARY KEY, player INTEGER NOT NULL REFERENCES players (id))"
        " WITHOUT ROWID");
    // A request looks for the latest login of its player, and a login for those that have not ended.
    database.Run("CREATE INDEX IF NOT EXISTS sessions_of ON sessions (player)");
    database.Run("CREATE INDEX IF NOT EXISTS ended_sessions_of ON sessions (player, ended)");
    database.Run("CREATE INDEX IF NOT EXISTS run_costs_of ON run_costs (player)");
    database.Run(
        "CREATE TABLE IF NOT EXISTS phones (phone TEXT PRIMARY KEY,"
        " player INTEGER NOT NULL UNIQUE REFERENCES players (id)) WITHOUT ROWID");
}

std::optional<int> Accounts::Find(int channel, const std::string& platformUser, const std::string& sessionId) {
    if (channel == noChannel) return std::nullopt;
    const std::string secret = Digest(sessionId);
    Statement known = database.Prepare("SELECT id, secret FROM players WHERE channel = ? AND platform_user = ?",
                                       channel, platformUser);
    if (known.Step()) {
        const std::string expected = known.Text(1);
        if (expected.size() != secret.size() || CRYPTO_memcmp(expected.data(), secret.data(), secret.size()) != 0) {
            return std::nullopt;
        }
        return static_cast<int>(known.Integer(0));
    }
    database.Run("INSERT INTO players (channel, platform_user, secret) VALUES (?, ?, ?)", channel, platformUser,
                 secret);
    return static_cast<int>(database.LastId());
}

std::string Accounts::NameOf(int player) const {
    Statement known = database.Prepare("SELECT platform_user FROM players WHERE id = ?", player);
    return known.Step() ? known.Text(0) : "";
}

void Accounts::RememberDevice(const std::string& device, int player) {
    if (device.empty() || OfDevice(device) == player) return;
    database.Run("INSERT OR REPLACE INTO devices (device, player) VALUES (?, ?)", Digest(device), player);
}

std::optional<int> Accounts::OfDevice(const std::string& device) const {
    Statement known = database.Prepare("SELECT player FROM devices WHERE device = ?", Digest(device));
    if (!known.Step()) return std::nullopt;
    return static_cast<int>(known.Integer(0));
}

int Accounts::OfPhone(const std::string& phoneNo) {
    if (const std::optional<int> holder = HolderOf(phoneNo)) return *holder;
    // With a secret that nobody knows.
    database.Run("INSERT INTO players (channel, platform_user, secret) VALUES (?, ?, ?)", noChannel, phoneNo,
                 Digest(Secret()));
    const int player = static_cast<int>(database.LastId());
    BindPhone(player, phoneNo);
    return player;
}

bool Accounts::BindPhone(int player, const std::string& phoneNo) {
    if (database.Prepare("SELECT 1 FROM phones WHERE phone = ? OR player = ?", phoneNo, player).Step()) return false;
    database.Run("INSERT INTO phones (phone, player) VALUES (?, ?)", phoneNo, player);
    return true;
}

std::optional<int> Accounts::HolderOf(const std::string& phoneNo) const {
    Statement known = database.Prepare("SELECT player FROM phones WHERE phone = ?", phoneNo);
    if (!known.Step()) return std::nullopt;
    return static_cast<int>(known.Integer(0));
}

void Accounts::GiveUpPhone(int player) {
    database.Run("DELETE FROM phones WHERE player = ?", player);
    database.Run("DELETE FROM sessions WHERE player = ?", player);
}

std::string Accounts::OpenSession(int player, std::int64_t now) {
    const std::string token = Secret();
    database.Run("UPDATE sessions SET ended = ? WHERE player = ? AND ended IS NULL", now, player);
    database.Run("DELETE FROM sessions WHERE player = ? AND ended < ?", player, now - keptSessionsMs);
    database.Run("INSERT INTO sessions (token, player) VALUES (?, ?)", Digest(token), player);
    return token;
}

Accounts::Holder Accounts::FindSession(const std::string& token) const {
    Statement session = database.Prepare(
        "SELECT player, id = (SELECT MAX(id) FROM sessions WHERE player = s.player) FROM sessions s WHERE token = ?",
        Digest(token));
    if (!session.Step()) return {Session::Unknown, 0};
    return {session.Integer(1) ? Session::Valid : Session::Superseded, static_cast<int>(session.Integer(0))};
}

std::optional<std::string> Accounts::Answer(int player, const std::string& requestId) const {
    Statement answer = database.Prepare("SELECT body FROM answers WHERE player = ? AND request = ?", player, requestId);
    if (!answer.Step()) return std::nullopt;
    return answer.Text(0);
}

void Accounts::KeepAnswer(int player, const std::string& requestId, const std::string& body) {
    database.Run("INSERT INTO answers (player, request, body) VALUES (?, ?, ?)", player, requestId, body);
    database.Run(
        "DELETE FROM answers WHERE player = ?1 AND id NOT IN"
        " (SELECT id FROM answers WHERE player = ?1 ORDER BY id DESC LIMIT ?2)",
        player, keptAnswers);
}

}  // namespace duskvale::server
