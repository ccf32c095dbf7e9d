/*
 * Checks how bike parts and track surfaces turn into physics settings, first with plain numbers
 * and then by riding the game's own bikes. Part attributes move each setting from the slowest
 * bike's value towards the best one's, and surfaces are mixed by their shares. The riding tests
 * compare bikes or surfaces with each other, so the authored values may change as long as their
 * order stays.
 */
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "tests/game/simulation/RideTest.h"

#include <boost/describe.hpp>
#include <boost/mp11.hpp>

namespace {

// Calls the function with a member pointer and the name of each public field, so a new setting is
// covered without a change here. It needs the settings to be described for Boost.
template <class Function>
void ForEachField(Function function) {
    using Fields = boost::describe::describe_members<BikePhysicsSettings, boost::describe::mod_public>;
    boost::mp11::mp_for_each<Fields>([&](auto field) { function(field.pointer, field.name); });
}

// The bikes and surfaces of the game.
class AuthoredBikeTest : public RideTest {
protected:
    // Each call adds another bike to the scene, and all of them share `ground`, so a change of its
    // surface reaches bikes that have been made before.
    PlayerPhysics& Make(const BikePartAttributes& attributes) {
        auto& made = *Engine::Resources::Load<Engine::Template>("Player/PlayerPhysics")
                          ->Instantiate()
                          .Find<PlayerPhysics>();
        made.SetBikePartAttributes(attributes);
        made.Init(ground, false);
        made.Respawn({0, 0});  // as every race begins
        return made;
    }
    static constexpr BikePartAttributes slowest{};
    static constexpr BikePartAttributes best{1, 1, 1, 1, 1};
};

}  // namespace

TEST(PlayerPhysicsSettingsTest, EveryPartImprovesItsSideOfTheBike) {
    PlayerPhysicsSettings settings;
    ForEachField([&](auto field, const char*) {
        // With 1 and 3 everywhere, a field shows its share directly: 1 + share * 2.
        settings.minBikePhysicsSettings.*field = 1;
        settings.maxBikePhysicsSettings.*field = 3;
    });
    const auto sum = [&](const BikePartAttributes& attributes) {
        const BikePhysicsSettings result = settings.ForAttributes(attributes);
        double total = 0;
        ForEachField([&](auto field, const char*) { total += result.*field; });
        return total;
    };
    // Every field is 1 here, so this is also the number of fields. A new one changes it and the 38
    // below.
    EXPECT_EQ(sum({}), 42);
    EXPECT_NEAR(sum({1, 1, 1, 1, 1}), 3 * 38 + 4, 1e-9) << "four values are those of the slowest bike";

    const BikePhysicsSettings fast = settings.ForAttributes({.speed = 0.6});
    // Speed alone decides this one: 1 + 0.6 * 2 = 2.2. Ten fields rise by the same 1.2, which
    // makes 54 in all.
    EXPECT_DOUBLE_EQ(fast.engineMaxVelocity, 2.2);
    EXPECT_EQ(fast.enginePeakTorque, 1);
    EXPECT_NEAR(sum({.speed = 0.6}), 42 + 10 * 1.2, 1e-9);
    // Handling alone brings this field 0.7 of the way, to 2.4.
    EXPECT_DOUBLE_EQ(settings.ForAttributes({.handling = 1}).tiltStrength, 1 + 0.7 * 2);
    // An attribute above 1 is not cut off: the result is 4.2, beyond the 3 of the best bike.
    EXPECT_DOUBLE_EQ(settings.ForAttributes({.acceleration = 2}).enginePeakTorque, 1 + 1.6 * 2);
}

