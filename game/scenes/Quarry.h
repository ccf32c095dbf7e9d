#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"

/// The first scene: a piece of ground in an old quarry. Escape ends the program.
class Quarry : public Engine::Component {
public:
    void OnCreate() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(Quarry, (Engine::Component))
};
