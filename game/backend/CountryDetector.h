#pragma once

#include "engine/core/Promise.h"

#include <string>

namespace CountryDetector {

/// The country where the player seems to be, as two capital letters; empty when nobody knows. Never rejected.
Engine::Promise<std::string> FindCountryCode(Engine::Component& listener);

}  // namespace CountryDetector
