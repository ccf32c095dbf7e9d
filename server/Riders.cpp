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

// The RivalRuns, then those against which one races in the career.
struct LevelRuns {
    Runs all;
    size_t rivals = 0;
};

LevelRuns ReadRuns(const std::string& levelId) {
    const auto read = [](const auto& name) { return Engine::ReadFile(GameData::File(name)); };
    LevelRuns runs{RivalRuns::Read(read(RivalRuns::FileOf(levelId)))};
    runs.rivals = runs.all.size();
    std::ranges::copy_if(LevelDataFormat::ReadShipped(nullptr, read(FileOf(levelId))).replays,
                         std::back_inserter(runs.all), [](const auto& run) { return run->header.didFinish; });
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

// The career looks on the slow board for those who come in behind its ghosts, and finds but one run there.
void AddTimes(Database& database, const std::string& levelId, size_t firstRider, const Runs& runs) {
    for (size_t i = 0; i < runs.size(); ++i) {
        const double time = runs[i]->header.finishTime;
        const std::string key = BlobKey(levelId, i);
        SetTime(database, firstRider + i, levelId, time, key);
        Board(database, "slow|" + levelId)
            .SetTime(UserId(firstRider + i), time,
                     i == RivalRuns::follower ? std::optional(key) : std::nullopt);
    }
}

// A bot rides as many runs as there is time for, each better than the one before.
void AddBot(Database& database, const std::string& levelId, size_t rider, int trophies, bool isHard,
            const LevelRuns& runs) {
    BotChallenge bot{.levelId = levelId, .trophies = trophies};
    float length = 0;
    for (size_t i = RivalRuns::firstOfVersus + !isHard; i < runs.rivals; ++i) {
        const Replay& run = *runs.all[i];
        length += run.recordingLength();
        if (bot.numReplays() > 0 && length > longestMatch) break;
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

void AddLesson(Database& database, const std::string& levelId, const LevelRuns& runs) {
    const std::span ghosts = std::span(runs.all).subspan(runs.rivals);
    if (ghosts.size() >= 2 && ghosts[0]->recordingLength() + ghosts[1]->recordingLength() < longestLesson)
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
            const LevelRuns runs = ReadRuns(levels[i]);
            const size_t rider =
                riderCount() * i / levels.size();  // the later levels are for the better ones
            AddTimes(database, levels[i], rider, runs.all);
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
        // Without the world's leader, so that others can win.
        const auto runs = database.Select<std::string, double>(
            "SELECT blobKey, time FROM scores WHERE boardId = ? AND blobKey LIKE 'ghost-%' AND blobKey <> ? "
            "ORDER BY time",
            levelId, BlobKey(levelId, RivalRuns::leader));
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
    const Runs runs = ReadRuns(*level).all;
    return run < runs.size() ? std::optional(runs[run]->Serialize()) : std::nullopt;
}

}  // namespace BackEnd::Riders
