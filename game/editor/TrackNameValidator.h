#pragma once

#include "engine/core/Promise.h"

#include <string>

namespace TrackNameValidator {

/// Resolved when the name may be used: no published track has it, or the player wants it all the same. When
/// the server does not answer, the player is told.
Engine::Promise<> WarnIfDuplicateName(Engine::Component& listener, std::string trackName);

}  // namespace TrackNameValidator
