#include "server/Riders.h"

#include "engine/core/Files.h"
#include "engine/data/Json.h"
#include "game/economy/VersusBotNames.h"
#include "game/levels/LevelData.h"
#include "game/levels/RivalRuns.h"
#include "game/levels/RunRules.h"
#include "game/simulation/Replay.h"
#include "server/Board.h"
#include "server/GameData.h"
#include "server/Leagues.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <iterator>
#include <span>

namespace BackEnd::Riders {
namespace {

constexpr size_t ridersInLeague = 30;
constexpr std::string_view runKey = "ghost-";  // "ghost-2-zone1-01" is the third run of a level
constexpr float longestMatch = 115;            // seconds of a bot's runs, which appear one after the other
constexpr float longestLesson = 55;            // and of the two on a track of the tutorial

const std::array<std::string, 10> nations{"SE", "US", "DE", "FR", "IT", "BR", "JP", "AU", "GB", "ES"};

size_t riderCount() {
    return ridersInLeague * Leagues::Floors().size();
}

std::string UserId(size_t rider) {
    return "rider" + std::to_string(rider % riderCount() + 1);
}

const std::string& NationOf(size_t rider) {
    return nations[rider % riderCount() % nations.size()];
}

// A board and the one of the rider's nation.
std::array<std::string, 2> BoardsOf(size_t rider, const std::string& board) {
    return {board, board + "|" + NationOf(rider)};
}

void SetTime(Database& database, size_t rider, const std::string& board, double time,
             const std::optional<std::string>& blobKey) {
    for (const std::string& id : BoardsOf(rider, board))
        Board(database, id).SetTime(UserId(rider), time, blobKey);
}

std::string BlobKey(const std::string& levelId, size_t run) {
    return std::string(runKey) + std::to_string(run) + "-" + levelId;
}

using Runs = std::vector<std::shared_ptr<Replay>>;

// The RivalRuns, then those against which one races in the career.
struct LevelRuns {
    Runs all;
    size_t rivals = 0;
    LevelData level;
};

LevelRuns ReadRuns(const std::string& levelId) {
    LevelRuns runs{.all = RivalRuns::Read(Engine::ReadFile(GameData::File(RivalRuns::FileOf(levelId)))),
                   .level = GameData::ReadLevel(levelId)};
    runs.rivals = runs.all.size();
    std::ranges::copy_if(runs.level.replays, std::back_inserter(runs.all),
                         [](const auto& run) { return run->header.didFinish; });
    return runs;
}

// What boards and bots know of a run: in seconds and metres.
struct Result {
    float time = 0, distance = 0;
    float length = 0;  // of the recording
};
struct LevelResults {
    std::vector<Result> all;
    size_t rivals = 0;
};

LevelResults ReadResults(const std::string& levelId) {
    const LevelRuns runs = ReadRuns(levelId);
    const RunRules rules(runs.level);
    LevelResults results{.rivals = runs.rivals};
    // Their times are measured as those of the players, so that no copy of a run is faster than it.
    for (const auto& run : runs.all)
        results.all.push_back(
            {rules.FinishTimeOf(*run), run->header.distanceTraveled, run->recordingLength()});
    return results;
}

// Changes whenever the levels do. The number at its start grows when the same levels give other results.
std::string StateOfLevels() {
    std::string state = "4 ";
    for (const std::string& id : GameData::Levels())
        state += GameData::StateOf(GameData::FileOf(id)) + GameData::StateOf(RivalRuns::FileOf(id));
    return state;
}

// Every league has its riders, the first ones those with the fewest trophies.
int TrophiesOfRider(size_t rider) {
    return Leagues::TrophiesAt(static_cast<double>(rider) / static_cast<double>(riderCount()));
}

// The key of a rider's picture; some have chosen none.
std::optional<std::string> PictureOf(size_t rider) {
    constexpr size_t pictures = 9;  // in assets/data/Riders
    const size_t number = rider * 7 % (pictures + 1);
    return number > 0 ? std::optional("rider-" + std::to_string(number)) : std::nullopt;
}

void AddPicture(Database& database, const std::string& key) {
    const std::string picture =
        Engine::ReadFile(GameData::File("Riders/" + key.substr(key.find('-') + 1) + ".png"));
    database.Run("INSERT OR IGNORE INTO blobs (key, data, size) VALUES (?, ?, ?)", key, Bytes{picture},
                 picture.size());
}

void AddAccounts(Database& database) {
    const auto& names = VersusBotNames::names();
    size_t next = 0;
    for (size_t rider = 0; rider < riderCount(); ++rider) {
        const std::string userId = UserId(rider);
        // Players may have taken some of the names.
        while (!database.Find<int>("SELECT 1 FROM users WHERE id = ?", userId))
            database.Run("INSERT OR IGNORE INTO users (id, username) VALUES (?, ?)", userId, names[next++]);
        database.Run(
            "INSERT OR REPLACE INTO fields (userId, id, value, isPublic, timestamp, arrival) "
            "VALUES (?, 'Profile+nationKey', ?, 1, 0, 0)",
            userId, '"' + NationOf(rider) + '"');
        const auto picture = PictureOf(rider);
        if (picture) AddPicture(database, *picture);
        database.Run("UPDATE users SET avatarKey = ? WHERE id = ?", picture, userId);
        Leagues::Set(database, userId, {.trophies = TrophiesOfRider(rider)});
    }
}

// The career looks on the slow board for those who come in behind its ghosts, and finds but one run there.
void AddTimes(Database& database, const std::string& levelId, size_t firstRider,
              const std::vector<Result>& runs) {
    for (size_t i = 0; i < runs.size(); ++i) {
        const double time = runs[i].time;
        const std::string key = BlobKey(levelId, i);
        SetTime(database, firstRider + i, levelId, time, key);
        Board(database, "slow|" + levelId)
            .SetTime(UserId(firstRider + i), time,
                     i == RivalRuns::follower ? std::optional(key) : std::nullopt);
    }
}

constexpr int strongest = 1;  // of the bots on a track

// A bot ends with one of the runs, the strongest with the first. Before it he rides as many of the slower
// ones as there is time for.
void AddBot(Database& database, const std::string& levelId, size_t rider, int trophies, size_t bestRun,
            const LevelResults& runs) {
    BotChallenge bot{.levelId = levelId, .trophies = trophies};
    float length = 0;
    for (size_t i = bestRun; i < runs.rivals; ++i) {
        const Result& run = runs.all[i];
        length += run.length;
        if (bot.numReplays() > 0 && length > longestMatch) break;
        bot.finishTimes.insert(bot.finishTimes.begin(), run.time);
        bot.distances.insert(bot.distances.begin(), run.distance);
        bot.secondsUsed.insert(bot.secondsUsed.begin(), run.length);
        bot.blobKeys.insert(bot.blobKeys.begin(), BlobKey(levelId, i));
    }
    database.Run(
        "INSERT INTO bots (userId, levelId, strength, trophies, record) VALUES (?, ?, ?, ?, ?) "
        "ON CONFLICT DO UPDATE SET userId = excluded.userId, trophies = excluded.trophies, "
        "record = excluded.record",
        UserId(rider), levelId, strongest - static_cast<int>(bestRun - RivalRuns::firstOfVersus), trophies,
        Engine::Json::Write(bot, Engine::Json::Dialect::Wire));
}

void AddLesson(Database& database, const std::string& levelId, const LevelResults& runs) {
    const std::span ghosts = std::span(runs.all).subspan(runs.rivals);
    if (ghosts.size() >= 2 && ghosts[0].length + ghosts[1].length < longestLesson)
        database.Run(
            "INSERT OR IGNORE INTO packs (packId, levelId, position) SELECT 'versus-onboarding', ?, count(*) "
            "FROM packs WHERE packId = 'versus-onboarding'",
            levelId);
}

// The database gives bots their ids, so the records lack them.
const std::string selectBots = "SELECT userId, json_set(record, '$.id', id) AS challenge FROM bots WHERE ";

// Those on a track, the fastest first.
std::vector<Opponent> ListBots(Database& database, const std::string& levelId) {
    return database.Select<Opponent>(selectBots + "levelId = ? ORDER BY strength DESC", levelId);
}

// What counts.
double TimeOf(const Opponent& bot) {
    return *bot.challenge.finishTimes.back();
}

}  // namespace

void Invite(Storage& storage) {
    const std::string state = StateOfLevels();
    const auto isDone = [&](Database& database) {
        return database.Find<std::string>("SELECT state FROM riders") == state;
    };
    if (storage.Read(isDone)) return;
    // Reading takes the most time, and the first player is about to sign in.
    const auto& levels = GameData::Levels();
    std::vector<LevelResults> results;
    std::ranges::transform(levels, std::back_inserter(results), ReadResults);
    storage.Change([&](Database& database) {
        AddAccounts(database);
        database.Run("DELETE FROM packs WHERE packId = 'versus-onboarding'");
        database.Run("DELETE FROM bots WHERE levelId NOT IN (SELECT id FROM levels)");
        for (size_t i = 0; i < levels.size(); ++i) {
            const LevelResults& runs = results[i];
            const size_t rider =
                riderCount() * i / levels.size();  // the later levels are for the better ones
            AddTimes(database, levels[i], rider, runs.all);
            for (size_t run = RivalRuns::firstOfVersus; run < runs.rivals; ++run)
                AddBot(database, levels[i], rider + run - RivalRuns::firstOfVersus, TrophiesOfRider(rider),
                       run, runs);
            AddLesson(database, levels[i], runs);
        }
        database.Run("DELETE FROM riders");
        database.Run("INSERT INTO riders (state) VALUES (?)", state);
    });
}

void Enter(Database& database, const RaceEvent& event) {
    const auto boards = event.GetAllTrackBoardIds();
    const auto firstRider = static_cast<size_t>(event.id);
    if (Board(database, boards.front()).FindTime(UserId(firstRider))) return;
    size_t riders = 0;
    for (size_t track = 0; track < boards.size(); ++track) {
        // Without the world's leader, so that others can win.
        const auto runs = database.Select<std::string, double>(
            "SELECT blobKey, time FROM scores WHERE boardId = ? AND blobKey LIKE 'ghost-%' AND blobKey <> ? "
            "ORDER BY time",
            event.tracks[track], BlobKey(event.tracks[track], RivalRuns::leader));
        riders = std::max(riders, runs.size());
        for (size_t place = 0; place < runs.size(); ++place) {
            const auto& [blobKey, time] = runs[place];
            SetTime(database, firstRider + place, boards[track], time, blobKey);
        }
    }
    for (size_t rider = firstRider; rider < firstRider + riders; ++rider)
        for (const std::string& board : BoardsOf(rider, event.GetOverallBoardId()))
            Board(database, board).SetSum(UserId(rider), boards);
}

std::optional<Opponent> Choose(Database& database, const Leagues::Standing& player,
                               const std::vector<std::string>& lastTracks, Engine::Random& random) {
    constexpr size_t choice = 10;  // tracks
    auto tracks = database.Select<std::string>(
        "SELECT levelId FROM bots WHERE strength = ? ORDER BY abs(trophies - ?)", strongest, player.trophies);
    std::erase_if(tracks,
                  [&](const auto& id) { return std::ranges::find(lastTracks, id) != lastTracks.end(); });
    if (tracks.empty()) return {};
    const int place = random.Int(0, static_cast<int>(std::min(choice, tracks.size())));
    const auto bots = ListBots(database, tracks[static_cast<size_t>(place)]);
    constexpr double slowest = 9;  // for those who are new
    const double pace = player.pace > 0 ? player.pace + random.Float(-0.025f, 0.035f) : slowest;
    return std::ranges::min(
        bots, {}, [&](const Opponent& bot) { return std::abs(TimeOf(bot) - pace * TimeOf(bots.front())); });
}

double FollowPace(Database& database, double pace, const std::string& levelId, double time) {
    constexpr double weight = 0.3;  // of the new time
    const auto bots = ListBots(database, levelId);
    if (bots.empty()) return pace;
    const double newPace = time / TimeOf(bots.front());
    return pace == 0 ? newPace : std::lerp(pace, newPace, weight);
}

std::optional<Opponent> Find(Database& database, int64_t botId) {
    return database.Find<Opponent>(selectBots + "id = ?", botId);
}

std::optional<std::string> FindRun(std::string_view blobKey) {
    if (!blobKey.starts_with(runKey)) return {};
    blobKey.remove_prefix(runKey.size());
    size_t run = 0;
    const auto end = std::from_chars(blobKey.data(), blobKey.data() + blobKey.size(), run).ptr;
    blobKey.remove_prefix(static_cast<size_t>(end - blobKey.data()));
    const auto& levels = GameData::Levels();
    const auto level = std::ranges::find_if(levels, [&](const auto& id) { return "-" + id == blobKey; });
    if (level == levels.end()) return {};
    const Runs runs = ReadRuns(*level).all;
    return run < runs.size() ? std::optional(runs[run]->Serialize()) : std::nullopt;
}

}  // namespace BackEnd::Riders
