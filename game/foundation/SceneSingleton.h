#pragma once

#include "engine/data/Describe.h"
#include "engine/data/Service.h"

namespace Utils {

/// A service of the game, such as the level catalogue: an Engine::Service that one asks for by its class.
template <class T>
class SceneSingleton : public Engine::Component {
public:
    static T& instance() { return Engine::Service<T>(); }
    /// Whether somebody has asked for it already. While the program ends ask this, or new objects appear.
    static bool hasInstance() { return Engine::FindService<T>(); }

    ENGINE_DESCRIBE(SceneSingleton, (Engine::Component))
};

}  // namespace Utils
