#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"

#include <string>

/// Values with names, for developers. Nobody sees them unless `shouldShow` is set.
class HUDDebugInfo : public Engine::Component {
public:
    static inline bool shouldShow = false;

    /// A new name gets a row of its own.
    void Show(const std::string& label, const std::string& value);

    void OnCreate() override { object().SetActive(shouldShow); }

    ENGINE_DESCRIBE(HUDDebugInfo, (Engine::Component))

private:
    Engine::OrderedMap<std::string, Engine::Ref<Engine::SceneObject>> fields;
};
