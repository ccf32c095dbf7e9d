/*
 * Checks small parts of the interface one at a time: which points an image or a shape feels, how
 * pages and their dots advance, how particles reach a target, and two helpers for colours and tier
 * names. The fixture puts rectangles on a canvas with their corner and position given in plain
 * numbers, so the points in the tests can be compared with them directly. The last two tests need
 * no application.
 */
#include "engine/core/Application.h"
#include "engine/ui/Canvas.h"
#include "game/foundation/ColorUtil.h"
#include "game/foundation/Tier.h"
#include "game/graphics/ParticleAttractor.h"
#include "game/menus/ButtonUsePolygonCollider.h"
#include "game/menus/ScrollDots.h"
#include "game/menus/TimedAutoScroll.h"
#include "game/menus/UICarveImage.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

class SmallControls : public testing::Test {
protected:
    SceneObject& Add(const Rect& place, SceneObject* parent = nullptr) {
        // Without a parent the part lies directly on the canvas, so its place is also its place on
        // the canvas.
        SceneObject& object = SceneObject::Create("part", parent ? parent : &canvas.object());
        Rectangle& rectangle = object.Add<Rectangle>();
        rectangle.SetCorner({0, 0});
        rectangle.SetPosition({place.x, place.y});
        rectangle.SetSize(place.size());
        return object;
    }

    Application application;
    // Has to stay below the application: members are made in the order of their declaration, and
    // the canvas needs a running application to be created in.
    Canvas& canvas = SceneObject::Create("canvas").Add<Canvas>();
};

}  // namespace

TEST_F(SmallControls, ACarvedImageLetsFingersThroughItsHole) {
    auto& image = Add({0, 0, 800, 600}).Add<UICarveImage>();
    EXPECT_TRUE(image.Contains({400, 300}));
    // The holes cover 100 to 150 and 300 to 400 across. The point at 250, 200 lies in neither, yet
    // is let through: one hole spans both targets, from 100, 100 to 400, 250, edges included.
    for (const Rect& place : {Rect{100, 100, 50, 50}, Rect{300, 200, 100, 50}})
        image.carveTargets.emplace_back(Add(place).Find<Rectangle>());
    // A target that refers to nothing must be passed over and must not widen the hole.
    image.carveTargets.emplace_back();
    const std::pair<Vector2, bool> cases[]{
        {{99, 100}, true}, {{100, 100}, false}, {{250, 200}, false}, {{400, 250}, false}, {{401, 250}, true}};
    for (const auto& [point, isHit] : cases) EXPECT_EQ(image.Contains(point), isHit) << point.x;
}

TEST_F(SmallControls, AShapeOfCornersFeelsFingersInsideAlone) {
    auto& shape = Add({0, 0, 100, 100}).Add<ButtonUsePolygonCollider>();
    // The last corner dents the square. At x = 90 the shape reaches up to 84, so 50 is inside; at
    // x = 50 it ends at 20, so 50 is outside although it lies within the rectangle.
    shape.points = {{0, 0}, {100, 0}, {100, 100}, {50, 20}};
    EXPECT_TRUE(shape.Contains({90, 50}));
    EXPECT_FALSE(shape.Contains({50, 50}));
}

TEST_F(SmallControls, PagesTurnByThemselvesAndTheirDotsFollow) {
    using Style = TimedAutoScroll::LoopStyle;
    // The page after each of five turns, starting from page 0. Bounce turns back at the ends and
    // Rewind jumps from 2 to 0. With Continuous the scroller keeps reporting 2, while the dots go
    // on with 0, 1, 2.
    const std::pair<Style, std::vector<int>> cases[]{{Style::Bounce, {1, 2, 1, 0, 1}},
                                                     {Style::Rewind, {1, 2, 0, 1, 2}},
                                                     {Style::Continuous, {1, 2, 2, 2, 2}}};
    for (const auto& [style, pages] : cases) {
        SceneObject& view = Add({0, 0, 300, 200});
        SceneObject& content = Add({0, 0, 900, 200}, &view);
        for (const float x : {0.f, 300.f, 600.f}) Add({x, 0, 300, 200}, &content);
        auto& scroller = view.Add<PageScroller>();
        scroller.content = content.Find<Rectangle>();
        auto& dots = view.Add<ScrollDots>();
        for (int i = 0; i < 3; ++i) {
            dots.scrollDots.emplace_back(Add({}).Add<ScrollDot>());
            dots.scrollDots.back()->dot = Add({});
        }
        auto& timer = view.Add<TimedAutoScroll>();
        timer.scrollSnap = scroller;
        timer.scrollDots = dots;
        timer.loopStyle = style;
        // Far longer than the test runs, about ten seconds for each style, so pages turn only
        // through the calls to Scroll below.
        timer.scrollIntervalSeconds = 1000;
        dots.scrollSnap = scroller;
        application.RunFor(0.5);
        std::vector<int> seen, filled;
        for (size_t i = 0; i < pages.size(); ++i) {
            timer.Scroll();
            // Gives the movement time to end before the page is read.
            application.RunFor(2);
            seen.push_back(scroller.currentPage());
            filled.push_back(dots.activeDotIndex);
        }
        EXPECT_EQ(seen, pages);
        EXPECT_EQ(filled, style == Style::Continuous ? std::vector({1, 2, 0, 1, 2}) : pages);
    }
}

TEST_F(SmallControls, ParticlesFlyIntoTheirTarget) {
    auto& system = SceneObject::Create("system").Add<ParticleSystem>();
    system.playsWhenShown = false;
    // Far longer than the six seconds of the test, and the particles have no speed of their own.
    // If the system is empty at the end, the attractor has taken them.
    system.life = {100, 100};
    system.speed = {0, 0};
    auto& attractor = SceneObject::Create("attractor").Add<ParticleAttractor>();
    attractor.particleSystem = system;
    attractor.target = SceneObject::Create("target");
    attractor.target->transform.SetPosition({3, 4, 0});
    int some = 0, all = 0;
    attractor.onParticleConsumed.Add([&] { ++some; });
    attractor.onAllParticlesConsumed.Add([&] { ++all; });
    system.Emit(20, {0, 0, 0});
    application.RunFor(0.05);
    EXPECT_EQ(system.particles.size(), 20u);
    application.RunFor(6);
    EXPECT_TRUE(system.particles.empty());
    // Leaves open how often this is called for the twenty particles; only the callback for the
    // last of them has to come exactly once.
    EXPECT_GT(some, 0);
    EXPECT_EQ(all, 1);
}

TEST(ColorUtil, LaysColoursOverEachOther) {
    // Fits the usual overlay formula: 2 * 0.25 * 0.5 = 0.25 in the dark half, 1 - 2 * 0.25 * 0.5 =
    // 0.75 in the bright one. A value of 0.5 thus leaves the other as it is. Alpha comes from the
    // first colour.
    const Colour mixed = ColorUtil::Overlay({0.25f, 0.75f, 0.5f, 0.3f}, {0.5f, 0.5f, 1, 1});
    EXPECT_FLOAT_EQ(mixed.r, 0.25f);
    EXPECT_FLOAT_EQ(mixed.g, 0.75f);
    EXPECT_FLOAT_EQ(mixed.b, 1);
    EXPECT_FLOAT_EQ(mixed.a, 0.3f);
}

TEST(Tier, HasANameForEveryNumber) {
    EXPECT_EQ(Tier::GetTierName(0), "Beginner");
    EXPECT_EQ(Tier::GetTierName(2), "Novice");
    EXPECT_EQ(Tier::GetTierName(9), "Factory");
}
