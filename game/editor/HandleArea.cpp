/*
 * Claims a point unless another EditorKnob on the board lies strictly nearer to it, so two knobs
 * at the same distance both claim it. The point comes relative to this rectangle's position, so
 * its length is the distance to this knob.
 */
#include "game/editor/HandleArea.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"
#include "game/editor/EditorKnob.h"
#include "game/editor/HUDEditor.h"

using namespace Engine;

ENGINE_TYPE(HandleArea)

bool HandleArea::Contains(const Vector2& point) const {
    const Vector2 finger = rectangle().position() + point;
    bool isNearest = true;
    const SceneObject& board = object().FindInParents<HUDEditor>()->board->object();
    board.ForEach<EditorKnob>([&](const EditorKnob& other) {
        const Vector2 place = other.object().Find<Rectangle>()->position();
        const bool isOther = &other.object() != &object();
        if (isOther && glm::distance(finger, place) < glm::length(point)) isNearest = false;
    });
    return isNearest;
}
