/*
 * Turns a racer's snapshots into sound. FixedTick sets the engine's volume and pitch, then
 * compares the new snapshot with flags kept from the step before, so that engine states, landings
 * and crashes start on a change and not in each step. An opponent behind a closed gate only revs;
 * after that, throttle and rear wheel drive the engine, and the player's own racer adds crash,
 * victory and loop sounds. OnCreate has to find the racer and choose an engine before the other
 * methods can run, and OnRestart chooses again, since the bike may have changed.
 */
#include "game/race/PlayerAudio.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "engine/sound/AudioOutput.h"
#include "game/economy/BikePart.h"
#include "game/graphics/RagdollBike.h"
#include "game/levels/Level.h"
#include "game/race/EngineAudio.h"
#include "game/race/GameMode.h"
#include "game/race/Player.h"
#include "game/race/PlayerAudioSettings.h"
#include "game/services/Audio.h"

#include <cmath>

using namespace Engine;
using State = EngineAudio::EngineState;

ENGINE_TYPE(PlayerAudio)

namespace {

constexpr float wheelRadius = 0.345f;      // metres
constexpr float secondsUntilStart = 0.8f;  // of the player's engine
constexpr float secondsUntilRevving = 2;   // of opponents at the gate

// Gives the place of a speed within its range: 8 m/s in {2, 14} is (8 - 2) / 12 = 0.5. Seconds
// work the same way, as for the wind.
float VolumeAt(const Vector2& range, float speed) {
    return InverseLerp(range.x, range.y, speed);
}

}  // namespace

void PlayerAudio::OnCreate() {
    player = object().FindInParents<Player>();
    random = Application::Current().random;
    ChooseEngine();
}

void PlayerAudio::ChooseEngine() {
    const auto& bike = player->equipment().bike;
    // A bike without parts is not asked for its exhaust. Without an exhaust he sounds like a
    // two-stroke.
    const BikePart* exhaust = bike.bikePartsIds.empty() ? nullptr : bike.GetPart(BikePartType::Exhaust);
    const bool is4Stroke = exhaust && exhaust->audioTag != "2stroke";
    engine = is4Stroke ? engineAudio4Stroke : engineAudio2Stroke;
    engine->isLocal = player->isPlayersOwn();
}

void PlayerAudio::OnRestart() {
    // Stops the old engine first: ChooseEngine may point to the other one, and then nothing here
    // would reach the old sound any more.
    StopEngineSound();
    ChooseEngine();
    timeSinceStart = 0;
    timeToRev = random.Float(0.5f, 2.5f);
    isEngineStarted = isThrottling = isCrashed = hasContactFront = false;
}

void PlayerAudio::OnUnpause() {
    isThrottling = false;  // who holds the throttle is heard to open it with the next step
    if (player->isPlayersOwn() && isEngineStarted) engine->Play(State::Idle);
}

void PlayerAudio::StopEngineSound() {
    engine->StopSound();
}

void PlayerAudio::FixedTick() {
    const PlayerSnapshot& now = player->snapshot;
    const auto& settings = Service<PlayerAudioSettings>();
    const bool isLocal = player->isPlayersOwn();
    engine->SetVolume(!isLocal                       ? settings.opponentVolumeFactor
                      : player->hasCrossedFinishLine ? settings.localEnginePostFinishVolumeFactor
                                                     : settings.localEngineVolumeFactor);
    // With the default settings 10 m/s is half of topSpeed, so the pitch is halfway between 0.85
    // and 1.08, at 0.965.
    engine->speedPitch =
        Lerp(settings.enginePitch.x, settings.enginePitch.y, now.frameSpeed() / settings.topSpeed);
    timeSinceStart += Clock::fixedStepFloat;
    // Opening the throttle also sets isEngineStarted, so whoever does so within the first 0.8
    // seconds skips the startup sound.
    if (isLocal && !isEngineStarted && timeSinceStart > secondsUntilStart) {
        isEngineStarted = true;
        engine->Play(State::Startup);
    }
    if (!isLocal && !player->isStartGateOpen()) return RevAtGate();
    UpdateThrottle(now);
    UpdateRearWheel(now);
    if (isLocal) UpdateOwnSounds(now);
    // Stored last, because UpdateOwnSounds needs the values of the step before to notice a landing
    // or a crash.
    hasContactFront = now.hasFrontWheelContact;
    isCrashed = now.isCrashing;
}

