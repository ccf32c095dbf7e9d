#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/ui/Pointer.h"

/// Lets a finger drag its object over all of its parent's rectangle, in whose middle it is anchored. A button
/// on it is not pressed by that.
class BugMover : public Engine::Component, public Engine::DragTarget {
public:
    void OnBeginDrag(const Engine::PointerEvent& event) override;
    void OnDrag(const Engine::PointerEvent& event) override;

    ENGINE_DESCRIBE(BugMover, (Engine::Component))

private:
    Engine::Vector2 grip{0};  ///< from its place to the finger
};
