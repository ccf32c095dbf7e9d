#pragma once

#include "engine/input/Binding.h"

#include <string>
#include <vector>

namespace Engine {

class ActionSet;

/// Something that the player can do by any of several keys and controller parts. It is a member of its
/// ActionSet.
class Action {
public:
    Action(ActionSet& set, std::string actionName, std::vector<Binding> defaultBindings);
    Action(const Action&) = delete;

    const std::string name;         ///< also in the saved bindings
    std::vector<Binding> bindings;  ///< oldest first

    /// How far it is pressed, from 0 to 1.
    float value() const;
    /// Also true when it was pressed and let go within this frame.
    bool isPressed() const;
    /// For fixed steps: whether this is the first one since the action was pressed. What is pressed while the
    /// game stands still does not count.
    bool isNewInStep() const;

private:
    friend class ActionSet;

    double pressTime = -1;  ///< on the clock of the steps
};

/// Two actions that pull in opposite directions.
struct AxisAction {
    const Action& negative;
    const Action& positive;

    float value() const { return positive.value() - negative.value(); }  ///< from -1 to 1
};

}  // namespace Engine
