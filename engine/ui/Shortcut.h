#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"
#include "engine/input/Binding.h"

#include <vector>

namespace Engine {

/// Beside a button: keys and parts of a controller that press it, wherever the ring of the Chooser is, as
/// long as a finger could. As with one, it is used when they are let go: they may be the throttle of a race
/// that it begins. What is pressed just when it comes was for something else.
class Shortcut : public Component {
public:
    std::vector<Key> keys;
    std::vector<ControllerPart> parts;

    virtual std::vector<Binding> bindings() const;

    void OnShow() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(Shortcut, (Component), keys, parts)

private:
    double shownTime = 0;  ///< on Clock::unscaledTime
    bool isPressed = false;
};

}  // namespace Engine
