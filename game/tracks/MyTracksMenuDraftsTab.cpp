/*
 * Shows the drafts of the local store as rows that can be sorted and searched, and carries out
 * what is pressed on a row. Populate copies the manifest into drafts, Sort orders them and reloads
 * the list, Filter picks filteredDrafts, and FillRow hands one of these to a row. The copy does
 * not follow the store by itself, so Populate or ShowNew must run after a change there. Rows leave
 * the answers to their dialogs and loads to the tab, which outlasts a row's use for one draft.
 */
#include "game/tracks/MyTracksMenuDraftsTab.h"

#include "engine/core/Application.h"
#include "engine/data/Culture.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "game/backend/ErrorUtil.h"
#include "game/editor/DuplicateTrackPopup.h"
#include "game/editor/Editor.h"
#include "game/foundation/TimeUtil.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/GenericActivitySpinnerPopup.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/tracks/MyTracksMenu.h"

#include <algorithm>
#include <utility>

using namespace Engine;

ENGINE_TYPE(MyTracksMenuDraftsTab, MyTracksMenuDraftEntry)

// --- The list

void MyTracksMenuDraftsTab::OnCreate() {
    TrackTab::OnCreate();
    // Matches the initial value of order: column 0 is the name, 1 the creation date, 2 the date of
    // the last change.
    ShowOrder(1, Sorting::Descending);
}

void MyTracksMenuDraftsTab::OnShow() {
    constexpr float freshFor = 30;  // seconds
    const int count = Service<DraftManager>().modificationCount();
    // The empty optional differs from any count, so the first showing fills the list; later ones
    // do so when the store has changed in between.
    if (std::exchange(draftModificationCount, count) != count) ShowNew();
    if (Utils::TimeUtil::IsOlderThanSeconds(lastDownloadTime, freshFor)) DownloadDrafts();
}

void MyTracksMenuDraftsTab::ShowNew() {
    Populate();
    // The newest is the one changed last, whatever the list is sorted by.
    const auto newest =
        std::ranges::max_element(drafts, {}, [](const Draft& draft) { return draft->modified; });
    // The test for end() covers a player without drafts. The search is cleared only if it would
    // hide the newest draft; otherwise it stays as typed.
    if (newest != drafts.end() && !menu().FilterDraftMeta(**newest)) menu().filterInputField->SetText("");
}

Promise<DraftManager::Manifest> MyTracksMenuDraftsTab::DownloadDrafts() {
    // Noted when the request starts, not when it succeeds, so a failed download also holds off the
    // next automatic one for 30 seconds. Pulling the list down does not look at this time.
    lastDownloadTime = Application::Current().clock.utcNow();
    return DraftManager::GetManifest(*this).Done(*this, [this] { Populate(); });
}

void MyTracksMenuDraftsTab::OnLoadMoreHelperRefresh() {
    BeginRefresh();
    const auto download = DownloadDrafts();
    // Finally runs on success and on failure, so that the refresh begun above is ended either way.
    // The lambda holds the promise because it reads the failure out of it.
    download.Finally(*this,
                     [this, download] { EndRequest(download.isRejected() ? &download.failure() : nullptr); });
}

void MyTracksMenuDraftsTab::Populate() {
    drafts = Service<DraftManager>().manifest();
    // The manifest still contains drafts that are marked as deleted.
    std::erase_if(drafts, [](const Draft& draft) { return draft->isDeleted; });
    // Sorting by the present order also reloads the rows, so nothing more is needed for that here.
    Sort(order);
    list().noTracks->SetActive(drafts.empty());
}

size_t MyTracksMenuDraftsTab::Filter() {
    filteredDrafts.clear();
    for (const Draft& draft : drafts)
        if (menu().FilterDraftMeta(*draft)) filteredDrafts.push_back(draft);
    return filteredDrafts.size();
}

void MyTracksMenuDraftsTab::FillRow(TrackRow& row, size_t track) {
    row.object().Find<MyTracksMenuDraftEntry>()->Init(*this, filteredDrafts[track]);
}

// --- Its order

void MyTracksMenuDraftsTab::Sort(Order newOrder) {
    // A new order starts at the top. Populate passes the order that is already set, and so keeps
    // the player's place.
    if (std::exchange(order, newOrder) != newOrder) list().scroller->SetScrolled({0, 0});
    // Called once for each pair of orders, and at most one call acts. With None the drafts stay as
    // the manifest has them.
    const auto sort = [&](Order ascending, Order descending, auto key) {
        if (order != ascending && order != descending) return;
        std::ranges::stable_sort(drafts, key);
        // Equal drafts are turned round too: A and B of the same date stand as A, B when ascending
        // and as B, A when descending.
        if (order == descending) std::ranges::reverse(drafts);
    };
    sort(Order::NameAsc, Order::NameDesc, [](const Draft& a, const Draft& b) {
        return Culture::Current().Compare(a->shownName(), b->shownName(), true) < 0;
    });
    sort(Order::CreatedAsc, Order::CreatedDesc,
         [](const Draft& a, const Draft& b) { return a->created < b->created; });
    sort(Order::ModifiedAsc, Order::ModifiedDesc,
         [](const Draft& a, const Draft& b) { return a->modified < b->modified; });
    ReloadList();
}

