/*
 * Passes a press on to onClick only while the overlay takes input. The overlay is looked up among
 * the parents at each call, not stored.
 */
#include "game/editor/EditorKnob.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"
#include "game/editor/HUDEditor.h"

using namespace Engine;

ENGINE_TYPE(EditorKnob)

HUDEditor& EditorKnob::overlay() const {
    return *object().FindInParents<HUDEditor>();
}

void EditorKnob::PlaceAt(const Vector2& place) {
    object().Find<Rectangle>()->SetPosition(place);
}

void EditorKnob::OnClick(const PointerEvent&) {
    if (overlay().inputEnabled()) onClick();
}
