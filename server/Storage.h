#pragma once

#include "server/Database.h"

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
    /// at all when it raises something.
    template <class Function>
    auto Change(const Function& function) {
        const std::lock_guard turn(changing);
        return RunAtOnce(writer, function);
    }
    /// The same for one that changes nothing.
    template <class Function>
    auto Read(const Function& function) {
        const std::shared_ptr<Database> reader = TakeReader();
        return RunAtOnce(*reader, function);
    }

private:
    template <class Function>
    static auto RunAtOnce(Database& database, const Function& function) {
        Database::Transaction transaction(database);
        if constexpr (std::is_void_v<std::invoke_result_t<Function, Database&>>) {
            function(database);
            transaction.Commit();
        } else {
            const auto result = function(database);
            transaction.Commit();
            return result;
        }
    }

    /// A reader that goes back to the others after its use.
    std::shared_ptr<Database> TakeReader();

    const std::filesystem::path file;
    const Database::Sharing sharing;
    Database writer;
    std::mutex changing;
    std::vector<std::unique_ptr<Database>> idleReaders;
    std::mutex choosingReader;
};

}  // namespace BackEnd
