#pragma once

#include "engine/core/Routine.h"
#include "engine/core/Scene.h"
#include "engine/data/TypeName.h"
#include "game/levels/LevelData.h"
#include "game/levels/LevelEnvironmentType.h"
#include "game/race/GameCore.h"
#include "game/race/GameInput.h"
#include "game/race/Player.h"
#include "game/race/RaceNews.h"
#include "game/simulation/InputScript.h"
#include "game/simulation/TrickDetector.h"
#include "game/simulation/TrickWatcher.h"

#include <memory>
#include <vector>

class HUDGame;
class HUDStrip;
class PausePopup;
class RaceButtonHandler;

/// What a race is for. It owns the race session and steps it, ranks the racers, does what the player asks
/// for, and decides what follows the finish. Derive from it for each kind of race, or from PlayMode when a
/// result follows. A new kind says in AddRacers who races, and begins with
///
///     GameMode::Create<MyMode>().LoadLevel(levelId);
class GameMode : public Engine::Component {
public:
    using Equipment = Player::Equipment;

    /// What tricks and analytics know it as.
    enum class GameModeType { Unknown, Career, Leaderboard };
    /// What happens when the player wants to pause.
    enum class PauseExitAction { None, Pause, Exit };

    static constexpr double defaultWaitUntilFinishRace = 2;  ///< seconds

    /// What developers change for the whole run.
    struct DebugSettings {
        std::optional<int> numberOfPlayers;               ///< in place of the usual number of racers
        std::optional<LevelEnvironmentType> environment;  ///< in place of each level's own
        bool hidePlayerNames = false;
        bool watchRace = false;  ///< the player only looks on
        // With one of these he counts as cheating, and his times are not kept.
        float winRaceTime = 0;            ///< in place of the time he takes, in seconds; 0 for none
        int earlyFinishLinePosition = 0;  ///< in place of the finish, in metres; 0 for none
    };
    static DebugSettings& debug();
    /// Stands before the names of the settings of replays; empty, or ends with "_".
    static std::string levelSettingsPrefix();

    GameInput gameInput;                         ///< what the player does
    Engine::Ref<RaceButtonHandler> raceButtons;  ///< none where he has no touch screen
    GameCore gameCore{*this};
    std::optional<Equipment> equipment;  ///< of the player's racer, in place of his own
    bool isExiting = false;              ///< on the way out: no more pauses

    // --- How a kind of race differs

    virtual GameModeType gameModeType() const { return GameModeType::Unknown; }
    virtual bool showPlayerNames() const { return false; }
    virtual PauseExitAction pauseExitAction() const { return PauseExitAction::Pause; }
    /// What the pause calls the way out.
    virtual std::string menuTerm() const { return "Menus/Pause/MainMenu"; }
    virtual bool canRestart() const { return true; }
    virtual bool canRestartAfterFinishLine() const { return true; }
    virtual bool hasPhysicalStartGate() const { return false; }
    /// Seconds that are left for a challenge; none when the player may take his time.
    virtual std::optional<float> challengeTimeLeft() const { return {}; }

    // --- The way into a race. When it fails the mode is removed, and the promise tells why.

    /// Makes a mode of a kind. Those of the same kind that are still there are left first.
    template <class T>
    static T& Create() {
        std::vector<Engine::Ref<T>> earlier;
        Engine::ForEachInScenes<T>([&](T& mode) { earlier.emplace_back(mode); }, true);
        for (T* mode : earlier)
            if (mode) mode->Unload();
        return Engine::SceneObject::Create(Engine::ShortTypeName<T>()).template Add<T>();
    }
    /// Loads a level and puts the racers behind its gate. Everything runs when the promise is resolved.
    Engine::Promise<> LoadLevel(std::string levelId);
    Engine::Promise<> LoadLevel(LevelData data);
    /// The same on a level that stands already; see GameCore. The racers there were are removed.
    Engine::Promise<> RebuildLevel(Level& level, LevelData data);

    /// The level stands: adds those who race on it.
    virtual void AddRacers() {}
    /// Everybody is behind the gate, at first and after every restart.
    virtual void ShowOverlay();

    // --- The racers

