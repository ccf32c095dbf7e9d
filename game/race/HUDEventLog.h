#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"

#include <string>
#include <vector>

/// Short messages for developers, the newest on top. Each fades after a few seconds.
class HUDEventLog : public Engine::Component {
public:
    Engine::Ref<Engine::SceneObject> anchor;  ///< the messages stand below it

    void AddMessage(const std::string& text);

    void OnFrame() override;

    ENGINE_DESCRIBE(HUDEventLog, (Engine::Component), anchor)

private:
    struct Entry {
        Engine::Ref<Engine::SceneObject> object;
        double bornTime;  ///< real seconds since the start
    };
    std::vector<Entry> events;  ///< the oldest first
    float slideOffset = 0;      ///< how far the newest one still has to slide down
};
