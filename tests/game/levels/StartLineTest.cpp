/*
 * Tests how a start line hands out its gates, holds racers back and lets them go. The fixture
 * builds a level on default data and puts ghosts and racers with physics on its line; Run then
 * moves line and racer together, step by step. Positions are compared in metres relative to the
 * line, which lies at x = 100. Starting again takes two calls, one on the racer and one on the
 * line.
 */
#include "engine/core/Application.h"
#include "game/levels/Level.h"
#include "game/levels/StartLine.h"
#include "game/physics/ParticleWheel.h"
#include "game/physics/Wheel.h"
#include "game/simulation/Bike.h"
#include "game/simulation/PhysicsInput.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/PlayerPhysics.h"

#include <gtest/gtest.h>

using Engine::SceneObject;

namespace {

class StartLineTest : public testing::Test {
protected:
    StartLineTest() { level.SetLevelData(LevelData()); }

    // Someone whose run is played back.
    SceneObject& AddGhost() {
        SceneObject& racer = SceneObject::Create("Ghost", &level.object());
        line.AddPlayer(racer);
        return racer;
    }

    // The line is given the outer object while the physics sits on a child, so tests go through
    // object().parent() to find the racer's gate.
    PlayerPhysics& AddRacer() {
        SceneObject& racer = SceneObject::Create("Racer", &level.object());
        auto& physics = SceneObject::Create("Physics", &racer).Add<PlayerPhysics>();
        physics.Init(level, false);
        physics.Restart(startPlace);
        line.AddPlayer(racer);
        return physics;
    }

    void Run(PlayerPhysics& racer, const PhysicsInput& input, int steps) {
        for (int i = 0; i < steps; ++i) {
            line.FixedTick();
            racer.HandleInput(input);
            racer.UpdatePhysics(Engine::Clock::fixedStep);
        }
    }

    // Metres from the start line to the front wheel's centre.
    static float FrontOf(const PlayerPhysics& racer) {
        return PhysicsScale::ToMetres(racer.bike->frontWheel->position()).x - 100;
    }

    std::vector<int> TakenGates() {
        std::vector<int> taken;
        for (size_t i = 0; i < line.gates().size(); ++i)
            if (line.gates()[i].racer()) taken.push_back(static_cast<int>(i));
        return taken;
    }

    // The order of these members counts: the level is created while the application exists, and
    // line refers into the level.
    Engine::Application application;
    Level& level = SceneObject::Create("Level").Add<Level>();
    StartLine& line = level.startLine();
    const VerletPhysics::Vector2d startPlace = PhysicsScale::ToPhysics({100 - 3.4f, 0});
};

}  // namespace

TEST_F(StartLineTest, SpreadsRacersOverTheGates) {
    std::vector<SceneObject*> ghosts{&AddGhost()};
    // The eight gates are shared out evenly: one racer stands in gate 4, and two stand in 2 and 6,
    // the middle of each half.
    EXPECT_EQ(TakenGates(), (std::vector{4}));
    ghosts.push_back(&AddGhost());
    EXPECT_EQ(TakenGates(), (std::vector{2, 6}));
    EXPECT_LT(ghosts[0]->transform.position().z, ghosts[1]->transform.position().z);
    while (ghosts.size() < 10) ghosts.push_back(&AddGhost());
    EXPECT_EQ(TakenGates().size(), 8u);
    EXPECT_EQ(line.FindGate(*ghosts[8]), nullptr);  // more racers than gates

    // The freed gate stays empty although two ghosts have none; the gates are dealt out anew when
    // the next racer is added.
    line.RemovePlayer(*ghosts[0], false);
    EXPECT_EQ(TakenGates().size(), 7u);
    // A racer with physics goes first; the others keep their order.
    const SceneObject& racer = *AddRacer().object().parent();
    EXPECT_EQ(line.FindGate(racer), &line.gates()[0]);
    EXPECT_EQ(line.FindGate(*ghosts[1]), &line.gates()[1]);
}

TEST_F(StartLineTest, HoldsARacerUntilHeThrottles) {
    PlayerPhysics& racer = AddRacer();
    const float start = FrontOf(racer);
    EXPECT_NEAR(start, -1.56f, 0.05f);
    Run(racer, {.leanRight = true}, 60);
    EXPECT_NEAR(FrontOf(racer), start, 0.001f);
    Run(racer, {.throttle = true}, 60);
    EXPECT_GT(FrontOf(racer), start + 1);

    racer.Restart(startPlace);
    line.Restart();
    Run(racer, {}, 60);
    EXPECT_NEAR(FrontOf(racer), start, 0.001f);
}

TEST_F(StartLineTest, SolidArmsStopWheelsUntilTheyHaveDropped) {
    line.hasPhysicalStartGate = true;
    PlayerPhysics& racer = AddRacer();
    const StartGate& gate = *line.FindGate(*racer.object().parent());
    Run(racer, {.throttle = true}, 60);
    EXPECT_LT(FrontOf(racer), -1);
    EXPECT_TRUE(gate.isStuck());
    EXPECT_GT(gate.angle(), StartGate::restAngle);  // pushed up by the wheel

    racer.Restart(startPlace);
    line.Restart();
    // The arms need some steps to drop to angle 0, so he waits for 10 steps before he throttles.
    line.Open(false);
    Run(racer, {}, 10);
    EXPECT_EQ(gate.angle(), 0);
    Run(racer, {.throttle = true}, 60);
    EXPECT_GT(FrontOf(racer), 0);
}

TEST_F(StartLineTest, OutlivesItsRacers) {
    line.hasPhysicalStartGate = true;
    // The racer goes without a call of RemovePlayer. The ghost added later gets gate 4, as on an
    // empty line, so the lost racer is no longer counted.
    AddRacer().object().parent()->RemoveNow();
    application.RunFrame();
    line.FixedTick();
    line.Restart();
    AddGhost();
    EXPECT_EQ(TakenGates(), (std::vector{4}));
}
