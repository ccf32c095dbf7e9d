/*
 * Finds the Rectangle beside a graphic, or adds one when missing.
 */
#include "engine/ui/Graphic.h"

#include "engine/core/SceneObject.h"
#include "engine/ui/Rectangle.h"

namespace Engine {

Rectangle& Graphic::rectangle() const {
    return object().FindOrAdd<Rectangle>();
}

}  // namespace Engine
