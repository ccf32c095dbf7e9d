/*
 * Runs a race of the local player against the replays stored in a level, filled up with FuzzyAI
 * drivers when the level holds fewer than asked for. LoadGame returns the new mode at once; Begin
 * follows when the level has loaded, adds everybody, restarts the game and sets isLoaded last.
 * Name tags go away after the start and come back on a restart. The result opens two seconds after
 * the current player's finish, and a restart or the removal of the mode takes it away.
 */
#include "game/race/TestMode.h"

#include "engine/core/Routine.h"
#include "engine/data/Type.h"
#include "game/graphics/NickCanvas.h"
#include "game/graphics/PlayerGraphics.h"
#include "game/levels/Level.h"
#include "game/race/FuzzyAI.h"
#include "game/race/HUD.h"
#include "game/race/RaceResult.h"
#include "game/simulation/PlayerPhysics.h"

#include <array>

using namespace Engine;

ENGINE_TYPE(TestMode)

namespace {

constexpr std::array<const char*, 7> driverNames{"Tove Lind", "Dax Okoro",   "Juno Reyes", "Pim Vester",
                                                 "Ines Falk", "Kofi Brandt", "Lumi Aalto"};
constexpr double secondsToResult = 2;
constexpr float nameDistance = 0.3f;  // metres

}  // namespace

TestMode& TestMode::LoadGame(RaceLevel level, int opponents) {
    auto& mode = SceneObject::Create("TestMode").Add<TestMode>();
    mode.LoadLevel(std::move(level.data), level.environment, level.variation).Done(mode, [&mode, opponents] {
        mode.Begin(opponents);
    });
    return mode;
}

void TestMode::Begin(int opponents) {
    Player& player = AddLocalPlayer(true);
    SetCurrentPlayer(player);
    const auto& runs = gameCore.level->levelData().replays;
    for (int i = 0; i < opponents; ++i) {
        const auto index = static_cast<size_t>(i);
        Player& opponent = index < runs.size() ? AddReplay(runs[index]) : AddAI<FuzzyAI>();
        opponent.username = driverNames[index % driverNames.size()];
        // With four opponents the hues are 0.2, 0.4, 0.6 and 0.8; 0 and 1 stay out, as they would
        // be the same colour.
        opponent.graphics->SetHue(static_cast<float>(i + 1) / static_cast<float>(opponents + 1));
        opponent.SetEquipment(opponent.equipment());  // the ragdolls look alike
        // The names of those who wait side by side stand above each other.
        opponent.graphics->nickCanvas->positionOffset.y += nameDistance * static_cast<float>(i);
        opponent.graphics->nickCanvas->Init(opponent.username, false);
        if (!opponent.playerAI) continue;
        // From slow to quick, so that there is always somebody to fight with.
        const double quality = (i + 1) / (opponents + 1.0);
        // Four opponents without any stored run get qualities from 0.2 to 0.8 and thus skills from
        // 0.6 to 0.9. The cast relies on FuzzyAI being the one kind of driver that this method
        // adds.
        static_cast<FuzzyAI&>(*opponent.playerAI).skill = 0.5 + quality / 2;
        opponent.physics->SetBikePartAttributes({quality, quality, 0.5, 0.5, 0.5});
    }
    gameCore.Restart();
    HUD::ShowGame(*this);
    isLoaded = true;
}

void TestMode::OnStartRace() {
    constexpr double delay = 1.5;  // seconds
    for (Player* player : players()) player->graphics->nickCanvas->Hide(delay);
}

void TestMode::OnCrossedFinishLine(Player& player) {
    GameMode::OnCrossedFinishLine(player);
    if (&player != currentPlayer()) return;
    StartRoutine([](TestMode& mode) -> Routine {
        co_await Seconds(secondsToResult);
        if (mode.currentPlayer()->hasCrossedFinishLine && !mode.isExiting)
            mode.result = RaceResult::Open(mode);
    }(*this));
}

void TestMode::OnRestart(float) {
    // Also ends a wait for the result that still runs, so none opens over the new race.
    StopRoutines();
    if (result) result->object().Remove();
    for (Player* player : players())
        if (player != currentPlayer()) player->graphics->nickCanvas->Show();
}

void TestMode::OnRemove() {
    if (result) result->object().Remove();
    GameMode::OnRemove();
}
