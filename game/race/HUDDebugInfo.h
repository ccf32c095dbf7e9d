#pragma once

#include "engine/core/PerRun.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"

#include <map>
#include <string>

/// Values with names, for developers.
class HUDDebugInfo : public Engine::Component {
public:
    static inline Engine::PerRun<bool> shouldShow;  ///< else nobody sees them; set it before the first race

    /// A new name gets a row of its own.
    void Show(const std::string& label, const std::string& value);

    void OnCreate() override { object().SetActive(*shouldShow); }

    ENGINE_DESCRIBE(HUDDebugInfo, (Engine::Component))

private:
    std::map<std::string, Engine::Ref<Engine::SceneObject>> fields;
};
