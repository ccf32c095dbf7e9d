#include "game/foundation/FileUtil.h"

#include "engine/core/Application.h"
#include "engine/core/Background.h"
#include "engine/core/Files.h"
#include "engine/core/PerRun.h"
#include "engine/core/Scene.h"
#include "engine/data/BinaryReader.h"
#include "engine/data/BinaryWriter.h"
#include "engine/net/WebRequest.h"
#include "game/foundation/PathUtil.h"
#include "game/foundation/TimeUtil.h"

#include <algorithm>
#include <future>
#include <list>
#include <set>

#include <zlib.h>

using Engine::Promise;

namespace fs = std::filesystem;

namespace Utils::FileUtil {
namespace {

constexpr int attemptCount = 3;
constexpr double secondsBetweenAttempts = 1;
constexpr double secondsBetweenLaterAttempts = 5;
constexpr const char* journalName = "journal";

/// What is to become of a file.
struct Change {
    fs::path path;
    std::optional<std::string> content;  ///< none: there is to be no such file
    bool isRecord = false;
    std::vector<Engine::Deferred<>> done;  ///< of all who have asked for it
    int attempts = 0;
    double nextAttempt = 0;  ///< by the unscaled time
    bool isMade = false;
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

bool LiesIn(const fs::path& file, const fs::path& place) {
    return file == place || file.native().starts_with((place / "").native());
}

std::vector<fs::path> FindFiles(const fs::path& folder) {
    std::vector<fs::path> files;
    std::error_code error;
    for (fs::recursive_directory_iterator entry(folder, error), end; entry != end; entry.increment(error))
        if (entry->is_regular_file(error)) files.push_back(entry->path());
    return files;
}

// A folder goes with its last file.
void Remove(const fs::path& file, const fs::path& dataFolder) {
    if (!fs::is_regular_file(file)) return;
    Engine::RemovePath(file);
    std::error_code isNotEmpty;
    for (fs::path folder = file.parent_path(); folder != dataFolder && LiesIn(folder, dataFolder);
         folder = folder.parent_path())
        if (!fs::remove(folder, isNotEmpty)) break;
}

bool Make(const Change& change, const fs::path& dataFolder, const fs::path& temporaryFolder) {
    try {
        if (!change.content) {
            Remove(change.path, dataFolder);
            return true;
        }
        Engine::ReplaceFile(change.path, *change.content, temporaryFolder);
        const std::string written = Engine::ReadFile(change.path);
        if (written == *change.content) {
            if (change.isRecord) Engine::KeepCopy(change.path, Engine::CopyOf(change.path));
            return true;
        }
        const char* what = written.size() == change.content->size() ? "Data" : "Lengths";
        Engine::Log::Error(std::string("FileSaver: Verification failed. ") + what +
                           " doesn't match. Path: " + change.path.string());
    } catch (const std::exception& error) {
        if (change.attempts < attemptCount) Engine::Log::Exception(error);  // later ones fail alike
    }
    return false;
}

// --- The journal. Behind a checksum it holds each file's path in the data folder, and what becomes of it.

uint32_t ChecksumOf(std::string_view bytes) {
    return static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

std::string WriteJournal(const Changes& changes, const fs::path& dataFolder) {
    Engine::MemoryStream list;
    Engine::BinaryWriter writer(list);
    for (const Change& change : changes) {
        if (!LiesIn(change.path, dataFolder)) continue;  // such as a track that the player takes elsewhere
        writer.Write(change.path.lexically_relative(dataFolder).native());
        writer.Write(change.isRecord);
        writer.Write(change.content.has_value());
        if (change.content) writer.Write(*change.content);
    }
    Engine::MemoryStream journal;
    Engine::BinaryWriter(journal).Write(ChecksumOf(list.content));
    journal.Write(list.content);
    return journal.content;
}

Changes ReadJournal(std::string bytes, const fs::path& dataFolder) {
    Engine::MemoryStream journal(std::move(bytes));
    Engine::BinaryReader reader(journal);
    const uint32_t checksum = reader.ReadUInt32();
    if (checksum != ChecksumOf(std::string_view(journal.content).substr(sizeof checksum)))
        throw Engine::FormatError("It is not complete");
    Changes changes;
    while (journal.remaining() > 0) {
        const fs::path file = fs::path(reader.ReadString()).lexically_normal();
        if (file.empty() || file.is_absolute() || *file.begin() == "..")
            throw Engine::FormatError("It leads out of the data folder");
        Change& change = changes.emplace_back(Change{dataFolder / file});
        change.isRecord = reader.ReadBool();
        if (reader.ReadBool()) change.content = reader.ReadString();
    }
    return changes;
}

/// What waits to be saved. Another thread makes all the changes of a frame together; a fast run needs none.
/// To make them whole wherever the program ends, it writes them into a journal first, which goes when they
/// are made: where the next run finds one, it makes them again. What cannot be saved stays here, and is tried
/// again as long as the program runs.
class SaveQueue {
public:
    SaveQueue() {
        Engine::Application& application = Engine::Application::Current();
        // Before anything else happens in a frame, all of the one before has been asked for.
        application.loop.AddWork(Engine::FrameLoop::Phase::Events, [this] { Advance(); });
        Engine::afterLastFrame() = [this] { Finish(); };
        Engine::saveWithFrame() = [this](const fs::path& path, std::string content) {
            Ask({path, std::move(content)});
        };
        if (!application.options.dataFolder.empty()) FinishFormerRun();
    }

    Promise<> Ask(Change change) {
        if (const auto former = FindIn(asked, change.path); former != asked.end()) {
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
        if (asked.empty() && !hasJournal) return;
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
    void MakeAll(const fs::path& dataFolder, const fs::path& temporaryFolder);
    void End();

    Changes asked;
    Changes attempted;
    std::future<void> attempt;
    bool hasJournal = false;  ///< of changes that are not all made
};

void SaveQueue::FinishFormerRun() {
    const fs::path folder = PathUtil::SavePath(), journal = folder / journalName;
    std::error_code error;
    for (const fs::path& file : FindFiles(folder))
        if (file.extension() == Engine::temporaryFileEnding) fs::remove(file, error);
    hasJournal = fs::exists(journal);
    if (!hasJournal) return;
    try {
        asked = ReadJournal(Engine::ReadFile(journal), folder);
    } catch (const std::exception& damage) {
        Engine::Log::Error("The last changes of the former run are lost: " + std::string(damage.what()));
    }
    Begin();
    End();
    Engine::Application::Current().preferences.Load(folder / "preferences");  // they were read before that
}

/// Begins the next attempt or hears of the one that has ended.
void SaveQueue::Advance() {
    if (!attempt.valid()) {
        const auto isDue = [](const Change& change) { return now() >= change.nextAttempt; };
        if (std::ranges::none_of(asked, isDue) && !(hasJournal && asked.empty())) return;
        Begin();
    }
    if (attempt.wait_for(std::chrono::seconds(0)) != std::future_status::timeout) End();
}

// What has failed comes along each time: it may belong to what is new.
void SaveQueue::Begin() {
    attempted.swap(asked);
    const bool isFast = Engine::Application::Current().options.isFast;
    attempt = std::async(isFast ? std::launch::deferred : std::launch::async | std::launch::deferred,
                         [this, folder = PathUtil::SavePath(), temporary = PathUtil::TempPath()] {
                             MakeAll(folder, temporary);
                         });
}

void SaveQueue::MakeAll(const fs::path& dataFolder, const fs::path& temporaryFolder) {
    const fs::path journal = dataFolder / journalName;
    if (attempted.size() > 1 || hasJournal) {  // a single file is replaced as a whole anyway
        try {
            Engine::ReplaceFile(journal, WriteJournal(attempted, dataFolder), temporaryFolder);
        } catch (const std::exception& error) {
            if (!std::ranges::all_of(attempted, HasFailed)) Engine::Log::Exception(error);
            return;
        }
        hasJournal = true;
    }
    for (Change& change : attempted) change.isMade = Make(change, dataFolder, temporaryFolder);
    const auto isOpen = [&](const Change& change) {
        return !change.isMade && LiesIn(change.path, dataFolder);
    };
    if (!hasJournal || std::ranges::any_of(attempted, isOpen)) return;
    Engine::RemovePath(journal);
    hasJournal = false;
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
    for (const auto& [done, failure] : news) failure.empty() ? done.Resolve() : done.Reject(failure);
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
    return queue().Ask({path.unsafePath(), std::move(data)});
}

Promise<> SaveRecord(const Path& path, std::string data) {
    return queue().Ask({path.unsafePath(), std::move(data), true});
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
    if (path.Exists()) queue().Ask({path.unsafePath()});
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
