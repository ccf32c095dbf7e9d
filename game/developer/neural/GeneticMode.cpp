/*
 * Runs the training as a loop of states, one step a frame. Setup hands genomes to the racers,
 * Simulate holds them at the gate and then waits for the generation to end, and Evaluate scores
 * them, selects and saves. From there it goes back to Setup after a restart, or through
 * ChangeLevel, which rebuilds the track. The drivers and the population share the genomes, so a
 * fitness written through a driver is the one that Select sorts by.
 */
#include "game/developer/neural/GeneticMode.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/data/Type.h"
#include "game/backend/GamePaths.h"
#include "game/developer/neural/NeuralAI.h"
#include "game/foundation/FileUtil.h"
#include "game/graphics/NickCanvas.h"
#include "game/graphics/PlayerGraphics.h"
#include "game/graphics/RagdollBike.h"
#include "game/graphics/RagdollRider.h"
#include "game/levels/Level.h"
#include "game/levels/LevelMeta.h"
#include "game/race/HUD.h"
#include "game/race/HUDEventLog.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(GeneticMode)

namespace {

constexpr size_t racerCount = 8;
constexpr float runTime = 120;  // seconds that a generation has at most
/// More than anybody has who is still on the way: he finished a second before the time was over.
constexpr float fitnessOfMaster = 1;

// The cast isn't checked: it holds because AddRacers gives its players a NeuralAI and nothing
// else.
NeuralAI& DriverOf(const Player& player) {
    return static_cast<NeuralAI&>(*player.playerAI);
}

/// Nothing of those who have not raced yet.
void TellFitness(size_t place, const Population::Genome& genome) {
    if (genome.fitness) Log::Info(std::to_string(place) + ") Fitness: " + std::to_string(*genome.fitness));
}

}  // namespace

Utils::Path GeneticMode::savePath() {
    return GamePaths::savePath().AppendDir("Drivers").WithFileName("genomes.dat");
}

// --- The way in

Promise<> GeneticMode::LoadGame() {
    auto& mode = Create<GeneticMode>();
    mode.Load();
    // The heights aren't saved, so each run begins on a flat track, from 0 to 0, even with trained
    // drivers.
    return mode.LoadLevel(GenerateLevel(mode.minDeltaElevation, mode.maxDeltaElevation));
}

GeneticMode& GeneticMode::Begin() {
    return BeginUnseen({});
}

GeneticMode& GeneticMode::BeginTest(LevelData level) {
    return BeginUnseen(std::move(level));
}

GeneticMode& GeneticMode::BeginUnseen(std::optional<LevelData> testLevel) {
    auto& mode = Create<GeneticMode>();
    // This has to be false before AddRacers runs, since it decides there whether the racers are
    // hidden.
    mode.isWatched = false;
    mode.isTest = testLevel.has_value();
    mode.delayStart = 0.5;
    mode.Load();
    auto& plainLevel = SceneObject::Create("Level", &mode.object()).Add<Level>();
    mode.RebuildLevel(plainLevel, testLevel ? std::move(*testLevel)
                                            : GenerateLevel(mode.minDeltaElevation, mode.maxDeltaElevation));
    return mode;
}

void GeneticMode::Load() {
    if (!savePath().Exists()) return;
    try {
        population = Population::Read(savePath().ReadData());
    } catch (const std::runtime_error& error) {
        Log::Error("The neural drivers cannot be read, so new ones begin: " + std::string(error.what()));
        // Evaluate will save to this same path, so the unreadable file is put out of the way
        // first.
        Utils::FileUtil::SetAside(savePath());
    }
}

LevelData GeneticMode::GenerateLevel(float lowest, float highest) {
    constexpr int pointCount = 120, flatAtEnd = 3;
    LevelData level(std::make_shared<LevelMeta>());
    Random random(4);  // rougher tracks keep the rhythm of those before them
    TrackPoints& points = level.trackData.points;
    points.clear();
    const auto add = [&](float x, float height, float handle) {
        points.push_back(std::make_shared<TrackPoint>(TrackPoint{.position = {x, height, 0},
                                                                 .controlLocalLeft = {-handle, 0, 0},
                                                                 .controlLocalRight = {handle, 0, 0}}));
    };
    add(0, 0, 10);
    add(20, 0, 3);
    while (points.size() < pointCount) {
        const float x = points.back()->position.x + random.Float(8, 10);
        // The size doesn't count the point about to be added: at 117, 118 and 119 the height is 0,
        // which makes the last three level.
        const bool isFlat = points.size() >= pointCount - flatAtEnd;
        add(x, isFlat ? 0 : random.Float(lowest, highest), 3);
    }
    return level;
}

void GeneticMode::AddRacers() {
    for (size_t i = 0; i < racerCount; ++i) {
        Player& player = AddAI<NeuralAI>();
        player.username = "#" + std::to_string(i);
        if (isWatched) continue;
        player.SetShown(false);
        // Bodies that lie about take more time than those who ride.
        player.onCrash.Add([&player] {
            player.ragdollRider->object().SetActive(false);
            player.ragdollBike->object().SetActive(false);
        });
    }
}

