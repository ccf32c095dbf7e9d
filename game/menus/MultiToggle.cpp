/*
 * After the toggle's own frame, sets the visibility and colour of each listed graphic from the
 * state the switch has by then.
 */
#include "game/menus/MultiToggle.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

using namespace Engine;

ENGINE_TYPE(MultiToggle)

void MultiToggle::OnFrame() {
    Toggle::OnFrame();
    for (const ToggleGraphic& part : toggleGraphics) {
        if (!part.graphic) continue;
        part.graphic->SetEnabled(isOn() ? part.showIfOn : part.showIfOff);
        // Disabled comes before selected, and a press already looks selected.
        part.graphic->colour = !canUse()               ? part.disabledColor
                               : isOn() || isPressed() ? part.selectedColor
                                                       : part.normalColor;
    }
}
