/*
 * Lets real racers ride short generated tracks and checks how they finish, crash, restart, change
 * level and repeat a recording. The fixture builds a race of one lap, to which each test adds its
 * own racers, steered by the Up key or by recorded input. Most tests then run frames until a flag
 * of a racer turns true and compare his time, distance or laps. Racers must be added before the
 * race is started or a key pressed, since they take part from there on.
 */
#include "engine/core/Application.h"
#include "engine/input/Keys.h"
#include "game/simulation/Brakes.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/PlayerPhysics.h"
#include "game/simulation/PlayerPhysicsVesk.h"
#include "tests/game/race/RaceTest.h"

using namespace Engine;

namespace {

const std::vector<Pressed> fullThrottle{{0, {.throttle = true}}};

struct PlayerTest : testing::Test {
    Application application;
    TestRace race{{{.length = 60}}};
    GameCore& core = race.core;

    // Takes a pointer to a member, so it can wait for any bool of a player. The loop ends after
    // 1200 frames, and the assertion tells a reached flag from a timeout. A fatal failure leaves
    // this helper alone; the test that called it goes on.
    void RunUntil(const Player& player, bool Player::*isSo) {
        for (int i = 0; i < 1200 && !(player.*isSo); ++i) application.RunFrame();
        ASSERT_TRUE(player.*isSo);
    }
};

}  // namespace

TEST_F(PlayerTest, FinishesBetweenTwoSteps) {
    Player& driver = race.AddDriver(fullThrottle);
    Player& player = race.AddPlayer();
    core.StartRace();
    // The count is -1 behind the start line, 0 once that line is crossed and 1 at the finish of
    // this track of one lap.
    EXPECT_EQ(driver.numCompletedLaps, -1);
    RunUntil(driver, &Player::hasCrossedFinishLine);
    EXPECT_LT(driver.raceTime, core.raceClock.pausableTime);
    // The crossing is timed within a step, not rounded to its end. With steps of 1/60 s and a
    // clock at 5.000, the race time must lie between 4.983 and 5.000.
    EXPECT_GT(driver.raceTime, core.raceClock.pausableTime - Clock::fixedStepFloat);
    EXPECT_TRUE(driver.IsAheadOf(player));
    EXPECT_TRUE(core.permissions.allowPlayerToThrottle) << "a driver's finish leaves the player his throttle";

    application.RunFor(1);
    EXPECT_EQ(driver.numCompletedLaps, 1);
    EXPECT_EQ(race.mode.finishers, (std::vector<Player*>{&driver}));
}

TEST_F(PlayerTest, DevelopersShortenTheRaceOfThePlayerAlone) {
    GameMode::debug().earlyFinishLinePosition = 10;
    GameMode::debug().winRaceTime = 9;
    Player& player = race.AddPlayer();
    const Player& driver = race.AddDriver(fullThrottle);
    Keys::Press(Key::Up);
    RunUntil(player, &Player::hasCrossedFinishLine);
    // The shortened line stands at 10, and the 2 more leave room for the way he rides before the
    // check.
    EXPECT_LT(player.distanceTraveled(), 12);
    EXPECT_EQ(player.raceTime, 9);
    RunUntil(driver, &Player::hasCrossedFinishLine);
    EXPECT_GT(driver.distanceTraveled(), 50);
}

TEST_F(PlayerTest, ComesToRestBehindTheFinish) {
    Player& player = race.AddPlayer();
    Player& driver = race.AddDriver(fullThrottle);
    Keys::Press(Key::Up);
    for (const Player* racer : {&player, &driver}) {
        racer->physics->SetBikePartAttributes({1, 1, 1, 1, 1});
        RunUntil(*racer, &Player::hasCrossedFinishLine);
    }
    EXPECT_FALSE(core.permissions.allowPlayerToThrottle);
    // The keys stay pressed, so he has to come to rest although Up is still held and the driver's
    // input still asks for throttle.
    application.RunFor(6);
    for (const Player* racer : {&player, &driver}) {
        EXPECT_TRUE(racer->hasStopped());
        EXPECT_FALSE(racer->isRagdolling);
        EXPECT_LT(racer->distanceTraveled(), 160);
    }
}

TEST_F(PlayerTest, StaysDownWhenHeCrashesBehindTheFinish) {
    Player& driver = race.AddDriver(fullThrottle);
    core.StartRace();
    RunUntil(driver, &Player::hasCrossedFinishLine);
    // Hung up only now, 20 behind the line, so that it cannot disturb the race before the finish.
    race.AddBeam(core.level->levelData().finishLineWorldPosition() + 20);
    RunUntil(driver, &Player::isRagdolling);
    // Time in which he could get up again. A racer who crashes before the line does ride on, as
    // AGhostRepeatsARun shows.
    application.RunFor(3);
    EXPECT_TRUE(driver.isRagdolling);
    core.Restart();
    EXPECT_FALSE(driver.isRagdolling);
    // Distance counts from the start line, and a restart puts him behind it, hence a value below
    // zero.
    EXPECT_LT(driver.distanceTraveled(), 0);
}

