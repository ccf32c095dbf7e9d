/*
 * Feeds a scroller with the rows of a track list and keeps its messages in step with the request
 * that is running. A derived tab supplies the tracks through Filter, CountTracks and FillRow. A
 * load takes a listener from NewRequest and is closed by EndRequest, while BeginRefresh adds the
 * wheel on top. ReloadList has to follow each change, since the scroller works with the numRows
 * that it stores.
 */
#include "game/tracks/TrackTab.h"

#include "engine/core/Log.h"
#include "engine/data/Localisation.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/ui/Plate.h"
#include "game/backend/ErrorUtil.h"
#include "game/tracks/MyTracksMenu.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(TrackList)

void TrackTab::OnCreate() {
    list().scroller->SetSource(this);
    list().scroller->object().Find<LoadMoreHelper>()->target = this;
    list().noTracks->SetActive(false);
    list().notice->SetActive(false);
    Localisation::onLanguageChange().Add(*this, [this] { ReloadList(); });
}

MyTracksMenu& TrackTab::menu() const {
    return *object().FindInParents<MyTracksMenu>();
}

// --- Requests

Component& TrackTab::NewRequest() {
    // With the old listener goes whatever still hung on it, so one request at most is current.
    if (request) request->Remove();
    request = SceneObject::Create("Request", &object());
    list().nothingFound->SetActive(false);
    return request->Add<Component>();
}

void TrackTab::BeginRefresh() {
    list().noTracks->SetActive(false);
    list().notice->SetActive(false);
    isRefreshing = true;
    ReloadList();
}

void TrackTab::EndRefresh() {
    // Does nothing unless a refresh is running, so the list is not shifted twice. Scrolled to 300,
    // it moves to 184; at 50 it stops at 0.
    if (!std::exchange(isRefreshing, false)) return;
    // The rows stay where they are while the one above them goes.
    list().scroller->SetScrolled({0, std::max(0.f, list().scroller->scrolled().y - rowHeight)});
    ReloadList();
}

void TrackTab::EndRequest(const Failure* failure) {
    if (request) request->Remove();
    // Cleared before the reload, because isLoading reads it and would keep nothingFound hidden.
    request = {};
    list().notice->SetActive(failure);
    if (failure) {
        Log::Warning("The list of tracks is not the newest: " + ErrorUtil::GetDetailedMessage(*failure));
        list().noticeText->SetTerm(!ErrorUtil::IsNoConnection(*failure) ? "Errors/Other"
                                   : CountTracks()                      ? "Menus/MyTracksMenu/NoConnection"
                                                                        : "Menus/MyTracksMenu/NoList");
    }
    list().noTracks->SetActive(!failure && CountTracks() == 0);
    EndRefresh();
    ReloadList();
}

// --- Rows

void TrackTab::OnFilterInputReceived() {
    list().scroller->SetScrolled({0, 0});
    ReloadList();
    // The search may leave few rows, so a tab that loads by pages gets the chance to fetch more;
    // the version in this class does nothing.
    OnLoadMoreHelperLoadMore();
}

void TrackTab::ReloadList() {
    numRows = Filter();
    list().nothingFound->SetActive(numRows == 0 && CountTracks() > 0 && !isLoading());
    list().scroller->ReloadInPlace();
}

int TrackTab::GetNumberOfCells(GridScroller&) {
    // With 20 tracks and more to come there are 22 cells: 0 is the upper wheel, 1 to 20 are
    // tracks, 21 is the lower wheel.
    return static_cast<int>(numRows) + 1 + hasMore();
}

float TrackTab::GetCellViewSize(GridScroller&, int dataIndex) {
    // The upper wheel's cell is always counted, but has no height outside a refresh, so the
    // indices of the tracks never shift.
    return dataIndex > 0 || isRefreshing ? rowHeight : 0;
}

CellView& TrackTab::GetCellView(GridScroller& rows, int dataIndex) {
    auto& row = static_cast<TrackRow&>(rows.TakeCellView(*rowTemplate));
    const size_t index = static_cast<size_t>(dataIndex);
    if (index == 0)
        row.ShowSpinner([this] { return isRefreshing ? 1 : refreshFillAmount; });
    else if (index <= numRows)
        FillRow(row, index - 1);
    else
        row.ShowSpinner([this] { return isLoading() ? 1.f : 0.f; });
    return row;
}

void TrackTab::ShowOrder(size_t header, Sorting sorting) const {
    // Every header is set, which also clears the one marked before.
    for (size_t i = 0; i < headers.size(); ++i) {
        const Sorting shown = i == header ? sorting : Sorting::Unsorted;
        const bool isSorted = shown != Sorting::Unsorted;
        SceneObject& plate = *headers[i]->object().parent();
        plate.Find<Plate>()->colour = Style::ColourOf(isSorted ? "ink" : "sand");
        headers[i]->object().Find<Text>()->colour = Style::ColourOf(isSorted ? "sun" : "ink");
        headers[i]->SetParameter("ORDER", shown == Sorting::Ascending    ? "<sprite name=sort-asc>"
                                          : shown == Sorting::Descending ? "<sprite name=sort-desc>"
                                                                         : "");
    }
}
