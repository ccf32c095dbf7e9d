#include "server/Riders.h"

#include "engine/core/Files.h"
#include "engine/data/Json.h"
#include "game/economy/VersusBotNames.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/RivalRuns.h"
#include "game/simulation/Replay.h"
#include "server/Board.h"
#include "server/GameData.h"
#include "server/Leagues.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <numeric>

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

// Puts a time on a board and on the one of the rider's nation.
void SetTime(Database& database, size_t rider, const std::string& board, double time,
             const std::optional<std::string>& blobKey) {
    for (const std::string& id : {board, board + "|" + NationOf(rider)})
        Board(database, id).SetTime(UserId(rider), time, blobKey);
}

std::string BlobKey(const std::string& levelId, size_t run) {
    return std::string(runKey) + std::to_string(run) + "-" + levelId;
}

std::filesystem::path FileOf(const std::string& levelId) {
    return "Levels/Data/" + levelId + ".data.qrux";
}

using Runs = std::vector<std::shared_ptr<Replay>>;

// The fastest first; then those of the two rivals, the faster one first.
Runs ReadRuns(const std::string& levelId) {
    const auto read = [](const auto& name) { return Engine::ReadFile(GameData::File(name)); };
    Runs runs = LevelDataFormat::ReadShipped(nullptr, read(FileOf(levelId))).replays;
    std::erase_if(runs, [](const auto& run) { return !run->header.didFinish; });
    std::ranges::stable_sort(runs, {}, [](const auto& run) { return run->header.finishTime; });
    std::ranges::move(RivalRuns::Read(read(RivalRuns::FileOf(levelId))), std::back_inserter(runs));
    return runs;
}

// Changes whenever the levels do.
std::string StateOfLevels() {
    std::string state;
    for (const std::string& id : GameData::Levels())
        for (const auto& name : {FileOf(id), RivalRuns::FileOf(id)}) {
            const auto file = GameData::File(name);
            state += name.string() + " " + std::to_string(file_size(file)) + " " +
                     std::to_string(last_write_time(file).time_since_epoch().count()) + "\n";
        }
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

void AddTimes(Database& database, const std::string& levelId, size_t firstRider, const Runs& runs) {
    for (size_t i = 0; i < runs.size(); ++i) {
        const double time = runs[i]->header.finishTime;
        SetTime(database, firstRider + i, levelId, time, BlobKey(levelId, i));
        Board(database, "slow|" + levelId).SetTime(UserId(firstRider + i), time, BlobKey(levelId, i));
    }
}

// A bot rides as many runs as there is time for. Each is better than the one before, and the last one that of
// a rival.
void AddBot(Database& database, const std::string& levelId, size_t rider, int trophies, bool isHard,
            const Runs& runs) {
    constexpr size_t mostRuns = 4;
    BotChallenge bot{.levelId = levelId, .trophies = trophies};
    std::vector<size_t> order(runs.size());
    std::iota(order.begin(), order.end(), size_t{0});
    std::ranges::stable_sort(order, {}, [&](size_t run) { return runs[run]->header.finishTime; });
    const auto best = std::ranges::find(order, runs.size() - (isHard ? 2 : 1));
    order.erase(order.begin(), std::min(best, order.end() - 2));
    float length = 0;
    for (const size_t i : order) {
        const Replay& run = *runs[i];
        length += run.recordingLength();
        if (bot.numReplays() > 0 && (length > longestMatch || bot.numReplays() == mostRuns)) break;
        bot.finishTimes.insert(bot.finishTimes.begin(), run.header.finishTime);
        bot.distances.insert(bot.distances.begin(), run.header.distanceTraveled);
        bot.secondsUsed.insert(bot.secondsUsed.begin(), run.recordingLength());
        bot.blobKeys.insert(bot.blobKeys.begin(), BlobKey(levelId, i));
    }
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
            const size_t rider =
                riderCount() * i / levels.size();  // the later levels are for the better ones
            AddTimes(database, levels[i], rider, runs);
            AddBot(database, levels[i], rider, TrophiesOfRider(rider), true, runs);
            AddBot(database, levels[i], rider + 1, TrophiesOfRider(rider), false, runs);
            AddLesson(database, levels[i], runs);
        }
        database.Run("DELETE FROM riders");
        database.Run("INSERT INTO riders (state) VALUES (?)", state);
    });
}

void Enter(Database& database, const RaceEvent& event) {
    const std::string start = "event" + std::to_string(event.id) + "|", overall = start + "overall";
    if (!Board(database, overall).ListTop(1).empty()) return;
    const auto firstRider = static_cast<size_t>(event.id);
    std::vector<double> sums;
    for (const std::string& levelId : event.tracks) {
        const auto runs = database.Select<std::string, double>(
            "SELECT blobKey, time FROM scores WHERE boardId = ? AND blobKey LIKE 'ghost-%' ORDER BY time",
            levelId);
        sums.resize(std::max(sums.size(), runs.size()));
        for (size_t place = 0; place < runs.size(); ++place) {
            const auto& [blobKey, time] = runs[place];
            SetTime(database, firstRider + place, start + levelId, time, blobKey);
            sums[place] += time;
        }
    }
    for (size_t place = 0; place < sums.size(); ++place)
        SetTime(database, firstRider + place, overall, sums[place], std::nullopt);
}

std::optional<Opponent> Choose(Database& database, const Leagues::Standing& player,
                               const std::vector<std::string>& lastTracks) {
    constexpr size_t choice = 10, stride = 7;  // so that the tracks do not follow each other as in the career
    auto bots = database.Select<int64_t, std::string>(
        "SELECT id, levelId FROM bots WHERE isHard = ? ORDER BY abs(trophies - ?)", player.hasWonLast,
        player.trophies);
    std::erase_if(bots, [&](const auto& bot) {
        return std::ranges::find(lastTracks, std::get<1>(bot)) != lastTracks.end();
    });
    if (bots.empty()) return {};
    const size_t index = static_cast<size_t>(player.matches) * stride % std::min(choice, bots.size());
    return Find(database, std::get<0>(bots[index]));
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
