#pragma once

#include "engine/core/Routine.h"
#include "game/race/GameMode.h"
#include "game/simulation/HighscoreManager.h"
#include "game/simulation/UserTrackResult.h"

class PausePopup;
class RaceResult;

/// A race between two menus. The player can halt it up to the finish. What that brings him is booked at once;
/// when he has come to rest behind it his recording is complete, and the result is shown; then he goes back
/// to where he came from.
class PlayMode : public GameMode {
public:
    /// What analytics know this race as.
    virtual std::string raceId() const { return "no_id"; }
    /// What the pause calls the way out.
    virtual std::string menuTerm() const { return "Menus/Pause/MainMenu"; }
    /// The race stands still: the mode can add to what the player sees meanwhile.
    virtual void OnHalt(PausePopup& /*popup*/) {}

    // --- The player's finish, in this order. The first two always come, however soon he begins anew, leaves
    // or closes the game.

    /// In the frame in which he crosses the line: takes what the race brings him into his records.
    virtual void BookFinish() { TakeMedal(); }
    /// His recording is complete.
    virtual void StoreRun() {}
    /// Waits until he is at rest, completes his run and shows what came of it.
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
    void KeepRun() final { CompleteRun(); }
    void OnPauseWanted() final;
    virtual bool hasRaceMusic() const { return true; }
    /// The player has stopped or had time enough for it, and no menu is on its way.
    bool isAtRest() const;
    /// Completes the recording of a run that is through the finish, and has it stored.
    void CompleteRun();
    /// The same where the result comes next: the player rides no more.
    void EndRide();
    /// Keeps the player's run on a board, if it is his best there.
    Engine::Promise<> StoreTime(ZarvoNet::HighscoreManager::LocalHighscore score,
                                ZarvoNet::HighscoreManager::Listener listener = {}) const;
    /// A loading screen hides the race.
    static bool isCovered();

private:
    Engine::Routine FinishRace();
    void Book();
    Engine::Routine BeginWatching();
    Engine::Routine EndWatching();
    void TakeMedal() const;

    Engine::RunningRoutine finishRaceRoutine, endOfWatching;
    bool isUnbooked = false, isRunOpen = false;  ///< of a run through the finish
    double restsFrom = 0;                        ///< on Clock::time, when he does not stop before
    Engine::Ref<RaceResult> shownResult;
    Engine::Ref<PausePopup> pausePopup;
};
