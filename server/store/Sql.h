#pragma once
#include <cstdint>
#include <memory>
#include <stdexcept>
#include <string>

struct sqlite3;
struct sqlite3_stmt;

namespace duskvale::server {

struct SqlError : std::runtime_error {
    SqlError(const std::string& text, int code) : std::runtime_error(text), code(code) {}
    // Of SQLite.
    int code;

    // The file itself is broken, in contrast to a disk that is full, or a file that is locked.
    bool IsDamage() const;
    // What is wrong and what the player can do, in his words.
    const char* Advice() const;
};

// One prepared statement with its values bound, in order, by Database::Prepare.
class Statement {
  public:
    Statement(sqlite3* database, const char* sql);

    void Bind(int position, std::int64_t value);
    void Bind(int position, int value) { Bind(position, static_cast<std::int64_t>(value)); }
    void Bind(int position, const std::string& value);

    // Moves to the next row; false after the last one.
    bool Step();
    std::int64_t Integer(int column) const;
    std::string Text(int column) const;
    bool IsNull(int column) const;

  private:
    struct Finalize {
        void operator()(sqlite3_stmt* statement) const;
    };
    sqlite3* database;
    std::unique_ptr<sqlite3_stmt, Finalize> statement;
};

class Database {
  public:
    // Makes a new file where there is none. Throws when the file cannot be written.
    explicit Database(const std::string& path);

    template <class... Values>
    Statement Prepare(const char* sql, const Values&... values) {
        Statement statement(connection.get(), sql);
        [[maybe_unused]] int position = 0;  // there may be no values
        (statement.Bind(++position, values), ...);
        return statement;
    }
    template <class... Values>
    void Run(const char* sql, const Values&... values) {
        Statement statement = Prepare(sql, values...);
        while (statement.Step()) {
        }
    }
    std::int64_t LastId() const;
    // Grows with whatever is written over this connection.
    std::int64_t Changes() const;
    // Everything written so far goes from the log beside the file into the file itself.
    void Fold();

  private:
    struct Close {
        void operator()(sqlite3* connection) const;
    };
    std::unique_ptr<sqlite3, Close> connection;
};

// Everything between its making and Commit happens together or not at all.
class Transaction {
  public:
    explicit Transaction(Database& database);
    ~Transaction();
    void Commit();

  private:
    Database& database;
    bool open = true;
};

}  // namespace duskvale::server
