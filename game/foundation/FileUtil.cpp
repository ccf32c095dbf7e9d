#include "game/foundation/FileUtil.h"

#include "engine/core/Application.h"
#include "engine/core/Background.h"
#include "engine/core/Files.h"
#include "engine/core/PerRun.h"
#include "engine/core/Scene.h"
#include "engine/net/WebRequest.h"
#include "game/foundation/FileJournal.h"
#include "game/foundation/PathUtil.h"
#include "game/foundation/TimeUtil.h"

#include <algorithm>
#include <future>
#include <list>
#include <map>
#include <set>

using Engine::Promise;

namespace fs = std::filesystem;

namespace Utils::FileUtil {
namespace {

constexpr int attemptCount = 3;
constexpr double secondsBetweenAttempts = 1;
constexpr double secondsBetweenLaterAttempts = 5;

/// A change that somebody has asked for.
struct Change : FileChange {
    std::vector<Engine::Deferred<>> done;  ///< of all who have asked for it
    int firstFrame = 0, lastFrame = 0;     ///< in which they did
    int attempts = 0;
    double nextAttempt = 0;  ///< by the unscaled time
};
using Changes = std::list<Change>;  // one for each file, the latest last

template <class Function>
void LogErrors(Function function) {
    try {
        function();
    } catch (const std::exception& error) {
        Engine::Log::Exception(error);
    }
}

std::vector<fs::path> FindFiles(const fs::path& folder) {
    std::vector<fs::path> files;
    std::error_code error;
    for (fs::recursive_directory_iterator entry(folder, error), end; entry != end; entry.increment(error))
        if (entry->is_regular_file(error)) files.push_back(entry->path());
    return files;
}

void RemoveCopy(const fs::path& record) {
    std::error_code ignored;
    fs::remove(Engine::CopyOf(record), ignored);
}

/// What waits to be saved. Another thread makes all the changes of a frame together; a fast run needs none.
/// What cannot be saved stays here, and is tried again as long as the program runs.
class SaveQueue {
public:
    SaveQueue() {
        Engine::Application& application = Engine::Application::Current();
        // Before anything else happens in a frame, all of the one before has been asked for.
        application.loop.AddWork(Engine::FrameLoop::Phase::Events, [this] { Advance(); });
        Engine::afterLastFrame() = [this] { Finish(); };
        Engine::saveWithFrame() = [this](const fs::path& path, std::string content) {
            Ask({{path, std::move(content)}});
        };
        if (!application.options.dataFolder.empty()) FinishFormerRun();
    }

    Promise<> Ask(Change change) {
        change.firstFrame = change.lastFrame = frame;
        if (const auto former = FindIn(asked, change.path); former != asked.end()) {
            change.firstFrame = former->firstFrame;
            change.done = std::move(former->done);
            asked.erase(former);
        }
        asked.push_back(std::move(change));
        return asked.back().done.emplace_back().promise();
    }
    const Change* Find(const fs::path& path) {
        for (Changes* changes : {&asked, &attempted})
            if (const auto found = FindIn(*changes, path); found != changes->end()) return &*found;
        return nullptr;
    }
    /// Brings files that are there up to what they will be.
    void Apply(const fs::path& folder, std::set<fs::path>& files) const {
        for (const Changes* changes : {&attempted, &asked})
            for (const Change& change : *changes) {
                if (!change.content)
                    files.erase(change.path);
                else if (LiesIn(change.path, folder))
                    files.insert(change.path);
            }
    }
    /// Lets the disk come to rest.
    void Wait() const {
        if (attempt.valid()) attempt.wait();
    }

    bool hasFailed() const {
        return std::ranges::any_of(asked, HasFailed) || std::ranges::any_of(attempted, HasFailed);
    }
    void ForgetFailed(const fs::path& place) {
        asked.remove_if(
            [&](const Change& change) { return HasFailed(change) && LiesIn(change.path, place); });
    }

    /// Makes at once what waits, and tries again what has failed.
    void Finish() {
        if (attempt.valid()) End();
        if (asked.empty()) return;
        do {
            for (Change& change : asked) change.nextAttempt = 0;
            Begin();
            End();
        } while (!std::ranges::all_of(asked, HasFailed));
    }

private:
    static bool HasFailed(const Change& change) { return change.attempts >= attemptCount; }
    static Changes::iterator FindIn(Changes& changes, const fs::path& path) {
        return std::ranges::find(changes, path, &Change::path);
    }
    static double now() { return Engine::Application::Current().clock.unscaledTime; }

