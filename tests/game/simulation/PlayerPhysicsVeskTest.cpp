/*
 * Sets a particle and the controls of a PlayerPhysicsVesk by hand and checks what its snapshot
 * shows of them, before and after a crash.
 */
#include "game/simulation/PhysicsInput.h"
#include "game/simulation/PlayerPhysicsVesk.h"
#include "game/simulation/PlayerSnapshot.h"

#include <gtest/gtest.h>

TEST(PlayerPhysicsVesk, ShowsItsParticlesAndControls) {
    using Part = PlayerPhysicsVesk::PhysicsPart;
    PlayerPhysicsVesk physics;
    // Seen from the origin, a fork at (10, 10) lies at 45 degrees; the start line at 3 turns the
    // rider's x of 0 into -3.
    physics.particles[static_cast<size_t>(Part::Fork)] = {10, 10};
    physics.HandleInput({.throttle = true, .leanLeft = true});
    PlayerSnapshot snapshot;
    physics.MakeSnapshot(3, snapshot);
    EXPECT_EQ(snapshot.rider.position, Engine::Vector2(-3, 0));
    EXPECT_FLOAT_EQ(snapshot.bike.frame.angle, 45);
    EXPECT_TRUE(snapshot.input.throttle && snapshot.input.leanLeft && !snapshot.input.leanRight);

    physics.hasCrashed = true;
    physics.HandleInput({.throttle = true, .leanLeft = true});
    physics.MakeSnapshot(3, snapshot);
    EXPECT_FALSE(snapshot.input.throttle || snapshot.input.leanLeft);
}
