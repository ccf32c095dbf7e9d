#pragma once

#include "engine/draw/Camera.h"
#include "engine/ui/Picture.h"

/// Shows a stage of its own on a screen. One sees what lies behind around the things that stand there.
class StagePicture : public Engine::Picture {
public:
    /// Makes a stage that only its own camera sees.
    static Engine::SceneObject& Build(const std::string& templateName);

    void OnLateFrame() override;
    void OnHide() override;
    void OnRemove() override { RemoveStage(); }

    ENGINE_DESCRIBE(StagePicture, (Engine::Graphic))

protected:
    /// Builds the stage that this picture alone shows, in place of an earlier one.
    void SetStage(const std::string& templateName);
    void RemoveStage();
    /// The camera whose view it shows in this frame; none leaves the picture as it is.
    virtual Engine::Camera* camera();

    Engine::Ref<Engine::SceneObject> stage;
};
