#pragma once

#include "engine/data/Describe.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Plate.h"

/// Holds a popup over a blurred and darkened screen.
class PopupCanvas : public Engine::Component {
public:
    bool useOpaqueBackground = false;  ///< hides the screen behind it altogether
    Engine::Ref<Engine::Canvas> canvas;
    Engine::Ref<Engine::Plate> veil;
    Engine::Ref<Engine::SceneObject> root;  ///< what the popup stands on

    /// None when its template is missing.
    static PopupCanvas* Create();

    /// How much of the background there is, 0 to 1.
    float blur() const { return strength; }
    void SetBlur(float share);

    void OnCreate() override;

    ENGINE_DESCRIBE(PopupCanvas, (Engine::Component), useOpaqueBackground, veil, root)

private:
    Engine::Colour veilColour;
    float strength = 0;
};
