/*
 * Draws a red line beside a letter on one canvas and checks that its red reaches the screen in
 * full. The pixel read lies halfway between the points at 100 and 200, counted from the middle of
 * the screen.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Text.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(BrushTest, LinesKeepTheirColourBesideLetters) {
    Application application;
    SceneObject& canvas = SceneObject::Create("Canvas").Add<Canvas>().object();
    SceneObject& letters = SceneObject::Create("Letters", &canvas);
    letters.Add<Rectangle>();
    letters.Add<Text>().text = "A";
    SceneObject& object = SceneObject::Create("Line", &canvas);
    object.Add<Rectangle>();
    Polyline& line = object.Add<Polyline>();
    line.colour = {1, 0, 0, 1};
    line.width = 10;
    line.points = {{100, 0}, {200, 0}};
    application.RunFrame();
    EXPECT_EQ(Screen::Capture().At(640 + 150, 360)[0], 255);
}