void PlayerAudio::RevAtGate() {
    // The wait runs only while the engine is silent, so each pause is counted from the end of the
    // last rev. The first one comes 2 seconds plus 0.5 to 2.5 after the restart.
    if (!player->isShown() || timeSinceStart < secondsUntilRevving || engine->isPlaying()) return;
    timeToRev -= Clock::fixedStepFloat;
    if (timeToRev > 0) return;
    timeToRev = random.Float(0.5f, 2.5f);
    engine->Play(State::RevStartup);
}

void PlayerAudio::UpdateThrottle(const PlayerSnapshot& now) {
    if (now.input.throttle == isThrottling) return;
    isThrottling = now.input.throttle;
    if (!isThrottling) return engine->Play(State::Decelerate);
    isEngineStarted = true;
    // hasContactRear is still that of the step before, as UpdateRearWheel runs later. If he opens
    // the throttle in the very step in which he lands, RevRamp is asked for first and Load
    // replaces it at once.
    if (hasContactRear) return engine->Play(State::Load);
    didRevInAir = true;
    engine->SetPitchNormal();
    engine->Play(State::RevRamp);
}

void PlayerAudio::UpdateRearWheel(const PlayerSnapshot& now) {
    if (now.hasRearWheelContact == hasContactRear) return;
    hasContactRear = now.hasRearWheelContact;
    const bool isLocal = player->isPlayersOwn();
    if (!hasContactRear) {
        didRevInAir = false;
        // An opponent's every takeoff counts as a jump, which saves the prediction. For the player
        // a shorter hop leaves the engine sound as it is.
        isJumping = !isLocal || PredictAirTime(now) >= Service<PlayerAudioSettings>().mediumJumpLimit;
        const bool is4Stroke = engine == engineAudio4Stroke;
        if (isThrottling && isJumping) engine->Play(is4Stroke ? State::RevLimiter : State::Decelerate);
        return;
    }
    // After a real jump or a rev in the air the load sound starts afresh at normal pitch. After a
    // hop it was never interrupted, so only its pitch drops.
    if (isJumping || didRevInAir) {
        engine->SetPitchNormal();
        if (isThrottling) engine->Play(State::Load);
    } else {
        engine->SetPitchDown();
    }
    const PlayerSnapshot::Bike::Wheel& wheel = now.bike.rearWheel;
    // An opponent's landing is heard only when his throttle is closed; the player's own always is
    // played.
    if (isLocal || !isThrottling) PlayImpact("impact_bike_soft_rear", wheel.velocity, wheel.contactAngle);
}

float PlayerAudio::PredictAirTime(const PlayerSnapshot& now) const {
    constexpr float step = 0.1f, longest = 2.5f, gravity = 9.82f;
    const PlayerSnapshot::Bike::Wheel& wheel = now.bike.rearWheel;
    // Snapshot positions count from the start line, the level's elevation does not, so the line's
    // position is added. Taking off the radius gives the underside of the wheel.
    Vector2 place = wheel.position + Vector2(player->level->levelData().startLinePosition(), -wheelRadius);
    Vector2 velocity = wheel.velocity;
    float time = 0;
    // Steps along the flight without drag until the wheel is below the ground, for 2.5 seconds at
    // most. From flat ground, 4 m/s upwards gives 0.7 seconds, a jump by the default limit of 0.5;
    // 2 m/s gives 0.3, a hop.
    for (; time < longest; time += step) {
        velocity.y -= gravity * step;
        place += velocity * step;
        if (place.y < player->level->GetCachedElevation(place.x)) break;
    }
    return time;
}

float PlayerAudio::nearness() const {
    const float near = Service<PlayerAudioSettings>().opponentFullVolumeDistance;
    const Vector3 way = player->centerOfMass() - Service<AudioOutput>().listenerPosition;
    // With 12 metres as the full volume distance, someone 24 metres away gets 12 / 24 = 0.5. The
    // max keeps it at 1 close by and avoids a division by zero.
    return near / std::max(near, glm::length(way));
}

