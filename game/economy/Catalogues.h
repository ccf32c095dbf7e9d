#pragma once

#include "engine/core/Promise.h"

/// All that is read from the design tables.
namespace Catalogues {

/// Loads everything at once. What is wrong in a table rejects the promise, with file, line and cell.
Engine::Promise<> Load(Engine::Component& listener);

}  // namespace Catalogues
