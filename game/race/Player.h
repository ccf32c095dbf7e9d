#pragma once

#include "engine/core/Event.h"
#include "engine/core/Promise.h"
#include "engine/core/SceneObject.h"
#include "game/race/PlayerMovement.h"
#include "game/race/Racer.h"
#include "game/simulation/Replay.h"

#include <memory>
#include <optional>
#include <string>

class GameCore;
class Level;
class PlayerAI;
class PlayerAudio;
class PlayerGraphics;
class PlayerPhysics;
class RagdollBike;
class RagdollRider;
struct PhysicsInput;

/// One racer of a race. A local one rides: the player or a computer driver steers him. Any other one plays
/// back a recording. How he moves is up to his PlayerMovement; it writes what it does into the fields here.
///
/// The race session steps him. Graphics, camera, sound and tricks see him through his snapshot.
class Player : public Racer {
public:
    using Equipment = ZarvoNet::Qrux::UserData::Equipment;
    enum class Type { Local, Replay };

    // Each of these puts a new racer behind the start line of a level.

    static Player& InstantiateLocalPlayer(Level& level, const Equipment& equipment, bool shouldRecordReplay);
    /// A computer driver of type T rides him.
    template <class T>
    static Player& InstantiateAI(Level& level, const Equipment& equipment) {
        Player& player = Create(level);
        player.playerAI = Engine::SceneObject::Create("Driver", &player.object()).Add<T>();
        player.InitRide(equipment);
        return player;
    }
    static Player& InstantiateReplay(Level& level, std::shared_ptr<Replay> replay);
    /// On a bike that somebody else moves (PlayerRideVesk). He cannot crash, and has no finish.
    static Player& InstantiateLocalPlayerVesk(Level& level, const Equipment& equipment);

    Type type = Type::Local;
    std::shared_ptr<Replay> replay;  ///< what he plays back; none when he rides
    GameCore* gameCore = nullptr;    ///< the session that steps him
    Engine::Ref<Level> level;
    std::string username;  ///< the mode invents one for those who have none

    PlayerSnapshot snapshot;
    std::optional<Replay> recording;  ///< of his run
    int numCompletedLaps = -1;        ///< -1 up to the start line
    bool isRagdolling = false;        ///< ragdolls stand in for him and his bike
    float timeSinceRespawn = 0;       ///< seconds that he has ridden since he was last put on his bike
    Engine::Event<> onCrash;          ///< he was thrown off

    Engine::Ref<PlayerGraphics> graphics;
    Engine::Ref<PlayerPhysics> physics;      ///< of his bike; none for a racer who was made from a recording
    Engine::Ref<PlayerAI> playerAI;          ///< who rides him, none for the player
    Engine::Ref<RagdollRider> ragdollRider;  ///< none when he cannot crash, like the bike's
    Engine::Ref<RagdollBike> ragdollBike;
    Engine::Ref<PlayerAudio> audio;

    const Equipment& equipment() const { return worn; }
    /// Dresses him and gives him his bike. The promise is resolved when all of it can be seen. How the bike
    /// rides changes with the next restart.
    Engine::Promise<> SetEquipment(const Equipment& equipment);
    /// The promise of the last SetEquipment.
    const Engine::Promise<>& looks() const { return dressing; }

    /// Whether he is seen, with his shadow and his name. He rides, crashes and feels everything all the same.
    bool isShown() const { return shown; }
    void SetShown(bool isShown);

    /// Goes on on another level, or on the same one after it has changed.
    void UpdateLevel(Level& newLevel);

    /// Once in every fixed step.
    void FixedTick();
    /// Throws him through the air without his bike, at a speed in m/s.
    void ThrowRider(const Engine::Vector2& velocity);
    /// Goes back to his place behind the start line for a new run.
    void Restart();

    /// From the next restart on he plays back a run in place of riding, or rides again when there is none.
    void PlayReplay(std::shared_ptr<Replay> run);

    /// The player's own racer, whether he rides or plays back a run of his.
    bool isPlayersOwn() const { return ride && !playerAI; }
    /// He stands still. After a fall he does not, so that people see how it ends.
    bool hasStopped() const;
    Engine::Vector3 riderPosition() const;  ///< of his hips, in the world
    Engine::Vector3 bikePosition() const;

    Engine::Vector3 centerOfMass() const override;
    float distanceTraveled() const override;
    bool isStartGateOpen() const override;

    // --- For his movement

    /// The controls of this step. None while the player is not heard: he then goes on as he was.
    std::optional<PhysicsInput> NextInput() const;
    /// Counts the lap lines between which he is.
    void DoLapLogic();
    void SwitchPlayingToRagdolls();
    void SwitchRagdollsToPlaying() { ShowRagdolls(false); }

private:
    static Player& Create(Level& level);
    void InitRide(const Equipment& equipment);
    void Init(const Equipment& equipment);
    PlayerMovement& movement() const { return replay ? *playback : *ride; }

    void DressRagdolls() const;
    void ShowRagdolls(bool areShown);

    std::unique_ptr<PlayerMovement> ride;      ///< none for a racer who was made from a recording
    std::unique_ptr<PlayerMovement> playback;  ///< in its place while there is a replay
    Equipment worn;
    Engine::Promise<> dressing = Engine::Promise<>::Resolved();
    bool shown = true;
};
