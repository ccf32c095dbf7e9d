#include "game/foundation/FileUtil.h"

#include "engine/core/Application.h"
#include "engine/core/Background.h"
#include "engine/core/Files.h"
#include "engine/core/PerRun.h"
#include "engine/data/Service.h"
#include "engine/net/WebRequest.h"
#include "game/foundation/PathUtil.h"
#include "game/foundation/TimeUtil.h"

#include <algorithm>
#include <future>
#include <list>
#include <set>

using Engine::Promise;

namespace fs = std::filesystem;

namespace Utils::FileUtil {
namespace {

constexpr int attemptCount = 3;
constexpr double secondsBetweenAttempts = 1;
constexpr double secondsBetweenLaterAttempts = 5;

struct Save {
    fs::path path;
    std::string data;
    bool isRecord = false;
    Engine::Deferred<> done;
    int attempts = 0;
    double nextAttempt = 0;  ///< by the unscaled time
    bool isSaved = false;
};

template <class Function>
void LogErrors(Function function) {
    try {
        function();
    } catch (const std::exception& error) {
        Engine::Log::Exception(error);
    }
}

bool Attempt(const Save& save, const fs::path& temporaryFolder) {
    try {
        Engine::ReplaceFile(save.path, save.data, temporaryFolder);
        const std::string written = Engine::ReadFile(save.path);
        if (written == save.data) {
            if (save.isRecord) Engine::KeepCopy(save.path, Engine::CopyOf(save.path));
            return true;
        }
        const char* what = written.size() == save.data.size() ? "Data" : "Lengths";
        Engine::Log::Error(std::string("FileSaver: Verification failed. ") + what +
                           " doesn't match. Path: " + save.path.string());
    } catch (const std::exception& error) {
        if (save.attempts < attemptCount) Engine::Log::Exception(error);  // later ones fail alike
    }
    return false;
}

bool LiesIn(const fs::path& file, const fs::path& place) {
    return file == place || file.native().starts_with((place / "").native());
}

/// What waits to be saved. Another thread makes the attempts, some at a time; a fast run needs none. What
/// cannot be saved stays here, and is tried again as long as the program runs.
class SaveQueue {
public:
    Promise<> Add(fs::path path, std::string data, bool isRecord) {
        Forget(path);
        return saves.emplace_back(Save{std::move(path), std::move(data), isRecord}).done.promise();
    }
    bool isEmpty() const { return saves.empty(); }
    bool hasFailed() const { return !failed.empty(); }
    /// Whether anything waits for a file, or for a folder with all below it.
    bool Concerns(const fs::path& place) const {
        return std::ranges::any_of(saves, [&](const Save& save) { return LiesIn(save.path, place); });
    }
    const std::string* Find(const fs::path& path) const {
        for (const auto* list : {&saves, &failed}) {
            const auto newest = std::find_if(list->rbegin(), list->rend(),
                                             [&](const Save& save) { return save.path == path; });
            if (newest != list->rend()) return &newest->data;
        }
        return nullptr;
    }

    /// Tries once more what has failed.
    void TryAgain() { saves.splice(saves.end(), failed); }
    /// What has failed goes with the files that are deleted or moved.
    void Forget(const fs::path& place) {
        failed.remove_if([&](const Save& save) { return LiesIn(save.path, place); });
    }
    void Move(const fs::path& from, const fs::path& to) {
        for (Save& save : failed)
            if (save.path == from)
                save.path = to;
            else if (LiesIn(save.path, from))
                save.path = to / save.path.lexically_relative(from);
    }

    /// Begins the next attempts or hears of those that have ended; when it is urgent, both at once.
    void Advance(bool isUrgent) {
        if (saves.empty() && !failed.empty() && now() >= nextLaterAttempt)
            saves.splice(saves.end(), failed, failed.begin());
        if (!attempts.valid()) Begin(isUrgent);
        if (!attempts.valid()) return;
        if (isUrgent || attempts.wait_for(std::chrono::seconds(0)) != std::future_status::timeout) End();
    }

private:
    void Begin(bool isUrgent);
    void End();

    static double now() { return Engine::Application::Current().clock.unscaledTime; }

