#pragma once

#include "engine/core/Promise.h"
#include "game/race/GameInput.h"
#include "game/race/RaceClock.h"

#include <vector>

class GameMode;
class Level;
class Player;
class RaceAudio;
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
    /// The level stands and the racers are in their places. Before that nothing moves and nothing is counted.
    bool isLoaded = false;
    bool hasRaceStarted = false;
    bool isPaused = false;  ///< halts the race alone; the clock of the game goes on
    Engine::Ref<Level> level;
    Engine::Ref<RaceCamera> raceCamera;

    /// In the order in which they came and move.
    const std::vector<Engine::Ref<Player>>& players() const { return racers; }

    /// Builds the level over several frames, in the environment that its meta names. When that fails
    /// everything is removed again.
    Engine::Promise<> LoadLevel(LevelData data);
    /// The same on a level that stands already; the session takes it over. A plain one shows nothing, for
    /// runs that nobody watches.
    Engine::Promise<> RebuildLevel(Level& standingLevel, LevelData data);
    /// Takes in a racer who was made on the level. All racers are spread over the gates anew.
    void AddPlayer(Player& player);
    /// Removes him. Before the race the others are spread over the gates anew.
    void RemovePlayer(Player& player);

    void StartRace();
    /// Puts everybody back to the gate, also in a race that was halted.
    void Restart();

    /// Once in every fixed step: clock, gates, racers, start, sound, camera.
    void FixedTick();

    /// Removes racers and level.
    void Destroy();

private:
    void UpdateInput();

    std::vector<Engine::Ref<Player>> racers;
    Engine::Ref<RaceAudio> audio;
};
