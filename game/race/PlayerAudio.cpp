#include "game/race/PlayerAudio.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "game/levels/Level.h"
#include "game/race/EngineAudio.h"
#include "game/race/GameMode.h"
#include "game/race/Player.h"

#include <cmath>

using namespace Engine;

ENGINE_TYPE(PlayerAudio)

namespace {

constexpr float wheelRadius = 0.345f;  // metres

float VolumeAt(const Vector2& range, float speed) {
    return InverseLerp(range.x, range.y, speed);
}

}  // namespace

void PlayerAudio::OnCreate() {
    player = object().FindInParents<Player>();
    random = Application::Current().random;
}

void PlayerAudio::OnRestart() {
    engine->Stop();
    engine->SetPitchNormal();
    engine->idles = player->isPlayersOwn();
    timeToRev = player->isPlayersOwn() ? 0.8f : random.Float(2, 4);
    wasThrottling = wasCrashing = hadFinished = isRevvingUp = false;
    hadFrontContact = hadRearContact = true;
}

void PlayerAudio::OnFrame() {
    const bool isPausedNow = Application::Current().clock.timeScale == 0;
    if (isPausedNow == isPaused) return;
    isPaused = isPausedNow;
    mixer->StopAll();
    engine->Stop();
    if (!isPaused && engine->idles) engine->Play(EngineAudio::State::Idle);
}

void PlayerAudio::FixedTick() {
    const PlayerSnapshot& now = player->snapshot;
    object().transform.SetPosition(player->bikePosition());
    engine->source->volume = !player->isPlayersOwn()    ? opponentEngineVolume
                             : now.hasCrossedFinishLine ? localEnginePostFinishVolume
                                                        : localEngineVolume;
    if (!player->isStartGateOpen()) WaitAtGate();
    UpdateEngine(now);
    if (player->isPlayersOwn()) {
        UpdateImpacts(now);
        UpdateLoops(now);
    }
    wasThrottling = now.input.throttle;
    hadRearContact = now.hasRearWheelContact;
    hadFrontContact = now.hasFrontWheelContact;
    wasCrashing = now.isCrashing;
    hadFinished = now.hasCrossedFinishLine;
}

void PlayerAudio::WaitAtGate() {
    if (engine->state() != EngineAudio::State::Void) return;
    timeToRev -= Clock::fixedStepFloat;
    if (timeToRev > 0) return;
    engine->Play(engine->idles ? EngineAudio::State::Startup : EngineAudio::State::RevStartup);
    timeToRev = random.Float(0.5f, 2.5f);
}

void PlayerAudio::UpdateEngine(const PlayerSnapshot& now) {
    using State = EngineAudio::State;
    const bool isThrottling = now.input.throttle;
    if (isThrottling && !wasThrottling) {
        if (!hadRearContact) isRevvingUp = true;
        engine->Play(hadRearContact ? State::Load : State::RevRamp);
    }
    if (!isThrottling && wasThrottling) engine->Play(State::Decelerate);

    if (!now.hasRearWheelContact && hadRearContact) {
        isRevvingUp = PredictAirTime(now) > mediumJumpLimit;
        if (isThrottling && isRevvingUp) engine->Play(State::RevLimiter);
    }
    if (now.hasRearWheelContact && !hadRearContact) {
        if (!isRevvingUp)
            engine->SetPitchDown();
        else if (isThrottling)
            engine->Play(State::Load);
    }
}

float PlayerAudio::PredictAirTime(const PlayerSnapshot& now) const {
    constexpr float step = 0.1f, longest = 2.5f, gravity = 9.82f;
    const PlayerSnapshot::Bike::Wheel& wheel = now.bike.rearWheel;
    Vector2 place = wheel.position + Vector2(player->level->levelData().startLinePosition(), -wheelRadius);
    Vector2 velocity = wheel.velocity;
    float time = 0;
    for (; time < longest; time += step) {
        velocity.y -= gravity * step;
        place += velocity * step;
        if (place.y < player->level->GetCachedElevation(place.x)) break;
    }
    return time;
}

void PlayerAudio::UpdateImpacts(const PlayerSnapshot& now) {
    const PlayerSnapshot::Bike& bike = now.bike;
    if (now.hasRearWheelContact && !hadRearContact)
        PlayImpact("impact_bike_soft_rear", bike.rearWheel.velocity, bike.rearWheel.contactAngle);
    if (now.hasFrontWheelContact && !hadFrontContact)
        PlayImpact("impact_bike_soft_front", bike.frontWheel.velocity, bike.frontWheel.contactAngle);
    const bool isWinner = player->gameCore->gameMode.localPlayerPosition() == 1;
    if (now.hasCrossedFinishLine && !hadFinished && isWinner) mixer->Play("rider_voice_victory");
    if (now.isCrashing && !wasCrashing) {
        const float volume = VolumeAt(crash, now.frameSpeed());
        mixer->Play("impact_debris_strong", {.volume = volume});
        mixer->Play("rider_voice_crash", {.volume = volume});
    }
}

void PlayerAudio::PlayImpact(std::string_view softSound, const Vector2& velocity, float contactAngle) {
    const float angle = glm::radians(contactAngle);
    const float speed = glm::dot(velocity, Vector2(std::cos(angle), std::sin(angle)));
    for (const auto& [sound, range] : {std::pair(std::string_view("impact_debris_weak"), weakDebris),
                                       {"impact_debris_strong", strongDebris},
                                       {softSound, softImpact},
                                       {"impact_bike_hard", hardImpact},
                                       {"impact_rider_voice", impactVoice}})
        if (const float volume = VolumeAt(range, speed); volume > 0) mixer->Play(sound, {.volume = volume});
}

void PlayerAudio::UpdateLoops(const PlayerSnapshot& now) {
    const PlayerSnapshot::Bike::Wheel& rear = now.bike.rearWheel;
    const float slip = std::abs(rear.angularVelocity * wheelRadius + rear.velocity.x);
    const float contact = (now.hasFrontWheelContact ? 0.6f : 0) + (now.hasRearWheelContact ? 0.4f : 0);
    const float speed = now.isCrashing ? 0 : now.frameSpeed();
    mixer->Play("skid_loop", {.volume = now.hasRearWheelContact && speed > 0 ? VolumeAt(skid, slip) : 0});
    mixer->Play("dirt_contact_v2", {.volume = contact * VolumeAt(rolling, speed)});
    mixer->Play("wind_01", {.volume = VolumeAt(wind, speed)});
}
