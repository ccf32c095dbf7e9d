#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"

#include <string>
#include <vector>

/// A row with the keys that the player has for an action of a race, those that he bound last; with a
/// controller in his hands its buttons.
class BoundKeys : public Engine::Component {
public:
    std::string action;  ///< its name in PlayerInput

    void OnFrame() override;

    ENGINE_DESCRIBE(BoundKeys, (Engine::Component), action)

private:
    std::vector<std::string> shown;
};