void PlayerAudio::PlayImpact(std::string_view softSound, const Vector2& velocity, float contactAngle) const {
    const auto& settings = Service<PlayerAudioSettings>();
    const float angle = glm::radians(contactAngle);
    // Only the speed along the contact angle counts. At 90 degrees a velocity of (10, 3) hits with
    // 3 m/s, however fast he rides on.
    const float speed = glm::dot(velocity, Vector2(std::cos(angle), std::sin(angle)));
    // All five are played for one impact and their ranges mix them: by default 3 m/s gives the
    // weak debris 0.5, while the hard bike sound begins at 4.
    for (const auto& [sound, range] :
         {std::pair(std::string_view("impact_debris_weak"), settings.impactDebrisWeak),
          {"impact_debris_strong", settings.impactDebrisStrong},
          {softSound, settings.impactBikeSoft},
          {"impact_bike_hard", settings.impactBikeHard},
          {"impact_rider_voice", settings.impactRiderVoice}})
        Service<Audio>().PlayMixerSound(sound, VolumeAt(range, speed) * nearness());
}

void PlayerAudio::UpdateOwnSounds(const PlayerSnapshot& now) {
    const auto& settings = Service<PlayerAudioSettings>();
    Audio& audio = Service<Audio>();
    const PlayerSnapshot::Bike::Wheel& front = now.bike.frontWheel;
    if (now.hasFrontWheelContact && !hasContactFront)
        PlayImpact("impact_bike_soft_front", front.velocity, front.contactAngle);
    if (now.isCrashing && !isCrashed) {
        audio.PlayMixerSound("impact_debris_strong", VolumeAt(settings.crashBike, now.frameSpeed()));
        const float riderSpeed = glm::length(now.rider.velocity);
        audio.PlayMixerSound("rider_voice_crash", VolumeAt(settings.crashRider, riderSpeed));
    }
    if (now.hasCrossedFinishLine && !hasCrossedFinishLine) {
        hasCrossedFinishLine = true;
        const bool isWinner = player->gameCore->gameMode.localPlayerPosition() == 1;
        if (isWinner) audio.PlayMixerSound("rider_voice_victory");
    }
    UpdateLoops(now);
}

void PlayerAudio::UpdateLoops(const PlayerSnapshot& now) const {
    const auto& settings = Service<PlayerAudioSettings>();
    const PlayerSnapshot::Bike::Wheel& rear = now.bike.rearWheel;
    const float speed = now.frameSpeed();
    // A wheel that rolls forward turns with negative angular velocity, so the two terms cancel: at
    // 10 m/s, -29 * 0.345 + 10 is about 0. A locked wheel slips with the full 10 m/s, a skid
    // volume of 7 / 12.
    const float slip = std::abs(rear.angularVelocity * wheelRadius +
                                std::copysign(glm::length(rear.velocity), rear.velocity.x));
    float skid = now.hasRearWheelContact ? VolumeAt(settings.skid, slip) : 0;
    // Used only after isCrashing has been tested, since a racer who cannot crash has no wreck.
    const RagdollBike* wreck = player->ragdollBike;
    if (now.isCrashing && !now.hasCrossedFinishLine && wreck->hasContact)
        skid += VolumeAt(settings.crashBikeSlide, std::abs(wreck->object().Find<RigidBody>()->velocity.x));
    const float contact = (now.hasFrontWheelContact ? 0.8f : 0) + (now.hasRearWheelContact ? 0.5f : 0);

    // The race is over when he cannot ride any more.
    const bool isHeard = !now.hasCrossedFinishLine || player->gameCore->permissions.allowPlayerInput;
    // The loops are given a volume in each step, 0 included, so that they fade out here and need
    // no stop elsewhere.
    Audio& audio = Service<Audio>();
    audio.PlayLoop("skid_loop", isHeard ? skid : 0);
    audio.PlayLoop("dirt_contact_v2", isHeard ? contact * VolumeAt(settings.wheelRolling, speed) : 0);
    // By default 19 m/s gives 0.5, and zero seconds in the air another 0.5: 0.25 together. After
    // one second in the air it is 0.5.
    const float wind =
        VolumeAt(settings.headwind, speed) * VolumeAt(settings.headwindInAir, now.bike.airborneForTime);
    audio.PlayLoop("wind_01", isHeard ? wind : 0);
}
