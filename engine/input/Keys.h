#pragma once

#include <string>
#include <vector>

#include <boost/describe/enum.hpp>

namespace Engine {

/// A key of the keyboard, named by what stands on it. Those of the numeric pad begin with Pad; Command is the
/// key with the system's mark.
enum class Key {
    None,
    A,
    B,
    C,
    D,
    E,
    F,
    G,
    H,
    I,
    J,
    K,
    L,
    M,
    N,
    O,
    P,
    Q,
    R,
    S,
    T,
    U,
    V,
    W,
    X,
    Y,
    Z,
    Digit0,
    Digit1,
    Digit2,
    Digit3,
    Digit4,
    Digit5,
    Digit6,
    Digit7,
    Digit8,
    Digit9,
    F1,
    F2,
    F3,
    F4,
    F5,
    F6,
    F7,
    F8,
    F9,
    F10,
    F11,
    F12,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    PageUp,
    PageDown,
    Escape,
    Enter,
    Space,
    Tab,
    Backspace,
    Delete,
    Insert,
    LeftShift,
    RightShift,
    LeftControl,
    RightControl,
    LeftAlt,
    RightAlt,
    LeftCommand,
    RightCommand,
    Plus,
    Minus,
    Equals,
    Comma,
    Period,
    Semicolon,
    Colon,
    Quote,
    Backquote,
    Slash,
    Backslash,
    LeftBracket,
    RightBracket,
    Hash,
    Less,
    Pad0,
    Pad1,
    Pad2,
    Pad3,
    Pad4,
    Pad5,
    Pad6,
    Pad7,
    Pad8,
    Pad9,
    PadPlus,
    PadMinus,
    PadMultiply,
    PadDivide,
    PadPeriod,
    PadEnter
};
// In parts, since BOOST_DESCRIBE_ENUM takes 52 names at most.
BOOST_DESCRIBE_ENUM_BEGIN(Key)
BOOST_DESCRIBE_PP_FOR_EACH(BOOST_DESCRIBE_ENUM_ENTRY, Key, None, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O,
                           P, Q, R, S, T, U, V, W, X, Y, Z)
BOOST_DESCRIBE_PP_FOR_EACH(BOOST_DESCRIBE_ENUM_ENTRY, Key, Digit0, Digit1, Digit2, Digit3, Digit4, Digit5,
                           Digit6, Digit7, Digit8, Digit9, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
                           Left, Right, Up, Down, Home, End, PageUp, PageDown, Escape, Enter, Space, Tab,
                           Backspace, Delete, Insert, LeftShift, RightShift, LeftControl, RightControl,
                           LeftAlt, RightAlt, LeftCommand, RightCommand)
BOOST_DESCRIBE_PP_FOR_EACH(BOOST_DESCRIBE_ENUM_ENTRY, Key, Plus, Minus, Equals, Comma, Period, Semicolon,
                           Colon, Quote, Backquote, Slash, Backslash, LeftBracket, RightBracket, Hash, Less,
                           Pad0, Pad1, Pad2, Pad3, Pad4, Pad5, Pad6, Pad7, Pad8, Pad9, PadPlus, PadMinus,
                           PadMultiply, PadDivide, PadPeriod, PadEnter)
BOOST_DESCRIBE_ENUM_END(Key)

/// One step of typing: a key, or the text that the keyboard makes of one or several.
struct Keystroke {
    Key key = Key::None;
    std::string text;  ///< empty for a key
};

/// The keyboard as it stands in this frame.
namespace Keys {

bool isHeld(Key key);
/// Whether the key went down in this frame, also when it came up again at once.
bool wentDown(Key key);
/// Whether the key is held, or was before a slow frame began: for those that change what others do.
inline bool isUsed(Key key) {
    return isHeld(key) || wentDown(key);
}
/// What was typed in this frame, in order, with the repeats of keys that are held: what an input field needs.
const std::vector<Keystroke>& typed();

// What the player does, from the window or in his place. It counts from the next frame's input on.

/// Pressing a key that is held repeats it.
void Press(Key key);
void Release(Key key);
void Type(std::string text);

}  // namespace Keys
}  // namespace Engine
