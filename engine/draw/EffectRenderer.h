#pragma once

#include "engine/data/Describe.h"
#include "engine/draw/Renderer.h"
#include "engine/math/Curve.h"

#include <optional>

namespace Engine {

/// Something without a body, such as dust, sparks and trails: flat pictures that face the camera. Effects
/// move in the fixed steps of the clock, whether or not anybody sees them, and end when their object is
/// hidden.
class EffectRenderer : public Renderer {
public:
    enum class Look {
        Lit,     ///< by sun and sky, and paler with the fog
        Plain,   ///< in the colours of its picture
        Glowing  ///< adds its light to what lies behind
    };
    BOOST_DESCRIBE_NESTED_ENUM(Look, Lit, Plain, Glowing)

    // Make its material when it is first drawn without one.
    std::shared_ptr<Texture> texture;
    Look look = Look::Lit;

    void OnShow() override { lastPlace.reset(); }

    ENGINE_DESCRIBE(EffectRenderer, (Renderer), texture, look)

protected:
    EffectRenderer() { castsShadow = false; }

    /// The way that the object went since this was last asked; none when it was just shown or has leapt.
    std::optional<Vector3> TakeWay();

    /// Shows the mesh in the world's coordinates.
    void Draw(const Mesh& mesh, std::vector<DrawCall>& calls);

    /// The factor that a curve gives at a time; 1 without keys.
    static float FactorAt(const Curve& curve, float time) {
        return curve.keys.empty() ? 1 : curve.Evaluate(time);
    }

private:
    std::optional<Vector3> lastPlace;
};

}  // namespace Engine
