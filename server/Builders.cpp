/*
 * Puts the tracks that come with the game data into the database, as if players had published
 * them. Publish first looks whether that is done, then reads each file into memory, and only then
 * writes the levels and the pack entry. Inserts ignore what exists, so running it again does not
 * replace a level.
 */
#include "server/Builders.h"

#include "engine/core/DateTime.h"
#include "engine/core/Files.h"
#include "engine/data/Json.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/LevelManager.h"
#include "server/GameData.h"

#include <algorithm>
#include <iterator>

namespace BackEnd::Builders {
namespace {

constexpr size_t tracksOfBuilder = 3;
constexpr int64_t hour = 3'600'000;  // milliseconds

struct Track {
    LevelMeta meta;
    std::string file;  // as players download it
};

// The shipped data is read and written anew, since levels stores the form that players download.
Track ReadTrack(const std::string& id) {
    const auto read = [&](const std::string& folder, const std::string& ending) {
        return Engine::ReadFile(GameData::File("Levels/Built/" + folder + "/" + id + ending + ".qrux"));
    };
    return {Engine::Json::Read<LevelMeta>(read("Meta", ".meta")),
            LevelDataFormat::Write(LevelDataFormat::ReadShipped(nullptr, read("Data", ".data")))};
}

}  // namespace

void Publish(Storage& storage) {
    const auto built = Engine::Json::Read<LevelManager::BundledLevels>(
        Engine::ReadFile(GameData::File("Levels/Built/levels.json")));
    const auto isDone = [&](Database& database) {
        // The last track stands for all of them, so the list must not be empty, and a track added
        // anywhere but at its end goes unnoticed.
        return database.Find<int>("SELECT 1 FROM levels WHERE id = ?", built.levels.back()).has_value();
    };
    if (storage.Read(isDone)) return;
    std::vector<Track> tracks;  // nobody has to wait while they are read
    std::ranges::transform(built.levels, std::back_inserter(tracks), ReadTrack);
    storage.Change([&](Database& database) {
        // The order by username settles who gets which tracks. At least one such user must exist,
        // as their number is a divisor below.
        const auto builders =
            database.Select<std::string>("SELECT id FROM users WHERE id LIKE 'rider%' ORDER BY username");
        const int64_t now = *database.Find<int64_t>("SELECT unixepoch() * 1000");
        for (size_t i = 0; i < tracks.size(); ++i) {
            const LevelMeta& meta = tracks[i].meta;
            // The older a track is, the more have tried it.
            const auto age = static_cast<int64_t>(1 + i * i % 97 * 21);
            // Three tracks in a row share a builder, and after the last builder it starts over.
            // Ages run from 1 to 2017 hours: track 10 gets 100 % 97 * 21 + 1 = 64 hours, and 64 *
            // 13 = 832 attempts.
            database.Run(
                "INSERT OR IGNORE INTO levels (id, name, creatorId, uploaded, laps, targetBikeTier, "
                "environment, environmentVariation, attempts, file) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
                meta.id, meta.name, builders[i / tracksOfBuilder % builders.size()], now - age * hour,
                meta.laps, meta.targetBikeTier, std::string(Engine::NameOf(meta.environment)),
                meta.environmentVariation, age * static_cast<int64_t>(3 + i % 11), Bytes{tracks[i].file});
        }
        // The best one has become a part of the game: nobody can delete it any more.
        database.Run("INSERT OR IGNORE INTO packs (packId, levelId, position) VALUES ('extra1', ?, 0)",
                     built.levels.front());
    });
}

}  // namespace BackEnd::Builders
