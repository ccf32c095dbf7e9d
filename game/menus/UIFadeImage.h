#pragma once

#include "engine/draw/Texture.h"
#include "engine/ui/Graphic.h"

/// A pattern that covers its rectangle in its own size, and fades towards the lower edge.
class UIFadeImage : public Engine::Graphic {
public:
    std::shared_ptr<Engine::Texture> texture;
    Engine::Vector2 offset{0};   ///< by which the pattern is moved, in pixels
    Engine::Vector2 scaling{1};  ///< how often it fits where it would fit once
    float stepMin = 0.4f;        ///< share of the height below which nothing is seen
    float stepMax = 0.7f;        ///< above which all is seen

    UIFadeImage() { colour = Engine::Colour::white; }
    void Draw(Engine::Brush& brush) override;

    ENGINE_DESCRIBE(UIFadeImage, (Graphic), texture, offset, scaling, stepMin, stepMax)
};
