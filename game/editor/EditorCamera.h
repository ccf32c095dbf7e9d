#pragma once

#include "engine/math/Rect.h"

#include <algorithm>

namespace LevelEditor {

/// What part of the world the editor shows, and where. The world is measured in metres, the overlay in units
/// of its canvas from its lower left corner.
struct EditorCamera {
    static constexpr float minSize = 2;
    static constexpr float maxSize = 100;

    Engine::Vector2 position{7.8f, 1.5f};  ///< the world's place in the middle
    float orthographicSize = 10;           ///< half the visible height in metres
    Engine::Vector2 hudSize{1280, 720};    ///< of the overlay

    float unitsPerMetre() const { return hudSize.y / (2 * orthographicSize); }
    Engine::Vector2 TransformWorldPointToHUD(const Engine::Vector2& point) const {
        return hudSize / 2.0f + (point - position) * unitsPerMetre();
    }
    Engine::Vector2 TransformHUDPointToWorld(const Engine::Vector2& point) const {
        return position + (point - hudSize / 2.0f) / unitsPerMetre();
    }
    /// The part of the world that the player sees.
    Engine::Rect visibleArea() const {
        const Engine::Vector2 corner = TransformHUDPointToWorld({0, 0});
        return {corner.x, corner.y, hudSize.x / unitsPerMetre(), 2 * orthographicSize};
    }
    /// The overlay has another size. Where the start is first, beside the tools and what is said of them,
    /// stands the same as before.
    void Fit(const Engine::Vector2& size) {
        constexpr float besideTools = 359;
        const Engine::Vector2 held = TransformHUDPointToWorld({besideTools, hudSize.y / 2});
        hudSize = size;
        position += held - TransformHUDPointToWorld({besideTools, hudSize.y / 2});
    }
    /// Shows more or less of it; what is at a place of the overlay stays there.
    void ZoomAt(const Engine::Vector2& hudPoint, float size) {
        const Engine::Vector2 held = TransformHUDPointToWorld(hudPoint);
        orthographicSize = std::clamp(size, minSize, maxSize);
        position += held - TransformHUDPointToWorld(hudPoint);
    }
};

}  // namespace LevelEditor
