#pragma once

#include "engine/core/Promise.h"
#include "engine/core/Scene.h"
#include "engine/data/TypeName.h"
#include "game/levels/LevelData.h"
#include "game/levels/LevelEnvironmentType.h"
#include "game/race/GameCore.h"
#include "game/race/GameInput.h"
#include "game/race/Player.h"
#include "game/race/PlayerAI.h"
#include "game/race/RaceNews.h"
#include "game/simulation/InputScript.h"
#include "game/simulation/TrickDetector.h"
#include "game/simulation/TrickWatcher.h"

#include <memory>
#include <vector>

class RaceButtonHandler;

/// A race: who takes part, who is ahead, and what the player asks for. It knows no menu; a race that begins
/// and ends in one is a PlayMode. A new kind of race says in AddRacers who races, and begins with
///
///     GameMode::Create<MyMode>().LoadLevel(levelId);
///
/// What happens reaches the mode by the hooks below, and everybody else as News<RaceNews>.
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
    Engine::Ref<RaceButtonHandler> raceButtons;  ///< none while he rides without them
    GameCore gameCore{*this};
    std::optional<Equipment> equipment;  ///< of the player's racer, in place of his own
    std::optional<InputScript> script;   ///< rides in the player's place
    bool isExiting = false;              ///< on the way out: no more pauses

    // --- How a kind of race differs

    virtual GameModeType gameModeType() const { return GameModeType::Unknown; }
    virtual bool showPlayerNames() const { return false; }
    virtual PauseExitAction pauseExitAction() const { return PauseExitAction::Pause; }
    virtual bool canRestart() const { return true; }
    virtual bool canRestartAfterFinishLine() const { return true; }
    /// Else nothing follows the finish: the player rides on, begins anew or leaves.
    virtual bool isOverAtFinish() const { return true; }
    /// Whether rides belong to the player's statistics.
    virtual bool countsRides() const { return true; }
    virtual bool hasPhysicalStartGate() const { return false; }
    /// Seconds that are left for a challenge; none when the player may take his time.
    virtual std::optional<float> challengeTimeLeft() const { return {}; }
    /// Who hears of the tricks of the player's racer.
    virtual std::unique_ptr<TrickWatcher> MakeTrickWatcher(const Player& player) const;

    // --- What happens. All of these are empty here, so that none has to call that of its base. Only the
    // first comes while the player watches a run, for then nothing counts.

    virtual void AddRacers() {}  ///< the level stands: adds those who race on it
    virtual void OnReady() {}    ///< everybody stands behind the gate, at first and after each restart
    virtual void OnStartRace() {}
    virtual void OnRaceStep() {}   ///< after each fixed step, from the first OnReady on
    virtual void OnRaceFrame() {}  ///< likewise, once a frame
    virtual void OnCrossedFinishLine(Player& /*player*/) {}  ///< once for every racer, whoever rides him
    virtual void BeforeRestart() {}
    virtual void OnRestart(float /*distanceTraveled*/) {}
    virtual void OnLeaveRace() {}
    virtual void OnPauseWanted() {}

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

    /// Puts everybody back to the gate.
    void Restart();
    /// Whether the player may ask for that now.
    bool mayRestart() const;
    /// The player's bike has been put somewhere and stands: his controls are those of a ride that begins.
    void BeginRide();
    void SetAutoThrottle(bool isOn);
    /// Removes the race with all that belongs to it.
    virtual void Unload() { object().RemoveNow(); }

    // --- The racers

    /// Whom the overlay and the camera follow: the player's own racer, as a rule.
    Player* currentPlayer() const { return current; }
    void SetCurrentPlayer(Player& player);
    /// The current racer plays back a recorded run, and the player looks on.
    bool isWatchingReplay() const { return current && current->type == Player::Type::Replay; }
    /// The leader first. It is made anew four times a second.
    const std::vector<Engine::Ref<Player>>& ranking() const { return order; }
    /// A racer's place, from 1; 0 when he is none.
    int PlaceOf(const Player* player) const;
    int localPlayerPosition() const { return PlaceOf(current); }
    /// Everybody is in the finish.
    bool isOver() const;
    /// The current racer's time may stand on a board.
    bool shouldAddHighscore() const;

    /// The player's racer becomes the current one. A forced default bike is of the tier that the level is
    /// made for, in the place of another one.
    Player& AddLocalPlayer(bool shouldRecordReplay, bool shouldForceDefaultBike = false);
    Player& AddLocalPlayerWithEquipment(const Equipment& worn, bool shouldRecordReplay);
    /// Looks like the player's racer and takes his controls, but is not the current one.
    Player& AddDummyPlayer(bool shouldRecordReplay);
    /// The same on a bike that somebody else moves.
    Player& AddLocalPlayerVesk();
    /// A computer driver of type T, who wears and rides what the player does if nothing else is said. Each
    /// one rides a little worse than those before him.
    template <class T>
    Player& AddAI(const Equipment& worn = ownEquipment()) {
        Player& player = AddPlayer(Player::InstantiateAI<T>(*gameCore.level, worn));
        player.playerAI->SetNumber(drivers++);
        return player;
    }
    /// Wears and rides what the recording tells.
    Player& AddReplay(std::shared_ptr<Replay> replay);
    void RemovePlayer(Player& player);
    void ClearPlayers();
    /// After the player has been to his garage.
    Engine::Promise<> UpdateCurrentPlayerEquipment();

    // --- What the race session tells

    void TellStart();
    void TellFinish(Player& player);

    void OnShow() final;
    void OnHide() final;
    void OnFrame() final;
    void OnLateFrame() final;
    void OnFixedStep() final;
    void OnPause(bool isPaused) final;
    void OnRemove() final;

protected:
    /// What lies over the race: the clock and the places, or what a spectator needs.
    virtual void ShowOverlay();
    // For a class that stands between this one and the modes.

    /// It hears of everything before they do, also while the player watches.
    virtual void OnMoment(RaceNews::Moment /*moment*/) {}
    /// Keeps what the player's run has brought: he begins anew or leaves, or the program may end.
    virtual void KeepRun() {}

private:
    Engine::Promise<> Prepare(Engine::Promise<> built);
    void BeReady();
    void Tell(RaceNews::Moment moment);
    void NameRacers() const;
    void ShowNames() const;
    Player& AddPlayer(Player& player);
    static Equipment ownEquipment();
    void Rank();
    void FollowScript();
    void UpdateSyncing();

    std::vector<Engine::Ref<Player>> order;
    Engine::Ref<Player> current;
    std::unique_ptr<TrickWatcher> trickWatcher;  ///< hears of the current racer
    std::optional<TrickDetector> trickDetector;
    std::shared_ptr<const void> syncPause;  ///< while he rides
    double timeSinceRanking = 0;            ///< seconds
    int step = 0;                           ///< of the script
    int drivers = 0;                        ///< how many computer drivers have come
};
