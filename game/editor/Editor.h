#pragma once

#include "engine/core/Event.h"
#include "engine/core/Promise.h"
#include "engine/core/Routine.h"
#include "game/editor/ChangeLog.h"
#include "game/editor/EditorCamera.h"
#include "game/editor/EditorClipboard.h"
#include "game/editor/EditorTool.h"
#include "game/editor/TrackSelection.h"
#include "game/foundation/SceneSingleton.h"
#include "game/levels/DraftMeta.h"
#include "game/levels/LevelData.h"

#include <optional>

namespace LevelEditor {

/// Edits one draft: it holds the track, what is selected, and everything that was done to it. Each edit is
/// saved at once.
class Editor : public Utils::SceneSingleton<Editor> {
public:
    std::shared_ptr<DraftMeta> draftMeta = DraftMeta::New();  ///< shared with all who show the draft
    LevelData levelData;
    TrackSelection selection;
    EditorClipboard clipboard{*this};
    EditorCamera camera;

    /// The lap's points, laps or finish have changed: recorded runs no longer belong to the track.
    Engine::Event<> onTrackChanged;
    /// The lap was moved so that it begins at the origin. What stands in the world moves along.
    Engine::Event<Engine::Vector3> onOffset;

    // --- The track

    const TrackData& trackData() const { return levelData.trackData; }
    /// The track as the player sees it: as the current tool would leave it.
    const TrackData& intermediateTrackData() const { return preview ? *preview : trackData(); }
    /// The current tool would leave another track than before.
    void MarkAsDirty() { isDirty = true; }

    /// Applies an edit and saves the draft. Says whether it could.
    bool Do(Change change);
    void Undo();
    void Redo();

    // --- The selection. Places are on the lap; the current tool is told.

    void Select(float left, float right);
    /// A single place, wherever it is on the grid.
    void SelectPlace(float x);
    void Deselect();

    // --- The draft

    /// Begins a new draft. The old one stays as it is.
    void Restart();
    /// Saves the draft as it is now. While a save runs, one more follows for all that ask for one. When the
    /// device refuses, the player is told, and it is tried again.
    Engine::Promise<> Save();

    EditorTool* currentTool() const { return tool; }

    void OnLateFrame() override;

    ENGINE_DESCRIBE(Editor, (SceneSingleton))

private:
    void Follow(const ChangeLog::Entry& entry, bool isUndone);
    void MoveAlong(const Engine::Vector3& offset);
    void KeepViewSteady(const TrackData& shown);
    void TellTool();

    void OnTrackChanged();

    void StartSave();
    Engine::Routine TryAgain();

    ChangeLog changeLog;
    Engine::Ref<EditorTool> tool;
    std::optional<TrackData> preview;
    bool isDirty = true;
    Engine::Vector3 shownLapStep{100, 0, 0};  ///< of the track that the view last followed

    std::optional<Engine::Deferred<>> nextSave;  ///< for those who asked while a save runs
    int savesRunning = 0;
    bool hasTold = false;  ///< that a save failed
};

}  // namespace LevelEditor
