/*
 * Opens and shuts the menu and sends each choice on, to a popup, to the editor or into a file for
 * another game. An export runs through a chain of callbacks: the player gives a name, the writer
 * fills a stream in memory, and the stream's content is saved under that name in the temporary
 * folder.
 */
#include "game/editor/EditorContextMenu.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "engine/input/Browser.h"
#include "game/editor/Editor.h"
#include "game/editor/EditorLevelOptionsPopup.h"
#include "game/editor/EditorTrackNamePopup.h"
#include "game/foundation/FileUtil.h"
#include "game/foundation/PathUtil.h"
#include "game/foundation/RaceTimeUtil.h"
#include "game/levels/BrizlTrack.h"
#include "game/levels/VeskTrack.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/options/OptionsPopup.h"

using namespace Engine;
using LevelEditor::Editor;

ENGINE_TYPE(EditorContextMenu)

namespace {

// Whether a ride can take so long that it gets no time.
bool IsLong(const TrackData& track) {
    constexpr float usualSpeed = 13;  // m/s
    // Compares metres with metres: if maxReplaySeconds were 600, a track would be long above 7800
    // m.
    return track.totalTrackLength() + track.lapOffset > usualSpeed * Utils::RaceTimeUtil::maxReplaySeconds;
}

// Says where it is, also where nothing opens the folder.
void ShowFile(const Utils::Path& file) {
    AlertPopup::ShowNonLocalized(
        AlertPopup::Type::Ok, Localisation::Text("HUD/Editor/ExportedTitle"),
        Localisation::Text("HUD/Editor/ExportedText", {{"FILE", file.unsafePath().string()}}));
    // Opens the folder, not the file itself.
    Browser::Open("file://" + file.dir.string());
}

}  // namespace

bool EditorContextMenu::isShowing() const {
    return panel->isActiveItself();
}

void EditorContextMenu::SetShowing(bool isShown) {
    panel->SetActive(isShown);
    // Decided anew at each showing and hiding, from the tool that is selected at that moment.
    exports->SetActive(editor().selectedToolType() != SculptToolType::Material);
}

void EditorContextMenu::OnClickOptions() {
    SetShowing(false);
    EditorLevelOptionsPopup::Open()->Init(editor());
}

void EditorContextMenu::OnClickPublish() {
    // Checked before the menu is shut, so that it is still open behind the alert.
    if (!editor().draftMeta->canBePublished()) {
        AlertPopup::Show(AlertPopup::Type::Ok, "HUD/Editor/CantPublishTitle",
                         "HUD/Editor/CantPublishEmptyTrack");
        return;
    }
    SetShowing(false);
    // A track of usual length goes straight on; a long one is published only after a Yes.
    if (!IsLong(editor().trackData())) return editor().Publish();
    AlertPopup::Show(AlertPopup::Type::YesNo, "HUD/Editor/LongTrackTitle", "HUD/Editor/LongTrack")
        .Done(*this, [this](AlertPopup::Button answer) {
            if (answer == AlertPopup::Button::Yes) editor().Publish();
        });
}

void EditorContextMenu::OnClickGlobalSettings() {
    SetShowing(false);
    OptionsPopup::Open()->Init();
}

void EditorContextMenu::OnClickNew() {
    editor().Restart();
}

// --- For other games

void EditorContextMenu::OnClickExportVesk() {
    // The ending brings its own dot, as Export appends it to the file name unchanged.
    Export(".trk", VeskTrack::Export);
}

void EditorContextMenu::OnClickExportBrizl() {
    Export(".track", BrizlTrack::Export);
}

void EditorContextMenu::Export(const std::string& ending, Writer write) {
    SetShowing(false);
    const DraftMeta& draft = *editor().draftMeta;
    // For an unnamed draft the name it holds is not handed over, but an empty one.
    EditorTrackNamePopup::GetTrackName(draft.isUnnamed() ? "" : draft.name)
        .Done(*this, [this, ending, write](const std::string& name) {
            // The level is written as it is when the name arrives, not as it was at the click. The
            // name serves the file alone; the draft keeps its own.
            MemoryStream stream;
            write(stream, editor().levelData);
            const Utils::Path file(Utils::PathUtil::TempPath(), Utils::PathUtil::FileNameOf(name) + ending);
            // Both callbacks hold a copy of the path, since they may run after this one has
            // returned.
            Utils::FileUtil::SaveFile(file, std::move(stream.content))
                .Done(*this, [file] { ShowFile(file); })
                .Fail(*this, [file](const Failure& failure) {
                    Utils::FileUtil::ForgetFailedSaves(file.unsafePath());
                    GenericErrorPopup::Open()->Init(failure);
                });
        });
}