TEST(TrackMaterialsTest, MixesSurfacesByTheirShares) {
    TrackMaterials materials{{{"Dirt", 0.9, 1, 2, 3, 4}, {"Sand", 0.5, 10, 20, 30, 40}, {"Mud", 0.1}}};
    TrackMaterialSettings blend{.name = "mine"};
    materials.GetMaterialBlend({.dirt = 255}, blend);
    EXPECT_EQ(blend.friction, 0.9);
    EXPECT_EQ(blend.wheelieRollingResistance, 4);
    // Shares are parts of 255. The friction is (115.2 + 63.5) / 255, about 0.70.
    materials.GetMaterialBlend({.dirt = 128, .sand = 127}, blend);
    EXPECT_NEAR(blend.friction, (128 * 0.9 + 127 * 0.5) / 255, 1e-7);
    EXPECT_NEAR(blend.frontWheelRollingResistance, (128 * 1 + 127 * 10) / 255.0, 1e-6);
    // Without any share the values are zero. They are written anew each time, not added to the
    // last blend, and the name is left alone.
    materials.GetMaterialBlend({}, blend);
    EXPECT_EQ(blend.friction, 0);
    EXPECT_EQ(blend.name, "mine");
}

TEST_F(AuthoredBikeTest, EveryMixOfPartsCanBeRidden) {
    for (unsigned parts = 0; parts < 32; ++parts) {
        // Each bit of the number is one part: 5 is 101 in binary and gives the first and the third
        // attribute. So 0 to 31 are all the mixes.
        const auto has = [&](int part) { return parts >> part & 1 ? 1.0 : 0.0; };
        const BikePartAttributes attributes{has(0), has(1), has(2), has(3), has(4)};
        PlayerPhysics& mix = Make(attributes);
        Ride(mix, {.throttle = true}, 480);
        EXPECT_GT(SpeedOf(mix), 20) << parts;
        Ride(mix, {.brake = true}, 300);
        EXPECT_LT(SpeedOf(mix), 1) << parts;
        EXPECT_FALSE(mix.bike->isCrashing) << parts;
        const BikePhysicsSettings brakes = mix.playerPhysicsSettings.ForAttributes(attributes);
        EXPECT_LT(brakes.frontBrakeMinAmount, brakes.frontBrakeAmount) << "with the nose down, " << parts;
    }
}

TEST_F(AuthoredBikeTest, TheBestBikeIsFasterAndWilder) {
    PlayerPhysics& easy = Make(slowest);
    PlayerPhysics& wild = Make(best);
    for (PlayerPhysics* each : {&easy, &wild}) Ride(*each, {.throttle = true}, 600);
    EXPECT_GT(SpeedOf(wild), SpeedOf(easy) + 3);
    for (PlayerPhysics* each : {&easy, &wild}) {
        each->Respawn({0, 0});
        // The same wheelie on both: after 85 steps the strongest bike has gone over, while the
        // slowest is still up.
        Ride(*each, {.throttle = true, .leanLeft = true}, 85);
    }
    EXPECT_FALSE(easy.bike->isCrashing);
    EXPECT_TRUE(wild.bike->isCrashing);
}

TEST_F(AuthoredBikeTest, EverySurfaceFeelsDifferent) {
    PlayerPhysics& rider = Make(slowest);
    // Metres per second after three seconds of throttle, and what five seconds of rolling leave of it.
    const auto ride = [&](const TrackMaterialProportions& surface) {
        ground.surface = surface;
        rider.Respawn({0, 0});
        Ride(rider, {.throttle = true}, 180);
        const float fast = SpeedOf(rider);
        Ride(rider, {}, 300);
        // The share that is left, not the speed, so that a surface is not favoured for having let
        // the bike go faster before.
        return std::pair(fast, SpeedOf(rider) / fast);
    };
    const auto [onDirt, rollsOnDirt] = ride({.dirt = 255});
    const auto [onSand, rollsOnSand] = ride({.sand = 255});
    const auto [onMud, rollsOnMud] = ride({.mud = 255});
    EXPECT_GT(onDirt, onSand * 1.2f);
    EXPECT_GT(onSand, onMud * 1.1f);
    EXPECT_GT(rollsOnDirt, rollsOnMud);
    // The order differs from that under throttle: mud is the slowest to speed up on, but sand
    // stops a rolling bike sooner.
    EXPECT_GT(rollsOnMud, rollsOnSand);
}
