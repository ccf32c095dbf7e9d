/*
 * Rides the sandbox bike with the Up key and puts it back with R, measured by its centre of mass.
 */
#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/input/Keys.h"
#include "game/developer/scenes/PhysicsSandbox.h"
#include "game/simulation/Bike.h"
#include "game/simulation/PlayerPhysics.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(PhysicsSandbox, RidesUnderTheKeysAndStartsAnew) {
    Application application;
    Resources::Load<Template>("Scenes/PhysicsSandbox")->Instantiate();
    application.RunFor(0.5);
    // The reference is used again after the restart, so R must reset this same bike and not build
    // another.
    const Bike& bike = *FindInScenes<PlayerPhysics>()->bike;
    const double start = bike.centerOfMass.x;
    Keys::Press(Key::Up);
    application.RunFor(2);
    EXPECT_GT(bike.centerOfMass.x, start + 10);
    Keys::Release(Key::Up);
    Keys::Press(Key::R);
    application.RunFor(0.1);
    EXPECT_NEAR(bike.centerOfMass.x, start, 1);
}
