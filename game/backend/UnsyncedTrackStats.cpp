/*
 * Counts attempts in memory for the account that is signed in, and merges them with its file once
 * that has been read. Counting works at once, but saving and uploading wait for `loaded`, so that
 * an incomplete table never replaces the file. An upload takes the new attempts out of the table
 * and puts them back when sending fails. The whole state hangs on the account that current()
 * returns, which changes with the folder of the user data.
 */
#include "game/backend/UnsyncedTrackStats.h"

#include "engine/core/Application.h"
#include "engine/core/PerRun.h"
#include "engine/data/OrderedMap.h"
#include "game/backend/GamePaths.h"
#include "game/backend/api/Tracks.h"
#include "game/foundation/FileUtil.h"
#include "game/foundation/RandomExt.h"

#include <algorithm>
#include <memory>

using Engine::Promise;

namespace UnsyncedTrackStats {
namespace {

struct TrackStat {
    int newAttempts = 0;
    int allAttempts = 0;  ///< with those that the server has confirmed
    std::string counter;  ///< names this count to the server; empty until it hears of it
    int unsaved = 0;      ///< counted since the file was written last

    void Add(int attempts) {
        newAttempts += attempts;
        allAttempts += attempts;
    }
    // `unsaved` is left out, so it never reaches the file and is 0 in each record read from it.
    ENGINE_DESCRIBE(TrackStat, (), newAttempts, allAttempts, counter)
};

struct Account {
    explicit Account(Utils::Path trackStatsPath) : file(std::move(trackStatsPath)) {}

    void Count(const std::string& levelId, int attempts) {
        stats[levelId].Add(attempts);
        stats[levelId].unsaved += attempts;
        isDirty = true;
    }

    const Utils::Path file;
    Engine::OrderedMap<std::string, TrackStat> stats;
    bool isDirty = false;
    Engine::Deferred<> loaded;  ///< owns who waits for it, so they must not own the account
};
using AccountPointer = std::shared_ptr<Account>;

// Adds what was counted while the file was being read: 3 new of 10 in the file and 2 counted since
// make 5 new of 12. `loaded` is resolved in Finally, so a file that is missing or cannot be read
// doesn't hold up those who wait.
void Load(const AccountPointer& account) {
    Utils::FileUtil::LoadRecord<decltype(Account::stats)>(Engine::Application::Current().helper(),
                                                          account->file)
        .Done([account](const auto& stats) {
            for (auto [levelId, stat] : stats) {
                stat.allAttempts = std::max(stat.allAttempts, stat.newAttempts);  // none in older files
                stat.Add(account->stats[levelId].newAttempts);
                // The counts made before loading are still not in the file, so they stay marked as
                // unsaved.
                stat.unsaved = account->stats[levelId].unsaved;
                account->stats[levelId] = stat;
            }
        })
        .Finally([account] { account->loaded.Resolve(); });
}

Promise<> Save(const AccountPointer& account) {
    return account->loaded.promise().Then([waiting = std::weak_ptr(account)] {
        const AccountPointer owner = waiting.lock();
        // Cleared before the table is handed over for writing, so that an attempt counted after
        // that marks the account as dirty again.
        owner->isDirty = false;
        for (auto& [levelId, stat] : owner->stats) stat.unsaved = 0;
        return Utils::FileUtil::SaveRecord(owner->file, owner->stats);
    });
}

// The account that is signed in now.
AccountPointer current() {
    static Engine::PerRun<AccountPointer> last;
    const Utils::Path file = GamePaths::userData().WithFileName("TrackStats.qrux");
    // The folder tells accounts apart. The new account takes its place in `last` before the former
    // one is dealt with, since leftover counts go to it.
    if (!*last || (*last)->file.dir != file.dir) {
        const AccountPointer former = std::exchange(*last, std::make_shared<Account>(file));
        // If the folder has moved, only the unsaved counts are carried over, because Load adds
        // those in the moved file: 5 in the file and 2 unsaved make 7, not 9.
        if (former && former->isDirty) {
            // At the first sign-in the guest's folder becomes that of his account.
            if (former->file.AsDir().Exists())
                Save(former);
            else
                for (const auto& [levelId, stat] : former->stats) (*last)->Count(levelId, stat.unsaved);
        }
        Load(*last);
    }
    return *last;
}

}  // namespace

Promise<> LoadIfNeeded() {
    return current()->loaded.promise();
}

// Searches instead of using [], which would create an entry for each track that is merely asked
// about. Until the file has been read, the number holds only what was counted in memory.
int GetNewAttempts(const std::string& levelId) {
    const AccountPointer account = current();
    const auto found = account->stats.find(levelId);
    return found == account->stats.end() ? 0 : found->second.newAttempts;
}

int IncrementAttempts(const std::string& levelId) {
    const AccountPointer account = current();
    account->Count(levelId, 1);
    return account->stats[levelId].newAttempts;
}

bool isDirty() {
    return current()->isDirty;
}

Promise<> Save() {
    return Save(current());
}

Promise<> SendToServer(const Update& update) {
    using ZarvoNet::API::Qrux::UpdateLevelProgress;
    return UpdateLevelProgress::SendRequest(Engine::Application::Current().helper(), update)
        .Then([](const auto&) {});
}

void UploadAttempts(const std::string& levelId, const Send& send) {
    // The account is fixed here and current() isn't asked again, so a change of account during the
    // upload cannot put the attempts into another one's table.
    const AccountPointer latest = current();
    latest->loaded.promise().Done([waiting = std::weak_ptr(latest), levelId, send] {
        const AccountPointer account = waiting.lock();
        const auto track = account->stats.find(levelId);
        if (track == account->stats.end() || track->second.newAttempts == 0) return;
        TrackStat& stat = track->second;
        // The name is made once per track and then kept, so a repeated update refers to the same
        // count.
        if (stat.counter.empty()) stat.counter = RandomExt::UUID();
        const auto saved = Save(account);  // first, or the next run would give it another name
        // Emptied at once, so that a second call during the upload doesn't send the same attempts
        // again. A failure adds them to what has been counted meanwhile: 3 sent and 1 new make 4.
        // `allAttempts` stays as it is in either case.
        const int attempts = std::exchange(stat.newAttempts, 0);
        const Update update{.levelId = levelId,
                            .attemptsSinceLastUpdate = attempts,
                            .counter = stat.counter,
                            .allAttempts = stat.allAttempts};
        // Sends even when saving has failed. After the server's answer or a failure the table is
        // saved again, as `newAttempts` may differ from what the file holds.
        saved.Finally([=] {
            send(update)
                .Fail([=](const Engine::Failure&) { account->stats[levelId].newAttempts += attempts; })
                .Finally([account] { Save(account); });
        });
    });
}

}  // namespace UnsyncedTrackStats
