#pragma once

#include "game/editor/TrackClip.h"

#include <memory>

namespace LevelEditor {

/// One edit of the lap: a stretch of it makes room for another one, and what lies behind it moves along. All
/// places are on the lap. Editor::Do applies it to the track that is edited.
///
///     Change change;
///     change.clipAfter = TrackClip::CreateFromTrack(editor.trackData(), editor.selection.area());
///     change.areaBefore = change.clipAfter.selectedArea;
///     for (const auto& point : change.clipAfter.trackPoints) point->position.y += 1;
///     editor.Do(std::move(change));
struct Change {
    enum class EdgeHandlingMode {
        DoNothing,  ///< the track right beside the new stretch may bend to meet it
        Disjoint,   ///< the heights stay: the new stretch may meet the rest in a step
        Elevate     ///< the new stretch and all behind it are raised or lowered until they meet
    };

    /// What a tool was set to when it made the change; see EditorTool::ApplyToolSettings.
    struct ISettings {
        virtual ~ISettings() = default;
    };

    Engine::Rect areaBefore;  ///< what is taken out; only its left and right edge count
    TrackClip clipAfter;      ///< what takes its place; without points the gap closes
    EdgeHandlingMode edgeHandlingMode = EdgeHandlingMode::Disjoint;

    // For undo and redo.
    std::shared_ptr<ISettings> toolSettingsBefore, toolSettingsAfter;
    bool updateSelection = true;  ///< they select the stretch that they bring back

    /// Applies the edit to any track, such as a copy that shows what it would do. The lap then has at least
    /// TrackData::minTrackLength; its first point is wherever the edit leaves it.
    void DoOnTrackData(TrackData& track) const;

    /// The part of an area that leaves the lap's first and last point where they are.
    static Engine::Rect ClampToInside(const Engine::Rect& area, const TrackData& track);
};

}  // namespace LevelEditor
