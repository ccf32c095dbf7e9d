#pragma once

#include "engine/core/Promise.h"

namespace Onboarding {
class Lessons;
}

/// The first steps of a new player: two races, his first part, the daily goals, the third track; later the
/// first boss and the way to the second zone. What has been shown stands in the player's record.
namespace Onboarding::Career {

void Begin(Lessons& lessons);

/// Begins the first of the two races that he has not won. Resolves to false when there is none.
Engine::Promise<bool> PlayFirstUnplayedTutorialTrack();

/// Gives back what it has kept from a player who has now skipped all tutorials.
void OnSkip();

}  // namespace Onboarding::Career
