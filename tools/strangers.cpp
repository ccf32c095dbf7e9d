// ./tool strangers SECONDS [FIRST]: strangers take the game's tracks and runs, change some of their numbers
// at random, a little or to extremes, and send them to the server. What it takes is raced against. Prints
// every race that needs too much time or memory, and how many there were. Attempts are numbered, and each is
// always the same; FIRST begins with another one than 1.

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "game/backend/api/Highscores.h"
#include "game/backend/api/Tracks.h"
#include "game/economy/Catalogues.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/LevelManager.h"
#include "game/levels/LevelMeta.h"
#include "game/play/TrackRace.h"
#include "game/race/GameCore.h"
#include "game/race/RaceCamera.h"
#include "server/GameData.h"
#include "tests/server/ServerInside.h"
#include "tests/server/TestClient.h"
#include "tools/Tool.h"
#include "tools/Wait.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <fstream>

using namespace Engine;
using namespace ZarvoNet::API::Qrux;

namespace {

constexpr double longestRace = 20;  // seconds that a race may take, with all that is built for it
constexpr double mostMemory = 600;  // megabytes more than after the first races

double secondsSince(std::chrono::steady_clock::time_point start) {
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// The second number of statm is the resident memory in pages, taken as 4096 bytes each: 50,000
// pages are 204.8 MB. If the file cannot be read the result is 0.
double MegabytesInUse() {
    std::ifstream statistics("/proc/self/statm");
    double all = 0, resident = 0;
    statistics >> all >> resident;
    return resident * 4096 / 1e6;
}

/// Finds the numbers of a frame.
struct Figures {
    // These point into the frame that was passed, so they hold only while it is neither moved nor
    // erased.
    std::vector<float*> all;

    void Pass(float& value) { all.push_back(&value); }
    // The further arguments are ignored, so the figure is open to change like any other.
    void Pass(float& value, float, float, int) { all.push_back(&value); }
    void Pass(Vector2& value) { Pass(value.x), Pass(value.y); }
    // Whole numbers and flags are accepted, because a frame passes them too, but they are not
    // collected.
    void Pass(int32_t&) {}
    template <class... Flags>
    requires(std::same_as<Flags, bool>&&...) void Pass(Flags&...) {}
    // A part that has a Pass of its own hands its fields back to this object, so figures are found
    // at any depth.
    template <ObjectSerializer::IObjectSerializable T>
    void Pass(T& part) {
        T::Pass(*this, part);
    }
};

// Plays the strangers against a server within this process. Try makes one attempt and, if the
// server takes it, leaves the result in "taken"; Race needs that and may follow only then. Judge
// comes after each attempt, whether it was taken or not.
class Strangers {
public:
    Strangers() {
        while (catalogues.isPending()) application.RunFrame();
        for (const std::string& id : BackEnd::GameData::Levels())
            tracks.push_back(BackEnd::GameData::File(BackEnd::GameData::FileOf(id)));
        for (const auto& file :
             std::filesystem::directory_iterator(BackEnd::GameData::File("Levels/Built/Data")))
            tracks.push_back(file);
        // Folders are listed in no fixed order, but Try picks a track by its index. Without
        // sorting, the same attempt could get another track on another machine.
        std::ranges::sort(tracks);
    }

    /// Says whether something was taken.
    bool Try(uint64_t attempt) {
        // Starting the random numbers from the attempt alone is what makes it repeatable, whatever
        // ran before it. The upper end of Int is exclusive: Int(0, 2) gives 0 or 1.
        random = Random(attempt);
        const size_t track = static_cast<size_t>(random.Int(0, static_cast<int>(tracks.size())));
        LevelData level = LevelDataFormat::ReadShipped(nullptr, ReadFile(tracks[track]));
        // Keeps up to three runs that reached the finish; a track may end up with none, and then
        // "run" stays null.
        std::erase_if(level.replays, [](const auto& run) { return !run->header.didFinish; });
        level.replays.resize(std::min<size_t>(level.replays.size(), 3));
        std::shared_ptr<Replay> run;
        if (!level.replays.empty())
            run = level.replays[static_cast<size_t>(random.Int(0, static_cast<int>(level.replays.size())))];
        // The run is shared with level.replays, so if the track is sent below, it carries the
        // changed run.
        if (run && random.Int(0, 2)) Change(*run);
        const auto& boards = BackEnd::GameData::Levels();
        // The start of the file name, as long as the first board's id. A track whose name does not
        // begin with the id of a board can only be sent as a track.
        const std::string id = tracks[track].filename().string().substr(0, boards.front().size());
        if (run && std::ranges::count(boards, id) && random.Int(0, 2)) return SendRun(level, *run, id);
        // One track in three goes out with its shape as it was, though its run may have been
        // changed above.
        if (random.Int(0, 3)) Change(level.trackData);
        return SendTrack(level);
    }

    /// Races on what was taken, up to the end of its longest run.
    void Race() {
        const auto start = std::chrono::steady_clock::now();
        // A track that was taken without runs still needs one opponent.
        const int opponents = std::max(static_cast<int>(taken.replays.size()), 1);
        const Promise<> loaded = TrackRace::LoadGame(taken, opponents);
        while (loaded.isPending()) application.RunFrame();
        if (loaded.isResolved()) {
            auto& race = *FindInScenes<TrackRace>();
            race.gameCore.raceCamera->currentPlayer = *race.gameCore.players().back();  // sees the whole way
            race.gameCore.StartRace();
            float length = 30;
            for (const auto& run : taken.replays) length = std::max(length, run->recordingLength());
            // Two clocks: "time" counts seconds of the game, secondsSince real ones. A changed
            // timestamp can make a recording extremely long, and then the real clock ends the
            // race, checked after each second of the game.
            for (float time = 0; time < length && secondsSince(start) < longestRace; time += 1)
                application.RunFor(1);
            race.Unload();
        }
        application.RunFrame();
    }

    void Judge(uint64_t attempt, double seconds) {
        const double memory = MegabytesInUse();
        // The first 19 attempts raise the usual memory before it is compared, so they can be
        // reported only for their time. If they reach 900 MB, later ones are reported from 1500 MB
        // on.
        if (++judged < 20) usualMemory = std::max(usualMemory, memory);
        if (seconds < longestRace && memory < usualMemory + mostMemory) return;
        std::printf("attempt %zu took %.1f s, and %.0f MB are in use\n", static_cast<size_t>(attempt),
                    seconds, memory);
        // Written out at once, so that the line is not lost if a later attempt brings the program
        // down.
        std::fflush(stdout);
    }

private:
    void Change(float& figure) {
        // The last one is close to the greatest float, so that doubling it overflows to infinity.
        constexpr float extremes[]{0, 1e-30f, -1, 1, 100, -100, 1e4f, -1e4f, 1e5f, 1e9f, -1e9f, 3e38f};
        // Four equally likely ways: an extreme, a factor that may turn the sign, a shift of up to
        // 30, or one of up to 1.
        switch (random.Int(0, 4)) {
            case 0:
                figure = extremes[static_cast<size_t>(random.Int(0, std::size(extremes)))];
                break;
            case 1:
                figure *= random.Float(-2, 3);
                break;
            case 2:
                figure += random.Float(-30, 30);
                break;
            default:
                figure += random.Float(-1, 1);
        }
    }

    // One figure of a frame, or the same one of all that follow.
    void Change(Replay& run) {
        // Needs at least one frame, since one is picked by index below.
        auto& frames = run.snapshots;
        for (int changes = random.Int(1, 4); changes > 0; --changes) {
            const auto first = static_cast<size_t>(random.Int(0, static_cast<int>(frames.size())));
            const size_t last = random.Int(0, 2) ? first + 1 : frames.size();
            // Kinds 0 to 4 each have their own change; 5 to 7 go on to the figures of the frames.
            const int kind = random.Int(0, 8);
            if (kind == 0) Change(run.header.finishTime);
            if (kind == 1) Change(run.header.distanceTraveled);
            if (kind == 2 && frames.size() > 2) frames.erase(frames.begin() + static_cast<ptrdiff_t>(first));
            if (kind == 3) frames[first].isCrashing ^= true;
            if (kind == 4) {  // the whole ride is faster or slower
                const float factor = random.Float(0.2f, 1.5f);
                for (PlayerSnapshot& frame : frames) frame.timestamp *= factor;
                // Keeps the finish in step with the frames: at factor 0.5 a ride of 40 s claims 20
                // s throughout, which is harder to tell from a real one than a changed time alone.
                run.header.finishTime *= factor;
            }
            if (kind < 5) continue;
            const auto figure = static_cast<size_t>(random.Int(0, 100));
            // Each frame starts from this same state, so the same figure gets the same kind and
            // amount of change in all of them. Otherwise a shift would become a jitter.
            const Random same = random;
            for (size_t i = first; i < last; ++i) {
                Figures figures;
                PlayerSnapshot::Pass(figures, frames[i]);
                random = same;
                Change(*figures.all[figure % figures.all.size()]);
            }
        }
    }

    void Change(TrackData& track) {
        // Has to come first, as one of the cached heights is picked below. It is not repeated
        // after the changes, so points and heights may contradict each other.
        track.BuildCache(random.Int(0, 2) ? 0.2f : 1.0f);
        for (int changes = random.Int(1, 4); changes > 0; --changes) {
            const bool isOne = random.Int(0, 2) == 0;
            // Part 0 moves a point along x, 1 to 3 change its height, 4 and 5 the height of its
            // left or right control point.
            const int only = random.Int(0, static_cast<int>(track.points.size())), part = random.Int(0, 6);
            for (int i = 0; i < std::ssize(track.points); ++i) {
                // Either one point changes or all do, each by an amount of its own.
                if (isOne && i != only) continue;
                TrackPoint& point = *track.points[static_cast<size_t>(i)];
                Vector3& place = part < 4   ? point.position
                                 : part < 5 ? point.controlLocalLeft
                                            : point.controlLocalRight;
                Change(part == 0 ? place.x : place.y);
            }
            if (random.Int(0, 4) == 0) track.laps = random.Int(0, 120);
            if (random.Int(0, 4) == 0) Change(track.lapOffset);
            if (random.Int(0, 4) == 0)
                Change(track.cachedHeights[static_cast<size_t>(
                    random.Int(0, static_cast<int>(track.cachedHeights.size())))]);
        }
    }

    bool SendRun(const LevelData& level, const Replay& run, const std::string& levelId) {
        const TestClient rider = TestClient(server.operations).SignIn();
        const SetHighscore::Request request{.boardIds = {levelId},
                                            .time = static_cast<double>(run.header.finishTime)};
        // An answer without a best time means that the run was refused.
        if (!rider.Upload<SetHighscore>(request, run.Serialize()).bestTime) return false;
        taken = LevelData(level);
        // The run is fetched back from the server, so the race is against what others would get,
        // not against what was sent.
        taken.replays = {std::make_shared<Replay>(rider.Send<GetHighscoreBlob>({levelId, rider.userId}),
                                                  level.startLinePosition())};
        return true;
    }

    bool SendTrack(const LevelData& level) {
        const TestClient builder = TestClient(server.operations).SignIn();
        const PublishLevel::Request request{
            .name = "Strange", .laps = 1, .environment = random.Int(0, 2) ? "Quarry" : "Iceland"};
        const std::string id = builder.Upload<PublishLevel>(request, LevelDataFormat::Write(level)).levelId;
        // Without an id the server has refused the track, which is a normal outcome. If the game
        // then cannot load one that was accepted, that is an error.
        if (id.empty()) return false;
        const auto loaded = LevelManager::LoadLevelData(application.helper(), id);
        WaitFor("the track", [&] { return !loaded.isPending(); });
        if (loaded.isRejected()) throw std::runtime_error("The game refuses what the server has taken");
        taken = LevelData(loaded.value());
        return true;
    }

    Application application;
    ServerInside server;
    // Uses the application when it is initialised, so it must be declared after it. The
    // constructor then waits for it.
    const Promise<> catalogues = Catalogues::Load(application.helper());
    std::vector<std::filesystem::path> tracks;
    LevelData taken;
    Random random;
    double usualMemory = 0;
    int judged = 0;
};

}  // namespace

int Run(int argumentCount, char** arguments) {
    RequireArguments(argumentCount, 1, 2);
    const auto seconds = NumberOf<double>(arguments[1]);
    Log::SetSilent(true);
    const auto start = std::chrono::steady_clock::now();
    uint64_t attempt = argumentCount > 2 ? NumberOf<uint64_t>(arguments[2]) : 1;
    Strangers strangers;
    size_t tried = 0, taken = 0;
    // The time is checked between attempts, so the last one may run beyond it.
    for (; secondsSince(start) < seconds; ++attempt, ++tried) {
        const auto begun = std::chrono::steady_clock::now();
        if (strangers.Try(attempt)) {
            ++taken;
            strangers.Race();
        }
        // The seconds cover changing and sending as well as the race.
        strangers.Judge(attempt, secondsSince(begun));
    }
    std::printf("%zu attempts, %zu taken and raced against\n", tried, taken);
    return 0;
}
