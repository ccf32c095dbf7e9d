#pragma once

#include "engine/core/Component.h"
#include "engine/ui/Graphic.h"

/// Draws attention to the versus button, but not while a finger holds it.
class MainMenuVersusButtonHighlight : public Engine::Component {
public:
    Engine::Ref<Engine::Graphic> ring;

    void OnButtonDown() { ring->SetEnabled(false); }
    void OnButtonUp() { ring->SetEnabled(true); }

    ENGINE_DESCRIBE(MainMenuVersusButtonHighlight, (Engine::Component), ring, OnButtonDown, OnButtonUp)
};
