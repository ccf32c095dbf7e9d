#pragma once

#include <boost/describe/enum.hpp>

namespace Engine {

/// A key of the keyboard, named by what stands on it on an American one.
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
    Left,
    Right,
    Up,
    Down,
    Escape,
    Enter,
    Space,
    Tab,
    Backspace,
    Delete,
    Shift,
    Control,
    Alt
};
BOOST_DESCRIBE_ENUM(Key, None, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
                    Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Left,
                    Right, Up, Down, Escape, Enter, Space, Tab, Backspace, Delete, Shift, Control, Alt)

/// The keyboard as it stands in this frame.
namespace Keys {

bool isHeld(Key key);
/// Whether the key went down in this frame, also when it came up again at once.
bool wentDown(Key key);

// What the player does, from the window or in his place. It counts from the next frame's input on.
void Press(Key key);
void Release(Key key);

}  // namespace Keys
}  // namespace Engine
