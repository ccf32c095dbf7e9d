/*
 * Moves an object with the finger and keeps it within its parent's rectangle.
 */
#include "game/options/BugMover.h"

#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"

#include <glm/common.hpp>

using namespace Engine;

ENGINE_TYPE(BugMover)

void BugMover::OnBeginDrag(const PointerEvent& event) {
    const Vector2 finger = event.PlaceIn(*object().parent()->Find<Rectangle>()) - event.movement;
    grip = finger - object().Find<Rectangle>()->position();
}

void BugMover::OnDrag(const PointerEvent& event) {
    Rectangle& own = *object().Find<Rectangle>();
    Rectangle& screen = *object().parent()->Find<Rectangle>();
    // With a parent 1000 wide and an object 200 wide, room is 400 to either side of the middle.
    const Vector2 room = (screen.size() - own.size()) * 0.5f;
    own.SetPosition(glm::clamp(event.PlaceIn(screen) - grip, -room, room));
}