    /// Whom the overlay and the camera follow: the player's own racer, as a rule.
    Player* currentPlayer() const { return current; }
    void SetCurrentPlayer(Player& player);
    /// The leader first. It is made anew four times a second.
    const std::vector<Engine::Ref<Player>>& ranking() const { return order; }
    /// Makes it anew at once.
    void Rank();
    /// The current racer's place, from 1; 0 without one.
    int localPlayerPosition() const { return PlaceOf(current); }

    /// The player's racer becomes the current one. A forced default bike is of the tier that the level is
    /// made for, in the place of another one.
    Player& AddLocalPlayer(bool shouldRecordReplay, bool shouldForceDefaultBike = false);
    Player& AddLocalPlayerWithEquipment(const Equipment& worn, bool shouldRecordReplay);
    /// Looks like the player's racer and takes his controls, but is not the current one.
    Player& AddDummyPlayer(bool shouldRecordReplay);
    /// The same on a bike that somebody else moves.
    Player& AddLocalPlayerVesk();
    /// A computer driver of type T, who wears and rides what the player does if nothing else is said.
    template <class T>
    Player& AddAI(const Equipment& worn = ownEquipment()) {
        return AddPlayer(Player::InstantiateAI<T>(*gameCore.level, worn));
    }
    /// Wears and rides what the recording tells.
    Player& AddReplay(std::shared_ptr<Replay> replay);
    void RemovePlayer(Player& player);
    void ClearPlayers();
    /// After the player has been to his garage.
    Engine::Promise<> UpdateCurrentPlayerEquipment();

    /// The current racer's time may stand on a board.
    bool shouldAddHighscore() const;

    /// Everybody is in the finish.
    bool isOver() const;
    /// Rides in the player's place, from the step in which the race is ready.
    std::optional<InputScript> script;

    // --- What happens. None of it is called while the player only watches a run, for then nothing counts.

    virtual void OnStartRace() {}
    /// Once for every racer, whoever rides him.
    virtual void OnCrossedFinishLine(Player& player);
    virtual void OnRestart(float /*distanceTraveled*/) {}

    // --- What the player and the race session tell

    /// Puts everybody back to the gate. A watched run begins at once.
    virtual void Restart();
    void TellStart();
    void TellFinish(Player& player);

    // --- The way out

    /// Removes the race with all that belongs to it.
    virtual void Unload() { object().RemoveNow(); }
    /// Back to where the player came from. Who came from no menu leaves the program.
    virtual void ExitToMenu();
    /// The current racer plays back a recorded run, and the player looks on.
    bool isWatchingReplay() const { return current && current->type == Player::Type::Replay; }
    /// He has watched enough of it, or it has been over for a while.
    virtual void FinishWatchReplay() { ExitToMenu(); }
    /// Makes room for another race: resolved when this one is gone and the menus are back, behind a loading
    /// screen that the caller closes.
    Engine::Promise<> ExitToNewGameMode();

    void OnShow() override;
    void OnHide() override;
    void OnFrame() override;
    void OnFixedStep() override;
    void OnPause(bool isPaused) override;
    void OnRemove() override;

private:
    void TellNews(RaceNews::Moment moment);
    Engine::Promise<> Prepare(Engine::Promise<> built);
    void NameRacers() const;
    void ShowNames() const;
    Player& AddPlayer(Player& player);
    int PlaceOf(const Player* player) const;
    static Equipment ownEquipment();
    bool isCareer() const { return gameModeType() == GameModeType::Career; }
    void TellAbort() const;
    void CountAttempt();
    void CountRide() const;
    void ShowFinish(HUDGame& hud) const;
    Engine::Routine StartWatching();
    Engine::Routine DelayedFinishWatchReplay();
    void UpdateHUD();
    void UpdateSpectator() const;
    void Follow(const Player& player, HUDStrip& strip) const;
    void PointAtOpponent();
    void HelpWithGrip();
    void FollowScript();
    bool mayRestart() const;
    void Pause();

    std::vector<Engine::Ref<Player>> order;
    Engine::Ref<Player> current;
    Engine::Ref<PausePopup> pausePopup;
    std::unique_ptr<TrickWatcher> trickWatcher;  ///< hears of the current racer
    std::optional<TrickDetector> trickDetector;
    Engine::RunningRoutine endOfWatching;
    double timeSinceRanking = 0;  ///< seconds
    float stuckAt = 0;            ///< the way from which on the player hardly gets farther, in metres
    double timeStuck = 0;         ///< seconds since then
    int step = 0;                 ///< of the script
};
