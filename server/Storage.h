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
    /// Opens the file, or makes it. One that an older server made gets what it lacks; a damaged one is set
    /// aside, and a new one takes its place. On a full disk one can still read, and change again when there
    /// is room.
    explicit Storage(const std::filesystem::path& file);

    const bool wasDamaged;

    /// Runs a function that gets a Database, and gives its result. All that it does happens at once, or not
    /// at all when it raises something. Whatever the result tells is on the disk: no power failure undoes it.
    template <class Function>
    auto Change(const Function& function) {
        const Count change(changes);
        return Then(
            [&] {
                const std::lock_guard turn(changing);
                return RunAtOnce(writer, function);
            },
            [&] { Sync(); });
    }
    /// The same for one that changes nothing.
    template <class Function>
    auto Read(const Function& function) {
        return Then([&] { return RunAtOnce(*TakeReader(), function); },
                    [&] {
                        if (changes > 0) Sync();  // it may have seen one that is not on the disk yet
                    });
    }

private:
    /// Counts what is under way.
    struct Count {
        explicit Count(std::atomic<int>& used) : number(used) { ++number; }
        ~Count() { --number; }
        Count(const Count&) = delete;
        std::atomic<int>& number;
    };

    /// Gives the result of the first function after the second one.
    static auto Then(const auto& first, const auto& second) {
        if constexpr (std::is_void_v<decltype(first())>) {
            first();
            second();
        } else {
            auto result = first();
            second();
            return result;
        }
    }
    static auto RunAtOnce(Database& database, const auto& function) {
        Database::Transaction transaction(database);
        return Then([&] { return function(database); }, [&] { transaction.Commit(); });
    }

    /// Brings to the disk what has been committed until now. All who wait for it at that moment share one.
    void Sync();
    /// A reader that goes back to the others after its use.
    std::shared_ptr<Database> TakeReader();

    const std::filesystem::path file;
    const Database::Sharing sharing;
    Database writer;
    std::mutex changing;
    std::atomic<int> changes = 0;  ///< that may be in the file, but not on the disk
    std::mutex syncing;
    std::atomic<uint64_t> begunSyncs = 0;
    uint64_t lastSync = 0;  ///< the number of the last one that has succeeded
    std::vector<std::unique_ptr<Database>> idleReaders;
    std::mutex choosingReader;
};

}  // namespace BackEnd
