#pragma once

#include "game/foundation/Cached.h"
#include "game/tracks/LevelList.h"
#include "game/tracks/TrackTab.h"

#include <vector>

/// Published tracks, page by page from the server, which also sorts them: the player's own, or those of all.
class MyTracksMenuPublishedTab : public TrackTab {
public:
    using Order = LevelList::Order;

    bool isOwn = false;

    void OnCreate() override;
    void OnShow() override { SearchOn(); }
    /// Asks for the first page anew.
    void Refresh();
    void SortBy(Order order);
    void OnDeleteTrack(const std::string& levelId);
    void OnFilterInputReceived() override;

    void OnClickRefresh();
    void OnClickOrderName() { Turn(Order::NameAsc, Order::NameDesc); }
    void OnClickOrderPublished() { Turn(Order::UploadedDesc, Order::UploadedAsc); }
    void OnClickOrderAttempts() { Turn(Order::AttemptsAsc, Order::AttemptsDesc); }
    void OnClickOrderRating() { Turn(Order::RatingAsc, Order::RatingDesc); }

    ENGINE_DESCRIBE(MyTracksMenuPublishedTab, (TrackTab), isOwn, OnClickRefresh, OnClickOrderName,
                    OnClickOrderPublished, OnClickOrderAttempts, OnClickOrderRating)

private:
    size_t CountTracks() const override { return cache.data.levelMetas.size(); }
    size_t Filter() override;
    void FillRow(TrackRow& row, size_t track) override;
    bool hasMore() const override { return cache.data.cursor.has_value(); }
    void OnLoadMoreHelperRefresh() override { Refresh(); }
    void OnLoadMoreHelperLoadMore() override;

    void Turn(Order first, Order second) { SortBy(cache.data.order == first ? second : first); }
    void ShowOrder() const;
    void ShowSlots() const;
    void Follow(const Engine::Promise<>& load);
    void SearchOn();

    Cached<LevelList> cache;
    std::vector<std::shared_ptr<LevelMeta>> filteredLevelMetas;
    int pagesSearched = 0;  ///< that came by themselves since the player changed the search
};
