#include "server/store/PlayersFile.h"

#include <unistd.h>

#include <filesystem>

#include "engine/base/Log.h"
#include "server/Luck.h"
#include "server/store/Sql.h"

namespace duskvale::server {

namespace fs = std::filesystem;

namespace {

enum class State { Whole, Empty, Damaged };

std::string CopyOf(const std::string& path) {
    return path + ".bak";
}

bool HasPlayers(Database& database) {
    if (!database.Prepare("SELECT 1 FROM sqlite_master WHERE name = 'players'").Step()) return false;
    return database.Prepare("SELECT 1 FROM players").Step();
}

State Look(const std::string& path) {
    if (!fs::exists(path) || (fs::is_regular_file(path) && fs::file_size(path) == 0)) return State::Empty;
    if (fs::is_directory(path)) return State::Damaged;
    try {
        Database database(path);
        Statement check = database.Prepare("PRAGMA quick_check(1)");
        if (!check.Step() || check.Text(0) != "ok") return State::Damaged;
        if (!HasPlayers(database)) return State::Empty;
        // A changed letter leaves the file sound, and its player without a way in.
        return database.Prepare("SELECT 1 FROM blocks WHERE NOT json_valid(data)").Step() ? State::Damaged
                                                                                          : State::Whole;
    } catch (const SqlError& error) {
        if (!error.IsDamage()) throw;
        engine::Log::Error(path + ": " + error.what());
        return State::Damaged;
    }
}

bool IsWhole(const std::string& copy) {
    try {
        return Look(copy) == State::Whole;
    } catch (const SqlError&) {
        return false;
    }
}

// With what belongs to it. An earlier one goes.
void PutAside(const std::string& path) {
    for (const char* part : {"", "-wal", "-shm"}) {
        if (!fs::exists(path + part)) continue;
        fs::remove_all(path + ".damaged" + part);
        fs::rename(path + part, path + ".damaged" + part);
    }
}

// A copy takes its players back to an earlier time. Games that stayed open must log in again, and none may hold the
// versions of what comes now, or it would show for good what its player no longer has.
void TakeBack(const std::string& copy) {
    Database database(copy);
    Transaction transaction(database);
    database.Run("DELETE FROM sessions");
    database.Run("UPDATE blocks SET version = version + ?", 1 + Luck(1'000'000));
    transaction.Commit();
    database.Fold();
}

// Copies that were never finished, since their process was killed, still have their journal. Should another game be
// making one right now, it fails, and this one makes its own soon.
void RemoveUnfinished(const std::string& path) {
    const std::string begin = fs::path(CopyOf(path)).filename(), end = "-journal";
    std::error_code ignored;
    for (const auto& file : fs::directory_iterator(fs::absolute(path).parent_path(), ignored)) {
        const std::string name = file.path().filename();
        if (name.size() <= begin.size() + end.size() || !name.starts_with(begin) || !name.ends_with(end)) continue;
        const std::string number = name.substr(begin.size(), name.size() - begin.size() - end.size());
        if (number.find_first_not_of("0123456789") != number.npos) continue;
        fs::remove(CopyOf(path) + number, ignored);
        fs::remove(file.path(), ignored);
    }
}

}  // namespace

std::string PlayersFile::Rescue(const std::string& path) {
    RemoveUnfinished(path);
    // Nothing can be read from a folder of that name, and nothing written.
    for (const char* part : {"-wal", "-shm"}) {
        if (fs::is_directory(path + part)) fs::rename(path + part, path + ".damaged" + part);
    }
    const State state = Look(path);
    if (state == State::Whole) return "";
    const std::string copy = CopyOf(path);
    const bool isSaved = IsWhole(copy);
    // A copy that was put there to go back to may be damaged, and must not begin everybody anew unseen.
    if (state == State::Empty && !isSaved && !fs::exists(copy)) return "";
    // What was put aside before may still be of use: no empty file takes its place.
    if (state == State::Damaged || isSaved) PutAside(path);
    if (!isSaved) {
        engine::Log::Warning(path + " is damaged or gone, and has no whole copy: everybody begins anew");
        return "存档已损坏，备份也不可用，只能重新开始。损坏的文件仍保留在存档文件夹中。";
    }
    // The name comes last, so that an interrupted rescue is begun anew.
    const std::string arriving = path + ".new";
    for (const char* part : {"-wal", "-shm"}) fs::remove(arriving + part);
    fs::copy_file(copy, arriving, fs::copy_options::overwrite_existing);
    TakeBack(arriving);
    fs::rename(arriving, path);
    engine::Log::Warning(path + " was damaged or gone: the players go on from its copy");
    return "存档已损坏，已恢复最近一次的备份。备份之后的进度可能丢失。";
}

void PlayersFile::Copy(const std::string& path) {
    // Two games may share a folder. RemoveUnfinished knows such names.
    const std::string arriving = CopyOf(path) + std::to_string(getpid());
    try {
        Database database(path);
        if (!HasPlayers(database)) return;
        database.Run("VACUUM INTO ?", arriving);
        fs::rename(arriving, CopyOf(path));
    } catch (const std::exception& error) {
        engine::Log::Warning("no copy of the players: " + std::string(error.what()));
        std::error_code ignored;
        fs::remove(arriving, ignored);
    }
}

}  // namespace duskvale::server
