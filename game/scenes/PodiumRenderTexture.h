#pragma once

#include "engine/ui/Picture.h"
#include "engine/ui/Pointer.h"

/// Shows the stage of the menus on a screen, as large as its rectangle; around bike and rider one sees what
/// lies behind. Of several the one that came last shows it.
class PodiumRenderTexture : public Engine::Picture, public Engine::DragTarget {
public:
    bool isSwipeRotateActivated = false;  ///< the player can turn the stage

    void OnShow() override;
    void OnHide() override;
    void OnFrame() override;
    void OnLateFrame() override;

    void OnPotentialDrag(const Engine::PointerEvent& event) override;
    void OnDrag(const Engine::PointerEvent& event) override;
    void OnEndDrag(const Engine::PointerEvent& event) override;

    ENGINE_DESCRIBE(PodiumRenderTexture, (Engine::Graphic), isSwipeRotateActivated)

private:
    void FitTexture();

    float velocity = 0;  ///< degrees per second
    bool isDragging = false;
    bool hasTurned = false;
};
