#include "game/foundation/FileUtil.h"

#include "engine/core/Files.h"
#include "engine/core/PerRun.h"
#include "engine/data/Service.h"
#include "engine/net/WebRequest.h"
#include "game/foundation/PathUtil.h"
#include "game/foundation/TimeUtil.h"

#include <deque>
#include <map>

using Engine::Promise;

namespace fs = std::filesystem;

namespace Utils::FileUtil {
namespace {

constexpr int attemptCount = 3;
constexpr double secondsBetweenAttempts = 1;

struct Save {
    std::string data;
    int attempts = 0;
    double nextAttempt = 0;  ///< by the unscaled time
    Engine::Deferred<> done;
};

// By file, the oldest first.
std::map<fs::path, std::deque<Save>>& waiting() {
    static Engine::PerRun<std::map<fs::path, std::deque<Save>>> saves;
    return *saves;
}

bool Attempt(const fs::path& path, const std::string& data) {
    try {
        Engine::ReplaceFile(path, data, PathUtil::TempPath());
        const std::string written = Engine::ReadFile(path);
        if (written == data) return true;
        const char* what = written.size() == data.size() ? "Data" : "Lengths";
        Engine::Log::Error(std::string("FileSaver: Verification failed. ") + what +
                           " doesn't match. Path: " + path.string());
    } catch (const std::exception& error) {
        Engine::Log::Exception(error);
    }
    return false;
}

// Makes one attempt at the oldest save of each file whose time has come, or of every file at once.
void AttemptEach(bool isUrgent) {
    // Whoever hears of the end of a save may ask for the next one, so they are told last.
    std::vector<std::function<void()>> news;
    const double now = Engine::Application::Current().clock.unscaledTime;
    for (auto file = waiting().begin(); file != waiting().end();) {
        auto& [path, saves] = *file;
        Save& save = saves.front();
        if (!isUrgent && now < save.nextAttempt) {
            ++file;
            continue;
        }
        if (Attempt(path, save.data)) {
            news.emplace_back([done = save.done] { done.Resolve(); });
        } else if (++save.attempts < attemptCount) {
            save.nextAttempt = now + secondsBetweenAttempts;
            ++file;
            continue;
        } else {
            const std::string reason = "File save failed after " + std::to_string(attemptCount) +
                                       " attempts. Path: " + path.string();
            news.emplace_back([done = save.done, reason] { done.Reject(reason); });
        }
        saves.pop_front();
        file = saves.empty() ? waiting().erase(file) : std::next(file);
    }
    for (const auto& tell : news) tell();
}

class FileSaver : public Engine::Component {
public:
    void OnCreate() override { DeleteInterruptedSaves(); }
    void OnFrame() override { AttemptEach(false); }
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

template <class Function>
void LogErrors(Function function) {
    try {
        function();
    } catch (const std::exception& error) {
        Engine::Log::Exception(error);
    }
}

}  // namespace

Promise<std::string> LoadFile(Engine::Component& /*listener*/, Path path) {
    co_await Engine::NextFrame();
    co_return path.ReadData();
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
    const bool isPaused = Engine::Application::Current().isPaused();
    if (!isPaused) Engine::Service<FileSaver>();
    const Promise<> saved = waiting()[path.unsafePath()].emplace_back(Save{std::move(data)}).done.promise();
    if (isPaused) FinishSaves();  // there may be no other frame
    return saved;
}

void FinishSaves() {
    while (!waiting().empty()) AttemptEach(true);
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
    FinishSaves();
    LogErrors([&] { fs::remove(path.unsafePath()); });
}

void SafeDeleteDirectory(const Path& path, bool recursive) {
    FinishSaves();
    LogErrors([&] { recursive ? fs::remove_all(path.dir) : fs::remove(path.dir); });
}

}  // namespace Utils::FileUtil
