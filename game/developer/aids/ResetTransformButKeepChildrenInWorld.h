#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"

/// Puts its object where the parent is, not turned and not scaled, while all below it stays where it was.
/// Then it removes itself.
class ResetTransformButKeepChildrenInWorld : public Engine::Component {
public:
    void OnFirstFrame() override;

    ENGINE_DESCRIBE(ResetTransformButKeepChildrenInWorld, (Engine::Component))
};
