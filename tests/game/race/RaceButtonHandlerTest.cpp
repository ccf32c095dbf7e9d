/*
 * Puts fingers on places of the button layout and checks which controls the handler reports. The
 * fixture builds the buttons under a scaled area, hands them to the handler and then initialises
 * it with the layout. Touch does one step: it lifts the old fingers, sets new ones, runs a frame
 * and lets the handler fill the input.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/input/Touches.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Plate.h"
#include "game/backend/ControlLayout.h"
#include "game/race/GameInput.h"
#include "game/race/RaceButtonHandler.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

/// The buttons of a race on a screen of 1280 x 720 pixels.
struct RaceButtonHandlerTest : testing::Test {
    Application application;
    Canvas& canvas = SceneObject::Create("Canvas").Add<Canvas>();
    SceneObject& area = SceneObject::Create("Buttons", &canvas.object());
    RaceButtonHandler& handler = area.Add<RaceButtonHandler>();
    const ControlLayout layout;
    GameInput input;

    RaceButtonHandlerTest() {
        auto& rectangle = area.Add<Rectangle>();
        // The origin is the middle of the lower edge, so places on the left half of the layout
        // have a negative x.
        rectangle.SetCorner({0.5f, 0});
        rectangle.SetSize({1920, 1080});
        // The layout is 1080 high and the screen 720, a scale of 2/3, by which 1920 x 1080 fills
        // 1280 x 720 exactly.
        area.transform.SetLocalScale(Vector3(720.0f / 1080));
        for (Ref<RaceButton>* button : {&handler.throttle, &handler.brake, &handler.leanLeft,
                                        &handler.leanRight, &handler.goButton, &handler.antiThrottle})
            *button = AddRectangle().object().Add<RaceButton>();
        handler.restart = AddRectangle();
        handler.Init(layout, false);
        application.RunFrame();
    }

    Rectangle& AddRectangle() {
        SceneObject& object = SceneObject::Create("Button", &area);
        object.Add<Plate>();
        return object.Add<Rectangle>();
    }

    /// One step with fingers on these places of the layout, and no others.
    const PhysicsInput& Touch(const std::vector<Vector2>& places) {
        for (const Engine::Touch& touch : Touches::all()) Touches::End(touch.finger);
        // Turns a place of the layout into pixels: (-700, 60) becomes about (173, 40). Each finger
        // gets a number not used before, so the same place in two calls counts as lifting and
        // touching again.
        for (const Vector2& place : places)
            Touches::Begin(Vector2(640, 0) + place * (720.0f / 1080), ++lastFinger);
        application.RunFrame();
        // What the former step pressed must not linger in the result of this one.
        input.ClearRaceButtons();
        handler.UpdateInput(input);
        return input.controls();
    }
    int lastFinger = 0;
};

}  // namespace

TEST_F(RaceButtonHandlerTest, EachFingerPressesTheNearestButton) {
    EXPECT_TRUE(Touch({layout.throttleButtonPosition}).throttle);
    EXPECT_EQ(handler.throttle->object().Find<Plate>()->colour, handler.throttle->colourPressed);
    // The result refers to the controls of input, which the next Touch fills anew, so each one is
    // checked before the next call.
    const PhysicsInput& both = Touch({{-700, 60}, {-900, 420}});
    EXPECT_TRUE(both.throttle && both.brake);
    // A place between the two former ones presses one button, not both.
    const PhysicsInput& between = Touch({{-830, 280}});
    EXPECT_TRUE(between.brake && !between.throttle);
    // Still on the screen, but far from the buttons: being the nearest is not enough, the finger
    // must also be within reach.
    const PhysicsInput& none = Touch({{0, 1000}});
    EXPECT_FALSE(none.throttle || none.brake || none.leanLeft || none.leanRight);
    EXPECT_EQ(handler.throttle->object().Find<Plate>()->colour, handler.throttle->colourNormal);
}

TEST_F(RaceButtonHandlerTest, AFingerOnRestartPressesNothingElse) {
    // The border of the restart button lies between 40 and 60 units below its position. At 60 the
    // finger still counts for leaning right, at 40 restart keeps it for itself.
    EXPECT_TRUE(Touch({layout.restartButtonPosition + Vector2(0, -60)}).leanRight);
    EXPECT_FALSE(Touch({layout.restartButtonPosition + Vector2(0, -40)}).leanRight);
}

TEST_F(RaceButtonHandlerTest, HiddenLeanButtonsCannotBePressed) {
    handler.SetLeanEnabled(false);
    const PhysicsInput& controls = Touch({layout.leanLeftButtonPosition, layout.leanRightButtonPosition});
    EXPECT_FALSE(controls.leanLeft || controls.leanRight);
}

TEST_F(RaceButtonHandlerTest, TheBikeDrivesByItselfWhenTheFingerLeavesGo) {
    // Initialises the handler a second time, now with the go button in use.
    handler.Init(layout, true);
    for (int i = 0; i < 3; ++i) EXPECT_FALSE(Touch({layout.throttleButtonPosition}).go);
    // Lifting the finger gives go for a single step; holding it gave none, and the next empty step
    // gives none again.
    EXPECT_TRUE(Touch({}).go);
    EXPECT_FALSE(Touch({}).go);
    EXPECT_TRUE(Touch({layout.throttleButtonPosition}).throttle) << "holds the bike back";
    // Begins the cycle anew: the same place stops acting as throttle and gives go once more when
    // it is let go.
    handler.OnRestart();
    EXPECT_FALSE(Touch({layout.throttleButtonPosition}).throttle);
    EXPECT_TRUE(Touch({}).go);
}
