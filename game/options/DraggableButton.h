#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/math/Vector.h"

#include <string>

/// A round button that the player can lay where he likes.
class DraggableButton : public Engine::Component {
public:
    std::string name;  ///< what it is for

    /// Takes a place as Rectangle::position gives it.
    bool IsInside(const Engine::Vector2& position) const;

    ENGINE_DESCRIBE(DraggableButton, (Engine::Component), name)
};