void GeneticMode::ShowOverlay() {
    if (isWatched) HUD::ShowSpectator(*this, true);
}

// Their names stay, unlike those of other races.
void GeneticMode::OnStartRace() {
    if (!isWatched) return;
    for (const Player* player : gameCore.players()) player->graphics->nickCanvas->Show();
}

// --- The training

void GeneticMode::OnPauseWanted() {
    // Nothing is saved here: the generation under way is lost, while those before it were saved by
    // Evaluate unless this is a test.
    Application::Current().Quit();
}

void GeneticMode::OnRaceFrame() {
    switch (state) {
        case State::Setup:
            return Setup();
        case State::Simulate:
            return Simulate();
        case State::Evaluate:
            return Evaluate();
        case State::ChangeLevel:
            return ChangeLevel();
    }
}

void GeneticMode::Setup() {
    state = State::Simulate;
    startTimer = 0;
    const std::string number = std::to_string(generationNumber);
    Log::Info("Starting Generation " + number);
    if (isWatched) HUD::eventLog().AddMessage("Generation: " + number);
    const auto genomes = population.ChooseRacers(racerCount, Application::Current().random);
    for (size_t i = 0; i < racerCount; ++i) DriverOf(*gameCore.players()[i]).SetGenome(genomes[i]);
}

void GeneticMode::Simulate() {
    if (gameCore.hasRaceStarted) {
        if (isGenerationOver()) state = State::Evaluate;
        return;
    }
    startTimer += Application::Current().clock.frameTime;
    if (startTimer >= delayStart) gameCore.StartRace();
}

bool GeneticMode::isGenerationOver() const {
    // A crash ends a ride for good, since NeuralAI doesn't ride on, so there is no need to wait
    // for the time to run out.
    return gameCore.raceClock.pausableTime > runTime ||
           std::ranges::all_of(gameCore.players(), [](const Player* player) {
               return player->hasCrossedFinishLine || player->isRagdolling;
           });
}

// Finishers get the seconds they had left, others the share of the whole distance: a finish after
// 90 seconds gives 30, half the way gives 0.5. To count as mastered, a driver must finish in less
// than 119 seconds.
float GeneticMode::FitnessOf(const Player& player) const {
    const TrackData& track = gameCore.level->levelData().trackData;
    return player.hasCrossedFinishLine
               ? runTime - player.raceTime
               : player.distanceTraveled() / (track.lapLength() * static_cast<float>(track.laps));
}

void GeneticMode::Evaluate() {
    for (size_t i = 0; i < racerCount; ++i) {
        const Player& player = *gameCore.players()[i];
        Population::Genome& genome = *DriverOf(player).genome();
        genome.fitness = FitnessOf(player);
        TellFitness(i, genome);
    }
    population.Select();
    const auto& genomes = population.genomes;
    Log::Info("Best:");
    // Genomes that haven't raced sort to the front, so fewer than three lines may follow. There
    // are at least eight genomes here, because ChooseRacers picked that many different ones.
    for (size_t i = 0; i < 3; ++i) TellFitness(i, *genomes[i]);
    Log::Info("Worst:");
    for (size_t i = 1; i <= 3; ++i) TellFitness(genomes.size() - i, *genomes[genomes.size() - i]);

    ++generationNumber;
    if (!isTest) Utils::FileUtil::SaveFile(savePath(), population.Write());
    // A genome without fitness counts as 0, so the track stays until the whole population has
    // mastered it.
    const bool isMastered = std::ranges::all_of(
        genomes, [](const auto& genome) { return genome->fitness.value_or(0) > fitnessOfMaster; });
    state = isMastered && !isTest ? State::ChangeLevel : State::Setup;
    if (state == State::Setup) Restart();
}

void GeneticMode::ChangeLevel() {
    Random& random = Application::Current().random;
    const float change = random.Float(0.1f, 0.5f);
    // Int leaves out its upper bound, so this is 0 or 1: the upper limit rises or the lower one
    // sinks, by 0.1 to 0.5 metres.
    if (random.Int(0, 2))
        maxDeltaElevation += change;
    else
        minDeltaElevation -= change;
    ++levelIndex;
    Log::Info("Level (" + std::to_string(levelIndex) + ") Min: " + std::to_string(minDeltaElevation) +
              ", Max: " + std::to_string(maxDeltaElevation));
    // The old marks belong to an easier track. Without them ChooseRacers lets the whole population
    // race again before it breeds: 100 genomes take 12 generations of eight and half of a
    // thirteenth.
    for (const auto& genome : population.genomes) genome->fitness.reset();
    state = State::Setup;
    RebuildLevel(*gameCore.level, GenerateLevel(minDeltaElevation, maxDeltaElevation));
}
