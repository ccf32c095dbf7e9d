/*
 * Lets a simulated bike ride over generated ground, hands a snapshot of each step to
 * PlayerGraphics, and measures where the visible parts end up. The fixture gives the same heights
 * to the physics and to the level that the graphics read. Other tests skip the riding and feed the
 * shadow, suspension, head or stance directly with values at and beyond their limits. One test,
 * built only with the address sanitizer, counts memory requests.
 */
#include "engine/bodies/BoxCollider.h"
#include "engine/core/Layers.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/math/Scalar.h"
#include "game/graphics/BikeGraphicsInGame.h"
#include "game/graphics/PlayerGraphics.h"
#include "game/graphics/PlayerShadow.h"
#include "game/graphics/RiderCollision.h"
#include "game/graphics/RiderGraphics.h"
#include "game/graphics/RiderHeadAim.h"
#include "game/levels/LevelData.h"
#include "game/simulation/PlayerSnapshot.h"
#include "tests/game/simulation/RideTest.h"

#include <cmath>

using namespace Engine;

#ifdef __SANITIZE_ADDRESS__
// Of the address sanitizer: calls functions with all memory that is taken and given back.
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*onTake)(const volatile void*, size_t),
                                                         void (*onGiveBack)(const volatile void*));
#endif

namespace {

/// A racer who is seen, on bumps and hills that make him lean and fly.
class PlayerGraphicsTest : public RideTest {
protected:
    // The first 100 samples are flat, so the ride starts on level ground. After that x grows by
    // 0.2 a sample: hills from 0 to 1.6 high, about 57 long, carry small bumps about 3 apart. Both
    // terms are 0 at x = 0, so the hills begin without a step.
    static std::vector<float> Hills() {
        std::vector<float> heights(4000);
        for (size_t i = 100; i < heights.size(); ++i) {
            const float x = static_cast<float>(i - 100) * 0.2f;
            heights[i] = 0.8f - 0.8f * std::cos(x / 9) + 0.05f * std::sin(x * 2);
        }
        return heights;
    }

    // The graphics look up elevations here, while the physics rides on hills. Both come from
    // Hills() with the same sample distance; if they differed, the shadow and the head's target
    // would miss the ground ridden on.
    static LevelData Level() {
        LevelData level;
        level.trackData.cachedHeights = Hills();
        level.trackData.cachedHeightsStep = PlainGround::sampleDistance;
        return level;
    }

    PlayerGraphics& MakeGraphics(bool isLocal = true) {
        auto& made =
            *Resources::Load<Template>("Player/PlayerGraphics")->Instantiate().Find<PlayerGraphics>();
        made.Init(level, isLocal);
        return made;
    }

    /// Rides and shows one step, leaning to and fro.
    PlayerSnapshot Step(int number, PlayerGraphics& graphics) {
        // Throttle is on for 300 of every 400 steps; he leans left in the first 20 of every 100
        // and right in the last 19. Number 50 means full throttle without leaning, which is why
        // other tests repeat Step(50).
        Ride(rider,
             {.throttle = number % 400 < 300, .leanLeft = number % 100 < 20, .leanRight = number % 100 > 80},
             1);
        PlayerSnapshot snapshot;
        // Positions in the snapshot count from the start line, so tests add startLinePosition() to
        // get back to the world.
        rider.MakeSnapshot(level.startLinePosition(), snapshot);
        graphics.UpdateGraphics(snapshot);
        return snapshot;
    }

    static Vector3 PlaceOf(const SceneObject& root, const char* part) {
        return root.FindDescendant(part)->transform.position();
    }

    // Members are built in the order they stand in, so hills has to come before rider, which is
    // made on it.
    PlainGround hills{Hills()};
    LevelData level = Level();
    PlayerPhysics& rider = MakeBike(hills);
};

}  // namespace

