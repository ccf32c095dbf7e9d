#pragma once

#include "engine/core/Promise.h"

#include <string>
#include <vector>

/// Reads templates of screens before the player opens them, one in each frame, and the pictures that they
/// name on other threads: then no frame waits for a file. Resolves when all are there. A fast run has no need
/// of it.
Engine::Promise<> ReadScreensAhead(Engine::Component& listener, std::vector<std::string> templates);
