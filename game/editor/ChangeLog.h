#pragma once

#include "game/editor/Change.h"
#include "game/editor/SculptToolType.h"

#include <vector>

namespace LevelEditor {

/// Applies edits to a track, takes them back and applies them again, as often as one likes. Undoing and
/// redoing give the very points that were there. Editor::Do also lets the screen follow.
class ChangeLog {
public:
    /// An edit that was applied, and can be again.
    struct Entry {
        Change change;  ///< `clipAfter` lies where the edit left it
        SculptToolType tool{};
        /// How far everything moved, so that the lap goes on beginning at the origin.
        Engine::Vector3 startOffset{0};

    private:
        friend class ChangeLog;
        // As the track was before the edit, or after it once it is undone.
        TrackPoints otherPoints;
        float lapOffset = 0, otherLapOffset = 0;

        void Swap(TrackData& track);
    };

    // All give the edit that was applied or taken back. None when there is none, or when the track would be
    // one that nobody can ride or save; nothing has changed then.
    const Entry* Do(TrackData& track, Change change, SculptToolType tool = {});
    const Entry* Undo(TrackData& track) { return Step(track, undoStack, redoStack); }
    const Entry* Redo(TrackData& track) { return Step(track, redoStack, undoStack); }
    bool canUndo() const { return !undoStack.empty(); }
    bool canRedo() const { return !redoStack.empty(); }
    void Clear();

private:
    static const Entry* Step(TrackData& track, std::vector<Entry>& from, std::vector<Entry>& to);

    std::vector<Entry> undoStack, redoStack;
};

}  // namespace LevelEditor
