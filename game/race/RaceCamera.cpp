#include "game/race/RaceCamera.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/draw/Atmosphere.h"
#include "engine/draw/Camera.h"
#include "engine/math/Scalar.h"
#include "game/levels/Level.h"
#include "game/levels/LevelEffects.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include <glm/common.hpp>
#include <glm/trigonometric.hpp>

using Engine::Vector2, Engine::Vector3;

ENGINE_TYPE(RaceCamera)

namespace {

constexpr float fullSpeed = 20;    // m/s
constexpr float farthestStep = 3;  // metres; who moves more between two steps was put somewhere else

// Where rider and ground may be at most, as shares of half the height that is seen from its middle.
constexpr float highestRider = 0.5f, lowestGround = 0.85f;

}  // namespace

void RaceCamera::OnCreate() {
    level = object().FindInParents<Level>();
    direction = object().transform.rotation();
}

void RaceCamera::SetMode(Mode mode) {
    currentMode = mode;
    if (!spectated) spectated = NearestPlayer();
    if (mode == Mode::SpectatePlayer) target = spectated;
}

Racer* RaceCamera::NearestPlayer() const {
    Racer* nearest = nullptr;
    for (Racer* player : players)
        if (player && (!nearest || player->centerOfMass().z < nearest->centerOfMass().z)) nearest = player;
    return nearest;
}

void RaceCamera::Spectate(Racer* racer) {
    target = spectated = racer;
}

void RaceCamera::SpectateNeighbour(int step) {
    std::erase(players, nullptr);
    std::ranges::stable_sort(players, {}, [](const Racer* player) { return player->distanceTraveled(); });
    const auto current = std::ranges::find(players, spectated.get(), &Engine::Ref<Racer>::get);
    if (current == players.end()) return;
    const auto index = static_cast<size_t>(current - players.begin() + step);
    if (index < players.size()) Spectate(players[index]);
}

void RaceCamera::FixedTick() {
    UpdateTarget();
    const bool isReady = target && target->hasFinishedLoading;
    if (isReady && target->isStartGateOpen()) zoomOutTime += Engine::Clock::fixedStepFloat;
    const Vector2 point = isReady ? Vector2(target->centerOfMass()) : StartLine();
    const float way = point.x - std::exchange(lastX, point.x);
    const bool isElsewhere = std::abs(way) > farthestStep;
    MeasureSpeed(isElsewhere ? 0 : way);
    Follow(point, isElsewhere);
    previous = view;
    const float zoomOut = zoomOutAnimation.Evaluate(zoomOutTime);
    const Vector3 away = Engine::Lerp(offsetZoomedIn, offset, zoomOut) * drawBack;
    const float ahead = zoomOut * turnAhead * std::min(speed / fullSpeed, 1.0f);
    // What stands in the middle stays there, however it is turned.
    view.position = Vector3(followed, 0) + away + Vector3(away.z * std::tan(glm::radians(ahead)), 0, 0);
    view.turn = turnZoomedIn * (1 - zoomOut) - ahead;
    if (isElsewhere) previous = view;
}

void RaceCamera::MeasureSpeed(float way) {
    constexpr float share = 0.05f;  // of the change, in each step
    const float now = way / Engine::Clock::fixedStepFloat;
    speed += (std::clamp(now, 0.0f, 1.5f * fullSpeed) - speed) * share;
}

void RaceCamera::Settle() {
    constexpr int enough = 120;  // steps
    for (int i = 0; i < enough; ++i) FixedTick();
    OnFrame();
}

void RaceCamera::UpdateTarget() {
    constexpr float interval = 0.5f;
    timeSinceChoice += Engine::Clock::fixedStepFloat;
    if (timeSinceChoice < interval) return;
    timeSinceChoice -= interval;
    if (currentMode == Mode::Player && currentPlayer) target = currentPlayer;
    if (currentMode == Mode::SpectatePlayer && !spectated) Spectate(NearestPlayer());
    if (currentMode == Mode::SpectateLeader) {
        std::erase(players, nullptr);
        const auto leader = std::ranges::min_element(
            players, [](const Racer* a, const Racer* b) { return a->IsAheadOf(*b); });
        if (leader != players.end()) Spectate(*leader);
    }
}

void RaceCamera::Follow(const Vector2& point, bool isElsewhere) {
    constexpr Vector2 followShare{0.15f, 0.3f};
    constexpr Vector2 slack{3, 1};  // metres that the camera may trail
    const Vector2 framed(point.x, FramedHeight(point));
    followed += (framed - followed) * (isElsewhere ? Vector2(1) : followShare);
    followed = glm::clamp(followed, framed - slack, framed + slack);
}