void MyTracksMenuDraftsTab::SortByNewest() {
    ShowOrder(1, Sorting::Descending);
    Sort(Order::CreatedDesc);
}

void MyTracksMenuDraftsTab::OnClickOrderName() {
    // The first click on this column sorts from A on, and a further click turns it round. The date
    // columns begin with the latest instead.
    const bool isTurned = order == Order::NameAsc;
    ShowOrder(0, isTurned ? Sorting::Descending : Sorting::Ascending);
    Sort(isTurned ? Order::NameDesc : Order::NameAsc);
}

void MyTracksMenuDraftsTab::OnClickOrderCreated() {
    const bool isTurned = order == Order::CreatedDesc;
    ShowOrder(1, isTurned ? Sorting::Ascending : Sorting::Descending);
    Sort(isTurned ? Order::CreatedAsc : Order::CreatedDesc);
}

void MyTracksMenuDraftsTab::OnClickOrderModified() {
    const bool isTurned = order == Order::ModifiedDesc;
    ShowOrder(2, isTurned ? Sorting::Ascending : Sorting::Descending);
    Sort(isTurned ? Order::ModifiedAsc : Order::ModifiedDesc);
}

// --- A draft

void MyTracksMenuDraftEntry::Init(MyTracksMenuDraftsTab& owner, MyTracksMenuDraftsTab::Draft draft) {
    tab = owner;
    draftMeta = std::move(draft);
    object().Find<TrackRow>()->ShowTrack(draftMeta->shownName(), draftMeta->environment,
                                         draftMeta->environmentVariation);
    const std::string_view date = Culture::Current().shortDate;
    created->text = draftMeta->created.ToText(date);
    // A draft that was not edited gets an empty text, which also wipes what the row showed for its
    // previous draft.
    modified->text = draftMeta->isEdited() ? draftMeta->modified.ToText(date) : "";
}

// Rows are used again for others, so what is to happen keeps the draft that was pressed.

void MyTracksMenuDraftEntry::OnClickEdit() {
    const auto load =
        GenericActivitySpinnerPopup::Wait(Localisation::Text("General/Loading"), [&](Component& listener) {
            return Service<DraftManager>().Load(draftMeta).Then(listener,
                                                                [](const LevelData& level) { return level; });
        });
    // The tab is the listener here, and the draft is captured by value, as draftMeta may be
    // another one by the time the level is loaded.
    load.Done(*tab, [draft = draftMeta](const LevelData& level) { LevelEditor::Editor::Open(draft, level); });
    load.Fail(*tab, [](const Failure& failure) { GenericErrorPopup::Open()->Init(failure); });
}

void MyTracksMenuDraftEntry::OnClickClone() {
    DuplicateTrackPopup::GetTrackName(draftMeta->shownName())
        .Done(*tab, [list = tab, draft = draftMeta](const std::string& name) {
            const auto copy = Service<DraftManager>().Clone(draft, name);
            // ShowNew rather than Populate, so that a search which does not fit the copy's name
            // cannot hide it.
            copy.Done(*list, [list] { list->ShowNew(); });
            copy.Fail(*list, [](const Failure& failure) {
                GenericErrorPopup::Open()->Init(
                    Localisation::Text("Errors/Title"),
                    Localisation::Text("Errors/NoCopy") + "\n" + ErrorUtil::GetUserMessage(failure));
            });
        });
}

void MyTracksMenuDraftEntry::OnClickRemove() {
    AlertPopup::ShowNonLocalized(
        AlertPopup::Type::Warning, Localisation::Text("Menus/MyTracksMenu/DeleteTrackTitle"),
        Localisation::Text("Menus/MyTracksMenu/DeleteTrack", {{"NAME", draftMeta->shownName()}}))
        .Done(*tab, [list = tab, draft = draftMeta](AlertPopup::Button answer) {
            // Any other answer leaves the draft as it is.
            if (answer != AlertPopup::Button::Yes) return;
            Service<DraftManager>().Delete(draft);
            // The tab holds its own copy of the list, so it has to be read again for the row to
            // go.
            list->Populate();
        });
}
