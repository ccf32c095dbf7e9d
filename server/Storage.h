#pragma once

#include "server/Database.h"

#include <atomic>
#include <memory>
#include <mutex>

namespace BackEnd {

/// The server's database, for all threads. One at a time changes it; those who read wait for nobody, and see
/// it as it was when they began.
class Storage {
public:
    /// Stands among a player's deeds when the database was put back: each of his devices hears of it once.
    static constexpr std::string_view loss = "lost";

    /// Opens the file, or makes it. One that an older server made gets what it lacks; a damaged one is set
    /// aside, and a new one takes its place. On a full disk one can still read, and change again when there
    /// is room. A copy that was put back needs room at once: all players' devices shall offer what it lacks.
    explicit Storage(const std::filesystem::path& file);

    const bool wasDamaged;

    /// Runs a function that gets a Database, and gives its result. All that it does happens at once, or not
    /// at all when it raises something.
    template <class Function>
    auto Change(const Function& function) {
        const std::lock_guard turn(changing);
        Database::Transaction transaction(writer);
        if constexpr (std::is_void_v<decltype(function(writer))>) {
            function(writer);
            Commit(transaction);
        } else {
            auto result = function(writer);
            Commit(transaction);
            return result;
        }
    }
    /// The same for one that changes nothing.
    template <class Function>
    auto Read(const Function& function) {
        const auto reader = TakeReader();
        const Database::Transaction transaction(*reader);
        return function(*reader);
    }
    /// Brings to the disk all that anybody can have read until now, so that no power failure undoes it. Who
    /// tells others of it waits for this first. All who do so at one moment share one sync.
    void Sync();

private:
    void Commit(Database::Transaction& transaction);
    /// A reader that goes back to the others after its use.
    std::shared_ptr<Database> TakeReader();

    const std::filesystem::path file;
    const Database::Sharing sharing;
    Database writer;
    std::mutex changing;
    std::atomic<uint64_t> begunCommits = 0;  ///< readers see no others
    std::atomic<uint64_t> endedCommits = 0;
    std::mutex syncing;
    uint64_t syncedCommits = 0;  ///< that are on the disk
    std::vector<std::unique_ptr<Database>> idleReaders;
    std::mutex choosingReader;
};

}  // namespace BackEnd
