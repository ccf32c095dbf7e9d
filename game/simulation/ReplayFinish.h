#pragma once

#include "game/simulation/Replay.h"

/// Whether a run crosses the finish in its frames, at the time that its header tells. Nobody has to race
/// against one that does not.
bool IsFinishTrue(const Replay& run);
