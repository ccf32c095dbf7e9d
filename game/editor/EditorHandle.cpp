/*
 * Lets a finger move the knob without the knob jumping to it. A drag starts only if the overlay
 * registers it for the knob's parent, and LetGo takes that back, on release as well as on hiding.
 */
#include "game/editor/EditorHandle.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"
#include "game/editor/HUDEditor.h"

using namespace Engine;

ENGINE_TYPE(EditorHandle)

void EditorHandle::OnBeginDrag(const PointerEvent& event) {
    if (!overlay().RegisterDrag(*object().parent())) return;
    isDragging = true;
    // A touch at 105 on a knob at 100 gives 5, which OnDrag takes off again.
    touchOffset = PointerEvent::PlaceIn(*overlay().board, event.start, *event.viewer) -
                  object().Find<Rectangle>()->position();
    onGrab();
}

void EditorHandle::OnDrag(const PointerEvent& event) {
    if (isDragging) onMove(event.PlaceIn(*overlay().board) - touchOffset);
}

void EditorHandle::OnEndDrag(const PointerEvent&) {
    if (!isDragging) return;
    // Comes before onRelease, so that its listeners find the drag already over.
    LetGo();
    onRelease();
}

void EditorHandle::OnHide() {
    if (isDragging) LetGo();
}

void EditorHandle::LetGo() {
    isDragging = false;
    overlay().UnregisterDrag(*object().parent());
}
