/*
 * Generates a level from the scene's fields and moves a bike and the camera along it. The place on
 * the course is computed from the clock in each frame, and the bike's pose, the turn of its wheels
 * and the camera all follow from that one number. No physics moves the bike: it is laid onto the
 * elevations of the level.
 */
#include "game/developer/scenes/Track.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "engine/input/Keys.h"
#include "engine/math/Quaternion.h"
#include "game/levels/Level.h"
#include "game/levels/LevelMeta.h"
#include "game/levels/StartLine.h"
#include "game/levels/TrackGenerator.h"

#include <cmath>

#include <glm/trigonometric.hpp>

using namespace Engine;

ENGINE_TYPE(Track)

void Track::OnFirstFrame() {
    LevelData data(std::make_shared<LevelMeta>());
    data.meta->environmentVariation = variation;
    data.seed = seed;
    data.trackData = TrackGenerator(static_cast<uint64_t>(seed)).Generate({.length = 500, .laps = 2});
    level = LevelEnvironmentTypeMethods::LoadLevel(environment)->Instantiate().Find<Level>();
    level->startLine().Open(true);
    level->Build(std::move(data)).Fail(*this, [](const Failure& failure) { Log::Error(failure.message); });
}

void Track::OnFixedStep() {
    // The start line is opened once in OnFirstFrame and needs these steps from here to go on.
    level->startLine().FixedTick();
}

void Track::OnFrame() {
    if (Keys::wentDown(Key::Escape)) Application::Current().Quit();
    const float x = start + speed * static_cast<float>(Application::Current().clock.time);
    PlaceBike(x);
    TurnWheels(x);
    PlaceCamera(x);
}

void Track::PlaceBike(float x) {
    constexpr float wheelbase = 1.45f;  // the bike's origin lies under its rear wheel
    // Both wheels stand half a wheelbase from x, so x is the middle of the bike.
    const Vector3 rear(x - wheelbase / 2, level->GetCachedElevation(x - wheelbase / 2), 0);
    const Vector3 front(x + wheelbase / 2, level->GetCachedElevation(x + wheelbase / 2), 0);
    bike->transform.SetPosition(rear);
    // The slope between the wheels tilts the bike: a front 0.145 m higher gives about 5.7 degrees.
    bike->transform.SetRotation(AngleAxis(glm::degrees(std::atan2(front.y - rear.y, wheelbase)), {0, 0, 1}));
}

void Track::TurnWheels(float way) {
    // Rolling without slipping: 0.36 m of way is one radian, about 57 degrees. The minus sign
    // turns the wheels clockwise for a ride towards positive x.
    constexpr float radius = 0.36f;
    for (const char* name : {"wheel_front", "wheel_rear"})
        bike->FindDescendant(name)->transform.SetLocalRotation(
            AngleAxis(glm::degrees(-way / radius), {0, 0, 1}));
}

void Track::PlaceCamera(float x) {
    // The mean height of the ground in the picture keeps the camera calm.
    constexpr int reach = 8;
    float ground = 0;
    // Averages 17 heights, one per metre from 8 m behind to 8 m ahead.
    for (int i = -reach; i <= reach; ++i)
        ground += level->GetCachedElevation(x + static_cast<float>(i)) / (2 * reach + 1);
    const Vector3 target(x, ground + 2.3f, 0);
    camera->transform.SetPosition(target + Vector3(0, 0.6f, -11));
    camera->transform.SetRotation(LookRotation(target - camera->transform.position()));
}
