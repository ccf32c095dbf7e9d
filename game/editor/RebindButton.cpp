/*
 * Asks the input anew in each frame whether it is listening for this action, and can be used only
 * while it is not; a click starts the listening.
 */
#include "game/editor/RebindButton.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "game/race/PlayerInput.h"

using namespace Engine;

ENGINE_TYPE(RebindButton)

void RebindButton::OnFrame() {
    const PlayerInput& input = Service<PlayerInput>();
    isInteractable = !input.isListeningFor(input.Find(keys->action));
    Control::OnFrame();
}

void RebindButton::OnClick(const PointerEvent&) {
    if (!canUse()) return;
    PlayerInput& input = Service<PlayerInput>();
    input.Listen(input.Find(keys->action));
    NoteUse();
}
