/*
 * Swaps the graphic's colour and, where an edge is set, its opacity between 0.55 and 0.95.
 */
#include "game/race/RaceButton.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Graphic.h"

ENGINE_TYPE(RaceButton)

void RaceButton::ShowPressed(bool isPressed) {
    object().Find<Engine::Graphic>()->colour = isPressed ? colourPressed : colourNormal;
    if (edge) edge->colour.a = isPressed ? 0.95f : 0.55f;
}
