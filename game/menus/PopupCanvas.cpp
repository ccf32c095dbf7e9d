/*
 * Makes the canvas of a popup from a template, and sets blur and veil behind it from a single
 * share.
 */
#include "game/menus/PopupCanvas.h"

#include "engine/core/Log.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/data/Type.h"

using namespace Engine;

ENGINE_TYPE(PopupCanvas)

PopupCanvas* PopupCanvas::Create() {
    const auto source = Resources::Load<Template>("Menu/PopupCanvas");
    if (!source) {
        Log::Error("The popup canvas template is missing");
        return nullptr;
    }
    return source->Instantiate().Find<PopupCanvas>();
}

void PopupCanvas::OnCreate() {
    canvas = object().Find<Canvas>();
    // Kept before SetBlur overwrites it: its opacity is the one for a share of 1, so 0.6 becomes
    // 0.3 at a share of 0.5.
    veilColour = veil->colour;
    SetBlur(0);
}

void PopupCanvas::SetBlur(float share) {
    strength = share;
    canvas->blurBehind = useOpaqueBackground ? 0 : share;
    veil->colour = useOpaqueBackground ? Colour::black : veilColour.WithOpacity(veilColour.a * share);
}
