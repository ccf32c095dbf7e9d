#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"

/// Makes its rectangle as large as the picture beside it has pixels.
class SetSpriteDimensions : public Engine::Component {
public:
    void OnCreate() override { SetDimensions(); }
    void SetDimensions();

    ENGINE_DESCRIBE(SetSpriteDimensions, (Engine::Component))
};
