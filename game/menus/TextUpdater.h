#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"

#include <string>

/// Gives all texts below it the same words.
class TextUpdater : public Engine::Component {
public:
    std::string newText;

    void SetTexts();

    ENGINE_DESCRIBE(TextUpdater, (Engine::Component), newText)
};
