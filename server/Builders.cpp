#include "server/Builders.h"

#include "engine/core/DateTime.h"
#include "engine/core/Files.h"
#include "engine/data/Json.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/LevelManager.h"
#include "server/GameData.h"

namespace BackEnd::Builders {
namespace {

constexpr size_t tracksOfBuilder = 3;
constexpr int64_t hour = 3'600'000;  // milliseconds

LevelMeta ReadMeta(const std::string& id) {
    return Engine::Json::Read<LevelMeta>(
        Engine::ReadFile(GameData::File("Levels/Built/Meta/" + id + ".meta.qrux")));
}

// As players download it.
std::string ReadTrack(const std::string& id) {
    return LevelDataFormat::Write(LevelDataFormat::ReadShipped(
        nullptr, Engine::ReadFile(GameData::File("Levels/Built/Data/" + id + ".data.qrux"))));
}

}  // namespace

void Publish(Storage& storage) {
    const auto built = Engine::Json::Read<LevelManager::BundledLevels>(
        Engine::ReadFile(GameData::File("Levels/Built/levels.json")));
    const auto isDone = [&](Database& database) {
        return database.Find<int>("SELECT 1 FROM levels WHERE id = ?", built.levels.back()).has_value();
    };
    if (storage.Read(isDone)) return;
    storage.Change([&](Database& database) {
        const auto builders =
            database.Select<std::string>("SELECT id FROM users WHERE id LIKE 'rider%' ORDER BY username");
        const int64_t now = *database.Find<int64_t>("SELECT unixepoch() * 1000");
        for (size_t i = 0; i < built.levels.size(); ++i) {
            const LevelMeta meta = ReadMeta(built.levels[i]);
            // The older a track is, the more have tried it.
            const auto age = static_cast<int64_t>(1 + i * i % 97 * 21);
            database.Run(
                "INSERT OR IGNORE INTO levels (id, name, creatorId, uploaded, laps, targetBikeTier, "
                "environment, environmentVariation, attempts, file) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
                meta.id, meta.name, builders[i / tracksOfBuilder % builders.size()], now - age * hour,
                meta.laps, meta.targetBikeTier, std::string(Engine::NameOf(meta.environment)),
                meta.environmentVariation, age * static_cast<int64_t>(3 + i % 11), Bytes{ReadTrack(meta.id)});
        }
        // The best one has become a part of the game: nobody can delete it any more.
        database.Run("INSERT OR IGNORE INTO packs (packId, levelId, position) VALUES ('extra1', ?, 0)",
                     built.levels.front());
    });
}

}  // namespace BackEnd::Builders
