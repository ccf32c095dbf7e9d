/*
 * Gathers log entries in memory and appends them to the file of session 0, about every ten seconds
 * and once more on removal. Entries from the ordinary callback go straight into logs. Those of
 * other threads wait behind the mutex in logsThreaded, from which OnLateFrame moves one per frame,
 * so logs and the file need no lock of their own.
 */
#include "game/services/ZarvoLogger.h"

#include "engine/core/Application.h"
#include "engine/core/RecentLog.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Culture.h"
#include "engine/data/Enum.h"
#include "engine/data/Format.h"
#include "engine/input/Browser.h"
#include "game/backend/GamePaths.h"
#include "game/foundation/TimeUtil.h"

#include <fstream>
#include <utility>

using Engine::Application;

namespace {

constexpr float secondsBetweenFileDumps = 10;
constexpr int numberOfLogFiles = 10;
constexpr size_t mostThreadedLogs = 10000;

// Puts two tabs before each line: "a\nb" gets them before a and before b. An empty text still
// yields the two tabs.
std::string Indent(const std::string& lines) {
    std::string result = "\t\t";
    for (const char c : lines) {
        result += c;
        if (c == '\n') result += "\t\t";
    }
    return result;
}

}  // namespace

bool ZarvoLogger::isEnabled() {
    return Application::Current().preferences.Has(enabledKey);
}

void ZarvoLogger::Enable() {
    Application::Current().preferences.SetInt(enabledKey, 1);
    Application::Current().preferences.Save();
}

void ZarvoLogger::SendLogs() {
    if (isEnabled() && GamePaths::logs().Exists())
        Engine::Browser::Open("file://" + GamePaths::logs().dir.string());
}

void ZarvoLogger::OnLoad() {
    if (isEnabled()) Engine::SceneObject::Create("ZarvoLogger").Add<ZarvoLogger>();
}

Utils::Path ZarvoLogger::FileOf(int session) {
    return GamePaths::logs().WithFileName("session" + std::to_string(session) + ".log");
}

void ZarvoLogger::OnCreate() {
    Engine::Log::SetCallback([this](const Engine::Log::Entry& entry) {
        logs.push_back({Application::Current().clock.utcNow(), entry});
    });
    Engine::Log::SetThreadCallback([this](const Engine::Log::Entry& entry) {
        const std::lock_guard lock(mutex);
        // The limit bounds the memory when other threads log faster than one entry per frame; what
        // exceeds it is merely counted.
        if (logsThreaded.size() < mostThreadedLogs)
            logsThreaded.push_back({Engine::DateTime::ReadSystemTime(), entry});
        else
            ++droppedCount;
    });
    lastFileDump = Application::Current().clock.utcNow();
    // Has to come before the first dump, which appends: otherwise this session would be written
    // into the last one's file.
    Rotate();
}

// The last session's file becomes number 1, and so on; the oldest goes.
void ZarvoLogger::Rotate() {
    std::error_code isMissing;
    // Goes downwards, 8 to 9 first and 0 to 1 last, because rename replaces its target. Upwards,
    // the newest file would be carried along and overwrite all the others. The error code keeps a
    // gap in the numbers from throwing.
    for (int i = numberOfLogFiles - 1; i > 0; --i)
        std::filesystem::rename(FileOf(i - 1).unsafePath(), FileOf(i).unsafePath(), isMissing);
}

void ZarvoLogger::OnLateFrame() {
    {
        const std::lock_guard lock(mutex);
        if (!logsThreaded.empty()) {
            logs.push_back(std::move(logsThreaded.front()));
            logsThreaded.pop_front();
        } else if (droppedCount > 0) {
            // The counter is read and reset under the lock, so a drop that happens meanwhile is
            // neither lost nor reported twice.
            const std::string text = std::to_string(std::exchange(droppedCount, 0)) + " entries were dropped";
            logs.push_back({Application::Current().clock.utcNow(), {Engine::LogType::Warning, text, {}}});
        }
    }
    if (!logs.empty() && Utils::TimeUtil::IsOlderThanSeconds(lastFileDump, secondsBetweenFileDumps))
        DumpLogs();
}

void ZarvoLogger::OnRemove() {
    // Both callbacks hold this, so they have to be gone before the object is.
    Engine::Log::SetCallback({});
    Engine::Log::SetThreadCallback({});
    if (!logs.empty()) DumpLogs();
}

void ZarvoLogger::DumpLogs() {
    // Set before the writing, so that after a failure the next attempt waits its ten seconds
    // instead of coming with the next frame.
    lastFileDump = Application::Current().clock.utcNow();
    FileOf(0).CreateFolder();
    std::ofstream file(FileOf(0).unsafePath(), std::ios::app);
    using std::filesystem::perms;
    // The file has to exist for this, so it follows the opening. Other users of the device get no
    // access.
    permissions(FileOf(0).unsafePath(), perms::owner_read | perms::owner_write);
    while (!logs.empty()) {
        const Entry& next = logs.front();
        file << Engine::Format("[{0}] <{1}> {2}", next.utcTimestamp, Engine::NameOf(next.entry.type),
                               next.entry.message)
             << '\n'
             << Indent(next.entry.stackTrace) << std::endl;
        if (!file) throw std::runtime_error("The log file cannot be written");
        logs.pop_front();  // only now: what could not be written stays for the next time
    }
}
