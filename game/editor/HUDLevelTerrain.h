#pragma once

#include "engine/data/Describe.h"
#include "engine/data/Template.h"
#include "game/editor/EditorHandle.h"
#include "game/editor/EditorPart.h"
#include "game/levels/TrackPoint.h"

/// Puts a knob at each step within the selection. Pressed, it levels the step.
class HUDLevelTerrain : public Engine::Component, public LevelEditor::EditorPart {
public:
    std::shared_ptr<Engine::Template> handle;

    void OnLateFrame() override;

    ENGINE_DESCRIBE(HUDLevelTerrain, (Engine::Component), handle)

private:
    void Level(size_t index);

    std::vector<Engine::Ref<EditorHandle>> handles;  ///< one for each step, and some that are hidden
    std::vector<std::pair<TrackPoint, TrackPoint>> cliffs;
};
