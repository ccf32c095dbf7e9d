/*
 * Sets rectangles into one another and checks in world coordinates how anchors, offsets, pivot and
 * shift place them, each figure building on those before it.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/ui/Rectangle.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Rectangle, StretchesBetweenAnchorsAndKeepsItsPlaceWhenItGrows) {
    Application application;
    SceneObject& canvas = SceneObject::Create("canvas");
    Rectangle& screen = canvas.Add<Rectangle>();
    screen.SetSize({1280, 720});

    Rectangle& bar = SceneObject::Create("bar", &canvas).Add<Rectangle>();
    bar.anchorMin = {0, 1};
    bar.anchorMax = {1, 1};
    bar.offsetMin = {40, -100};
    bar.offsetMax = {-40, -20};
    // The screen's centre is the origin, so its top is at 360 and its left at -640: the bar
    // reaches from -640 + 40 to 640 - 40 and from 360 - 100 to 360 - 20.
    EXPECT_EQ(bar.size(), Vector2(1200, 80));
    const auto corners = bar.worldCorners();
    EXPECT_EQ(corners[0], Vector3(-600, 260, 0));
    EXPECT_EQ(corners[2], Vector3(600, 340, 0));

    Rectangle& button = SceneObject::Create("button", &bar.object()).Add<Rectangle>();
    button.pivot = {1, 0.5f};
    button.SetAnchor({1, 0.5f});
    button.SetPosition({-10, 0});
    button.SetSize({200, 60});
    EXPECT_EQ(button.worldCorners()[0], Vector3(390, 270, 0));
    button.SetWidth(300);
    EXPECT_EQ(button.worldCorners()[3], Vector3(590, 270, 0));  // the right edge stays: there is the pivot
    screen.SetWidth(1600);
    // Half of 1600 is 800, less 40 for the bar's offset and 10 for the button's position.
    EXPECT_EQ(button.worldCorners()[3], Vector3(750, 270, 0));
    EXPECT_TRUE(button.Contains({750 - 1, 270, 0}));
    EXPECT_FALSE(button.Contains({750 + 1, 270, 0}));

    bar.shift = {-40, 0};
    EXPECT_EQ(button.worldCorners()[3], Vector3(710, 270, 0));
}
