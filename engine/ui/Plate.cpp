#include "engine/ui/Plate.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"

#include <algorithm>

namespace Engine {

ENGINE_TYPE(Plate)

void Plate::Draw(Brush& brush) {
    const Rect place = rectangle().rect();
    brush.Add({.place = place,
               .top = colour,
               .bottom = lowerColour.value_or(colour),
               .radius = radius < 0 ? RadiusOf(place.height) : radius,
               .cut = cut,
               .line = line,
               .blur = blur,
               .lean = leans ? Brush::lean : 0});
}

float Plate::RadiusOf(float height) {
    return std::min(14.f, height * 0.2f);
}

}  // namespace Engine
