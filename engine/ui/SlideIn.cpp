/*
 * Moves children from 40 units at the left into their places, worked out afresh from the given
 * time, so that it may also jump or run back.
 */
#include "engine/ui/SlideIn.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/math/Ease.h"
#include "engine/ui/Rectangle.h"

#include <algorithm>

namespace Engine {

ENGINE_TYPE(SlideIn)

namespace {

constexpr float distance = 40;  // in canvas units
constexpr float secondsApart = 0.03f;
constexpr int mostSteps = 6;

}  // namespace

void SlideIn::SetTime(float time) {
    passed = time;
    const float duration = Style::Number("screenOpen");
    int step = 0;
    for (const auto& child : object().children()) {
        Rectangle* part = child->Find<Rectangle>();
        if (!part || part->anchorMax - part->anchorMin == Vector2(1, 1)) continue;
        const float share = (time - secondsApart * static_cast<float>(step)) / duration;
        part->shift.x = -distance * (1 - Apply(Ease::CubicOut, std::clamp(share, 0.f, 1.f)));
        // The first part has no delay; the sixth and all after it share 0.15 seconds, so many
        // parts do not make the opening longer.
        if (step < mostSteps - 1) ++step;
    }
}

}  // namespace Engine