void RaceCamera::DrawBack(float height) {
    constexpr float room = 3.5f;       // metres above the rider and below the ground
    constexpr float farthest = 1.4f;   // times the usual distance
    constexpr float foresight = 1.3f;  // seconds of the way ahead, of which the camera trails a tenth
    constexpr float aspect = 16 / 9.0f;
    // Of the way that is left, in each step: nobody waits for the ground, and nobody is hurried back.
    constexpr float shareAway = 0.12f, shareBack = 0.05f;
    const float forFlight = (height + room) / (highestRider + lowestGround) / HalfViewAt(offset.z);
    const float turn = glm::radians(turnAhead * std::min(speed / fullSpeed, 1.0f));
    const float halfAngle = std::atan(HalfViewAt(1) * aspect);
    const float seenAhead = offset.x + std::abs(offset.z) * (std::tan(halfAngle + turn) - std::tan(turn));
    const float forSpeed = std::min(speed * foresight / seenAhead, farthest);  // riders must not get small
    const float way = std::max({1.0f, forFlight, forSpeed}) - drawBack;
    drawBack += way * (way > 0 ? shareAway : shareBack);
}

float RaceCamera::FramedHeight(const Vector2& point) {
    constexpr float heightShare = 0.6f;                // of the height above the ground that is followed
    constexpr float nearest = 4, farthestFlight = 10;  // metres to look ahead
    constexpr float upperMargin = 0.75f;               // share of half the height that is seen
    const float halfView = HalfViewAt(offset.z * drawBack);
    const float lowest = point.y - 2 * halfView;
    // The higher somebody flies, the farther on he lands.
    const float flight = std::clamp(point.y - GroundAround(point, lowest), 0.0f, farthestFlight);
    const float ground = GroundAround(point + Vector2(std::max(flight, nearest), 0), lowest);
    DrawBack(point.y - ground);
    // The middle of the picture lies above what the camera follows.
    const Vector3 forward = direction * Vector3(0, 0, 1);
    const float middle = (offset.y - offset.z * forward.y / forward.z) * drawBack;
    const float wanted =
        std::min({ground + (point.y - ground) * heightShare, ground + halfView * lowestGround - middle,
                  point.y + halfView * (1 - upperMargin)});
    return std::max(wanted, point.y - halfView * highestRider - middle);
}

float RaceCamera::GroundAround(const Vector2& point, float lowest) const {
    constexpr int samples = 40;
    constexpr float range = 15;  // metres
    float sum = 0;
    for (int i = 0; i < samples; ++i) {
        const float x = point.x + range * (0.5f - static_cast<float>(i) / (samples - 1));
        sum += std::max(lowest, level->GetCachedElevation(x));
    }
    return sum / samples;
}

Vector2 RaceCamera::StartLine() const {
    const float x = level->levelData().startLinePosition();
    return {x, level->GetCachedElevation(x)};
}

void RaceCamera::OnFrame() {
    constexpr float usualDistance = 16;  // metres to the track, for which the air of all places is made
    const auto share = static_cast<float>(Engine::Application::Current().clock.stepShare);
    Vector3 place = Engine::Lerp(previous.position, view.position, share);
    const float turn = Engine::Lerp(previous.turn, view.turn, share);
    object().transform.SetRotation(Engine::AngleAxis(-turn, {0, 1, 0}) * direction);
    // A narrow window shows less of the way ahead, but all of the racer.
    constexpr float room = 1.4f;  // metres around him
    const auto& camera = *object().Find<Engine::Camera>();
    const float distance = std::abs(place.z - (target ? target->centerOfMass().z : 0));
    const float ahead = view.position.x - followed.x - distance * std::tan(glm::radians(turn));
    place.x -= std::max(ahead - (HalfViewAt(distance) * camera.aspect() - room), 0.0f);
    object().transform.SetPosition(place);
    if (const auto* effects = level->object().Find<LevelEffects>(); effects && !effects->settings.empty())
        if (auto* air = effects->currentSetting().sky->Find<Engine::Atmosphere>())
            air->clearWay = std::abs(place.z) - usualDistance;
}

float RaceCamera::HalfViewAt(float distance) const {
    return std::tan(glm::radians(object().Find<Engine::Camera>()->fieldOfView) / 2) * std::abs(distance);
}

float RaceCamera::ViewHeightInWorld(float atDepth) const {
    return 2 * HalfViewAt(atDepth - object().transform.position().z);
}

std::optional<Vector3> RaceCamera::ViewCenterInWorld(float atDepth) const {
    const Engine::Transform& transform = object().transform;
    return Engine::Ray{transform.position(), transform.forward()}.AtDepth(atDepth);
}

bool RaceCamera::IsInsideViewfrustum(const Vector3& point) const {
    const Vector3 seen = object().Find<Engine::Camera>()->WorldToViewport(point);
    return seen.x > 0 && seen.x < 1 && seen.y > 0 && seen.y < 1;
}
