#include "server/Storage.h"

#include "engine/core/DateTime.h"
#include "engine/core/Log.h"
#include "game/foundation/TimeUtil.h"
#include "server/Schema.h"

#include <fcntl.h>
#include <unistd.h>

namespace BackEnd {
namespace {

Database::Sharing FindSharing(const std::filesystem::path& file) {
    try {
        Database(file).Find<int>("SELECT 1 FROM sqlite_schema");
    } catch (const Database::NoRoom&) {
        return Database::Sharing::OwnProgram;
    } catch (const Database::Damaged&) {
        // It makes room for a new one.
    }
    return Database::Sharing::Open;
}

bool IsWhole(const std::filesystem::path& file) {
    try {
        Database database(file, Database::Use::Change, FindSharing(file));
        return database.Find<std::string>("PRAGMA quick_check(1)") == "ok";
    } catch (const Database::Damaged&) {
        return false;
    }
}

// Renames it with the files that belong to it, which SQLite finds by its name.
void SetAside(const std::filesystem::path& file) {
    const std::string time = Engine::DateTime::ReadSystemTime().ToText("yyyy-MM-dd-HH-mm-ss");
    const std::string aside = file.parent_path() / (file.stem().string() + " broken " + time + ".sqlite");
    Engine::Log::Error("The server's database is damaged. A new one begins; the old one is " + aside);
    for (const char* ending : {"", "-wal", "-shm"})
        if (std::filesystem::exists(file.string() + ending))
            std::filesystem::rename(file.string() + ending, aside + ending);
}

// Returns whether it was damaged.
bool Prepare(const std::filesystem::path& file) {
    create_directories(file.parent_path());
    if (!exists(file) || IsWhole(file)) return false;
    SetAside(file);
    return true;
}

// With a log beside the file, a crash of the program loses nothing. A file that is used without one is new,
// or a copy that was put back: each device of the players is told once, and offers all that it has. The log
// comes last, so a start that is broken off forgets nothing.
void KeepLog(Database& database) {
    if (database.Find<std::string>("PRAGMA journal_mode") != "wal") {
        database.Run("UPDATE wallets SET modified = max(modified + 1, ?)",
                     Utils::TimeUtil::ToServerMillis(Engine::DateTime::ReadSystemTime()));
        database.Run(
            "INSERT OR REPLACE INTO deeds (userId, name, number) SELECT userId, ?, modified FROM wallets",
            Storage::loss);
        database.Execute("PRAGMA journal_mode = WAL");
    }
    database.Execute("PRAGMA synchronous = NORMAL");  // Sync brings the log to the disk
}

}  // namespace

Storage::Storage(const std::filesystem::path& path)
    : wasDamaged(Prepare(path)),
      file(path),
      sharing(FindSharing(file)),
      writer(file, Database::Use::Change, sharing) {
    if (sharing == Database::Sharing::OwnProgram)
        Engine::Log::Error(
            "The disk is full. The server reads, but keeps nothing new before there is room. Start it again "
            "then: until that no other program can open the database, not even to save it");
    MakeTables(writer);
    KeepLog(writer);
}

void Storage::Commit(Database::Transaction& transaction) {
    ++begunCommits;
    transaction.Commit();
    endedCommits = begunCommits.load();
}

void Storage::Sync() {
    const uint64_t seen = begunCommits;
    const std::lock_guard turn(syncing);
    if (syncedCommits >= seen) return;  // somebody else has done it in the meantime
    const uint64_t ended = endedCommits;
    // SQLite keeps the log for as long as the file is open, and syncs both when it moves changes to the file.
    const int log = open((file.string() + "-wal").c_str(), O_RDONLY | O_CLOEXEC);
    const bool isOnDisk = log >= 0 && fdatasync(log) == 0;
    if (log >= 0) close(log);
    if (!isOnDisk) throw std::runtime_error("The log of the database cannot be brought to the disk");
    syncedCommits = ended;
}

std::shared_ptr<Database> Storage::TakeReader() {
    std::unique_ptr<Database> reader;
    {
        const std::lock_guard lock(choosingReader);
        if (!idleReaders.empty()) {
            reader = std::move(idleReaders.back());
            idleReaders.pop_back();
        }
    }
    if (!reader) reader = std::make_unique<Database>(file, Database::Use::Read, sharing);
    return {reader.release(), [this](Database* used) {
                const std::lock_guard lock(choosingReader);
                idleReaders.emplace_back(used);
            }};
}

}  // namespace BackEnd
