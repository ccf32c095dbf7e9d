/*
 * Serves as both the player's own published list and everybody's, told apart by isOwn. The tracks
 * lie in cache.data, and the first load, a refresh and a further page all end in Follow, which
 * stores the list, updates the headings and ends the request. Rows are filled from
 * filteredLevelMetas, the part that passes the menu's search. As that search covers only tracks
 * already loaded, SearchOn may ask for more pages after a load.
 */
#include "game/tracks/MyTracksMenuPublishedTab.h"

#include "engine/data/PerEnumerator.h"
#include "engine/data/Type.h"
#include "game/tracks/MyTracksMenu.h"
#include "game/tracks/UserTracksTrackListEntry.h"

using namespace Engine;

ENGINE_TYPE(MyTracksMenuPublishedTab)

void MyTracksMenuPublishedTab::OnCreate() {
    TrackTab::OnCreate();
    // Set before Get, because the list's file and its validity check depend on isOwn.
    cache.data.isOwn = isOwn;
    if (isOwn) cache.data.order = Order::UploadedDesc;
    ShowOrder();
    BeginRefresh();
    const auto list = cache.Get(NewRequest());
    // This step puts the loaded list in place before Follow's handlers store and show it.
    Follow(list.Then(*this, [this](LevelList loaded) {
        loaded.isOwn = isOwn;
        cache.data = std::move(loaded);
    }));
}

void MyTracksMenuPublishedTab::Refresh() {
    BeginRefresh();
    Follow(cache.data.Refresh(NewRequest()));
}

void MyTracksMenuPublishedTab::OnClickRefresh() {
    list().scroller->SetScrolled({0, 0});
    Refresh();
}

void MyTracksMenuPublishedTab::OnLoadMoreHelperLoadMore() {
    // One page at a time: the helper repeats its call while the player moves near the end.
    if (!isLoading() && hasMore()) Follow(cache.data.LoadMore(NewRequest()));
}

void MyTracksMenuPublishedTab::Follow(const Promise<>& load) {
    load.Done(*this, [this] {
        cache.Store();
        ShowOrder();
        ShowSlots();
        EndRequest();
        // Comes after EndRequest, since a further page is refused while isLoading() holds.
        SearchOn();
    });
    load.Fail(*this, [this](const Failure& failure) { EndRequest(&failure); });
}

void MyTracksMenuPublishedTab::OnFilterInputReceived() {
    // A changed search may load its own share of pages again.
    pagesSearched = 0;
    TrackTab::OnFilterInputReceived();
}

// The server does not search. When the tracks that are here leave the list nearly empty, further ones come,
// but not all that there are in the world.
void MyTracksMenuPublishedTab::SearchOn() {
    constexpr size_t fullView = 5;
    constexpr int mostPages = 20;
    // After a change of the search this asks for at most 19 pages, as the twentieth count fails
    // the test. A hidden tab or one with five or more matches stops earlier and does not count.
    if (object().isActive() && filteredLevelMetas.size() < fullView && ++pagesSearched < mostPages)
        OnLoadMoreHelperLoadMore();
}

void MyTracksMenuPublishedTab::OnDeleteTrack(const std::string& levelId) {
    // Both tabs are told of a deletion, so the track may not be in this one; then neither the slot
    // count nor the file is touched.
    if (std::erase_if(cache.data.levelMetas, [&](const auto& meta) { return meta->id == levelId; }) == 0)
        return;
    if (cache.data.usedSlots) --*cache.data.usedSlots;
    cache.Store();
    ShowSlots();
    list().noTracks->SetActive(CountTracks() == 0);
    ReloadList();
}

// --- Rows

size_t MyTracksMenuPublishedTab::Filter() {
    filteredLevelMetas.clear();
    for (const auto& meta : cache.data.levelMetas)
        if (menu().FilterLevelMeta(*meta)) filteredLevelMetas.push_back(meta);
    return filteredLevelMetas.size();
}

void MyTracksMenuPublishedTab::FillRow(TrackRow& row, size_t track) {
    const auto& meta = filteredLevelMetas[track];
    // The id is copied and the tab is checked, because the callback can run after the row has
    // changed or the tab is gone. One's own track may stand in both lists, so both drop it.
    row.object().Find<UserTracksTrackListEntry>()->Init(meta, !isOwn, [tab = Ref(*this), id = meta->id] {
        if (!tab) return;
        for (MyTracksMenuPublishedTab* each : {&*tab->menu().publishedTab, &*tab->menu().allTab})
            each->OnDeleteTrack(id);
    });
}

void MyTracksMenuPublishedTab::SortBy(Order order) {
    // Set before the refresh, which sends the order with its request; the server does the sorting.
    cache.data.order = order;
    ShowOrder();
    OnClickRefresh();
}

void MyTracksMenuPublishedTab::ShowOrder() const {
    using enum Order;
    using enum Sorting;
    // Gives the heading to mark and its direction: UploadedDesc marks column 1 as descending. None
    // leaves column 0 unsorted.
    static constexpr PerEnumerator<Order, std::pair<size_t, Sorting>> columns{
        {None, {0, Unsorted}},           {NameAsc, {0, Ascending}},       {NameDesc, {0, Descending}},
        {UploadedAsc, {1, Ascending}},   {UploadedDesc, {1, Descending}}, {AttemptsAsc, {2, Ascending}},
        {AttemptsDesc, {2, Descending}}, {RatingAsc, {3, Ascending}},     {RatingDesc, {3, Descending}}};
    const auto& [column, sorting] = columns[cache.data.order];
    TrackTab::ShowOrder(column, sorting);
}

void MyTracksMenuPublishedTab::ShowSlots() const {
    // Both tabs share the menu's one label, and the slot counts come only with the player's own
    // list.
    if (!isOwn) return;
    LocalisedText& label = *menu().slotsLabel->object().Find<LocalisedText>();
    // Hidden until a maximum is known, so the zeros below do not appear as real limits.
    label.object().SetActive(cache.data.maxSlots.has_value());
    label.SetTerm("Menus/MyTracksMenu/Slots");
    label.SetParameter("Used", std::to_string(cache.data.usedSlots.value_or(0)));
    label.SetParameter("Max", std::to_string(cache.data.maxSlots.value_or(0)));
}
