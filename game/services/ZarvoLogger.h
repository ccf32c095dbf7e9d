#pragma once

#include "engine/core/Component.h"
#include "engine/core/DateTime.h"
#include "engine/core/Log.h"
#include "game/foundation/Path.h"

#include <deque>
#include <mutex>

/// Records the log of the last ten sessions in files, on devices where that has been switched on.
class ZarvoLogger : public Engine::Component {
public:
    /// A preference whose mere presence switches the recorder on.
    static constexpr const char* enabledKey = "ZarvoLogger_Enabled";
    static bool isEnabled();
    static void Enable();
    /// Opens the folder with the recorded logs, so that the player can hand them on.
    static void SendLogs();
    /// Starts the recorder; call it once, at the start of the program.
    static void OnLoad();

    void OnCreate() override;
    void OnLateFrame() override;
    void OnRemove() override;

private:
    struct Entry {
        Engine::DateTime utcTimestamp;
        Engine::Log::Entry entry;
    };

    static Utils::Path FileOf(int session);
    static void Rotate();
    void DumpLogs();

    std::deque<Entry> logs;
    Engine::DateTime lastFileDump;

    std::mutex mutex;  ///< guards the two below
    std::deque<Entry> logsThreaded;
    size_t droppedCount = 0;  ///< entries of other threads that had no room
};
