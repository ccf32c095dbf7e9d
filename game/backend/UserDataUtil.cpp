/*
 * Clears two folders of files that were last written more than seven days ago, in a routine that
 * the given component runs. Only regular files directly in the folder count; subfolders are left
 * alone.
 */
#include "game/backend/UserDataUtil.h"

#include "engine/core/Log.h"
#include "engine/core/Routine.h"
#include "engine/data/Format.h"
#include "game/backend/GamePaths.h"
#include "game/foundation/TimeUtil.h"

namespace Utils::UserDataUtil {
namespace {

constexpr float expireAfterSeconds = 7 * 24 * 60 * 60;

Engine::Routine DeleteExpired(Path folder, std::string what) {
    int deletedCount = 0, failureCount = 0;
    std::error_code error;
    // With an error code a folder that cannot be opened gives an empty loop instead of an
    // exception.
    for (const auto& entry : std::filesystem::directory_iterator(folder.dir, error)) {
        if (!entry.is_regular_file(error)) continue;
        const Engine::DateTime written = Path::FromFilepath(entry.path()).lastWriteTimeUtc();
        if (!TimeUtil::IsOlderThanSeconds(written, expireAfterSeconds)) continue;
        // remove also returns false when the file is already gone, so that counts as a failure
        // too.
        ++(std::filesystem::remove(entry.path(), error) ? deletedCount : failureCount);
        co_await Engine::NextFrame();
    }
    if (deletedCount > 0)
        Engine::Log::Info(
            Engine::Format("Deleted {0} expired {1}. ({2} failures)", deletedCount, what, failureCount));
}

}  // namespace

void DeleteOtherPlayersData(Engine::Component& listener) {
    listener.StartRoutine(DeleteExpired(GamePaths::otherPlayersData(), "user data files from other players"));
}

void ClearOldTempFiles(Engine::Component& listener) {
    listener.StartRoutine(DeleteExpired(GamePaths::tempPath(), "temporary files"));
}

}  // namespace Utils::UserDataUtil
