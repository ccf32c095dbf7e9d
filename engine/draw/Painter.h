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
    static Painter& Current();

    /// Draws what one camera sees as a picture of its own.
    Image Paint(const Camera& camera, int width, int height);
    /// Draws what the player sees: first all textures that cameras draw into, then the cameras of the screen,
    /// one over the other.
    Image PaintScreen(int width, int height);
    /// The same, into the window. Less sharpness draws fewer pixels of the world; canvases stay sharp.
    void PaintWindow(int width, int height, float sharpness);

    Painter();
    ~Painter() override;

private:
    struct Tools;

    std::unique_ptr<Tools> tools;  ///< what it needs on the graphics card
};

}  // namespace Engine
