#pragma once

#include "engine/draw/Screen.h"

/// When the screen may go dark because nobody touches it.
enum class ScreenTimeout { Never, NotInGame, SystemSetting };

namespace ScreenTimeoutUtil {

/// A race keeps the screen awake (Never) while it runs, and leaves it to the device (NotInGame) when it ends.
inline void SetScreenTimeout(ScreenTimeout timeout) {
    Engine::Screen::SetCanSleep(timeout != ScreenTimeout::Never);
}

}  // namespace ScreenTimeoutUtil
