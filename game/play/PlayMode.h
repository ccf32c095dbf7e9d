#pragma once

#include "engine/core/Routine.h"
#include "game/race/GameMode.h"
#include "game/simulation/UserTrackResult.h"

class RaceResult;

/// A race that counts. When the player has come to rest behind the finish his recording is complete, and the
/// result is shown.
class PlayMode : public GameMode {
public:
    /// What analytics know this race as.
    virtual std::string raceId() const { return "no_id"; }
    /// What follows the player's finish; a restart and the way out end it.
    virtual Engine::Routine DelayedFinishRace();

    /// Shows the player a recorded run of his racer, with the others of the race around it. Call it from the
    /// menu that follows the race; there he is again when the run is over, or when he has seen enough of it.
    void WatchReplay(std::shared_ptr<Replay> run);
    void FinishWatchReplay() override;

    /// The player, and then the recorded racers by their places.
    UserTrackResult results() const;

    void ShowOverlay() override;
    void OnCrossedFinishLine(Player& player) override;
    void OnRestart(float distanceTraveled) override;
    /// Closes the menu that is open over the race, if there is one, and stays.
    void Unload() override;
    void OnRemove() override;

protected:
    /// The player has stopped, and no menu is on its way.
    bool isAtRest() const;
    /// Gives the level the medal that the player's time is worth against its first three runs.
    void TakeMedal() const;

private:
    Engine::RunningRoutine finishRaceRoutine;
    Engine::Ref<RaceResult> shownResult;
};
