#pragma once

#include "engine/ui/Picture.h"
#include "game/editor/EditorPart.h"
#include "game/levels/TrackData.h"

/// The track on the board of the editor: a band below its line, in the colour of its surface, and below that
/// the ground, which fades away. What lies before the start, on a later lap and behind the last one has
/// colours of its own.
class TrackSilhouette : public Engine::Graphic, public LevelEditor::EditorPart {
public:
    Engine::Ref<Engine::Polyline> line;  ///< along its surface

    void Draw(Engine::Brush& brush) override;

    ENGINE_DESCRIBE(TrackSilhouette, (Engine::Graphic), line)

private:
    std::vector<Engine::Brush::Corner> corners;
    std::vector<uint32_t> triangles;
};
