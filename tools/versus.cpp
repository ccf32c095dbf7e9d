// ./tool versus [MATCHES]: lets a player of middling skill, on a bike that fits each track, race so many
// versus matches against the riders of the game's own server, 200 by default, and prints how often he wins.

#include "game/backend/api/Versus.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "game/levels/LevelData.h"
#include "game/race/DriverRace.h"
#include "server/GameData.h"
#include "server/Operations.h"
#include "server/Riders.h"
#include "tests/server/TestClient.h"
#include "tools/Tool.h"

#include <algorithm>
#include <cstdio>
#include <map>

using namespace ZarvoNet::API::Qrux::Versus;

namespace {

constexpr double pause = 4;  // seconds between two runs

// Holds a server with its database in the given folder and one signed-in player who plays against
// it. State carries over from match to match: the tracks last played, the times known for each
// level and the server's clock.
class Matches {
public:
    explicit Matches(const std::filesystem::path& folder)
        : storage(folder / "server.sqlite"), operations(storage, folder) {
        // The clock moves only when told to, so a match of two minutes needs no waiting.
        operations.clock.DriveByHand(Engine::DateTime::FromDate(2026, 5, 6));
        BackEnd::Riders::Invite(storage);
        player.SignIn();
    }

    /// Gives the player's result, negative when he has won.
    int Play() {
        const auto found = player.Ask<MatchmakeBotChallenge>({.lastPlayedTracks = lastTracks});
        const auto start = player.Ask<StartBotChallenge>({.botId = found.botId, .challengeSeconds = 120});
        // The newest track goes to the front and the list is cut to five, so from the sixth match
        // on the oldest one drops out. The next matchmaking request sends this list.
        lastTracks.insert(lastTracks.begin(), found.levelId);
        lastTracks.resize(std::min<size_t>(lastTracks.size(), 5));

        double best = 0;
        std::vector<double>& times = TimesOn(found.levelId);
        // A run counts if it starts before the time is up, even if it ends later. With 120 s and
        // runs of 50 s, runs start at 0, 54 and 108, so he gets three tries. At least one run
        // takes place, so best is no longer 0 afterwards.
        for (double used = 0; used < start.challenge->challengeSeconds;) {
            const double time = times[static_cast<size_t>(random.Int(0, static_cast<int>(times.size())))];
            used += time + pause;
            if (best == 0 || time < best) best = time;
        }
        player.Upload<UpdateChallenge>({.challengeId = start.challenge->id, .time = best, .distance = 1},
                                       MakeRun(best, found.levelId).Serialize());
        // Longer than the 120 s asked for above, so the challenge time has passed before the match
        // is finished.
        operations.clock.Advance(130);
        const auto end =
            player.Ask<FinishBotChallenge>({.challengeId = start.challenge->id, .botId = found.botId});
        // Only for the printed line: an opponent without a finish time shows as 0.00, while the
        // result comes from CompareTo.
        const double theirs = end.opponentChallenge.finishTime.value_or(0);
        std::printf("%s  %.2f against %.2f  %+d, %d trophies\n", found.levelId.c_str(), best, theirs,
                    end.myChallenge.trophiesWonOrLost, end.myChallenge.trophiesAfterChallenge());
        return end.myChallenge.CompareTo(end.opponentChallenge);
    }

private:
    /// What he rides on a good and on a bad day.
    std::vector<double>& TimesOn(const std::string& levelId) {
        // The level is ridden only on its first match; later ones find the times here. The
        // returned reference stays valid when other levels are added, since a std::map does not
        // move its elements.
        std::vector<double>& times = known[levelId];
        if (!times.empty()) return times;
        const LevelData level = BackEnd::GameData::ReadLevel(levelId);
        // Takes the single digit at index 4, so ids need this form. The example gives tier 2 and
        // below a bike of 0.1 + 0.13 = 0.23; the skill goes from 0.5 to 0.85 over the eight days.
        const int tier = levelId[4] - '0';  // "zone2-04"
        std::vector<DriverRace::Driver> days;
        for (int day = 0; day < 8; ++day)
            days.push_back({.skill = 0.5 + 0.05 * day, .courage = 0.6, .bike = 0.1 + 0.13 * (tier - 1)});
        // A run that does not finish counts as 240 s, which uses up a whole challenge of 120 s and
        // loses to any faster time.
        for (const DriverRace::Run& run : DriverRace::Ride(level, days))
            times.push_back(run.replay.header.didFinish ? static_cast<double>(run.replay.header.finishTime)
                                                        : 240);
        return times;
    }

    // The order matters: operations is built on storage and player on operations, and members are
    // constructed as declared.
    BackEnd::Storage storage;
    BackEnd::Operations operations;
    TestClient player{operations};
    std::map<std::string, std::vector<double>> known;
    std::vector<std::string> lastTracks;
    // A fixed seed, so the days are drawn in the same sequence at each start of the tool.
    Engine::Random random{3};
};

}  // namespace

int Run(int argumentCount, char** arguments) {
    RequireArguments(argumentCount, 0, 1);
    const int count = argumentCount > 1 ? NumberOf<int>(arguments[1]) : 200;
    Engine::Log::SetQuiet(true);
    const auto folder = std::filesystem::temp_directory_path() / "qrux-versus";
    // Clears what an interrupted call may have left, so that the server starts with an empty
    // folder.
    remove_all(folder);
    create_directories(folder);
    const Engine::Application application;
    Matches matches(folder);
    int won = 0, drawn = 0;
    for (int i = 0; i < count; ++i) {
        const int result = matches.Play();
        won += result < 0;
        drawn += result == 0;
    }
    std::printf("%d of %d matches won, %d drawn\n", won, count, drawn);
    remove_all(folder);
    return 0;
}