TEST_F(PlayerGraphicsTest, HoldsOnToTheBikeWhateverItDoes) {
    PlayerGraphics& graphics = MakeGraphics();
    const SceneObject &bikeModel = *graphics.bike->root, &figure = graphics.rider->object();
    struct Grip {
        const char* hand;
        const char* part;
        Vector3 place;  // on the part
    };
    std::vector<Grip> grips{
        {"hand.L", "fork", {}}, {"hand.R", "fork", {}}, {"foot.L", "body", {}}, {"foot.R", "body", {}}};
    // Each grip is remembered in the coordinates of its part before the ride. Later the same local
    // point, taken back to the world, tells where the hand or foot should be, however the bike has
    // turned.
    for (Grip& grip : grips)
        grip.place = bikeModel.FindDescendant(grip.part)->transform.ToLocal(PlaceOf(figure, grip.hand));

    for (int i = 0; i < 1500; ++i) {
        const PlayerSnapshot snapshot = Step(i, graphics);
        for (const Grip& grip : grips) {
            const Vector3 place = bikeModel.FindDescendant(grip.part)->transform.ToWorld(grip.place);
            ASSERT_LT(glm::length(PlaceOf(figure, grip.hand) - place), 0.02f)
                << grip.hand << " in step " << i;
        }
        const Vector2 wheel = snapshot.bike.frontWheel.position + Vector2(level.startLinePosition(), 0);
        ASSERT_LT(glm::length(PlaceOf(bikeModel, "wheel_front") - Vector3(wheel, 0)), 1e-3f);
        ASSERT_LT(glm::length(PlaceOf(bikeModel, "fork_lower") - Vector3(wheel, 0)), 0.04f) << i;
    }
}

TEST_F(PlayerGraphicsTest, IsSeenBetweenTwoSteps) {
    PlayerGraphics& graphics = MakeGraphics();
    // Where a wheel is seen at a share of the way between the steps.
    const auto wheelAt = [&](double share) {
        // The share is set by hand instead of by passing time, so the frame falls exactly a
        // quarter of the way between two steps.
        application.clock.stepShare = share;
        graphics.OnFrame();
        return PlaceOf(graphics.object(), "wheel_front");
    };
    // These steps bring the bike up to speed. Without a clear distance between before and after, a
    // wheel that was not blended at all could pass.
    for (int i = 0; i < 200; ++i) Step(50, graphics);
    const Vector3 before = PlaceOf(graphics.object(), "wheel_front");
    Step(50, graphics);
    const Vector3 after = PlaceOf(graphics.object(), "wheel_front");
    ASSERT_GT(after.x, before.x + 0.1f);
    EXPECT_LT(glm::distance(wheelAt(0.25), Lerp(before, after, 0.25f)), 1e-4f);

    // After a restart there is no earlier place to blend from, so even at a share of 0.25 the
    // wheel is seen where the new step put it, not on the way from the old place.
    graphics.OnRestart();
    Step(50, graphics);
    const Vector3 jumped = PlaceOf(graphics.object(), "wheel_front");
    EXPECT_LT(glm::distance(wheelAt(0.25), jumped), 1e-4f);
}

TEST_F(PlayerGraphicsTest, TheShadowLiesOnTheTrack) {
    PlayerGraphics& graphics = MakeGraphics();
    for (int i = 0; i < 200; ++i) Step(50, graphics);
    graphics.shadow->OnLateFrame();
    const Vector3 rear = PlaceOf(graphics.object(), "wheel_rear");
    const Vector3 front = PlaceOf(graphics.object(), "wheel_front");
    const auto& points = graphics.shadow->mesh->data().positions;
    const SceneObject& strip = graphics.shadow->object();
    EXPECT_NEAR(strip.transform.ToWorld(points.front()).x, rear.x - graphics.shadow->leftMargin, 1e-3f);
    EXPECT_NEAR(strip.transform.ToWorld(points.back()).x, front.x + graphics.shadow->rightMargin, 1e-3f);
    for (const Vector3& point : points) {
        const Vector3 place = strip.transform.ToWorld(point);
        // The strip floats 0.05 above the track.
        EXPECT_NEAR(place.y, level.trackData.GetCachedElevation(place.x) + 0.05f, 1e-3f);
    }
}

