/*
 * Hands SDL events to Devices and checks what arrives in Keys, Touches and Controllers. Most
 * events are made by hand, while the controller is a virtual one whose events come through SDL's
 * own queue. What was handled is visible after the next frame, so the tests run one before reading
 * it.
 */
#include "engine/core/Application.h"
#include "engine/draw/Window.h"
#include "engine/input/Controllers.h"
#include "engine/input/Devices.h"
#include "engine/input/Keys.h"
#include "engine/input/Touches.h"

#include <SDL.h>
#include <gtest/gtest.h>

using namespace Engine;

namespace {

// Pumping first makes SDL turn the state of its devices into events; the frame afterwards makes
// the handled ones visible.
void HandleAll() {
    SDL_PumpEvents();
    for (SDL_Event event; SDL_PollEvent(&event);) Devices::Handle(event);
    Application::Current().RunFrame();
}

}  // namespace

TEST(DevicesTest, NamesKeysByThePlayersOwnKeyboard) {
    Application application;
    // The place is where the key sits, the mark is what the player's layout prints on it. A mark
    // that is a known key wins, so the place of Y gives Z. The Russian and French marks are none,
    // so there the place decides: W and Digit2.
    const auto press = [](SDL_Scancode place, SDL_Keycode mark) {
        SDL_Event event{.type = SDL_KEYDOWN};
        event.key.keysym = {.scancode = place, .sym = mark};
        Devices::Handle(event);
    };
    press(SDL_SCANCODE_Y, SDLK_z);         // German
    press(SDL_SCANCODE_MINUS, SDLK_PLUS);  // Swedish
    press(SDL_SCANCODE_W, 0x446);          // Russian
    press(SDL_SCANCODE_2, 0xE9);           // French
    press(SDL_SCANCODE_KP_7, SDLK_KP_7);
    press(SDL_SCANCODE_RCTRL, SDLK_RCTRL);
    application.RunFrame();
    for (const Key key : {Key::Z, Key::Plus, Key::W, Key::Digit2, Key::Pad7, Key::RightControl})
        EXPECT_TRUE(Keys::isHeld(key)) << static_cast<int>(key);
}

TEST(DevicesTest, AKeyThatTheGameDoesNotKnowIsNoKeyboard) {
    Application application;
    // The touch makes the touch screen the device in use, which the volume key must not change.
    Touches::Begin({100, 100}, 1);
    SDL_Event event{.type = SDL_KEYDOWN};
    event.key.keysym = {.scancode = SDL_SCANCODE_VOLUMEUP, .sym = SDLK_VOLUMEUP};
    Devices::Handle(event);
    EXPECT_EQ(Devices::inUse(), Device::TouchScreen);
}

TEST(DevicesTest, FollowsTheMouseInPixelsFromBelow) {
    Application application;
    // Needed before the event is filled in, as its window is looked up from the current GL
    // context.
    Window::Connect();
    SDL_Event event{.type = SDL_MOUSEMOTION};
    event.motion.windowID = SDL_GetWindowID(SDL_GL_GetCurrentWindow());
    event.motion.x = 100;
    event.motion.y = 20;
    Devices::Handle(event);
    event = {.type = SDL_MOUSEWHEEL};
    event.wheel.preciseY = -1.5f;
    Devices::Handle(event);
    application.RunFrame();
    // SDL counts y from the top: 20 from there is 700 from below in a window 720 high.
    EXPECT_EQ(Touches::mouse(), Vector2(100, 700));
    EXPECT_EQ(Touches::wheel(), -1.5f);
    application.RunFrame();
    EXPECT_EQ(Touches::wheel(), 0);
}

TEST(DevicesTest, TakesControllersThatComeAndGo) {
    Application application;
    // SDL drops controller input while no window of the program has the focus, unless this is set.
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
    Devices::Connect();
    const int index = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                                SDL_CONTROLLER_BUTTON_MAX, 0);
    ASSERT_GE(index, 0) << SDL_GetError();
    // Lets Devices take up the new controller before any of its parts move.
    HandleAll();
    SDL_Joystick* joystick = SDL_JoystickOpen(index);
    SDL_JoystickSetVirtualButton(joystick, SDL_CONTROLLER_BUTTON_X, 1);
    SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_LEFTX, -32768);
    // About 0.09 of the full 32767, which counts as rest.
    SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_RIGHTY, 3000);
    HandleAll();
    EXPECT_EQ(Controllers::value(ControllerPart::WestButton), 1);
    EXPECT_EQ(Controllers::value(ControllerPart::LeftStickLeft), 1);
    EXPECT_EQ(Controllers::value(ControllerPart::LeftStickRight), 0);
    EXPECT_EQ(Controllers::value(ControllerPart::RightStickDown), 0) << "too little to be meant";
    SDL_JoystickClose(joystick);
    SDL_JoystickDetachVirtual(index);
    HandleAll();
    // The button was never let go; losing the controller must release it.
    EXPECT_EQ(Controllers::value(ControllerPart::WestButton), 0);
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}
