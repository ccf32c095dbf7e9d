#pragma once

#include "engine/core/Component.h"
#include "game/race/GameCore.h"
#include "game/race/GameInput.h"
#include "game/race/Player.h"
#include "game/simulation/InputScript.h"

#include <memory>
#include <vector>

class PausePopup;
class RaceButtonHandler;

/// What a race is for. It owns the race session and steps it, ranks the racers, does what the player asks
/// for, and decides what follows the finish. Derive from it for each kind of race.
class GameMode : public Engine::Component {
public:
    /// What happens when the player wants to pause.
    enum class PauseExitAction { None, Pause, Exit };

    GameInput gameInput;                         ///< what the player does
    Engine::Ref<RaceButtonHandler> raceButtons;  ///< none where he has no touch screen
    GameCore gameCore{*this};
    /// The racers are in their places. Before that nothing moves and nothing is counted.
    bool isLoaded = false;
    bool isExiting = false;  ///< on the way out: no more pauses

    // --- How a kind of race differs

    virtual PauseExitAction pauseExitAction() const { return PauseExitAction::Pause; }
    virtual bool canRestart() const { return true; }
    virtual bool canRestartAfterFinishLine() const { return true; }
    virtual bool hasPhysicalStartGate() const { return false; }

    // --- The racers

    /// Those whom the ranking knows, the leader first. It is made anew four times a second.
    const std::vector<Engine::Ref<Player>>& players() const { return ranking; }
    /// Whom the overlay and the camera follow: the player's own racer, as a rule.
    Player* currentPlayer() const { return current; }
    void SetCurrentPlayer(Player& player);
    /// His place, from 1; 0 without one.
    int localPlayerPosition() const;

    /// Builds the level; see GameCore. When that fails, the mode ends.
    Engine::Promise<> LoadLevel(LevelData data, std::optional<LevelEnvironmentType> environment,
                                std::string_view variation = {});
    Engine::Promise<> RebuildLevel(Level& level, LevelData data);
    Player& AddLocalPlayer(bool shouldRecordReplay);
    /// A computer driver of type T.
    template <class T>
    Player& AddAI() {
        return AddPlayer(Player::InstantiateAI<T>(*gameCore.level, {}));
    }
    Player& AddReplay(std::shared_ptr<Replay> replay);
    void RemovePlayer(Player& player);

    /// Everybody is in the finish.
    bool isOver() const;
    /// Rides in the player's place, from the step in which the race is ready.
    std::optional<InputScript> script;

    // --- What happens

    virtual void OnStartRace() {}
    /// Once for every racer, whoever rides him.
    virtual void OnCrossedFinishLine(Player& player);
    /// Puts everybody back to the gate.
    void Restart();
    virtual void OnRestart(float /*distanceTraveled*/) {}
    /// Leaves the race. There are no menus yet, so this ends the program.
    virtual void ExitToMenu();

    void OnFrame() override;
    void OnFixedStep() override;
    void OnRemove() override;

private:
    Engine::Promise<> Prepare(const Engine::Promise<>& built);
    Player& AddPlayer(Player& player);
    void Rank();
    void UpdateHUD();
    void PointAtOpponent();
    void FollowScript();
    bool mayRestart() const;
    void Pause();

    std::vector<Engine::Ref<Player>> ranking;
    Engine::Ref<Player> current;
    Engine::Ref<PausePopup> pausePopup;
    double timeSinceRanking = 0;  ///< seconds
    int step = 0;                 ///< of the script
};
