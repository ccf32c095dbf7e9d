/*
 * Builds a racer by hand with a two-state figure and a rear wheel, reports a touch to the wheel's
 * body and expects the figure to pass to its crashing state.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/motion/Animator.h"
#include "game/race/PlayerCrashDetection.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(PlayerCrashDetection, TheFigureCrashesWhenAWheelTouchesSomething) {
    Application application;
    SceneObject& racer = SceneObject::Create("Racer");
    // Switched on again below, once the figure and the wheel detector are filled in.
    racer.SetActive(false);
    auto& figure = racer.Add<Animator>();
    figure.states = {{.name = "Riding"}, {.name = "Crashing"}};
    figure.transitions = {{.to = "Crashing", .when = "IsCrashing"}};
    auto& detection = racer.Add<PlayerCrashDetection>();
    detection.rearWheelDetector = SceneObject::Create("Wheel", &racer).Add<RigidBody>();
    racer.SetActive(true);
    detection.rearWheelDetector->onTouch({.other = SceneObject::Create("Wall")});
    application.RunFor(0.1);
    EXPECT_EQ(figure.currentState(), "Crashing");
}
