#pragma once

#include "engine/core/Application.h"

/// What developers wish of the opponents that the server makes up. The wishes are kept, and this build grants
/// none of them.
namespace VersusBots {

/// A first match against a player, in place of one against a bot.
inline bool noOnboardingBots() {
    return false;
}
inline void SetNoOnboardingBots(bool isWanted) {
    Engine::Application::Current().preferences.SetInt("noOnboardingBots", isWanted);
}
/// Always the same bot.
inline int64_t forcedBotId() {
    return 0;
}
inline void SetForcedBotId(int64_t id) {
    Engine::Application::Current().preferences.SetText("forcedBotId", std::to_string(id));
}
inline bool hasForcedBotId() {
    return false;
}

}  // namespace VersusBots
