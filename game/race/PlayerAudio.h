#pragma once

#include "engine/core/Component.h"
#include "engine/core/Random.h"
#include "engine/data/Describe.h"
#include "engine/math/Vector.h"

#include <string_view>

class EngineAudio;
class Player;
struct PlayerSnapshot;

/// What one hears of a racer, by his snapshot: his engine and his landings, and of the player himself also
/// crashes, the ground and the wind.
class PlayerAudio : public Engine::Component {
public:
    Engine::Ref<EngineAudio> engineAudio2Stroke, engineAudio4Stroke;
    Engine::Ref<EngineAudio> engine;  ///< the one that his bike's exhaust sounds like

    /// Once in every fixed step, when the racer has moved.
    void FixedTick();
    void OnRestart();
    /// All is silent: it goes on as before with the next step, the player's engine with its idling.
    void OnUnpause();
    void StopEngineSound();

    void OnCreate() override;

    ENGINE_DESCRIBE(PlayerAudio, (Engine::Component), engineAudio2Stroke, engineAudio4Stroke)

private:
    void ChooseEngine();
    void RevAtGate();
    void UpdateThrottle(const PlayerSnapshot& now);
    void UpdateRearWheel(const PlayerSnapshot& now);
    void UpdateOwnSounds(const PlayerSnapshot& now);
    void UpdateLoops(const PlayerSnapshot& now) const;
    void PlayImpact(std::string_view softSound, const Engine::Vector2& velocity, float contactAngle) const;
    /// 1 for one who is near the listener, less for others.
    float nearness() const;
    /// The seconds until a racer who leaves the ground comes down again.
    float PredictAirTime(const PlayerSnapshot& now) const;

    Engine::Ref<Player> player;
    float timeSinceStart = 0;  ///< seconds, since the last restart
    float timeToRev = 0;       ///< seconds until an opponent at the gate cannot wait any longer
    bool isEngineStarted = false;
    bool isThrottling = false;
    bool hasContactFront = true;
    bool hasContactRear = true;
    bool isJumping = false;  ///< for so long that the engine revs up
    bool didRevInAir = false;
    bool isCrashed = false;
    bool hasCrossedFinishLine = false;  ///< once, whatever he restarts: he cheers but once
    Engine::Random random;              ///< of its own: what is heard must not change what happens
};