    void FinishFormerRun();
    void Advance();
    void Begin();
    void MakeAll(const FileJournal& journal);
    static bool Make(const FileJournal& journal, const std::vector<Change*>& changes);
    bool IsNeeded(const Change& deletion) const;
    void End();

    Changes asked;
    Changes attempted;
    std::future<void> attempt;
    int frame = 0;
};

void SaveQueue::FinishFormerRun() {
    const fs::path folder = PathUtil::SavePath();
    // It writes no new files, and a start that changes nothing leaves no folder for them.
    FileJournal(folder, {}).FinishFormerRun([this](std::vector<FileChange> changes) {
        for (FileChange& change : changes) Ask({std::move(change)});
        Begin();
        End();
    });
    std::error_code error;
    for (const fs::path& file : FindFiles(folder))
        if (file.extension() == Engine::temporaryFileEnding) fs::remove(file, error);
    Engine::Application::Current().preferences.Load(folder / "preferences");  // they were read before that
}

/// Begins the next attempt or hears of the one that has ended.
void SaveQueue::Advance() {
    ++frame;
    if (!attempt.valid()) {
        const auto isDue = [](const Change& change) { return now() >= change.nextAttempt; };
        if (std::ranges::none_of(asked, isDue)) return;
        Begin();
    }
    if (attempt.wait_for(std::chrono::seconds(0)) != std::future_status::timeout) End();
}

// What has failed comes along each time: it may belong to what is new.
void SaveQueue::Begin() {
    attempted.swap(asked);
    for (Change& change : attempted) change.isQuiet = HasFailed(change);
    const bool isFast = Engine::Application::Current().options.isFast;
    attempt = std::async(
        isFast ? std::launch::deferred : std::launch::async | std::launch::deferred,
        [this, journal = FileJournal(PathUtil::SavePath(), PathUtil::TempPath())] { MakeAll(journal); });
}

// Where the disk has no room for everything, what is too large must not hold up the rest. The records in one
// folder still belong together, such as the win of a race and its prize. They come first, and need no more
// room than their copies have. The other files of one frame belong together, too, such as a run and its time.
void SaveQueue::MakeAll(const FileJournal& journal) {
    std::vector<Change*> all;
    for (Change& change : attempted) all.push_back(&change);
    if (Make(journal, all)) return;
    std::map<std::pair<int, fs::path>, std::vector<Change*>> groups;
    for (Change* change : all)
        if (change->content)
            groups[change->isRecord ? std::pair(-1, change->path.parent_path())
                                    : std::pair(change->lastFrame, fs::path())]
                .push_back(change);
    for (const auto& [key, changes] : groups)
        if (!Make(journal, changes) && changes.front()->isRecord) {
            for (const Change* change : changes) RemoveCopy(change->path);  // the new file gets one again
            Make(journal, changes);
        }
    for (Change* change : all)
        if (!change->content && !IsNeeded(*change)) Make(journal, {change});
}

// Returns whether there was room.
bool SaveQueue::Make(const FileJournal& journal, const std::vector<Change*>& changes) {
    try {
        journal.Make({changes.begin(), changes.end()});
        return true;
    } catch (const std::exception& error) {
        if (!std::ranges::all_of(changes, &Change::isQuiet)) Engine::Log::Exception(error);
        return false;
    }
}

// A file that goes may have moved to a place where it is not yet.
bool SaveQueue::IsNeeded(const Change& deletion) const {
    return std::ranges::any_of(attempted, [&](const Change& other) {
        return other.content && !other.isMade && other.firstFrame <= deletion.lastFrame &&
               deletion.firstFrame <= other.lastFrame;
    });
}

void SaveQueue::End() {
    attempt.get();
    std::vector<std::pair<Engine::Deferred<>, std::string>> news;  // what went wrong, if anything
    const auto tell = [&](Change& change, const std::string& failure) {
        for (const auto& done : std::exchange(change.done, {})) news.emplace_back(done, failure);
    };
    Changes left;
    for (Change& change : std::exchange(attempted, {})) {
        if (change.isMade) {
            tell(change, "");
        } else if (const auto newer = FindIn(asked, change.path); newer != asked.end()) {
            newer->done.insert(newer->done.begin(), change.done.begin(), change.done.end());
            newer->firstFrame = change.firstFrame;
        } else {
            if (now() >= change.nextAttempt) {
                ++change.attempts;
                change.nextAttempt =
                    now() + (HasFailed(change) ? secondsBetweenLaterAttempts : secondsBetweenAttempts);
            }
            if (HasFailed(change))
                tell(change, "File save failed after " + std::to_string(attemptCount) +
                                 " attempts. Path: " + change.path.string());
            left.push_back(std::move(change));
        }
    }
    asked.splice(asked.begin(), left);
    // Whoever hears of it may ask for the next change, so they are told last; behind the last scene is
    // nobody.
    if (Engine::Scene::all().empty()) return;
    for (const auto& [done, failure] : news)
        failure.empty() ? done.Resolve() : done.Reject(NotSaved{failure});
}

Engine::PerRun<int> damagedRecords;

SaveQueue& queue() {
    static Engine::PerRun<SaveQueue> changes;
    return *changes;
}

}  // namespace

Promise<std::string> LoadFile(Engine::Component& listener, Path path) {
    const fs::path file = path.unsafePath();
    const auto loaded = FindUnsaved(file)
                            ? Promise<>::Resolved().Then([path] { return path.ReadData(); })
                            : Engine::InBackground(listener, [file] { return Engine::ReadFile(file); });
    co_await Engine::NextFrame();
    co_return co_await loaded;
}

Promise<std::string> LoadStreamingAsset(Engine::Component& listener, std::string filename) {
    return LoadFile(listener, Path(PathUtil::StreamingAssetsPath(), std::move(filename)));
}

Promise<std::string> LoadURL(Engine::Component& listener, std::string url) {
    return Engine::WebRequest{.url = url}.Send(listener).Then([url](const Engine::WebAnswer& answer) {
        if (answer.status >= 400) throw std::runtime_error(std::to_string(answer.status) + " from " + url);
        return answer.body;
    });
}

Promise<> SaveFile(const Path& path, std::string data) {
    return queue().Ask({{path.unsafePath(), std::move(data)}});
}

Promise<> SaveRecord(const Path& path, std::string data) {
    return queue().Ask({{path.unsafePath(), std::move(data), true}});
}

const std::optional<std::string>* FindUnsaved(const fs::path& file) {
    const Change* change = queue().Find(file);
    return change ? &change->content : nullptr;
}

std::vector<Path> FilesIn(const fs::path& folder) {
    queue().Wait();
    const std::vector<fs::path> saved = FindFiles(folder);
    std::set<fs::path> files(saved.begin(), saved.end());
    queue().Apply(folder, files);
    std::vector<Path> paths;
    for (const fs::path& file : files) paths.push_back(Path::FromFilepath(file));
    return paths;
}

bool hasFailedSaves() {
    return queue().hasFailed();
}

void ForgetFailedSaves(const fs::path& place) {
    queue().ForgetFailed(place);
}

void FinishSaves() {
    queue().Finish();
}

std::array<Path, 2> VersionsOf(const Path& record) {
    return {record, record.WithFileName(Engine::CopyOf(*record.filename).string())};
}

void SetAsideDamaged(const Path& record, const std::exception& error) {
    if (!record.Exists()) return;
    Engine::Log::Error(record.unsafePath().string() + " is damaged and set aside: " + error.what());
    SetAside(record);
    *damagedRecords += 1;
}

int damagedRecordCount() {
    return *damagedRecords;
}

void Detail::ReadJson(std::string_view text, const Engine::Type& type, void* value) {
    try {
        Engine::Json::Read(text, type, value);
    } catch (const Engine::Json::ShapeError& error) {
        throw Engine::Json::ShapeError("Failed to convert json to object: " + std::string(error.what()));
    }
}

void SafeMoveFile(const Path& source, const Path& destination) {
    LogErrors([&] { source.Move(destination); });
}

void SafeDeleteFile(const Path& path) {
    if (path.Exists()) queue().Ask({{path.unsafePath()}});
}

void SafeDeleteDirectory(const Path& path, bool recursive) {
    LogErrors([&] { path.DeleteFolder(recursive); });
}

void SetAside(const Path& path) {
    const fs::path name = path.filename.value();
    const std::string time = TimeUtil::ToFilenameSafeString(Engine::Application::Current().clock.utcNow());
    const fs::path aside = name.stem().string() + " broken " + time + name.extension().string();
    LogErrors([&] { Engine::MovePath(path.unsafePath(), path.dir / aside); });
}

}  // namespace Utils::FileUtil
