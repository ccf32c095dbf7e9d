#pragma once

#include "engine/core/Routine.h"
#include "engine/data/Describe.h"
#include "engine/data/Template.h"

/// For the gallery: a ragdoll falls from where its object stands, lies still for a while and starts anew.
class TumblingRider : public Engine::Component {
public:
    std::shared_ptr<Engine::Template> ragdoll;
    Engine::Vector3 velocity{0};  ///< with which it is thrown, m/s
    float seconds = 6;            ///< from one fall to the next

    void OnShow() override { StartRoutine(FallAgain()); }

    ENGINE_DESCRIBE(TumblingRider, (Engine::Component), ragdoll, velocity, seconds)

private:
    Engine::Routine FallAgain();
};
