#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"

namespace Engine {

/// Lets the parts of a screen, which are its object's children, slide into their places one after the other.
/// Those that fill the screen stay where they are.
class SlideIn : public Component {
public:
    /// Seconds since the first one began; an Animator moves it.
    float time() const { return passed; }
    void SetTime(float time);

    ENGINE_DESCRIBE(SlideIn, (Component), time, SetTime)

private:
    float passed = 0;
};

}  // namespace Engine
