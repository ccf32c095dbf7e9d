#pragma once

#include "engine/core/SceneObject.h"
#include "engine/draw/Camera.h"

/// Takes one picture of all that lies below its object, into a texture, when the next picture of the screen
/// is drawn. Then the object goes with everything on it; also when nobody wants the texture any more. So
/// nothing waits for the graphics card, and a run that draws nothing needs none.
class StudioCamera : public Engine::Camera {
public:
    /// Looks along z from where the object stands, and shows so many metres above and below it. Nobody else
    /// sees the object from now on.
    static StudioCamera& Film(Engine::SceneObject& object, std::shared_ptr<Engine::Texture> texture,
                              float halfHeight);

    void OnFrame() override;
};
