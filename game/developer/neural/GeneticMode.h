#pragma once

#include "engine/data/Describe.h"
#include "game/developer/neural/Population.h"
#include "game/foundation/Path.h"
#include "game/race/GameMode.h"

/// Trains neural drivers: eight of them race, the best of all that ever raced survive, and their children
/// race next. Once all who survive ride the track to its end, it becomes rougher. Each generation is saved,
/// and the next run of the program goes on from there.
class GeneticMode : public GameMode {
public:
    /// Where the drivers are kept.
    static Utils::Path savePath();

    /// For whoever wants to look on.
    static Engine::Promise<> LoadGame();
    /// The same unseen, which is much quicker.
    static GeneticMode& Begin();
    /// Lets the saved drivers race unseen on a level, without any children and without a change of them.
    static GeneticMode& BeginTest(LevelData level);

    Population population;
    int generationNumber = 1;
    int levelIndex = 0;  ///< how often the track has changed
    // The lowest and the highest point of the track, in metres.
    float minDeltaElevation = 0;
    float maxDeltaElevation = 0;
    double delayStart = 5;  ///< seconds that the drivers wait at the gate

    /// One of 120 points between two heights, but for its level ends.
    static LevelData GenerateLevel(float lowest, float highest);

    bool showPlayerNames() const override { return isWatched; }
    void AddRacers() override;
    void OnRestart(float /*distanceTraveled*/) override { startTimer = 0; }
    void OnStartRace() override;
    void OnRaceFrame() override;
    void OnPauseWanted() override;

    ENGINE_DESCRIBE(GeneticMode, (Engine::Component))

protected:
    void ShowOverlay() override;

private:
    enum class State { Setup, Simulate, Evaluate, ChangeLevel };

    static GeneticMode& BeginUnseen(std::optional<LevelData> testLevel);
    void Load();
    void Setup();
    void Simulate();
    void Evaluate();
    void ChangeLevel();
    bool isGenerationOver() const;
    float FitnessOf(const Player& player) const;

    State state = State::Setup;
    double startTimer = 0;  ///< seconds at the gate
    bool isWatched = true;
    bool isTest = false;
};
