#include "game/play/TrackRace.h"

#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "game/economy/BikePart.h"
#include "game/economy/RiderGearManager.h"
#include "game/levels/Level.h"
#include "game/levels/LevelFinder.h"
#include "game/levels/LevelManager.h"
#include "game/race/FuzzyAI.h"
#include "game/simulation/PlayerPhysics.h"

using namespace Engine;

ENGINE_TYPE(TrackRace)

namespace {

/// What a computer driver wears and rides, so that one can tell him from the others.
Player::Equipment MakeEquipment(int driver) {
    Player::Equipment equipment;
    const auto sets = RiderGearManager::GetAllRiderEquippableSets();
    if (!sets.empty())
        equipment.rider.SetFromRiderGearSet(*sets[static_cast<size_t>(driver + 1) % sets.size()]);
    equipment.bike =
        Player::Equipment::Bike::CreateWithRarity(BikePartRarity::Epic, driver % BikePart::maxTier + 1);
    return equipment;
}

}  // namespace

Promise<> TrackRace::LoadGame(LevelData level, int opponents) {
    auto& mode = Create<TrackRace>();
    mode.opponents = opponents;
    return mode.LoadLevel(std::move(level));
}

void TrackRace::AddRacers() {
    // The opponents were not chosen by the player's bike, so his is a middling one like theirs.
    AddLocalPlayer(true).physics->SetBikePartAttributes({0.5, 0.5, 0.5, 0.5, 0.5});
    const auto& runs = gameCore.level->levelData().replays;
    for (int i = 0; i < opponents; ++i) {
        const auto index = static_cast<size_t>(i);
        Player& opponent = index < runs.size() ? AddReplay(runs[index]) : AddAI<FuzzyAI>(MakeEquipment(i));
        if (!opponent.playerAI) continue;
        // From slow to quick, so that there is always somebody to fight with; each track suits others.
        const int strength =
            (i + static_cast<int>(gameCore.level->levelData().trackData.lapLength())) % opponents;
        const double quality = (strength + 1) / (opponents + 1.0);
        auto& driver = static_cast<FuzzyAI&>(*opponent.playerAI);
        driver.skill = 0.5 + quality / 2;
        driver.courage = i % 2 ? 1 : quality;
        opponent.physics->SetBikePartAttributes({quality, quality, 0.5, 0.5, 0.5});
    }
}

std::function<void()> TrackRace::nextRace() const {
    return [&level = gameCore.level->levelData()] {
        const auto& shipped = Service<LevelManager>().bundledLevels;
        auto next = level.meta ? shipped.find(level.meta->id) : shipped.end();
        if (next != shipped.end()) ++next;
        if (next == shipped.end())
            LoadGame(LevelFinder::Generate(level.seed + 1));
        else
            LevelManager::LoadLevelData(Application::Current().helper(), next->second)
                .Done([](const LevelData& found) { LoadGame(found); });
    };
}