TEST_F(PlayerGraphicsTest, TheShadowIsAsLongWhereverItLies) {
    PlayerShadow& shadow = *MakeGraphics().shadow;
    const float length = shadow.leftMargin + 1.5f + shadow.rightMargin;
    for (int i = -50; i < 50; ++i) {
        // The strip's left end falls on multiples of 0.2, from -10 to 9.8, the distance between
        // samples. There rounding can tip to either side, and neither the length nor the number of
        // points may jump.
        const float left = static_cast<float>(i) * 0.2f + shadow.leftMargin;
        for (size_t joint = 0; joint < shadow.followJoints.size(); ++joint)
            shadow.followJoints[joint]->transform.SetPosition({joint == 0 ? left : left + 1.5f, 0, 0});
        shadow.OnLateFrame();
        const auto& points = shadow.mesh->data().positions;
        EXPECT_NEAR(points.back().x - points.front().x, length, 1e-4f) << left;
        // Points come in pairs, one pair for about each 0.2 of length and two more for the ends. A
        // length of 2 would give 2 * (10 + 2) = 24 points, and the tolerance of 4 allows two pairs
        // more or less.
        EXPECT_NEAR(static_cast<float>(points.size()), 2 * (length / 0.2f + 2), 4) << left;
    }
}

#ifdef __SANITIZE_ADDRESS__
TEST_F(PlayerGraphicsTest, TakesNoMemoryWhileRiding) {
    // The hooks are plain function pointers, so the lambda cannot capture, and the count has to be
    // static.
    static int count;
    __sanitizer_install_malloc_and_free_hooks([](const volatile void*, size_t) { ++count; },
                                              [](const volatile void*) {});
    PlayerGraphics& graphics = MakeGraphics();
    Step(0, graphics);
    // Building the graphics and the first step may take memory; counting starts only after them.
    count = 0;
    for (int i = 0; i < 300; ++i) Step(i, graphics);
    EXPECT_EQ(count, 0);
}
#endif

TEST_F(PlayerGraphicsTest, SuspensionStopsAtItsLimits) {
    BikeGraphicsInGame& bikeGraphics = *MakeGraphics().bike;
    const auto& limits = bikeGraphics.hubLimits;
    EXPECT_NEAR(glm::length(limits.frontUpper - limits.frontLower), 0.31f, 1e-3f);
    // A height of 5 or -5 is far beyond the travel of the suspension, so the front must rest on
    // one of its two ends and the rear at -20 or 10 degrees.
    for (const auto& [height, angle, place] :
         {std::tuple(5.0f, -20.0f, limits.frontUpper), {-5.0f, 10.0f, limits.frontLower}}) {
        PlayerSnapshot snapshot;
        snapshot.bike.frontWheel.position = {1.4f, height};
        snapshot.bike.rearWheel.position = {0, height};
        bikeGraphics.UpdateGraphics(snapshot);
        EXPECT_LT(glm::length(bikeGraphics.frontSuspension->transform.localPosition() - place), 1e-4f);
        // Comparing through DeltaAngle makes -20 and 340 degrees the same angle.
        EXPECT_NEAR(
            DeltaAngle(angle, ToEulerAngles(bikeGraphics.rearSuspension->transform.localRotation()).z), 0,
            0.01f);
    }
}

