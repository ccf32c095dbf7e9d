#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"

#include <vector>

/// Beside a Toggle: shows some objects while it is on, and others while it is off.
class MenuToggle : public Engine::Component {
public:
    std::vector<Engine::Ref<Engine::SceneObject>> on, off;

    void Set(bool isOn);

    void OnCreate() override;

    ENGINE_DESCRIBE(MenuToggle, (Engine::Component), on, off)
};
