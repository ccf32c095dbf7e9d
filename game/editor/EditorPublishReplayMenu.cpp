/*
 * Shows the kept runs along with the one too many, and leads from them to the published track.
 * Setup fills the entries from the mode and has to come before the other steps that use the mode;
 * after a deletion it runs again. The entries pass their presses to the menu, which asks the
 * player before a run is lost. Publishing needs a login first, then a name, either asked for or
 * checked for duplicates, and only then is the draft sent.
 */
#include "game/editor/EditorPublishReplayMenu.h"

#include "engine/data/Enum.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "game/account/LoginPopup.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Tracks.h"
#include "game/economy/records/Equipment.h"
#include "game/editor/Editor.h"
#include "game/editor/EditorTrackNamePopup.h"
#include "game/editor/TrackNameValidator.h"
#include "game/foundation/News.h"
#include "game/foundation/RaceTimeUtil.h"
#include "game/levels/DraftManager.h"
#include "game/menus/ActionSuccessPopup.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/GenericActivitySpinnerPopup.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/showroom/MenuBackground.h"

using namespace Engine;
using LevelEditor::Editor;

ENGINE_TYPE(EditorPublishReplayMenu, EditorPublishReplayEntry)

// --- A run

void EditorPublishReplayEntry::Setup(Run shownRun, bool isCurrent) {
    using namespace Utils::RaceTimeUtil;
    run = std::move(shownRun);
    filled->SetActive(run != nullptr);
    empty->SetActive(!run);
    currentBackground->SetActive(isCurrent);
    time->text =
        run ? FormatTime(run->header.finishTime, defaultInvalidScoreText, defaultTimeFormat) : "--:--.---";
    // Without a run the buttons are dead, so that a press cannot send a null run to the menu.
    for (Control* button : buttons) button->isInteractable = run != nullptr;
}

void EditorPublishReplayEntry::OnClickDelete() {
    object().FindInParents<EditorPublishReplayMenu>()->Delete(run);
}

void EditorPublishReplayEntry::OnClickPreview() {
    object().FindInParents<EditorPublishReplayMenu>()->Preview(run);
}

// --- All of them

void EditorPublishReplayMenu::Setup(LevelEditor::EditorPublishMode& publishMode, const Run& newRun) {
    mode = publishMode;
    // Remembered so that the same run is still marked when Delete fills the entries again.
    currentReplay = newRun;
    const auto& runs = mode->runs();
    for (size_t i = 0; i < entries.size(); ++i) {
        const bool isLast = i + 1 == entries.size();
        // The last entry belongs to the run too many, the others to the kept runs in their order.
        // With four entries and two runs, the first two are filled and the third is empty.
        const Run run = isLast ? mode->overflowReplay : i < runs.size() ? runs[i] : nullptr;
        // The first test is needed because an empty entry and a missing currentReplay are both
        // null and would count as equal.
        entries[i]->Setup(run, run && run == currentReplay);
    }
    // With four entries the last one appears once three runs are kept, as 3 + 1 reaches 4, even
    // while it is still empty.
    entries.back()->object().SetActive(runs.size() + 1 >= entries.size());
    // Locked while a run is waiting. Deleting one of the runs makes room, and the Setup that
    // follows unlocks it.
    publishButton->isInteractable = !mode->overflowReplay;
    const auto environment = LevelEnvironmentTypeMethods::Safe(mode->editor().draftMeta->environment);
    world->texture = Resources::Load<Texture>("Worlds/" + std::string(NameOf(environment)));
}

void EditorPublishReplayMenu::BeforeEnter() {
    MenuBackground& stage = MenuBackground::Load();
    stage.ShowPodiumBackground();
    stage.Show(UserDataManager::Get<ZarvoNet::Qrux::UserData::Equipment>().data);
}

void EditorPublishReplayMenu::AskForRoom() {
    using ZarvoNet::API::Qrux::GetPublishedLevelsFromUser;
    if (!Service<ZarvoNet::GlobalSettings>().isLoggedIn()) return;
    // A page of one track is enough, since only the slot counts of the answer are read.
    GetPublishedLevelsFromUser::SendRequest(*this, {.pageSize = 1}).Done(*this, [this](const auto& answer) {
        // Five used of five is full. If either number is missing, the player is not warned.
        const bool isFull = answer.usedSlots && answer.maxSlots && *answer.usedSlots >= *answer.maxSlots;
        // The answer may arrive when a ride has already begun; the pause shows that the player is
        // still in the menu.
        if (!isFull || !mode->gameCore.isPaused) return;
        AlertPopup::ShowNonLocalized(AlertPopup::Type::Ok,
                                     Localisation::Text("Menus/EditorPublishReplayMenu/NoRoom"),
                                     Localisation::Text("Menus/EditorPublishReplayMenu/NoRoomDesc",
                                                        {{"MAX", std::to_string(*answer.maxSlots)}}));
    });
}

