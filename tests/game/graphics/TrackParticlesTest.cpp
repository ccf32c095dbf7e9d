/*
 * Checks when the particles of a bike or a ragdoll are thrown, how strongly and in what colour.
 * The fixture builds a level with effects and a short generated track, which the particles need
 * for Init. The tests then either feed TrackParticles directly or let BikeParticlesController do
 * it in a frame, and read the rates and particles of the systems underneath.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/draw/Atmosphere.h"
#include "engine/draw/Light.h"
#include "game/graphics/BikeParticlesController.h"
#include "game/graphics/TrackParticles.h"
#include "game/levels/Level.h"
#include "game/levels/LevelEffects.h"
#include "game/levels/StartLine.h"
#include "game/levels/TrackGenerator.h"

#include <gtest/gtest.h>

using namespace Engine;
using Part = TrackParticles::Part;

namespace {

// One material at 255 and the rest at zero makes a ground of a single kind.
constexpr TrackMaterialProportions dirt{.dirt = 255}, sand{.sand = 255}, mud{.mud = 255};

class TrackParticlesTest : public testing::Test {
protected:
    TrackParticlesTest() {
        auto effects = SceneObject::MakeComponent<LevelEffects>();
        SceneObject& sky = SceneObject::Create("Sky");
        sky.Add<Atmosphere>();
        sky.Add<Light>();
        effects->settings = {{"default", sky, {0.8f, 0.6f, 0.4f, 1}, Colour::white}};
        level.object().Adopt(std::move(effects));
        LevelData data;
        data.trackData = TrackGenerator(1).Generate({.length = 100, .laps = 1});
        level.SetLevelData(data);
    }

    static SceneObject& Make(const std::string& name) {
        return Resources::Load<Template>("Player/" + name)->Instantiate();
    }

    static float RateOf(const TrackParticles& particles, Part part) {
        float rate = 0;
        // Adds up both kinds of rate over the systems of that part, so 0 means that none of them
        // throws anything.
        for (const auto& setting : particles.particles)
            if (setting.part == part)
                rate += setting.particleSystem->rateOverTime + setting.particleSystem->rateOverDistance;
        return rate;
    }

    Application application;
    // Declared after the application, so that one exists when the scene object is created.
    Level& level = SceneObject::Create("Level").Add<Level>();
};

}  // namespace

TEST_F(TrackParticlesTest, WheelsThrowByContactSpeedAndThrottle) {
    auto& dust = *Make("BikeParticles").Find<TrackParticles>();
    dust.Init(level);
    struct Case {
        bool front, rear;
        float speed;
        bool isThrottling;
        bool hasFrontDust, hasRearDust, hasSpray;
    };
    // Dust needs contact of its own wheel and some speed, whether or not the throttle is open.
    // Spray needs the rear wheel on the ground and the throttle, but no speed: in the fifth case
    // the bike stands at 0 and only the spray is thrown.
    for (const Case& c :
         {Case{true, true, 0.4f, true, true, true, true}, Case{false, true, 0.4f, true, false, true, true},
          Case{true, false, 0.4f, true, true, false, false}, Case{true, true, 0.4f, false, true, true, false},
          Case{true, true, 0, true, false, false, true},
          Case{false, false, 0.4f, true, false, false, false}}) {
        dust.UpdateParticles(dirt, dirt, c.front, c.rear, c.speed, c.isThrottling);
        const std::string what = std::to_string(c.front) + std::to_string(c.rear) +
                                 std::to_string(c.isThrottling) + " " + std::to_string(c.speed);
        EXPECT_EQ(RateOf(dust, Part::FrontWheel) > 0, c.hasFrontDust) << what;
        EXPECT_EQ(RateOf(dust, Part::RearWheel) > 0, c.hasRearDust) << what;
        EXPECT_EQ(RateOf(dust, Part::RearWheelBurnout) > 0, c.hasSpray) << what;
    }
    // Without throttle, so that only the speed differs between the two rates of dust.
    dust.UpdateParticles(dirt, dirt, true, true, 0.2f, false);
    const float slow = RateOf(dust, Part::RearWheel);
    dust.UpdateParticles(dirt, dirt, true, true, 0.5f, false);
    EXPECT_GT(RateOf(dust, Part::RearWheel), slow);
}

TEST_F(TrackParticlesTest, EveryGroundCanBeSeen) {
    auto& dust = *Make("BikeParticles").Find<TrackParticles>();
    dust.Init(level);
    std::vector<Colour> colours;
    // The order gives the indices below: 0 is dirt, 1 is sand and 2 is mud. Sand has to come out
    // with more green than dirt, and mud with less.
    for (const auto& ground : {dirt, sand, mud}) {
        dust.UpdateColor(ground, ground);
        colours.push_back(dust.particles.front().particleSystem->colour);
        EXPECT_GT(colours.back().a, 0.2f);
    }
    EXPECT_GT(colours[1].g, colours[0].g);
    EXPECT_LT(colours[2].g, colours[0].g);
}

TEST_F(TrackParticlesTest, BlowsThrowOnceEachUnlessTheyAreSoft) {
    auto& dust = *Make("RagdollParticles").Find<TrackParticles>();
    dust.Init(level);
    // A reference, so it shows what later calls of Emit add.
    const auto& thrown = dust.particles.front().particleSystem->particles;
    // A blow of 0.5 is too soft to throw anything, while one of 6 throws exactly one particle, at
    // the point of the blow.
    dust.Emit({20, 1, 0}, 0.5f);
    EXPECT_EQ(thrown.size(), 0u);
    dust.Emit({20, 1, 0}, 6);
    ASSERT_EQ(thrown.size(), 1u);
    EXPECT_EQ(thrown.front().position, Vector3(20, 1, 0));
}

TEST_F(TrackParticlesTest, RecordedRacersThrowNothingBehindTheirGate) {
    SceneObject& racer = SceneObject::Create("Racer");
    level.startLine().AddPlayer(racer);
    auto& bike = *Make("BikeParticles").Find<BikeParticlesController>();
    bike.Init(level, &racer);
    bike.rearWheelHubPosition = {30, 5};
    // Contact and throttle would be enough for spray, so only the closed gate can hold it back.
    bike.hasRearWheelContact = bike.isThrottling = true;
    application.RunFrame();
    EXPECT_EQ(RateOf(*bike.bikeParticles, Part::RearWheelBurnout), 0);
    // The particles follow the wheel even behind the gate. They sit 0.32 below the hub, here at a
    // height of 4.68.
    EXPECT_LT(distance(bike.rearWheelParticles->transform.position(), Vector3(30, 5 - 0.32f, 0)), 1e-4f);
    level.startLine().Open(false);
    application.RunFrame();
    EXPECT_GT(RateOf(*bike.bikeParticles, Part::RearWheelBurnout), 0);
}
