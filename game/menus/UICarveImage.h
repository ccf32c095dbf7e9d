#pragma once

#include "engine/ui/Graphic.h"
#include "engine/ui/Rectangle.h"

#include <optional>
#include <vector>

/// Covers everything but some parts of the interface, which can still be used.
class UICarveImage : public Engine::Graphic {
public:
    std::vector<Engine::Ref<Engine::Rectangle>> carveTargets;  ///< one hole goes around all of them
    float margin = 0;                                          ///< around them, in canvas units

    void Draw(Engine::Brush& brush) override;
    bool Contains(const Engine::Vector2& point) const override;

    ENGINE_DESCRIBE(UICarveImage, (Graphic), carveTargets, margin)

private:
    /// Without its margin, in the rectangle's coordinates; none when there is nothing to go around.
    std::optional<Engine::Rect> FindHole() const;
};
