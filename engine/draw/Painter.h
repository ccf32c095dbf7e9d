#pragma once

#include "engine/core/Component.h"
#include "engine/draw/Image.h"

#include <memory>

namespace Engine {

class Camera;

/// Draws what cameras see. There is one for the whole run, made with its connection to the graphics card when
/// the first picture is asked for.
class Painter : public Component {
public:
    /// Draws what one camera sees as a picture of its own.
    Image Paint(const Camera& camera, int width, int height);
    /// Draws what the player sees: first all textures that cameras draw into, then the cameras of the screen,
    /// one over the other.
    Image PaintScreen(int width, int height);
    /// The same, into the window, as finely as the QualityChooser says.
    void PaintWindow(int width, int height);

    /// What the last picture of the screen asked of the graphics card.
    struct Effort {
        int drawCalls = 0;
        size_t triangles = 0;
    };
    const Effort& effort() const;

    Painter();
    ~Painter() override;

private:
    struct Tools;

    std::unique_ptr<Tools> tools;  ///< what it needs on the graphics card
};

}  // namespace Engine
