#pragma once

#include "engine/data/Describe.h"
#include "game/editor/IEditMode.h"
#include "game/play/PlayMode.h"

#include <functional>

class EditorPublishReplayMenu;

namespace LevelEditor {

/// Records the runs that travel with a track when it is published. The best three are kept with the draft, by
/// their times; between the runs the player is in the EditorPublishReplayMenu.
class EditorPublishMode : public PlayMode, public IEditMode {
public:
    using Run = std::shared_ptr<Replay>;
    static constexpr size_t mostRuns = 3;

    /// One more than there is room for. It takes the place of the next run that is deleted.
    Run overflowReplay;

    /// Those that are kept, the fastest first.
    const std::vector<Run>& runs() const;
    /// Rides against all of them.
    void RecordNewReplay();
    void Preview(const Run& run);
    void DeleteReplay(const Run& run);

    Engine::Promise<> OnEnter() override;
    void OnLeave() override;

    PauseExitAction pauseExitAction() const override { return PauseExitAction::Exit; }
    std::string menuTerm() const override { return "HUD/Leave"; }
    /// A run too many is not thrown away for the next one: first the player sees it in the menu.
    bool canRestartAfterFinishLine() const override { return runs().size() < mostRuns; }
    bool countsRides() const override { return false; }
    void BookFinish() override {}
    void StoreRun() override;
    Engine::Routine DelayedFinishRace() override;
    void FinishWatchReplay() override { ShowMenu(); }
    /// From a run, which is kept if it is through the finish, to the menu; from there to the board.
    void ExitToMenu() override;

    ENGINE_DESCRIBE(EditorPublishMode, (Engine::Component))

protected:
    void ShowOverlay() override;
    bool hasRaceMusic() const override { return false; }

private:
    void Begin(std::function<void()> addRacers);
    void ShowMenu();
    void Keep(const Run& run);
    void SortAndSave();

    Engine::Ref<EditorPublishReplayMenu> menu;
    Run completedRun;  ///< until the menu has shown it
};

}  // namespace LevelEditor
