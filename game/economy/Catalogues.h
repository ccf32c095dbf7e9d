#pragma once

#include "engine/core/Promise.h"

/// All that is read from the design tables.
namespace Catalogues {

/// Loads everything, once for the run: who asks later gets the same promise. What is wrong in a table rejects
/// it, with file, line and cell, and the next call tries again.
Engine::Promise<> Load(Engine::Component& listener);

}  // namespace Catalogues
