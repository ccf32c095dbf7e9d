/*
 * Turns SDL events into calls of Keys, Touches, DroppedFiles and Controllers, and remembers which
 * kind of device was used last. Handle picks the target by the event's type, while the helpers
 * above it translate keys, places, fingers and axes into the engine's own terms. Keys, Touches and
 * Controllers report back through NoteUse, so input that is fed to them directly counts as use
 * too. Controller events need Connect first, and each controller has to be opened when it is added
 * before its buttons and axes report.
 */
#include "engine/input/Devices.h"

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/input/Controllers.h"
#include "engine/input/DroppedFiles.h"
#include "engine/input/Keys.h"
#include "engine/input/Touches.h"

#include <algorithm>
#include <map>
#include <optional>
#include <string>

#include <SDL.h>

namespace Engine {
namespace {

// Counts on from an enumerator, which works only while both enums list these entries in the same
// order without gaps. Reordering Key or ControllerPart would silently map input to the wrong
// entry.
template <class Enum>
Enum Shifted(Enum first, int steps) {
    return static_cast<Enum>(static_cast<int>(first) + steps);
}

/// The key with that mark on the player's own keyboard, so that undo is where he expects it.
Key ToKey(const SDL_Keysym& pressed) {
    static const std::map<SDL_Keycode, Key> others{
        {SDLK_LEFT, Key::Left},
        {SDLK_RIGHT, Key::Right},
        {SDLK_UP, Key::Up},
        {SDLK_DOWN, Key::Down},
        {SDLK_HOME, Key::Home},
        {SDLK_END, Key::End},
        {SDLK_PAGEUP, Key::PageUp},
        {SDLK_PAGEDOWN, Key::PageDown},
        {SDLK_ESCAPE, Key::Escape},
        {SDLK_AC_BACK, Key::Escape},
        {SDLK_RETURN, Key::Enter},
        {SDLK_SPACE, Key::Space},
        {SDLK_TAB, Key::Tab},
        {SDLK_BACKSPACE, Key::Backspace},
        {SDLK_DELETE, Key::Delete},
        {SDLK_INSERT, Key::Insert},
        {SDLK_LSHIFT, Key::LeftShift},
        {SDLK_RSHIFT, Key::RightShift},
        {SDLK_LCTRL, Key::LeftControl},
        {SDLK_RCTRL, Key::RightControl},
        {SDLK_LALT, Key::LeftAlt},
        {SDLK_RALT, Key::RightAlt},
        {SDLK_LGUI, Key::LeftCommand},
        {SDLK_RGUI, Key::RightCommand},
        {SDLK_PLUS, Key::Plus},
        {SDLK_MINUS, Key::Minus},
        {SDLK_EQUALS, Key::Equals},
        {SDLK_COMMA, Key::Comma},
        {SDLK_PERIOD, Key::Period},
        {SDLK_SEMICOLON, Key::Semicolon},
        {SDLK_COLON, Key::Colon},
        {SDLK_QUOTE, Key::Quote},
        {SDLK_BACKQUOTE, Key::Backquote},
        {SDLK_SLASH, Key::Slash},
        {SDLK_BACKSLASH, Key::Backslash},
        {SDLK_LEFTBRACKET, Key::LeftBracket},
        {SDLK_RIGHTBRACKET, Key::RightBracket},
        {SDLK_HASH, Key::Hash},
        {SDLK_LESS, Key::Less},
        {SDLK_KP_0, Key::Pad0},
        {SDLK_KP_PLUS, Key::PadPlus},
        {SDLK_KP_MINUS, Key::PadMinus},
        {SDLK_KP_MULTIPLY, Key::PadMultiply},
        {SDLK_KP_DIVIDE, Key::PadDivide},
        {SDLK_KP_PERIOD, Key::PadPeriod},
        {SDLK_KP_ENTER, Key::PadEnter},
    };
    // The mark is tried before the place: on a French keyboard the key in the place of the
    // American A bears a Q and becomes Key::Q.
    const SDL_Keycode mark = pressed.sym;
    const SDL_Scancode place = pressed.scancode;
    const auto within = [](int value, int first, int last) { return value >= first && value <= last; };
    if (within(mark, SDLK_a, SDLK_z)) return Shifted(Key::A, mark - SDLK_a);
    // SDL's key codes follow ASCII here, so 0 comes first; on the numeric pad 0 comes after 9,
    // which is why Pad0 is in the map instead.
    if (within(mark, SDLK_0, SDLK_9)) return Shifted(Key::Digit0, mark - SDLK_0);
    if (within(mark, SDLK_F1, SDLK_F12)) return Shifted(Key::F1, mark - SDLK_F1);
    if (within(mark, SDLK_KP_1, SDLK_KP_9)) return Shifted(Key::Pad1, mark - SDLK_KP_1);
    if (const auto found = others.find(mark); found != others.end()) return found->second;
    // Greek or Cyrillic letters, and French digits, count as the American keys in their places.
    if (within(place, SDL_SCANCODE_A, SDL_SCANCODE_Z)) return Shifted(Key::A, place - SDL_SCANCODE_A);
    // The places run from 1 to 9 and then 0, while Key starts at Digit0, so 0 is handled by
    // itself.
    if (within(place, SDL_SCANCODE_1, SDL_SCANCODE_9)) return Shifted(Key::Digit1, place - SDL_SCANCODE_1);
    return place == SDL_SCANCODE_0 ? Key::Digit0 : Key::None;
}

/// Turns a place in a window, given as shares of its size from the upper left corner, into pixels from the
/// lower left one.
Vector2 ToPixels(Uint32 window, float x, float y) {
    int width = 0, height = 0;
    // Shares make the result independent of the window's units. In a drawable of 800 by 600
    // pixels, (0.25, 0.25) becomes (200, 450).
    SDL_GL_GetDrawableSize(SDL_GetWindowFromID(window), &width, &height);
    return {x * static_cast<float>(width), (1 - y) * static_cast<float>(height)};
}

/// The same for the mouse, whose units can be larger than pixels.
Vector2 ToPixels(Uint32 window, int x, int y) {
    // Starting at 1 avoids a division by zero if SDL finds no such window and writes nothing.
    int width = 1, height = 1;
    SDL_GetWindowSize(SDL_GetWindowFromID(window), &width, &height);
    return ToPixels(window, static_cast<float>(x) / static_cast<float>(width),
                    static_cast<float>(y) / static_cast<float>(height));
}

// Shifted by one because finger 0 stands for the mouse in Touches.
int FingerOf(const SDL_TouchFingerEvent& touch) {
    return static_cast<int>(touch.fingerId) + 1;
}

void MoveAxis(const SDL_ControllerAxisEvent& axis) {
    constexpr float looseness = 0.2f;  // worn sticks never quite rest in the middle
    const float value = static_cast<float>(axis.value) / SDL_JOYSTICK_AXIS_MAX;
    // The rest of the way is stretched to the full range: 0.2 and less give 0, 0.6 gives about
    // 0.5, which is heldFrom, and 1 gives 1. The clamp also turns the opposite direction into 0.
    const auto share = [](float way) { return std::clamp((way - looseness) / (1 - looseness), 0.0f, 1.0f); };
    if (axis.axis >= SDL_CONTROLLER_AXIS_TRIGGERLEFT) {
        const int trigger = axis.axis - SDL_CONTROLLER_AXIS_TRIGGERLEFT;
        Controllers::Move(Shifted(ControllerPart::LeftTrigger, trigger), share(value), axis.which);
    } else {
        // A stick's axis feeds two neighbouring parts, the negative direction first. Axis 1, the
        // left stick's vertical one, leads two steps on from LeftStickLeft to LeftStickUp, as SDL
        // counts downwards as positive.
        const ControllerPart back = Shifted(ControllerPart::LeftStickLeft, 2 * axis.axis);
        // Both directions are sent each time, so that a stick thrown from left to right lets go of
        // the left.
        Controllers::Move(back, share(-value), axis.which);
        Controllers::Move(Shifted(back, 1), share(value), axis.which);
    }
}

// Empty until something is used, and again after ForgetUse.
PerRun<std::optional<Device>> lastUsed;

}  // namespace

void Devices::Connect() {
    if (SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0)
        Log::Warning(std::string("Game controllers cannot be used: ") + SDL_GetError());
}

void Devices::Handle(const SDL_Event& event) {
    // Fingers give mouse events as well, which count once.
    const auto isMouse = [](const auto& pointer) { return pointer.which != SDL_TOUCH_MOUSEID; };
    switch (event.type) {
        case SDL_KEYDOWN:
            // SDL repeats this event while a key is held, which is where the repeats in
            // Keys::typed() come from.
            Keys::Press(ToKey(event.key.keysym));
            break;
        case SDL_KEYUP:
            Keys::Release(ToKey(event.key.keysym));
            break;
        case SDL_TEXTINPUT:
            Keys::Type(event.text.text);
            break;
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.button == SDL_BUTTON_LEFT && isMouse(event.button))
                Touches::Begin(ToPixels(event.button.windowID, event.button.x, event.button.y));
            break;
        case SDL_MOUSEMOTION:
            // Passed on without a button held too, since Touches keeps the mouse's place.
            if (isMouse(event.motion))
                Touches::Move(ToPixels(event.motion.windowID, event.motion.x, event.motion.y));
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT && isMouse(event.button)) Touches::End();
            break;
        case SDL_MOUSEWHEEL:
            Touches::TurnWheel(event.wheel.preciseY);
            break;
        case SDL_FINGERDOWN:
            Touches::Begin(ToPixels(event.tfinger.windowID, event.tfinger.x, event.tfinger.y),
                           FingerOf(event.tfinger));
            break;
        case SDL_FINGERMOTION:
            Touches::Move(ToPixels(event.tfinger.windowID, event.tfinger.x, event.tfinger.y),
                          FingerOf(event.tfinger));
            break;
        case SDL_FINGERUP:
            Touches::End(FingerOf(event.tfinger));
            break;
        case SDL_DROPFILE:
            // Drop takes a string of its own, so SDL's buffer can be freed right after.
            DroppedFiles::Drop(event.drop.file);
            SDL_free(event.drop.file);
            break;
        case SDL_CONTROLLERDEVICEADDED:
            // Here which is a device index, but in the other controller events it is the instance
            // id, the number that Controllers is given.
            SDL_GameControllerOpen(event.cdevice.which);
            break;
        case SDL_CONTROLLERDEVICEREMOVED:
            SDL_GameControllerClose(SDL_GameControllerFromInstanceID(event.cdevice.which));
            Controllers::Remove(event.cdevice.which);
            break;
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP:
            // Later SDL buttons, such as paddles, have no part here; the next one would land on
            // LeftStickLeft.
            if (event.cbutton.button <= SDL_CONTROLLER_BUTTON_DPAD_RIGHT)
                Controllers::Move(Shifted(ControllerPart::SouthButton, event.cbutton.button),
                                  event.cbutton.state, event.cbutton.which);
            break;
        case SDL_CONTROLLERAXISMOTION:
            MoveAxis(event.caxis);
            break;
    }
}

