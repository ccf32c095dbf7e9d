#pragma once

#include "engine/draw/Camera.h"
#include "engine/ui/Picture.h"

namespace Engine {

/// Shows on a canvas what a camera sees, as sharp as the screen allows. The camera draws for it alone.
class CameraPicture : public Picture {
public:
    Ref<Camera> camera;

    void OnShow() override;
    void OnHide() override;
    void OnLateFrame() override;

    ENGINE_DESCRIBE(CameraPicture, (Picture), camera)
};

}  // namespace Engine
