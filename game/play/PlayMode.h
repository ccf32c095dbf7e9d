#pragma once

#include "engine/core/Routine.h"
#include "game/race/GameMode.h"
#include "game/simulation/UserTrackResult.h"

class PausePopup;
class RaceResult;

/// A race between two menus. The player can halt it; when he has come to rest behind the finish his recording
/// is complete, and the result is shown; then he goes back to where he came from.
class PlayMode : public GameMode {
public:
    /// What analytics know this race as.
    virtual std::string raceId() const { return "no_id"; }
    /// What the pause calls the way out.
    virtual std::string menuTerm() const { return "Menus/Pause/MainMenu"; }
    /// The race stands still: the mode can add to what the player sees meanwhile.
    virtual void OnHalt(PausePopup& /*popup*/) {}
    /// What follows the player's finish; a restart and the way out end it.
    virtual Engine::Routine DelayedFinishRace();
    /// Begins the next race, where the result offers one.
    virtual std::function<void()> nextRace() const { return nullptr; }

    /// Shows the player a recorded run of his racer, with the others of the race around it. Call it from the
    /// menu that follows the race; there he is again when the run is over, or when he has seen enough of it.
    void WatchReplay(std::shared_ptr<Replay> run);
    virtual void FinishWatchReplay();

    /// The player, and then the recorded racers by their places.
    UserTrackResult results() const;

    /// Back to where the player came from. Who came from no menu leaves the program.
    virtual void ExitToMenu();
    /// Makes room for another race: resolved when this one is gone and the menus are back, behind a loading
    /// screen that the caller closes.
    Engine::Promise<> ExitToNewGameMode();
    /// Closes the menu that is open over the race, if there is one, and stays.
    void Unload() override;

    void OnCreate() final;

protected:
    void OnMoment(RaceNews::Moment moment) final;
    void OnPauseWanted() final;
    virtual bool hasRaceMusic() const { return true; }
    /// The player has stopped or had time enough for it, and no menu is on its way.
    bool isAtRest() const;
    /// A loading screen hides the race.
    static bool isCovered();

private:
    Engine::Routine BeginWatching();
    Engine::Routine EndWatching();
    void TakeMedal() const;

    Engine::RunningRoutine finishRaceRoutine, endOfWatching;
    double restsFrom = 0;  ///< on Clock::time, when he does not stop before
    Engine::Ref<RaceResult> shownResult;
    Engine::Ref<PausePopup> pausePopup;
};
