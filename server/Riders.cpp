#include "server/Riders.h"

#include "engine/core/Files.h"
#include "engine/data/Json.h"
#include "game/economy/VersusBotNames.h"
#include "game/levels/LevelDataFormat.h"
#include "game/simulation/Replay.h"
#include "server/Board.h"
#include "server/GameData.h"
#include "server/Leagues.h"

#include <algorithm>
#include <array>
#include <charconv>

namespace BackEnd::Riders {
namespace {

constexpr size_t riderCount = 30;
constexpr std::string_view runKey = "ghost-";  // "ghost-2-zone1-01" is the third run of a level
constexpr float longestMatch = 115;            // seconds of a bot's runs, which appear one after the other
constexpr float longestLesson = 55;            // and of the two on a track of the tutorial

constexpr std::array<std::string_view, 10> nations{"SE", "US", "DE", "FR", "IT",
                                                   "BR", "JP", "AU", "GB", "ES"};

std::string UserId(size_t rider) {
    return "rider" + std::to_string(rider % riderCount + 1);
}

std::string BlobKey(const std::string& levelId, size_t run) {
    return std::string(runKey) + std::to_string(run) + "-" + levelId;
}

using Runs = std::vector<std::shared_ptr<Replay>>;

// The fastest first.
Runs ReadRuns(const std::string& levelId) {
    Runs runs = LevelDataFormat::ReadShipped(
                    nullptr, Engine::ReadFile(GameData::File("Levels/Data/" + levelId + ".data.qrux")))
                    .replays;
    std::erase_if(runs, [](const auto& run) { return !run->header.didFinish; });
    std::ranges::stable_sort(runs, {}, [](const auto& run) { return run->header.finishTime; });
    return runs;
}

// Changes whenever the levels do.
std::string StateOfLevels() {
    std::string state;
    for (const std::string& id : GameData::Levels()) {
        const auto file = GameData::File("Levels/Data/" + id + ".data.qrux");
        state += id + " " + std::to_string(std::filesystem::file_size(file)) + " " +
                 std::to_string(std::filesystem::last_write_time(file).time_since_epoch().count()) + "\n";
    }
    return state;
}

// Spreads riders or tracks over all leagues, beginners and easy ones first.
int TrophiesFor(size_t index, size_t last) {
    return static_cast<int>(static_cast<size_t>(Leagues::Floors().back()) * index / last);
}

void AddAccounts(Database& database) {
    const auto& names = VersusBotNames::names();
    size_t next = 0;
    for (size_t rider = 0; rider < riderCount; ++rider) {
        const std::string userId = UserId(rider);
        // Players may have taken some of the names.
        while (!database.Find<int>("SELECT 1 FROM users WHERE id = ?", userId))
            database.Run("INSERT OR IGNORE INTO users (id, username) VALUES (?, ?)", userId, names[next++]);
        database.Run(
            "INSERT OR REPLACE INTO fields (userId, id, value, isPublic, timestamp, arrival) "
            "VALUES (?, 'Profile+nationKey', ?, 1, 0, 0)",
            userId, '"' + std::string(nations[rider % nations.size()]) + '"');
        Leagues::Set(database, userId, {.trophies = TrophiesFor(rider, riderCount - 1)});
    }
}

void AddTimes(Database& database, const std::string& levelId, size_t firstRider, const Runs& runs) {
    for (size_t i = 0; i < runs.size(); ++i) {
        const size_t rider = firstRider + i;
        const std::string nation(nations[rider % riderCount % nations.size()]);
        for (const std::string& board : {levelId, levelId + "|" + nation, "slow|" + levelId})
            Board(database, board).SetTime(UserId(rider), runs[i]->header.finishTime, BlobKey(levelId, i));
    }
}

// A bot rides some of a level's runs, each better than the one before.
void AddBot(Database& database, const std::string& levelId, size_t rider, int trophies, bool isHard,
            const Runs& runs) {
    BotChallenge bot{.levelId = levelId, .trophies = trophies};
    float length = 0;
    for (size_t i = isHard ? 0 : 1; i < runs.size(); ++i) {
        const Replay& run = *runs[i];
        length += run.recordingLength();
        if (length > longestMatch) break;
        bot.finishTimes.insert(bot.finishTimes.begin(), run.header.finishTime);
        bot.distances.insert(bot.distances.begin(), run.header.distanceTraveled);
        bot.secondsUsed.insert(bot.secondsUsed.begin(), run.recordingLength());
        bot.blobKeys.insert(bot.blobKeys.begin(), BlobKey(levelId, i));
    }
    if (bot.blobKeys.empty()) return;
    database.Run(
        "INSERT INTO bots (userId, levelId, isHard, trophies, record) VALUES (?, ?, ?, ?, ?) "
        "ON CONFLICT DO UPDATE SET userId = excluded.userId, trophies = excluded.trophies, "
        "record = excluded.record",
        UserId(rider), levelId, isHard, trophies, Engine::Json::Write(bot, Engine::Json::Dialect::Wire));
}

void AddLesson(Database& database, const std::string& levelId, const Runs& runs) {
    if (runs.size() >= 2 && runs[0]->recordingLength() + runs[1]->recordingLength() < longestLesson)
        database.Run(
            "INSERT OR IGNORE INTO packs (packId, levelId, position) SELECT 'versus-onboarding', ?, count(*) "
            "FROM packs WHERE packId = 'versus-onboarding'",
            levelId);
}

std::optional<Opponent> ReadBot(const std::optional<std::tuple<int64_t, std::string, std::string>>& row) {
    if (!row) return {};
    const auto& [id, userId, record] = *row;
    Opponent opponent{userId, Engine::Json::Read<BotChallenge>(record)};
    opponent.challenge.id = id;
    return opponent;
}

}  // namespace

void Invite(Storage& storage) {
    const std::string state = StateOfLevels();
    const auto isDone = [&](Database& database) {
        return database.Find<std::string>("SELECT state FROM riders") == state;
    };
    if (storage.Read(isDone)) return;
    storage.Change([&](Database& database) {
        AddAccounts(database);
        const auto& levels = GameData::Levels();
        database.Run("DELETE FROM packs WHERE packId = 'versus-onboarding'");
        database.Run("DELETE FROM bots WHERE levelId NOT IN (SELECT id FROM levels)");
        for (size_t i = 0; i < levels.size(); ++i) {
            const Runs runs = ReadRuns(levels[i]);
            AddTimes(database, levels[i], 3 * i, runs);
            const int trophies = TrophiesFor(i, levels.size());
            AddBot(database, levels[i], 3 * i, trophies, true, runs);
            AddBot(database, levels[i], 3 * i + 1, trophies, false, runs);
            AddLesson(database, levels[i], runs);
        }
        database.Run("DELETE FROM riders");
        database.Run("INSERT INTO riders (state) VALUES (?)", state);
    });
}

void Enter(Database& database, const RaceEvent& event) {
    const std::string start = "event" + std::to_string(event.id) + "|", overall = start + "overall";
    if (Board(database, overall).Count() > 0) return;
    const auto userIdOf = [&](size_t place) { return UserId(static_cast<size_t>(event.id) + place); };
    std::vector<double> sums;
    for (const std::string& levelId : event.tracks) {
        const auto runs = database.Select<std::string, double>(
            "SELECT blobKey, time FROM scores WHERE boardId = ? AND blobKey LIKE 'ghost-%' ORDER BY time",
            levelId);
        sums.resize(std::max(sums.size(), runs.size()));
        for (size_t place = 0; place < runs.size(); ++place) {
            const auto& [blobKey, time] = runs[place];
            Board(database, start + levelId).SetTime(userIdOf(place), time, blobKey);
            sums[place] += time;
        }
    }
    for (size_t place = 0; place < sums.size(); ++place)
        Board(database, overall).SetTime(userIdOf(place), sums[place], std::nullopt);
}

std::optional<Opponent> Choose(Database& database, int trophies, bool isHard,
                               const std::vector<std::string>& lastTracks) {
    auto bots = database.Select<int64_t, std::string>(
        "SELECT id, levelId FROM bots WHERE isHard = ? ORDER BY abs(trophies - ?)", isHard, trophies);
    std::erase_if(bots, [&](const auto& bot) {
        return std::ranges::find(lastTracks, std::get<1>(bot)) != lastTracks.end();
    });
    return bots.empty() ? std::nullopt : Find(database, std::get<0>(bots.front()));
}

std::optional<Opponent> Find(Database& database, int64_t botId) {
    return ReadBot(database.Find<int64_t, std::string, std::string>(
        "SELECT id, userId, record FROM bots WHERE id = ?", botId));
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
    const Runs runs = ReadRuns(*level);
    return run < runs.size() ? std::optional(runs[run]->Serialize()) : std::nullopt;
}

}  // namespace BackEnd::Riders
