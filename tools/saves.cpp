// ./tool saves FOLDER: saves two records with the next number again and again, and is killed in the middle of
// it 60 times. Fails when anything is lost that was saved before, or when only one of them was saved.

#include "engine/core/Application.h"
#include "game/backend/GamePaths.h"
#include "game/foundation/FileUtil.h"
#include "tools/Tool.h"

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <random>
#include <stdexcept>
#include <thread>
#include <utility>
#include <vector>

#include <sys/wait.h>
#include <unistd.h>

namespace {

constexpr int kills = 60;

struct Record {
    int number = 0;
    std::vector<int> copies;  ///< make it large enough to be killed in the middle of writing
    ENGINE_DESCRIBE(Record, (), number, copies)

    bool isWhole() const {
        return copies.size() == 20000 &&
               std::all_of(copies.begin(), copies.end(), [&](int copy) { return copy == number; });
    }
};

// Tells the number that the folder holds, then each one that is saved for good. Returns when that is damaged
// or the two records have different ones.
void SaveWithoutPause(const char* folder, int listener) {
    const auto tell = [listener](int number) {
        if (write(listener, &number, sizeof number) != sizeof number) _exit(1);
    };
    Engine::Application application({.dataFolder = folder, .isFast = false});
    const auto wait = [&](const auto& promise) {
        while (promise.isPending()) {
            application.loop.RunFrame(Engine::Clock::fixedStep);
            std::this_thread::sleep_for(
                std::chrono::microseconds(100));  // leaves the processor to the saving
        }
    };
    const Utils::Path file = GamePaths::userData().WithFileName("record.qrux"),
                      twin = file.WithFileName("twin.qrux");

    Record record;
    if (file.Exists() || twin.Exists()) {
        const auto loaded = Utils::FileUtil::LoadJsonFile<Record>(application.helper(), file);
        const auto other = Utils::FileUtil::LoadJsonFile<Record>(application.helper(), twin);
        wait(loaded);
        wait(other);
        if (!loaded.isResolved() || !loaded.value().isWhole()) return;
        if (!other.isResolved() || other.value().copies != loaded.value().copies) return;
        record = loaded.value();
    }
    tell(record.number);
    for (auto former = Engine::Promise<>::Resolved();;) {
        ++record.number;
        record.copies.assign(20000, record.number);
        const auto saved = Utils::FileUtil::SaveJsonFile(file, record);
        Utils::FileUtil::SaveJsonFile(twin, record);
        saved.Done([tell, number = record.number] { tell(number); });
        wait(std::exchange(former, saved));  // one is written, the next one waits
    }
}

// Kills a process that saves, some time after it has saved a few records, and returns all numbers that it
// told; none when it has ended by itself.
std::vector<int> SaveAndKill(const char* folder, int records, std::chrono::milliseconds time) {
    int ends[2];
    if (pipe(ends) != 0) throw std::runtime_error("No pipe");
    const pid_t process = fork();  // nothing runs yet that it could lack
    if (process == 0) {
        SaveWithoutPause(folder, ends[1]);
        _exit(1);
    }
    close(ends[1]);
    std::vector<int> numbers;
    int number = 0;
    const auto hear = [&] { return read(ends[0], &number, sizeof number) == sizeof number; };
    for (int i = 0; i <= records && hear(); ++i) numbers.push_back(number);
    std::this_thread::sleep_for(time);
    kill(process, SIGKILL);
    int status = 0;
    waitpid(process, &status, 0);
    while (hear()) numbers.push_back(number);
    close(ends[0]);
    return WIFSIGNALED(status) ? numbers : std::vector<int>();
}

}  // namespace

int Run(int argumentCount, char** arguments) {
    RequireArguments(argumentCount, 1, 1);
    Engine::Log::SetQuiet(true);
    std::mt19937 random(std::random_device{}());
    int lastSaved = 0;
    for (int i = 0; i < kills; ++i) {
        const auto numbers = SaveAndKill(arguments[1], static_cast<int>(random() % 5),
                                         std::chrono::milliseconds(random() % 100));
        if (numbers.empty() || numbers.front() < lastSaved) {
            std::fprintf(stderr, "Of records %d %s left\n", lastSaved,
                         numbers.empty() ? "no whole pair is" : "only older ones are");
            return 1;
        }
        lastSaved = numbers.back();
    }
    std::printf("%d\n", lastSaved);
    return 0;
}
