/*
 * Goes back and forth between the menu and a ride. Begin stashes the menu, replaces the racers and
 * starts; ShowMenu pauses, hands over the run just completed and brings the menu back. StoreRun
 * gives each run to Keep, which puts it into the draft or, without room, into overflowReplay. A
 * change to the kept runs is sorted and saved at once.
 */
#include "game/editor/EditorPublishMode.h"

#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/ui/EventSystem.h"
#include "game/editor/Editor.h"
#include "game/editor/EditorPublishReplayMenu.h"
#include "game/menus/ScreenFade.h"
#include "game/race/HUD.h"
#include "game/race/RaceCamera.h"

#include <algorithm>

using namespace Engine;

namespace LevelEditor {

ENGINE_TYPE(EditorPublishMode)

// --- Coming and going

Promise<> EditorPublishMode::OnEnter() {
    const Promise<> loaded = LoadLevel(editor().levelToRide());
    loaded.Done(*this, [this] {
        gameCore.isPaused = true;
        menu = EditorPublishReplayMenu::Open();
        menu->Setup(*this, nullptr);
        menu->AskForRoom();
    });
    return loaded;
}

void EditorPublishMode::OnLeave() {
    // There is no menu yet if the player leaves before the level has loaded.
    if (menu) menu->CloseImmediate();
}

// --- The runs

const std::vector<EditorPublishMode::Run>& EditorPublishMode::runs() const {
    return editor().levelData.replays;
}

void EditorPublishMode::SortAndSave() {
    // Being stable, it leaves a new run behind an older one with the same time.
    std::ranges::stable_sort(editor().levelData.replays, {},
                             [](const Run& run) { return run->header.finishTime; });
    editor().Save();
}

void EditorPublishMode::Keep(const Run& run) {
    // With three runs kept, the fourth waits outside the level data, whatever its time.
    if (runs().size() >= mostRuns) {
        overflowReplay = run;
        return;
    }
    editor().levelData.replays.push_back(run);
    SortAndSave();
}

void EditorPublishMode::DeleteReplay(const Run& run) {
    // Compares pointers, not times. The kept runs stay as they are, so there is nothing to sort or
    // save.
    if (run == overflowReplay) return overflowReplay.reset();
    std::erase(editor().levelData.replays, run);
    // The waiting run moves up into the free place, and the exchange empties its slot in the same
    // step.
    if (overflowReplay) editor().levelData.replays.push_back(std::exchange(overflowReplay, {}));
    SortAndSave();
}

// --- A ride

void EditorPublishMode::RecordNewReplay() {
    Begin([this] {
        AddLocalPlayer(true);
        for (const Run& run : runs()) AddReplay(run);
    });
}

void EditorPublishMode::Preview(const Run& run) {
    Begin([this, run] { SetCurrentPlayer(AddReplay(run)); });
}

void EditorPublishMode::Begin(std::function<void()> addRacers) {
    Editor::Cover([this, addRacers = std::move(addRacers)] {
        Menu<>::Stash();
        ClearPlayers();
        addRacers();
        std::vector<Promise<>> looks;
        for (const Player* player : gameCore.players()) looks.push_back(player->looks());
        // The ride starts and the fade lifts only when the looks of all players are there.
        All(looks).Done(*this, [this] {
            Restart();
            gameCore.raceCamera->Settle();
            ScreenFade::Hide();
        });
    });
}

void EditorPublishMode::ShowOverlay() {
    if (currentPlayer()) PlayMode::ShowOverlay();
}

Routine EditorPublishMode::DelayedFinishRace() {
    HUD::Hide();
    co_await Seconds(defaultWaitUntilFinishRace);
    co_await Until([this] { return isAtRest(); });
    Service<EventSystem>().BeginUnasked();
    // Has to come before ShowMenu, which takes completedRun: a run stored later would not be
    // marked in this menu.
    CompleteRun();
    ShowMenu();
}

void EditorPublishMode::StoreRun() {
    // A copy, so that the run does not depend on the player, who is cleared before the next ride.
    completedRun = std::make_shared<Replay>(*currentPlayer()->recording);
    Keep(completedRun);
}

void EditorPublishMode::ExitToMenu() {
    if (gameCore.isPaused) return menu->OnClickClose();
    // Otherwise a waiting DelayedFinishRace would complete the run and show the menu a second
    // time.
    StopRoutines();  // he may be through the finish already
    CompleteRun();
    ShowMenu();
}

void EditorPublishMode::ShowMenu() {
    gameCore.isPaused = true;
    HUD::Hide();
    // Emptied while it is handed over, so that a later ride without a stored run marks no old one
    // as new.
    menu->Setup(*this, std::exchange(completedRun, nullptr));
    Menu<>::Unstash();
}

}  // namespace LevelEditor
