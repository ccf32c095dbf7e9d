/*
 * Turns the file of a level into rules for runs and keeps the 32 used last in a Memory that all
 * threads share. RulesOf asks the database each time, so a deleted level is refused even while its
 * rules are kept.
 */
#include "server/Courses.h"

#include "game/levels/LevelDataFormat.h"
#include "server/Call.h"
#include "server/GameData.h"
#include "server/Secrets.h"

#include <algorithm>
#include <list>
#include <mutex>

namespace BackEnd::Courses {
namespace {

using Rules = std::shared_ptr<const RunRules>;

class Memory {
public:
    Rules Find(const std::string& key) {
        const std::lock_guard lock(mutex);
        const auto found = std::ranges::find(courses, key, &Course::first);
        if (found == courses.end()) return nullptr;
        // Moves the entry to the front without copying it, so that Add drops the one unused for
        // longest.
        courses.splice(courses.begin(), courses, found);
        return found->second;
    }
    void Add(const std::string& key, const Rules& rules) {
        constexpr size_t most = 32;
        const std::lock_guard lock(mutex);
        courses.emplace_front(key, rules);
        if (courses.size() > most) courses.pop_back();
    }

private:
    using Course = std::pair<std::string, Rules>;

    std::mutex mutex;
    std::list<Course> courses;  // the one that was asked for last comes first
};

}  // namespace

Rules RulesOf(Storage& storage, const std::string& levelId) {
    static Memory memory;
    const auto file = storage.Read([&](Database& database) {
        return database.Find<std::string>("SELECT file FROM levels WHERE id = ?", levelId);
    });
    if (!file) throw Refusal(ResponseStatus::FAILED, "There is no such track");
    // The levels of the game stay as they are; a player's track can get another file.
    const bool isShipped = file->empty();
    // With the hash as key, a replaced file misses the old rules, which drop out in time.
    const std::string key = isShipped ? levelId : Secrets::HashOf(*file);
    // No lock is held while a level is read, so two threads may both read and add the same one;
    // that costs only time and a place.
    if (const Rules known = memory.Find(key)) return known;
    LevelData level = isShipped ? GameData::ReadLevel(levelId) : LevelDataFormat::Read(nullptr, *file);
    level.replays.clear();
    const auto rules = std::make_shared<const RunRules>(std::move(level));
    memory.Add(key, rules);
    return rules;
}

}  // namespace BackEnd::Courses