TEST_F(PlayerTest, AGhostRepeatsARun) {
    // The start line lies at 100, so a beam at 130 is hit after about 30, which is where the ghost
    // must fall later.
    SceneObject& beam = race.AddBeam(130);
    Player& player = race.AddPlayer(true);
    Keys::Press(Key::Up);
    RunUntil(player, &Player::isRagdolling);
    // Clears the way for the player to the finish. It also proves that the ghost's crash comes
    // from the recording, since nothing is left there to hit.
    beam.Remove();
    RunUntil(player, &Player::hasCrossedFinishLine);
    application.RunFor(0.1);  // the recording goes on
    player.recording->FinalizeReplay(player.raceTime, false);
    // Otherwise the player would ride in the second race too and could turn up among the
    // finishers.
    Keys::Release(Key::Up);

    const auto run =
        std::make_shared<Replay>(player.recording->Serialize(), core.level->levelData().startLinePosition());
    Player& ghost = Player::InstantiateReplay(*core.level, run);
    core.AddPlayer(ghost);
    core.Restart();
    // The player's own finish is still noted from the first run and would spoil the comparison
    // with the ghost alone.
    race.mode.finishers.clear();
    EXPECT_LT(ghost.distanceTraveled(), 0);
    core.StartRace();
    RunUntil(ghost, &Player::isRagdolling);
    EXPECT_NEAR(ghost.distanceTraveled(), 30, 2);
    RunUntil(ghost, &Player::hasCrossedFinishLine);
    EXPECT_FALSE(ghost.isRagdolling);
    EXPECT_NEAR(ghost.raceTime, run->header.finishTime, 0.05f);
    application.RunFor(0.5);
    EXPECT_EQ(race.mode.finishers, (std::vector<Player*>{&ghost}));
    EXPECT_EQ(ghost.numCompletedLaps, 1);
}

TEST_F(PlayerTest, ComputerDriversRideOnWhenThePlayerMayNot) {
    const Player& driver = race.AddDriver(fullThrottle);
    core.StartRace();
    core.permissions.allowPlayerInput = false;
    application.RunFor(3);
    EXPECT_GT(driver.distanceTraveled(), 10);
}

TEST_F(PlayerTest, MovesToAnotherLevelWithItsEndGate) {
    Player& driver = race.AddDriver(fullThrottle);
    LevelData longer;
    longer.trackData = TrackGenerator::Build({{.length = 200}}, 1);
    auto& level = SceneObject::Create("Level").Add<Level>();
    level.SetLevelData(longer);
    driver.UpdateLevel(level);
    core.StartRace();
    // Written out because RunUntil waits for flags, not distances.
    for (int i = 0; i < 1800 && driver.distanceTraveled() < 190; ++i) application.RunFrame();
    EXPECT_GT(driver.distanceTraveled(), 190) << "the wall behind the shorter track is gone";
}

TEST_F(PlayerTest, BrakesAlikeInEveryRun) {
    const Brakes& brakes = *race.AddPlayer().physics->brakes;
    core.players().front()->physics->SetBikePartAttributes({1, 1, 1, 1, 1});
    // Copies, since brakes refers to the live object that goes through the restart.
    const double front = brakes.frontBrakeAmount, rear = brakes.rearBrakeAmount;
    core.Restart();
    EXPECT_EQ(brakes.frontBrakeAmount, front);
    EXPECT_EQ(brakes.rearBrakeAmount, rear);
}

TEST_F(PlayerTest, StaysWhereHisParticlesAreWhenSomebodyElseMovesThem) {
    Player& player = Player::InstantiateLocalPlayerVesk(*core.level, {});
    core.AddPlayer(player);
    Keys::Press(Key::Up);
    PlayerPhysicsVesk& physics = *player.object().FindInChildren<PlayerPhysicsVesk>();
    // Puts every particle on one point, 130 along the track and 5 up, converted from metres to the
    // units of the simulation. The throttle reaches the physics afterwards, yet the distance must
    // stay 130 less the start line.
    physics.particles.fill(Vector2(130, 5) * PhysicsScale::meters2Verlet);
    application.RunFor(0.5);
    EXPECT_TRUE(physics.isThrottling);
    EXPECT_TRUE(player.hasFinishedLoading);
    EXPECT_NEAR(player.distanceTraveled(), 130 - core.level->levelData().startLinePosition(), 0.01);
    EXPECT_EQ(player.numCompletedLaps, 0);
    core.Restart();
    EXPECT_FALSE(physics.isThrottling);
}
