/*
 * Runs the editing of one draft. Edits go through the change log; then the view, the selection and
 * the recorded runs are brought in line with the new track, listeners are told and a save is asked
 * for. Tools only mark the preview as dirty, and OnLateFrame rebuilds it from the real track at
 * most once a frame. Changes between board, modes and menus happen behind a covered screen, and
 * saves are gathered so that requests made during one share the next.
 */
#include "game/editor/Editor.h"

#include "engine/core/Application.h"
#include "engine/data/Enum.h"
#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Template.h"
#include "engine/data/Type.h"
#include "engine/ui/EventSystem.h"
#include "game/editor/EditorStartPosition.h"
#include "game/editor/EditorTrackNamePopup.h"
#include "game/editor/HUDEditor.h"
#include "game/editor/HUDReplayList.h"
#include "game/editor/IEditMode.h"
#include "game/editor/TrackUtil.h"
#include "game/levels/DraftManager.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/LevelMeta.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/menus/Menu.h"
#include "game/menus/ScreenFade.h"
#include "game/menus/TopBar.h"

#include <algorithm>
#include <cmath>

using namespace Engine;

namespace LevelEditor {

ENGINE_TYPE(Editor)

namespace {

// The same for two tracks that ride alike.
std::string ShapeOf(const TrackData& track) {
    // Only the track is filled in, so names and recorded runs make no difference to the text.
    LevelData level;
    level.trackData = TrackData(track);
    level.trackData.InvalidateCache();
    return LevelDataFormat::Write(level);
}

}  // namespace

// --- Coming and going

void Editor::Open(std::shared_ptr<DraftMeta> draft, LevelData level) {
    // Holds draft and level by value, since it may run after Open has returned.
    const auto open = [draft = std::move(draft), level = std::move(level)] {
        Editor& editor = *Resources::Load<Template>("Editor/Editor")->Instantiate().Find<Editor>();
        editor.Begin(draft, level);
        ScreenFade::Hide();
        if (LevelEnvironmentTypeMethods::Safe(draft->environment) != draft->environment)
            AlertPopup::ShowNonLocalized(
                AlertPopup::Type::Ok, Localisation::Text("HUD/Editor/OldWorldTitle"),
                Localisation::Text("HUD/Editor/OldWorld", {{"WORLD", NameOf(draft->environment)}}));
    };
    // An open menu is stashed first, and the editor opens once that is done; Exit brings it back.
    Cover([open] { Menu<>::current() ? Menu<>::Stash(open) : open(); });
}

void Editor::OpenNew() {
    const auto draft = DraftMeta::New();
    Open(draft, LevelData(std::make_shared<LevelMeta>(*draft)));
}

Promise<> Editor::Exit() {
    const Ref<Editor> editor = FindInScenes<Editor>();
    // Input is off while a Cover is under way, so a second call during one does nothing.
    if (!editor || Service<EventSystem>().isOff()) co_return;
    const bool canLeave = co_await editor->AskForName();
    if (!canLeave) co_return;
    // Turns the callback of Cover into something that can be awaited.
    Deferred<> covered;
    Cover([covered] { covered.Resolve(); });
    co_await covered.promise();
    // The mode gets its OnLeave while the editor still exists; after the removal below, the editor
    // must not be used any more.
    editor->LeaveMode();
    editor->object().RemoveNow();
    Deferred<> back;
    Menu<>::Unstash([back] { back.Resolve(); });
    co_await back.promise();
    ScreenFade::Hide();
}

// False when the player would rather stay.
Promise<bool> Editor::AskForName() {
    if (!draftMeta->isUnnamed() || !draftMeta->isEdited()) co_return true;
    const auto answer = AlertPopup::Show(AlertPopup::Type::YesNoCancel, "Editor/LeaveTrackUnnamedTitle",
                                         "Editor/LeaveTrackUnnamedDescription");
    // Yes goes on to the name, No leaves without one, and anything else stays.
    if ((co_await answer) != AlertPopup::Button::Yes) co_return answer.value() == AlertPopup::Button::No;
    const auto name = EditorTrackNamePopup::GetTrackName("");
    try {
        draftMeta->name = co_await name;
    } catch (const Rejection&) {
        // Whoever cancels the name stays in the editor, too.
        co_return false;
    }
    // Not awaited, so leaving does not wait for the device.
    Save();
    co_return true;
}

void Editor::Begin(std::shared_ptr<DraftMeta> draft, LevelData level) {
    if (nextSave) StartSave();  // which is still to have the old one
    draftMeta = std::move(draft);
    levelData = std::move(level);
    // The entries hold points of the old track and would put them into the new one.
    changeLog.Clear();
    keptRuns.clear();
    // Has to match the new track before FindRuns is next called, or its runs would be filed under
    // the old shape.
    shape = ShapeOf(trackData());
    camera = {};
    // Set directly, so that KeepViewSteady sees no difference between the two tracks and leaves
    // the fresh camera alone.
    shownLapStep = TrackUtil::LapStep(trackData());
    if (overlay) {
        overlay->ShowEnvironment(draftMeta->environment);
        overlay->replayList->Clear();
        overlay->startPosition->Reset();
    }
    // The event alone: OnTrackChanged would also save the draft, which nobody has edited yet.
    onTrackChanged();
    Deselect();
}

void Editor::Restart() {
    const auto draft = DraftMeta::New();
    Begin(draft, LevelData(std::make_shared<LevelMeta>(*draft)));
}

void Editor::OnCreate() {
    HandTo(object());
    Service<DraftManager>().isEditorOpen = true;
    shape = ShapeOf(trackData());
    if (TopBar::instance()) TopBar::SetActive(false);
}

// Runs for the editor's own parts at creation, and again in Enter for those of each mode, which do
// not exist before.
void Editor::HandTo(const SceneObject& parts) {
    parts.ForEach<EditorPart>([this](EditorPart& part) { part.owner = this; }, true);
}

void Editor::OnRemove() {
    // The handler that would start the waiting save is bound to this editor, so it starts now,
    // even beside one that is running.
    if (nextSave) StartSave();
    if (FindService<DraftManager>()) Service<DraftManager>().isEditorOpen = false;
    if (TopBar::instance()) TopBar::SetActive(true);
}

void Editor::OnFirstFrame() {
    if (overlay) SelectTool(SculptToolType::Curve);
}

// --- Tools, and what takes the place of the board

void Editor::SelectTool(SculptToolType type) {
    // toolType is Curve from the beginning, but there is no tool yet, so the first call for Curve
    // still goes through.
    if (tool && toolType == type) return;
    toolType = type;
    tool = nullptr;
    if (!overlay) return;
    overlay->object().ForEach<EditorTool>(
        [&](EditorTool& each) {
            // The chosen tool is hidden as well; OnLateFrame shows it when it has work.
            each.Show(false);
            if (each.type == type) tool = &each;
        },
        true);
    overlay->ShowTool(type);
    TellTool();
}

void Editor::GoToMode(EditorModeType type) {
    Cover([this, type] { Enter(type); });
}

void Editor::Enter(EditorModeType type) {
    LeaveMode();
    overlay->object().SetActive(false);
    // The type Test leads to the template "Editor/TestMode", so a new mode needs a template with a
    // matching name.
    const std::string name = "Editor/" + std::string(NameOf(type)) + "Mode";
    mode = Resources::Load<Template>(name)->Instantiate(&object());
    HandTo(*mode);
    // The screen stays covered until the mode says that it is ready. If it fails, GoToBoard
    // uncovers the screen instead.
    const Promise<> ready = mode->Find<IEditMode>()->OnEnter();
    ready.Done(*this, [] { ScreenFade::Hide(); });
    ready.Fail(*this, [this](const Failure& failure) {
        GoToBoard();
        GenericErrorPopup::Open()->Init(failure);
    });
}

void Editor::LeaveMode() {
    if (mode) {
        mode->Find<IEditMode>()->OnLeave();
        mode->RemoveNow();
    }
    // A mode may have shown the bar, so it is hidden again even when the board comes next.
    if (TopBar::instance()) TopBar::SetActive(false);
}

void Editor::GoToBoard() {
    Cover([this] {
        LeaveMode();
        overlay->object().SetActive(true);
        // The first touch of the board is not meant to draw on it.
        if (toolType == SculptToolType::Draw) SelectTool(SculptToolType::Curve);
        ScreenFade::Hide();
    });
}

void Editor::ToTestMode() {
    Service<DraftManager>().ForceUpdate();
    GoToMode(EditorModeType::Test);
}

void Editor::Publish() {
    asksForTrackName = true;
    // With a name from before, asksForTrackName stays true; it turns false only when the name is
    // given on this very way.
    if (!draftMeta->isUnnamed()) return GoToMode(EditorModeType::Publish);
    EditorTrackNamePopup::GetTrackName("", EditorTrackNamePopup::Use::WayToPublish)
        .Done(*this, [this](const std::string& name) {
            draftMeta->name = name;
            asksForTrackName = false;
            Save();
            GoToMode(EditorModeType::Publish);
        });
}

void Editor::Cover(std::function<void()> whenCovered) {
    // The closure holds what SwitchOff returns, so that input stays off for as long as the closure
    // is kept.
    ScreenFade::Freeze(
        [noInput = Service<EventSystem>().SwitchOff(), action = std::move(whenCovered)] { action(); });
}

// --- The track

bool Editor::Do(Change change) {
    const ChangeLog::Entry* done = changeLog.Do(levelData.trackData, std::move(change), toolType);
    // The track is as it was, so there is nothing to follow or save.
    if (!done) return false;
    KeepViewSteady(trackData());
    MoveAlong(done->startOffset);
    if (selection.hasSelection()) {
        selection.Offset(done->startOffset);
        selection.FitHeight(trackData());
        if (tool) tool->OffsetSelection(done->startOffset);
    }
    // The tool is told only when clamping has changed the selection.
    if (selection.ClampToTrackData(trackData())) TellTool();
    OnTrackChanged();
    return true;
}

void Editor::Undo() {
    if (const auto* undone = changeLog.Undo(levelData.trackData)) Follow(*undone, true);
}

void Editor::Redo() {
    if (const auto* redone = changeLog.Redo(levelData.trackData)) Follow(*redone, false);
}

void Editor::Follow(const ChangeLog::Entry& entry, bool isUndone) {
    const Change& change = entry.change;
    // Undoing moves the lap back to where it began before the edit.
    const Vector3 offset = isUndone ? -entry.startOffset : entry.startOffset;
    // Comes before ApplyToolSettings below, as the settings belong to the tool that made the edit.
    SelectTool(entry.tool);
    // Counts with the lap selected so far, so it must run before another is chosen below.
    KeepViewSteady(trackData());
    MoveAlong(offset);
    if (change.updateSelection) {
        if (!selection.hasSelection()) {
            const int lap = TrackUtil::GetLapFromPosition(trackData(), camera.position.x);
            // Laps count from 0: with 3 laps, a camera beyond the finish gets lap 2.
            selection.lap = std::min(lap, trackData().laps - 1);
        }
        // Each area fits the track as it is now: areaBefore is from before the lap was moved,
        // while the clip was moved with it.
        const Rect& area = isUndone ? change.areaBefore : change.clipAfter.selectedArea;
        selection.Select(area.left(), area.right(), trackData());
    } else {
        selection.Offset(offset);
    }
    selection.ClampToTrackData(trackData());
    TellTool();
    const auto& settings = isUndone ? change.toolSettingsBefore : change.toolSettingsAfter;
    if (change.updateSelection && settings && tool) tool->ApplyToolSettings(*settings);
    OnTrackChanged();
}

// The order matters: FindRuns needs a fresh cache, and the list of replays and the save need the
// runs that it finds.
void Editor::OnTrackChanged() {
    levelData.trackData.InvalidateCache();
    FindRuns();
    if (overlay) overlay->replayList->InvalidateReplays();
    MarkAsDirty();
    onTrackChanged();
    Save();
}

// Nobody could fairly beat a run on another track.
void Editor::FindRuns() {
    // Files the runs under the shape they were ridden on. An empty list is not filed, so it cannot
    // replace runs that are kept.
    if (!levelData.replays.empty()) keptRuns[shape] = std::exchange(levelData.replays, {});
    shape = ShapeOf(trackData());
    // Runs ridden on A are put away when an edit makes it B, and an undo back to A finds them
    // here. If the shape is unchanged, they come straight back.
    if (auto kept = keptRuns.extract(shape)) levelData.replays = std::move(kept.mapped());
}

void Editor::MoveAlong(const Vector3& offset) {
    camera.position += Vector2(offset);
    onOffset(offset);
}

// Each lap begins where the one before it ends, so an edit of the lap moves all others. The player goes on
// seeing what he had before his eyes.
void Editor::KeepViewSteady(const TrackData& shown) {
    const Vector3 step = TrackUtil::LapStep(shown);
    // If a lap's step grows from (100, 0) to (103, 1) while lap 2 is selected, the view moves by
    // (6, 2). On lap 0 it stays.
    const Vector3 shift = (step - std::exchange(shownLapStep, step)) * static_cast<float>(selection.lap);
    if (shift != Vector3(0)) MoveAlong(shift);
}

void Editor::OnLateFrame() {
    // The dirty flag is kept meanwhile, so the preview is rebuilt when the board is back.
    if (mode) return;
    if (overlay) camera.Fit(overlay->board->size());
    if (std::exchange(isDirty, false)) {
        // Starts from the real track each time, so that previews do not add up.
        preview.emplace(trackData());
        if (tool) tool->Preview(*preview);
        onPreview(*preview);
        // The preview may have another lap step than the track, and the view follows it just as it
        // follows an edit.
        KeepViewSteady(*preview);
    }
    if (tool) tool->Show(tool->hasWork());
}

// --- The selection

void Editor::TellTool() {
    if (tool) tool->OnSelectionChanged();
    MarkAsDirty();
}

void Editor::Select(float left, float right) {
    selection.Select(left, right, trackData());
    selection.ClampToTrackData(trackData());
    TellTool();
}

void Editor::SelectPlace(float x) {
    // An area without width or height at the height of the track. Unlike in Select, it is not
    // clamped to the lap.
    selection.Select({x, trackData().GetElevation(x), 0, 0});
    TellTool();
}

void Editor::Deselect() {
    selection.Deselect();
    TellTool();
}

Vector2 Editor::ToHUD(const Vector3& onLap) const {
    // Uses the previewed track, so that places match what the player sees during a change. FromHUD
    // has to use the same one to be its inverse.
    const TrackData& track = intermediateTrackData();
    return camera.TransformWorldPointToHUD({TrackUtil::ToWorldX(track, onLap.x, selection.lap),
                                            TrackUtil::ToWorldY(track, onLap.y, selection.lap)});
}

Vector2 Editor::FromHUD(const Vector2& place) const {
    const TrackData& track = intermediateTrackData();
    const Vector2 world = camera.TransformHUDPointToWorld(place);
    return {TrackUtil::ToLocalLapX(track, world.x, selection.lap),
            TrackUtil::ToLocalLapY(track, world.y, selection.lap)};
}

Rect Editor::AreaOnHUD(const Rect& onLap) const {
    const Vector2 low = ToHUD({onLap.left(), onLap.bottom(), 0}),
                  high = ToHUD({onLap.right(), onLap.top(), 0});
    return Rect::FromEdges(low.x, low.y, high.x, high.y);
}

// --- The draft

LevelData Editor::levelToRide() const {
    LevelData level = levelData;
    // A separate copy, so that the name shown for an unnamed draft is not written into the draft.
    level.meta = std::make_shared<LevelMeta>(*draftMeta);
    level.meta->name = draftMeta->shownName();
    return level;
}

Promise<> Editor::Save() {
    draftMeta->modified = Application::Current().clock.utcNow().ToLocal();
    if (!nextSave) nextSave.emplace();
    // Taken before StartSave, which empties nextSave. Three calls during a running save get the
    // same promise, and one save follows for them.
    const Promise<> saved = nextSave->promise();
    if (savesRunning == 0) StartSave();
    return saved;
}

void Editor::StartSave() {
    // Needs nextSave to be set. Emptying it lets later requests gather for a save of their own.
    const Deferred<> outcome = *std::exchange(nextSave, std::nullopt);
    // A count and not a flag, since Begin and OnRemove may start a save while another runs.
    ++savesRunning;
    const Promise<> saved = Service<DraftManager>().Save(draftMeta, levelData);
    saved.Settle(outcome);
    saved.Done(*this, [this] { hasTold = false; });
    saved.Fail(*this, [this](const Failure& failure) {
        // Tells the player once for a row of failures; the next save that succeeds resets this.
        if (!std::exchange(hasTold, true)) {
            Service<EventSystem>().BeginUnasked();
            AlertPopup::Show(AlertPopup::Type::Ok, "Editor/SaveFailedTitle", "Editor/SaveFailedText");
        }
        Log::Error("The draft could not be saved: " + failure.message);
        StartRoutine(TryAgain());
    });
    saved.Finally(*this, [this] {
        // Only the last save to end starts the waiting one.
        if (--savesRunning == 0 && nextSave) StartSave();
    });
}

Routine Editor::TryAgain() {
    co_await UnscaledSeconds(5);
    // The running save has the newer state, and if it fails, it starts its own wait.
    if (savesRunning > 0) co_return;
    // Requests that are already waiting are served by this try; otherwise it needs a promise of
    // its own.
    if (!nextSave) nextSave.emplace();
    StartSave();
}

}  // namespace LevelEditor
