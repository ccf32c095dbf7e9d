/*
 * Joins three tabs, of which OnTabChanged leaves one active, under a single search field. The tabs
 * ask this menu whether a track passes the search, and OnSearch tells them when its words have
 * changed. A newly published track clears the search, refreshes both published lists and brings
 * the player's own to the front.
 */
#include "game/tracks/MyTracksMenu.h"

#include "engine/data/Culture.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "game/backend/GlobalSettings.h"
#include "game/editor/Editor.h"
#include "game/foundation/News.h"
#include "game/tracks/MyTracksMenuDraftsTab.h"
#include "game/tracks/MyTracksMenuPublishedTab.h"

using namespace Engine;

ENGINE_TYPE(MyTracksMenu)

std::string MyTracksMenu::localizedTitle() const {
    return Localisation::Text("Menus/MyTracksMenu/Title");
}

void MyTracksMenu::OnCreate() {
    Menu::OnCreate();
    News<LevelEditor::TrackPublished>().Add(*this, [this](const LevelEditor::TrackPublished&) {
        // The news can also come while another menu is the current one; the tabs are left alone
        // then.
        if (current() != this) return;
        filterInputField->SetText("");
        publishedTab->SortBy(LevelList::Order::UploadedDesc);
        // Switched on just for its refresh: OnClickPublishedTab below hides it again.
        allTab->object().SetActive(true);
        allTab->Refresh();
        OnClickPublishedTab();
    });
}

void MyTracksMenu::BeforeEnter() {
    publishedTab->object().SetActive(true);  // so that it asks how many tracks the player has published
    // Has to follow the line above, as it hides the published tab again unless that is the chosen
    // one.
    OnTabChanged(tabs->chosen());
}

void MyTracksMenu::OnTabChanged(int tab) {
    draftsTab->object().SetActive(tab == 0);
    publishedTab->object().SetActive(tab == 1);
    allTab->object().SetActive(tab == 2);
}

void MyTracksMenu::OnClickPublishedTab() {
    tabs->Choose(1);
    OnTabChanged(1);
}

// When he comes back he sees what he has built.
void MyTracksMenu::OnClickNewDraft() {
    tabs->Choose(0);
    OnTabChanged(0);
    draftsTab->SortByNewest();
    LevelEditor::Editor::OpenNew();
}

// --- The search

void MyTracksMenu::OnSearch() {
    for (TrackTab* tab : std::initializer_list<TrackTab*>{&*draftsTab, &*publishedTab, &*allTab})
        tab->OnFilterInputReceived();
}

bool MyTracksMenu::FilterDraftMeta(const DraftMeta& meta) const {
    return FilterLevelMeta(meta.shownName(), Service<ZarvoNet::GlobalSettings>().playerUsername());
}

bool MyTracksMenu::FilterLevelMeta(const std::string& trackName, const std::string& creatorName) const {
    constexpr std::string_view separators = " ,.:;+";
    const Culture& culture = Culture::Current();
    // The line break keeps a word from matching across both names: without it, track "Red" by
    // "Dan" would be found with "edda".
    const std::string names = culture.ToLower(trackName) + "\n" + culture.ToLower(creatorName);
    const std::string wanted = culture.ToLower(filterInputField->text());
    // Takes the search apart word by word. "red, dan" gives "red" from 0 to 3, then skips the
    // comma and the space and takes "dan" from 5 to the end, where min turns npos into the size.
    // An empty search, or one of separators alone, has no words and lets every track pass.
    for (size_t start = 0; (start = wanted.find_first_not_of(separators, start)) != wanted.npos;) {
        const size_t end = std::min(wanted.find_first_of(separators, start), wanted.size());
        if (names.find(wanted.substr(start, end - start)) == names.npos) return false;
        start = end;
    }
    return true;
}