// Targets in front are followed between 30 and 110 degrees: 31 stays, 20 becomes 30 and 120
// becomes 110. Those behind are mirrored, and the table fits -40 minus the target: -90 gives 50
// and -130 gives 90. For 180, taken as -180, that would be 140, which stops at 110.
TEST_F(PlayerGraphicsTest, TheHeadLooksAheadWithinItsLimits) {
    RiderHeadAim& aim = *MakeGraphics().rider->headAim;
    const float neck = glm::degrees(std::atan2(aim.neck->transform.up().y, aim.neck->transform.up().x));
    // The rider's forward direction as seen from the face bone. Turned by the bone's later
    // rotation, it tells where he looks.
    const Vector3 ahead = glm::inverse(aim.face->transform.rotation()) * aim.object().transform.right();
    // Where the target lies, in degrees clockwise from the neck, and where the rider looks.
    for (const auto& [target, view] : {std::pair(70.0f, 70.0f),
                                       {31.0f, 31.0f},
                                       {20.0f, 30.0f},
                                       {120.0f, 110.0f},
                                       {-90.0f, 50.0f},
                                       {-110.0f, 70.0f},
                                       {-130.0f, 90.0f},
                                       {180.0f, 110.0f}}) {
        const Vector3 eyes = aim.face->transform.position();
        const Vector3 way = AngleAxis(neck - target, {0, 0, 1}) * Vector3(2, 0, 0);
        // Turns the wanted world point into the aim's own terms: x from the start line, y above
        // the track at the target's x, not at the eyes. The eyes are read anew in each round
        // because the round before has moved the head.
        aim.lookAheadX = eyes.x + way.x - level.startLinePosition();
        aim.lookAheadY = eyes.y + way.y - level.trackData.GetCachedElevation(eyes.x + way.x);
        aim.UpdateGraphics({});
        const Vector3 seen = aim.face->transform.rotation() * ahead;
        const float heading = glm::degrees(std::atan2(seen.y, seen.x));
        EXPECT_NEAR(DeltaAngle(neck - view, heading), 0, 0.1f) << target;
    }
}

TEST_F(PlayerGraphicsTest, ItsBodiesMeetTrackStructuresAlone) {
    PlayerGraphics& graphics = MakeGraphics();
    // He rides with his helmet into a beam, below a ground that his proxies pass through.
    SceneObject& ground = SceneObject::Create("ground");
    ground.transform.SetPosition({20, 0, 0});
    // The box reaches from x = 15 to 25 and up to y = 5, so he rides right through it. It keeps
    // its default layer, and only the beam is put on Obstacle.
    ground.Add<BoxCollider>().size = {10, 10, 10};
    SceneObject& beam = SceneObject::Create("beam");
    beam.layer = Layers::Obstacle;
    beam.transform.SetPosition({40, 2.2f, 0});
    beam.Add<BoxCollider>().size = {0.2f, 1, 3};

    float x = 0;
    for (int i = 0; i < 600 && !graphics.isCollided(); ++i) {
        x = Step(50, graphics).rider.position.x + level.startLinePosition();
        // The step moves the figure; the frame is there for the application to notice what its
        // bodies touch.
        application.RunFrame();
    }
    EXPECT_TRUE(graphics.isCollided());
    // Accepts 38.6 to 40, so he is stopped before the middle of the beam, and the ground box
    // around x = 20 did not count.
    EXPECT_NEAR(x, 39.3f, 0.7f);
    EXPECT_FALSE(graphics.isFenderScraping());
    graphics.SetCollided(false);
    EXPECT_FALSE(graphics.isCollided());

    // Who plays back a recording feels nothing.
    PlayerGraphics& ghost = MakeGraphics(false);
    EXPECT_FALSE(ghost.headCollider);
    Step(50, ghost);
    ghost.OnRestart();
    EXPECT_FALSE(ghost.isCollided());
}

TEST_F(PlayerGraphicsTest, AStanceLeadsFromTheRearOverTheMiddleToTheFront) {
    RiderGraphics& figure = *MakeGraphics().rider;
    const Vector3 middle = figure.positionOffset;
    float last = -INFINITY;
    for (const float value : {-2.f, -1.f, 0.f, 3.f, 6.f}) {
        // The two halves differ in width: -1 is halfway from the middle to the rear, 3 halfway to
        // the front. Moving through them must shift the figure steadily forward, and only the
        // value 0 may give exactly the offset it started with.
        figure.SetStance(-2, 0, 6, value);
        EXPECT_GT(figure.positionOffset.x, last) << value;
        last = figure.positionOffset.x;
        EXPECT_EQ(figure.positionOffset == middle, value == 0) << "as he sits in races";
    }
}
