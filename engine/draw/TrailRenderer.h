#pragma once

#include "engine/draw/EffectRenderer.h"
#include "engine/math/Gradient.h"

namespace Engine {

/// A ribbon that hangs for a while where its object went. Its texture runs from the newest end, on the left,
/// to the oldest.
class TrailRenderer : public EffectRenderer {
public:
    bool isEmitting = true;  ///< else it grows no longer, and what is there goes on fading
    float life = 0.5f;       ///< seconds that each piece stays
    float width = 0.2f;      ///< in metres
    float spacing = 0.1f;    ///< length of a straight piece in metres
    Colour colour = Colour::white;
    Curve widthOverLife;      ///< factor from the newest end (0) to the oldest (1)
    Gradient colourOverLife;  ///< the same

    void Clear() { points.clear(); }

    void OnHide() override { Clear(); }
    void OnFixedStep() override;

    Bounds bounds() const override;
    void Collect(const Camera& camera, std::vector<DrawCall>& calls) override;

    ENGINE_DESCRIBE(TrailRenderer, (EffectRenderer), isEmitting, life, width, spacing, colour, widthOverLife,
                    colourOverLife)

private:
    struct Point {
        Vector3 position;
        float age;
        bool isStart;  ///< not joined to the one before
    };

    std::vector<Point> points;  ///< the oldest first; while it emits, the last one goes along with the object
    bool isGrowing = false;
    Mesh mesh;
};

}  // namespace Engine
