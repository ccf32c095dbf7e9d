#include "game/editor/Editor.h"

#include "engine/core/Application.h"
#include "engine/core/Routine.h"
#include "engine/data/Type.h"
#include "game/editor/TrackUtil.h"
#include "game/levels/DraftManager.h"
#include "game/levels/LevelMeta.h"
#include "game/menus/AlertPopup.h"

#include <algorithm>
#include <cmath>

using namespace Engine;

namespace LevelEditor {

ENGINE_TYPE(Editor)

// --- The track

bool Editor::Do(Change change) {
    const SculptToolType type = tool ? tool->type : SculptToolType::Curve;
    const ChangeLog::Entry* done = changeLog.Do(levelData.trackData, std::move(change), type);
    if (!done) return false;
    KeepViewSteady(trackData());
    MoveAlong(done->startOffset);
    if (selection.hasSelection()) {
        selection.Offset(done->startOffset);
        selection.FitHeight(trackData());
        if (tool) tool->OffsetSelection(done->startOffset);
    }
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
    const Vector3 offset = isUndone ? -entry.startOffset : entry.startOffset;
    KeepViewSteady(trackData());
    MoveAlong(offset);
    if (change.updateSelection) {
        if (!selection.hasSelection()) {
            const int lap = TrackUtil::GetLapFromPosition(trackData(), camera.position.x);
            selection.lap = std::min(lap, trackData().laps - 1);
        }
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

void Editor::OnTrackChanged() {
    MarkAsDirty();
    onTrackChanged();
    Save();
}

void Editor::MoveAlong(const Vector3& offset) {
    camera.position += Vector2(offset);
    onOffset(offset);
}

// Each lap begins where the one before it ends, so an edit of the lap moves all others. The player goes on
// seeing what he had before his eyes.
void Editor::KeepViewSteady(const TrackData& shown) {
    const Vector3 step = TrackUtil::LapStep(shown);
    const Vector3 shift = (step - std::exchange(shownLapStep, step)) * static_cast<float>(selection.lap);
    if (shift != Vector3(0)) MoveAlong(shift);
}

void Editor::OnLateFrame() {
    if (std::exchange(isDirty, false)) {
        preview.emplace(trackData());
        if (tool) tool->Preview(*preview);
        KeepViewSteady(*preview);
    }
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
    selection.Select({x, trackData().GetElevation(x), 0, 0});
    TellTool();
}

void Editor::Deselect() {
    selection.Deselect();
    TellTool();
}

// --- The draft

void Editor::Restart() {
    if (nextSave) StartSave();  // which is still to have the old one
    draftMeta = DraftMeta::New();
    levelData = LevelData(std::make_shared<LevelMeta>(*draftMeta));
    changeLog.Clear();
    camera.position = EditorCamera().position;
    shownLapStep = TrackUtil::LapStep(trackData());
    onTrackChanged();
    Deselect();
}

Promise<> Editor::Save() {
    draftMeta->modified = Application::Current().clock.utcNow().ToLocal();
    if (!nextSave) nextSave.emplace();
    const Promise<> saved = nextSave->promise();
    if (savesRunning == 0) StartSave();
    return saved;
}

void Editor::StartSave() {
    const Deferred<> outcome = *std::exchange(nextSave, std::nullopt);
    ++savesRunning;
    const Promise<> saved = DraftManager::instance().Save(draftMeta, levelData);
    saved.Settle(outcome);
    saved.Done(*this, [this] { hasTold = false; });
    saved.Fail(*this, [this](const Failure& failure) {
        if (!std::exchange(hasTold, true))
            AlertPopup::Show(AlertPopup::Type::Ok, "Editor/SaveFailedTitle", "Editor/SaveFailedText");
        Log::Error("The draft could not be saved: " + failure.message);
        StartRoutine(TryAgain());
    });
    saved.Finally(*this, [this] {
        if (--savesRunning == 0 && nextSave) StartSave();
    });
}

Routine Editor::TryAgain() {
    co_await UnscaledSeconds(5);
    if (savesRunning > 0) co_return;
    if (!nextSave) nextSave.emplace();
    StartSave();
}

}  // namespace LevelEditor
