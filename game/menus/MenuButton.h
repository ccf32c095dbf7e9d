#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/ui/Control.h"

#include <string>

/// Beside a Button: its label, and the looks of its states for buttons that have more to change than their
/// Slab does by itself.
class MenuButton : public Engine::Component {
public:
    // Looks; any can be missing.
    Engine::Ref<Engine::SceneObject> active;
    Engine::Ref<Engine::SceneObject> disabled;
    Engine::Ref<Engine::SceneObject> pressed;

    Engine::Button& button() const { return *object().Find<Engine::Button>(); }
    void SetText(const std::string& text);
    /// Shows one of the looks alone.
    void SetActive(const Engine::SceneObject* look);

    void OnFrame() override;

    ENGINE_DESCRIBE(MenuButton, (Engine::Component), active, disabled, pressed, SetText)
};
