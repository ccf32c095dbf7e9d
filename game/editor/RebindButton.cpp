#include "game/editor/RebindButton.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "game/race/PlayerInput.h"

using namespace Engine;

ENGINE_TYPE(RebindButton)

void RebindButton::OnFrame() {
    const PlayerInput& input = PlayerInput::Current();
    isInteractable = !input.isListeningFor(input.Find(keys->action));
    Control::OnFrame();
}

void RebindButton::OnClick(const PointerEvent&) {
    if (!canUse()) return;
    PlayerInput& input = PlayerInput::Current();
    input.Listen(input.Find(keys->action));
    NoteUse();
}
