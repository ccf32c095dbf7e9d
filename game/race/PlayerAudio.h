#pragma once

#include "engine/core/Random.h"
#include "engine/data/Describe.h"
#include "engine/math/Vector.h"
#include "engine/sound/AudioMixer.h"

class EngineAudio;
class Player;
struct PlayerSnapshot;

/// What one hears of a racer, by his snapshot: his engine, and of the player himself also landings, crashes,
/// the ground and the wind.
class PlayerAudio : public Engine::Component {
public:
    Engine::Ref<EngineAudio> engine;
    Engine::Ref<Engine::AudioMixer> mixer;

    // Volumes of the engine: the player's, behind the finish, and that of others.
    float localEngineVolume = 0.7f;
    float localEnginePostFinishVolume = 0.25f;
    float opponentEngineVolume = 0.3f;

    // Speeds in m/s at which a sound begins and at which it is at full volume.
    Engine::Vector2 weakDebris{1, 5};  ///< of a wheel that hits the ground
    Engine::Vector2 strongDebris{4, 10};
    Engine::Vector2 softImpact{0.6f, 4};
    Engine::Vector2 hardImpact{4, 10};
    Engine::Vector2 impactVoice{6, 12};
    Engine::Vector2 crash{2, 14};    ///< of the bike
    Engine::Vector2 skid{3, 15};     ///< of the rear wheel's rim against the ground
    Engine::Vector2 rolling{1, 20};  ///< of the bike
    Engine::Vector2 wind{8, 30};

    // The seconds in the air from which a jump is a real one. The engine revs up in it.
    float mediumJumpLimit = 0.5f;

    /// Once in every fixed step, when the racer has moved.
    void FixedTick();
    void OnRestart();

    void OnCreate() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(PlayerAudio, (Engine::Component), engine, mixer, localEngineVolume,
                    localEnginePostFinishVolume, opponentEngineVolume, weakDebris, strongDebris, softImpact,
                    hardImpact, impactVoice, crash, skid, rolling, wind, mediumJumpLimit)

private:
    void WaitAtGate();
    void UpdateEngine(const PlayerSnapshot& now);
    void UpdateImpacts(const PlayerSnapshot& now);
    void UpdateLoops(const PlayerSnapshot& now);
    void PlayImpact(std::string_view softSound, const Engine::Vector2& velocity, float contactAngle);
    /// The seconds until a racer who leaves the ground comes down again.
    float PredictAirTime(const PlayerSnapshot& now) const;

    Engine::Ref<Player> player;
    float timeToRev = 0;       ///< seconds until the silent engine of a waiting racer is heard
    bool isRevvingUp = false;  ///< a jump is so long, or the wheel spins so fast, that the engine begins anew
    bool isPaused = false;
    // In the step before:
    bool wasThrottling = false;
    bool hadRearContact = true;
    bool hadFrontContact = true;
    bool wasCrashing = false;
    bool hadFinished = false;
    Engine::Random random;  ///< of its own: what is heard must not change what happens
};
