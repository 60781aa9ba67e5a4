#include "server/store/Sql.h"

#include <sqlite3.h>

namespace duskvale::server {

[[noreturn]] static void Fail(sqlite3* database, const std::string& where = "") {
    throw SqlError(where + sqlite3_errmsg(database), sqlite3_errcode(database));
}

bool SqlError::IsDamage() const {
    return code == SQLITE_CORRUPT || code == SQLITE_NOTADB;
}

const char* SqlError::Advice() const {
    switch (code) {
        case SQLITE_FULL:
            return "磁盘空间不足，无法保存进度。请清理磁盘后重试。";
        case SQLITE_BUSY:
        case SQLITE_LOCKED:
            return "存档正被其他程序占用。请关闭该程序后重试。";
        case SQLITE_CORRUPT:
        case SQLITE_NOTADB:
            return "存档已损坏。请重试，游戏会恢复备份。";
        default:
            return "无法写入存档。请检查磁盘空间，以及存档文件夹是否可以写入，然后重试。";
    }
}

Statement::Statement(sqlite3* database, const char* sql) : database(database) {
    sqlite3_stmt* made = nullptr;
    if (sqlite3_prepare_v2(database, sql, -1, &made, nullptr) != SQLITE_OK) Fail(database);
    statement.reset(made);
}

void Statement::Finalize::operator()(sqlite3_stmt* statement) const {
    sqlite3_finalize(statement);
}

void Statement::Bind(int position, std::int64_t value) {
    if (sqlite3_bind_int64(statement.get(), position, value) != SQLITE_OK) Fail(database);
}

void Statement::Bind(int position, const std::string& value) {
    const int length = static_cast<int>(value.size());
    if (sqlite3_bind_text(statement.get(), position, value.data(), length, SQLITE_TRANSIENT) != SQLITE_OK) {
        Fail(database);
    }
}

bool Statement::Step() {
    const int result = sqlite3_step(statement.get());
    if (result != SQLITE_ROW && result != SQLITE_DONE) Fail(database);
    return result == SQLITE_ROW;
}

std::int64_t Statement::Integer(int column) const {
    return sqlite3_column_int64(statement.get(), column);
}

std::string Statement::Text(int column) const {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement.get(), column));
    return text ? std::string(text, static_cast<std::size_t>(sqlite3_column_bytes(statement.get(), column))) : "";
}

bool Statement::IsNull(int column) const {
    return sqlite3_column_type(statement.get(), column) == SQLITE_NULL;
}

Database::Database(const std::string& path) {
    sqlite3* opened = nullptr;
    const int result = sqlite3_open(path.c_str(), &opened);
    connection.reset(opened);
    if (result != SQLITE_OK) Fail(opened, path + ": ");
    // The player looks at an unfinished start meanwhile.
    sqlite3_busy_timeout(opened, 1000);
    // A write-ahead log survives the end of the process at any moment.
    Run("PRAGMA journal_mode = WAL");
    Run("PRAGMA foreign_keys = ON");
    // A file that cannot be written shows it here, and not with the first request.
    Run("PRAGMA user_version = 1");
    Fold();
}

void Database::Fold() {
    // Not while somebody copies the players: nobody waits for that, since the next quiet moment will do.
    sqlite3_busy_timeout(connection.get(), 0);
    const int result =
        sqlite3_wal_checkpoint_v2(connection.get(), nullptr, SQLITE_CHECKPOINT_TRUNCATE, nullptr, nullptr);
    sqlite3_busy_timeout(connection.get(), 5000);
    if (result != SQLITE_OK && result != SQLITE_BUSY) Fail(connection.get());
}

void Database::Close::operator()(sqlite3* connection) const {
    sqlite3_close(connection);
}

std::int64_t Database::LastId() const {
    return sqlite3_last_insert_rowid(connection.get());
}

std::int64_t Database::Changes() const {
    return sqlite3_total_changes64(connection.get());
}

Transaction::Transaction(Database& database) : database(database) {
    database.Run("BEGIN IMMEDIATE");
}

Transaction::~Transaction() {
    if (!open) return;
    try {
        database.Run("ROLLBACK");
    } catch (const SqlError&) {
        // SQLite has already rolled back by itself.
    }
}

void Transaction::Commit() {
    database.Run("COMMIT");
    open = false;
}

}  // namespace duskvale::server