bool Devices::hasTouchScreen() {
    return SDL_GetNumTouchDevices() > 0;
}

Device Devices::inUse() {
    return lastUsed->value_or(hasTouchScreen() ? Device::TouchScreen : Device::Keyboard);
}

void Devices::NoteUse(Device device) {
    *lastUsed = device;
}

void Devices::ForgetUse() {
    lastUsed->reset();
}

void Devices::BeginTyping(const Rect& place) {
    if (SDL_Window* window = SDL_GetKeyboardFocus()) {
        int width = 1, height = 1, pixelWidth = 1, pixelHeight = 1;
        SDL_GetWindowSize(window, &width, &height);
        SDL_GL_GetDrawableSize(window, &pixelWidth, &pixelHeight);
        // Turns pixels into window units: with a window 600 units and 1200 pixels high, unit is
        // 0.5, and a top at 240 pixels gives 600 - 120 = 480 from the upper edge, where SDL counts
        // from.
        const float unit = static_cast<float>(height) / static_cast<float>(pixelHeight);
        const SDL_Rect line{static_cast<int>(place.x * unit), height - static_cast<int>(place.top() * unit),
                            static_cast<int>(place.width * unit), static_cast<int>(place.height * unit)};
        SDL_SetTextInputRect(&line);
    }
    SDL_StartTextInput();
}

// Without such a keyboard whatever is typed may be heard at any time.
void Devices::EndTyping() {
    if (SDL_HasScreenKeyboardSupport()) SDL_StopTextInput();
}

}  // namespace Engine
