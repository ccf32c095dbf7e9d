#pragma once

#include "engine/ui/Pointer.h"
#include "game/showroom/StagePicture.h"

/// Shows the stage of the menus, see MenuBackground. Of several the one that came last shows it.
class PodiumRenderTexture : public StagePicture, public Engine::DragTarget {
public:
    bool isSwipeRotateActivated = false;  ///< the player can turn the stage

    void OnShow() override;
    void OnHide() override;
    void OnFrame() override;

    void OnPotentialDrag(const Engine::PointerEvent& event) override;
    void OnDrag(const Engine::PointerEvent& event) override;
    void OnEndDrag(const Engine::PointerEvent& event) override;

    ENGINE_DESCRIBE(PodiumRenderTexture, (StagePicture), isSwipeRotateActivated)

protected:
    Engine::Camera* camera() override;

private:
    float velocity = 0;  ///< of the finger, in degrees per second
    bool isDragging = false;
};
