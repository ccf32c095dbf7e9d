/*
 * Changes the draft's name, laps and environment in place, as soon as the player does, and saves
 * an edited draft when the popup leaves. Init has to come first, since the other steps reach the
 * draft through the editor it stores. While a key is awaited for a binding, the canvas takes no
 * keys and the way back is shut.
 */
#include "game/editor/EditorLevelOptionsPopup.h"

#include "engine/data/FormatError.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "game/editor/Editor.h"
#include "game/editor/EditorBikeInventoryPopup.h"
#include "game/editor/HUDEditor.h"
#include "game/levels/Level.h"
#include "game/levels/TrackName.h"
#include "game/levels/TrackRules.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/race/PlayerInput.h"

#include <algorithm>
#include <array>

using namespace Engine;
using LevelEditor::Editor;

ENGINE_TYPE(EditorLevelOptionsPopup)

namespace {

// As the cards have them.
constexpr std::array environments{LevelEnvironmentType::Quarry, LevelEnvironmentType::Iceland};

}  // namespace

void EditorLevelOptionsPopup::Init(Editor& shownEditor) {
    editor = shownEditor;
    levelNameInputField->validate = TrackName::Validate;
    levelNameInputField->mostCharacters = static_cast<int>(TrackName::maxLength);
    levelNameInputField->SetText(editor->draftMeta->isUnnamed() ? "" : editor->draftMeta->name);
    lapsText->text = std::to_string(editor->trackData().laps);
    const auto card = std::ranges::find(environments, editor->draftMeta->environment);
    // A card's number is its place in environments, 0 for Quarry and 1 for Iceland; -1 stands for
    // a world without a card.
    environmentList->Choose(card == environments.end() ? -1 : static_cast<int>(card - environments.begin()));
}

void EditorLevelOptionsPopup::BeforeLeave() {
    // The player may leave while a key is still awaited.
    Service<PlayerInput>().StopListening();
    if (editor->draftMeta->isEdited()) editor->Save();
}

// Too short a name is none; the one before stays.
void EditorLevelOptionsPopup::OnLevelNameChanged() {
    const std::string& name = levelNameInputField->text();
    if (TrackName::IsLongEnough(name)) editor->draftMeta->name = TrackName::Trim(name);
    tooShort->SetActive(TrackName::IsTooShort(name));
}

void EditorLevelOptionsPopup::ChangeLaps(int change) {
    constexpr int mostLaps = 99;
    int& laps = editor->levelData.trackData.laps;
    // Holds the laps between 1 and 99: one more than 99 gives 99 again, and the method returns
    // with nothing changed.
    const int wanted = std::clamp(laps + change, 1, mostLaps);
    if (wanted == laps) return;
    // Only an increase is tried out first, on a copy, so that a FormatError leaves the draft's
    // laps as they were.
    if (wanted > laps) {
        TrackData longer = editor->trackData();
        longer.laps = wanted;
        try {
            // The course is thrown away; what matters is whether it can be built.
            BuildCourse(longer, Level::vertexSpacing);
        } catch (const FormatError& error) {
            return GenericErrorPopup::Open()->Init(Failure(error.what()));
        }
    }
    laps = wanted;
    lapsText->text = std::to_string(laps);
    // The selection counts laps from 0. When 3 laps become 2, a selection on lap 2 is dropped and
    // the lap set to 1.
    if (editor->selection.lap >= laps) {
        editor->Deselect();
        editor->selection.lap = laps - 1;
    }
    editor->OnTrackChanged();
}

void EditorLevelOptionsPopup::OnClickEnvironment(int card) {
    // The card has to be 0 or 1, an index into environments.
    editor->draftMeta->environment = environments[static_cast<size_t>(card)];
    // The variation goes back to the default even when the same card is pressed again.
    editor->draftMeta->environmentVariation = "default";
    editor->overlay->ShowEnvironment(editor->draftMeta->environment);
}

void EditorLevelOptionsPopup::OnClickBikeInventory() {
    EditorBikeInventoryPopup::Open();
}

// --- The keys

void EditorLevelOptionsPopup::OnClickBindKeys() {
    optionsContent->SetActive(false);
    rebindContent->SetActive(true);
}

void EditorLevelOptionsPopup::OnClickClearBinds() {
    PlayerInput::ClearBindings();
}

// A key that is about to be bound does nothing else.
void EditorLevelOptionsPopup::OnFrame() {
    canvas->canvas->takesKeys = !Service<PlayerInput>().isListening();
}

void EditorLevelOptionsPopup::OnBack() {
    if (!Service<PlayerInput>().isListening()) Popup::OnBack();
}
