#pragma once

#include "engine/core/Event.h"
#include "engine/core/Promise.h"
#include "engine/core/Routine.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "game/editor/ChangeLog.h"
#include "game/editor/EditorCamera.h"
#include "game/editor/EditorClipboard.h"
#include "game/editor/EditorTool.h"
#include "game/editor/IEditMode.h"
#include "game/editor/TrackSelection.h"
#include "game/levels/DraftMeta.h"
#include "game/levels/LevelData.h"

#include <functional>
#include <map>
#include <optional>

class HUDEditor;

namespace LevelEditor {

/// A track has been published, and the player is back in the menus.
struct TrackPublished {};

/// Edits one draft: it holds the track, what is selected, and everything that was done to it. Each edit is
/// saved at once.
class Editor : public Engine::Component {
public:
    /// Opens on a draft, once the screen is covered. The menus wait until Exit.
    static void Open(std::shared_ptr<DraftMeta> draft, LevelData level);
    static void OpenNew();
    /// Leads back to the menus. Resolves when they are there, or when the player stays.
    static Engine::Promise<> Exit();

    std::shared_ptr<DraftMeta> draftMeta = DraftMeta::New();  ///< shared with all who show the draft
    LevelData levelData;
    TrackSelection selection;
    EditorClipboard clipboard{*this};
    EditorCamera camera;

    /// The lap's points, laps or finish have changed. Recorded runs stay with the track that they were ridden
    /// on: they are there again when it is.
    Engine::Event<> onTrackChanged;
    /// The lap was moved so that it begins at the origin. What stands in the world moves along.
    Engine::Event<Engine::Vector3> onOffset;

    // --- The track

    const TrackData& trackData() const { return levelData.trackData; }
    /// The track as the player sees it: as the current tool would leave it.
    const TrackData& intermediateTrackData() const { return preview ? *preview : trackData(); }
    /// The current tool would leave another track than before.
    void MarkAsDirty() { isDirty = true; }
    /// For what is no tool but shows what it would do, such as a marker that is dragged: it changes the copy.
    Engine::Event<TrackData&> onPreview;

    /// Applies an edit and saves the draft. Says whether it could.
    bool Do(Change change);
    void Undo();
    void Redo();
    bool canUndo() const { return changeLog.canUndo(); }
    bool canRedo() const { return changeLog.canRedo(); }
    /// Says so after a change of anything but points in `levelData`: laps, the finish. Saves the draft.
    void OnTrackChanged();

    // --- Tools, and what takes the place of the board

    EditorTool* currentTool() const { return tool; }
    SculptToolType selectedToolType() const { return toolType; }
    void SelectTool(SculptToolType type);

    /// Leaves the board for something else, behind a covered screen.
    void GoToMode(EditorModeType type);
    /// The same back to the board, with the tool that the player had.
    void GoToBoard();
    /// Keeps what the screen shows until ScreenFade::Hide, for a change that nobody is to see. Nothing reacts
    /// meanwhile.
    static void Cover(std::function<void()> whenCovered);
    void ToTestMode();
    /// To where the track is published. Asks for a name first when there is none.
    void Publish();
    /// The player has not just given the name, so he is asked whether the published track gets it, too.
    bool asksForTrackName = true;

    // --- The selection. Places are on the lap; the current tool is told.

    void Select(float left, float right);
    /// A single place, wherever it is on the grid.
    void SelectPlace(float x);
    void Deselect();

    /// From places on the selected lap to those on the board, in units of its canvas, and back.
    Engine::Vector2 ToHUD(const Engine::Vector3& onLap) const;
    Engine::Vector2 FromHUD(const Engine::Vector2& place) const;
    Engine::Rect AreaOnHUD(const Engine::Rect& onLap) const;
    Engine::Rect selectionOnHUD() const { return AreaOnHUD(selection.area()); }

    // --- The draft

    /// The track in the world that the draft has now.
    LevelData levelToRide() const;
    /// Begins a new draft. The old one stays as it is.
    void Restart();
    /// Saves the draft as it is now. While a save runs, one more follows for all that ask for one. When the
    /// device refuses, the player is told, and it is tried again.
    Engine::Promise<> Save();

    Engine::Ref<HUDEditor> overlay;  ///< none where nobody looks

    void OnCreate() override;
    void OnFirstFrame() override;
    void OnLateFrame() override;
    void OnRemove() override;

    ENGINE_DESCRIBE(Editor, (Engine::Component), overlay)

private:
    Engine::Promise<bool> AskForName();
    void Begin(std::shared_ptr<DraftMeta> draft, LevelData level);
    void HandTo(const Engine::SceneObject& parts);
    void Enter(EditorModeType type);
    void LeaveMode();

    void Follow(const ChangeLog::Entry& entry, bool isUndone);
    void FindRuns();
    void MoveAlong(const Engine::Vector3& offset);
    void KeepViewSteady(const TrackData& shown);
    void TellTool();

    void StartSave();
    Engine::Routine TryAgain();

    ChangeLog changeLog;
    std::string shape;  ///< of the track, as a file has it
    /// Those that were ridden on other shapes that the track has had.
    std::map<std::string, std::vector<std::shared_ptr<Replay>>> keptRuns;
    SculptToolType toolType = SculptToolType::Curve;
    Engine::Ref<EditorTool> tool;
    Engine::Ref<Engine::SceneObject> mode;  ///< none while the board is shown
    std::optional<TrackData> preview;
    bool isDirty = true;
    Engine::Vector3 shownLapStep{100, 0, 0};  ///< of the track that the view last followed

    std::optional<Engine::Deferred<>> nextSave;  ///< for those who asked while a save runs
    int savesRunning = 0;
    bool hasTold = false;  ///< that a save failed
};

}  // namespace LevelEditor
