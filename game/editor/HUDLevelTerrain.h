#pragma once

#include "engine/data/Describe.h"
#include "engine/data/Template.h"
#include "game/editor/EditorKnob.h"
#include "game/editor/EditorPart.h"
#include "game/levels/TrackPoint.h"

/// Puts a knob at each step within the selection. Pressed, it levels the step; a finger that moves away from
/// it does what it would do beside it.
class HUDLevelTerrain : public Engine::Component, public LevelEditor::EditorPart, public Engine::DragTarget {
public:
    std::shared_ptr<Engine::Template> handle;

    void OnLateFrame() override;
    void OnBeginDrag(const Engine::PointerEvent& event) override { below().OnBeginDrag(event); }
    void OnDrag(const Engine::PointerEvent& event) override { below().OnDrag(event); }
    void OnEndDrag(const Engine::PointerEvent& event) override { below().OnEndDrag(event); }

    ENGINE_DESCRIBE(HUDLevelTerrain, (Engine::Component), handle)

private:
    void Level(size_t index);
    /// Who draws or selects there.
    Engine::DragTarget& below() const;

    std::vector<Engine::Ref<EditorKnob>> handles;  ///< one for each step, and some that are hidden
    std::vector<std::pair<TrackPoint, TrackPoint>> cliffs;
};
