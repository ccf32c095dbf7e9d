#pragma once

#include "engine/core/Promise.h"
#include "engine/data/Template.h"
#include "engine/ui/GridScroller.h"
#include "engine/ui/LocalisedText.h"
#include "game/tracks/LoadMoreHelper.h"
#include "game/tracks/TrackRow.h"

#include <vector>

class MyTracksMenu;

/// What "Tracks/List" is made of.
class TrackList : public Engine::Component {
public:
    Engine::Ref<Engine::GridScroller> scroller;
    /// What stands in the place of the rows; the second one when there are tracks, but none with the words of
    /// the search.
    Engine::Ref<Engine::SceneObject> noTracks, nothingFound;
    Engine::Ref<Engine::SceneObject> notice;  ///< of what went wrong
    Engine::Ref<Engine::LocalisedText> noticeText;

    ENGINE_DESCRIBE(TrackList, (Engine::Component), scroller, noTracks, nothingFound, notice, noticeText)
};

/// A list of tracks on a tab of MyTracksMenu, beside its TrackList. Over the tracks lies a row that shows
/// only while the list is brought up to date, and below them one as long as there are more.
class TrackTab : public Engine::Component,
                 private Engine::GridScroller::Source,
                 protected ILoadMoreHelperDelegate {
public:
    static constexpr float rowHeight = 116;

    std::shared_ptr<Engine::Template> rowTemplate;
    /// What the list can be sorted by. Their texts show the order by a parameter.
    std::vector<Engine::Ref<Engine::LocalisedText>> headers;

    void OnCreate() override;
    /// The player searches for something else.
    virtual void OnFilterInputReceived();

    ENGINE_DESCRIBE(TrackTab, (Engine::Component), rowTemplate, headers)

protected:
    /// How many tracks there are, and how many the search leaves.
    virtual size_t CountTracks() const = 0;
    virtual size_t Filter() = 0;
    virtual void FillRow(TrackRow& row, size_t track) = 0;
    virtual bool hasMore() const { return false; }

    MyTracksMenu& menu() const;
    TrackList& list() const { return *object().Find<TrackList>(); }
    /// A listener for a request. What was asked for before is no longer wanted.
    Engine::Component& NewRequest();
    bool isLoading() const { return request; }

    /// Turns the wheel over the list until EndRefresh.
    void BeginRefresh();
    void EndRefresh();
    /// Ends a request: with a notice when it failed, which says why.
    void EndRequest(const Engine::Failure* failure = nullptr);
    void ReloadList();

    enum class Sorting { Unsorted, Ascending, Descending };
    /// Marks one header, and no other.
    void ShowOrder(size_t header, Sorting sorting) const;

    void OnLoadMoreHelperRefreshDraggedChanged(float amount) override { refreshFillAmount = amount; }
    void OnLoadMoreHelperLoadMore() override {}

private:
    int GetNumberOfCells(Engine::GridScroller&) override;
    float GetCellViewSize(Engine::GridScroller&, int dataIndex) override;
    Engine::CellView& GetCellView(Engine::GridScroller& list, int dataIndex) override;

    Engine::Ref<Engine::SceneObject> request;
    size_t numRows = 0;
    float refreshFillAmount = 0;
    bool isRefreshing = false;
};
