#pragma once

#include "engine/core/Component.h"
#include "game/editor/Change.h"
#include "game/editor/EditorPart.h"
#include "game/editor/SculptToolType.h"

#include <optional>

namespace Engine {
class Rectangle;
}

namespace LevelEditor {

class TrackSelection;

/// What all tools of the editor have in common. A tool shows handles over the selected stretch. While the
/// player drags them, the screen shows the track as the tool would leave it; when he lets go, the tool makes
/// a Change of it and gives that to Editor::Do. How to add one: docs/new-editor-tool.md.
class EditorTool : public Engine::Component, public EditorPart {
public:
    SculptToolType type{};

    /// Another stretch is selected, or the selected one was changed by somebody else. Also called when the
    /// player takes the tool.
    virtual void OnSelectionChanged() {}
    /// The lap was moved so that it begins at the origin, and the selection with it.
    virtual void OffsetSelection(const Engine::Vector3& /*offset*/) { OnSelectionChanged(); }
    /// After undo and redo, when the selection is back: the settings that a Change of this tool kept.
    virtual void ApplyToolSettings(const Change::ISettings& /*settings*/) {}

    /// What the tool would put in the place of its area if the player let go now; none while it does nothing.
    /// For the screen it may leave out what is not on it, see ClampRectToScreen.
    virtual std::optional<TrackClip> GetMergedTrackClip(bool /*clampToScreen*/) { return std::nullopt; }
    /// Changes a copy of the track into what the player is to see. Each call follows an Editor::MarkAsDirty.
    virtual void Preview(TrackData& track);

    /// Whether its handles have something to hold on to: a stretch is selected.
    virtual bool hasWork() const;
    /// Shows its handles or hides them. Only the tool that the player has ever shows any: in every frame in
    /// which it has work.
    virtual void Show(bool isShown);
    /// Puts them in their places: in every frame in which they are shown.
    virtual void Refresh() {}

    ENGINE_DESCRIBE(EditorTool, (Engine::Component), type)

protected:
    TrackSelection& selection() const;
    /// The track as it is, without what the tool would do.
    const TrackData& trackData() const;

    /// The part of an area of the selected lap that is on the screen, and a share of the screen's width more
    /// on either side.
    Engine::Rect ClampRectToScreen(const Engine::Rect& area, float relativeMargin) const;
    /// Moves a button along the board into the middle of the selected stretch, as far as that is on the
    /// screen, or beside a stretch that is too narrow for it.
    void PlaceInSelection(Engine::Rectangle& button) const;
};

}  // namespace LevelEditor
