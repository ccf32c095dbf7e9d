#pragma once

#include "engine/ui/Picture.h"

namespace Engine {

/// A line of dashes, which begins anew at each of its points.
class DashedLine : public Polyline {
public:
    float dash = 10, gap = 8;  ///< in canvas units

    void Draw(Brush& brush) override;

    ENGINE_DESCRIBE(DashedLine, (Polyline), dash, gap)
};

}  // namespace Engine
