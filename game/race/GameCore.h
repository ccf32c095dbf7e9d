#pragma once

#include "engine/core/Promise.h"
#include "game/levels/LevelEnvironmentType.h"
#include "game/race/GameInput.h"
#include "game/race/RaceClock.h"

#include <optional>
#include <string_view>
#include <vector>

class GameMode;
class Level;
class Player;
class RaceCamera;
struct LevelData;

/// One race session: a level, the racers on it, and their time. It knows nothing of results and menus.
///
/// Racers wait at the gate until the player throttles, or the mode calls StartRace. They race until Restart.
class GameCore {
public:
    /// The mode owns the session. It gets the racers' level below its object.
    explicit GameCore(GameMode& mode);

    GameMode& gameMode;
    PlayerPermissions permissions;
    RaceClock raceClock;
    bool hasRaceStarted = false;
    Engine::Ref<Level> level;
    Engine::Ref<RaceCamera> raceCamera;

    /// Whether the level stands. Before that nothing moves.
    bool isLoaded() const { return hasLoaded; }
    /// In the order in which they came and move.
    const std::vector<Engine::Ref<Player>>& players() const { return racers; }

    /// Builds the level over several frames. When that fails everything is removed again. Without an
    /// environment there is nothing to see, for runs that nobody watches; else its LevelEffects show the
    /// variation.
    Engine::Promise<> LoadLevel(LevelData data, std::optional<LevelEnvironmentType> environment,
                                std::string_view variation = {});
    /// The same on a level that stands already; the session takes it over.
    Engine::Promise<> RebuildLevel(Level& standingLevel, LevelData data);
    /// Takes in a racer who was made on the level. All racers are spread over the gates anew.
    void AddPlayer(Player& player);
    /// Removes him. Before the race the others are spread over the gates anew.
    void RemovePlayer(Player& player);

    void StartRace();
    /// Puts everybody back to the gate.
    void Restart();
    /// Stops the clock of the game, or lets it go on.
    void SetPaused(bool isPaused);

    /// Once in every fixed step: clock, gates, racers, start, sound, camera.
    void FixedTick();

    /// Removes racers and level, and lets the clock of the game go on.
    void Destroy();

private:
    void UpdateInput();
    void UpdateAudio();

    std::vector<Engine::Ref<Player>> racers;
    bool hasLoaded = false;
};
