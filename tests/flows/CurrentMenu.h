#pragma once

#include "game/menus/Menu.h"

/// The menu that was asked for last, if it is one of this kind.
template <class T>
T* CurrentMenu() {
    return dynamic_cast<T*>(Menu<>::current());
}
