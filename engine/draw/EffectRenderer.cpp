/*
 * Tells effects how far their object has moved and hands their mesh to the renderer with a
 * material made on first use.
 */
#include "engine/draw/EffectRenderer.h"

#include "engine/core/SceneObject.h"

#include <utility>

namespace Engine {

std::optional<Vector3> EffectRenderer::TakeWay() {
    constexpr float longestWay = 20;  // metres in a step; what is faster was put somewhere else
    const Vector3 place = object().transform.position();
    // Stored even after a leap, so that the next way counts from the new place.
    const auto before = std::exchange(lastPlace, place);
    if (!before || glm::distance(place, *before) > longestWay) return std::nullopt;
    return place - *before;
}

void EffectRenderer::Draw(const Mesh& mesh, std::vector<DrawCall>& calls) {
    // Later changes to texture or look do not reach a material once made.
    if (materials.empty()) {
        materials.push_back(std::make_shared<Material>(look == Look::Glowing ? "Glow" : "Effect"));
        materials.front()->SetTexture("_MainTex", texture);
        materials.front()->SetNumber("_Lit", look == Look::Lit);
    }
    calls.push_back({&mesh, 0, materials.front().get(), glm::mat4(1)});
}

}  // namespace Engine