// Taken by value, so that the run lives on until the answer, even if its entry is filled anew
// meanwhile.
void EditorPublishReplayMenu::Delete(Run run) {
    AlertPopup::Show(AlertPopup::Type::Warning, "General/Confirm", "Menus/EditorPublishReplayMenu/DeleteRun")
        .Done(*this, [this, run = std::move(run)](AlertPopup::Button answer) {
            if (answer != AlertPopup::Button::Yes) return;
            mode->DeleteReplay(run);
            // The waiting run may have moved up, so all entries are filled again, not just the one
            // that was deleted.
            Setup(*mode, currentReplay);
        });
}

// The run that has found no place stays behind.
void EditorPublishReplayMenu::OnClickClose() {
    // With no run waiting there is nothing to lose, and the player leaves without being asked.
    if (!mode->overflowReplay) return mode->editor().GoToBoard();
    AlertPopup::Show(AlertPopup::Type::Warning, "Menus/EditorPublishReplayMenu/MaxReplays",
                     "Menus/EditorPublishReplayMenu/LoseRun")
        .Done(*this, [this](AlertPopup::Button answer) {
            if (answer == AlertPopup::Button::Yes) mode->editor().GoToBoard();
        });
}

void EditorPublishReplayMenu::OnClickRecord() {
    // A further ride would end in Keep, which would write its run over the one that waits.
    if (!mode->overflowReplay) return mode->RecordNewReplay();
    AlertPopup::Show(AlertPopup::Type::Ok, "Menus/EditorPublishReplayMenu/MaxReplays",
                     "Menus/EditorPublishReplayMenu/MaxReplaysDesc");
}

// --- Publishing

void EditorPublishReplayMenu::OnClickPublish() {
    if (!Service<ZarvoNet::GlobalSettings>().isLoggedIn()) {
        LoginPopup& login = *LoginPopup::Open();
        // Holds a Ref and not this, as the menu may be gone by the time of the login. If it is
        // still there, publishing starts again from the top and now gets past this check.
        login.onLoggedIn = [menu = Ref(*this)](bool) {
            if (menu) menu->OnClickPublish();
        };
        return login.SignInAsGuest();
    }
    const Editor& editor = mode->editor();
    const std::string name = editor.draftMeta->isUnnamed() ? "" : editor.draftMeta->name;
    // Even a draft with a name is asked about while asksForTrackName is set; the popup then
    // receives the present name.
    if (editor.asksForTrackName || name.empty()) {
        EditorTrackNamePopup::GetTrackName(name, EditorTrackNamePopup::Use::Publish)
            .Done(*this, [this](const std::string& given) { Publish(given); });
        return;
    }
    // The draft is sent only after this check. If it fails, publishing ends with a line in the
    // log.
    TrackNameValidator::WarnIfDuplicateName(*this, name)
        .Done(*this, [this, name] { Publish(name); })
        .Fail([](const Failure& failure) { Log::Warning("Not published: " + failure.message); });
}

void EditorPublishReplayMenu::Publish(const std::string& trackName) {
    const Editor& editor = mode->editor();
    // The inner function captures by reference, trackName included, so it relies on being called
    // before Wait returns.
    const auto published =
        GenericActivitySpinnerPopup::Wait(Localisation::Text("Editor/Publishing"), [&](Component& listener) {
            return DraftManager::Publish(listener, editor.draftMeta, editor.levelData, trackName,
                                         editor.trackData().laps);
        });
    published.Done(*this, [] {
        ActionSuccessPopup& success = *ActionSuccessPopup::Open();
        success.details->SetTerm("Menus/Success/Published");
        // The news waits until the editor has been left. Neither callback captures this menu,
        // which may no longer exist by then.
        success.onClose = [] { Editor::Exit().Done([] { News<LevelEditor::TrackPublished>()({}); }); };
    });
    // The menu is not closed here, so the player can try again after the error.
    published.Fail(*this, [](const Failure& failure) { GenericErrorPopup::Open()->Init(failure); });
}