    std::list<Save> saves;   ///< the oldest first
    std::list<Save> failed;  ///< the newest version of each file; whoever asked for it has been told
    double nextLaterAttempt = 0;
    std::vector<std::list<Save>::iterator> attempted;
    std::future<void> attempts;
};

// Everything is saved in the order in which it was asked for. Only one that has failed lets others pass, but
// none of the same file.
void SaveQueue::Begin(bool isUrgent) {
    std::set<fs::path> waiting, chosen;
    for (auto save = saves.begin(); save != saves.end(); ++save) {
        if (waiting.contains(save->path)) continue;
        if (!isUrgent && now() < save->nextAttempt)
            waiting.insert(save->path);
        else if (chosen.insert(save->path).second)
            attempted.push_back(save);
        else
            break;
    }
    if (attempted.empty()) return;
    const bool isFast = Engine::Application::Current().options.isFast;
    attempts = std::async(isFast ? std::launch::deferred : std::launch::async | std::launch::deferred,
                          [chosenSaves = attempted, folder = PathUtil::TempPath()] {
                              for (const auto& save : chosenSaves) save->isSaved = Attempt(*save, folder);
                          });
}

void SaveQueue::End() {
    attempts.get();
    std::list<Save> settled;
    for (const auto save : std::exchange(attempted, {})) {
        if (!save->isSaved && ++save->attempts < attemptCount)
            save->nextAttempt = now() + secondsBetweenAttempts;
        else
            settled.splice(settled.end(), saves, save);
    }
    for (const Save& save : settled) {
        nextLaterAttempt = save.isSaved ? now() : now() + secondsBetweenLaterAttempts;
        if (!save.isSaved && !Find(save.path)) failed.push_back(save);
    }
    // Whoever hears of the end of a save may ask for the next one, so they are told last.
    for (const Save& save : settled) {
        if (save.isSaved)
            save.done.Resolve();
        else
            save.done.Reject("File save failed after " + std::to_string(attemptCount) +
                             " attempts. Path: " + save.path.string());
    }
}

Engine::PerRun<int> damagedRecords;

SaveQueue& queue() {
    static Engine::PerRun<SaveQueue> saves;
    return *saves;
}

class FileSaver : public Engine::Component {
public:
    void OnCreate() override { DeleteInterruptedSaves(); }
    void OnFrame() override { queue().Advance(false); }
    void OnPause(bool isPaused) override {
        if (isPaused) FinishSaves();
    }

private:
    // Temporary files are normally gone by the end of a save: those that are there now are from a run that
    // was cut short.
    static void DeleteInterruptedSaves() {
        for (const fs::path& folder : {PathUtil::SavePath(), PathUtil::TempPath()}) {
            std::error_code error;
            for (const auto& entry : fs::directory_iterator(folder, error))
                if (entry.path().extension() == Engine::temporaryFileEnding) fs::remove(entry.path(), error);
        }
    }
};

Promise<> Add(const Path& path, std::string data, bool isRecord) {
    const bool isPaused = Engine::Application::Current().isPaused();
    if (!isPaused) Engine::Service<FileSaver>();
    const Promise<> saved = queue().Add(path.unsafePath(), std::move(data), isRecord);
    if (isPaused) FinishSaves();  // there may be no other frame
    return saved;
}

}  // namespace

Promise<std::string> LoadFile(Engine::Component& listener, Path path) {
    const fs::path file = path.unsafePath();
    const std::string* unsaved = FindUnsaved(file);
    const auto loaded = unsaved ? Promise<std::string>::Resolved(*unsaved)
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
    return Add(path, std::move(data), false);
}

Promise<> SaveRecord(const Path& path, std::string data) {
    return Add(path, std::move(data), true);
}

const std::string* FindUnsaved(const fs::path& file) {
    return queue().Find(file);
}

bool hasFailedSaves() {
    return queue().hasFailed();
}

void ForgetFailedSaves(const fs::path& place) {
    queue().Forget(place);
}

void MoveFailedSaves(const fs::path& from, const fs::path& to) {
    queue().Move(from, to);
}

void FinishSaves() {
    queue().TryAgain();
    while (!queue().isEmpty()) queue().Advance(true);
}

void FinishSaves(const fs::path& place) {
    while (queue().Concerns(place)) queue().Advance(true);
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

void SetAside(const Path& path) {
    const fs::path name = path.filename.value();
    const std::string time = TimeUtil::ToFilenameSafeString(Engine::Application::Current().clock.utcNow());
    SafeMoveFile(path,
                 path.WithFileName(name.stem().string() + " broken " + time + name.extension().string()));
}

void SafeDeleteFile(const Path& path) {
    FinishSaves(path.unsafePath());
    ForgetFailedSaves(path.unsafePath());
    LogErrors([&] { Engine::RemovePath(path.unsafePath()); });
}

void SafeDeleteDirectory(const Path& path, bool recursive) {
    FinishSaves(path.dir);
    LogErrors([&] { recursive ? fs::remove_all(path.dir) : fs::remove(path.dir); });
}

}  // namespace Utils::FileUtil
