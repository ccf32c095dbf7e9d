#pragma once

#include "engine/core/DateTime.h"
#include "game/levels/DraftManager.h"
#include "game/tracks/TrackTab.h"

#include <optional>

/// The player's drafts, which he can edit, copy and delete.
class MyTracksMenuDraftsTab : public TrackTab {
public:
    using Draft = DraftManager::Draft;
    enum class Order { None, NameAsc, NameDesc, CreatedAsc, CreatedDesc, ModifiedAsc, ModifiedDesc };

    /// Takes the drafts from the device.
    void Populate();
    /// The same when the player has built or copied one: what he looked for before does not hide it.
    void ShowNew();
    void Sort(Order newOrder);
    void SortByNewest();

    void OnCreate() override;
    void OnShow() override;
    void OnClickOrderName();
    void OnClickOrderCreated();
    void OnClickOrderModified();

    ENGINE_DESCRIBE(MyTracksMenuDraftsTab, (TrackTab), OnClickOrderName, OnClickOrderCreated,
                    OnClickOrderModified)

private:
    size_t CountTracks() const override { return drafts.size(); }
    size_t Filter() override;
    void FillRow(TrackRow& row, size_t track) override;
    void OnLoadMoreHelperRefresh() override;
    Engine::Promise<DraftManager::Manifest> DownloadDrafts();

    Order order = Order::CreatedDesc;
    std::vector<Draft> drafts, filteredDrafts;
    std::optional<int> draftModificationCount;  ///< of the store, when the rows were last made
    Engine::DateTime lastDownloadTime;          ///< UTC
};

/// A draft in the list, beside its TrackRow.
class MyTracksMenuDraftEntry : public Engine::Component {
public:
    Engine::Ref<Engine::Text> created, modified;

    void Init(MyTracksMenuDraftsTab& owner, MyTracksMenuDraftsTab::Draft draft);

    void OnClickEdit();
    void OnClickClone();
    void OnClickRemove();

    ENGINE_DESCRIBE(MyTracksMenuDraftEntry, (Engine::Component), created, modified, OnClickEdit, OnClickClone,
                    OnClickRemove)

private:
    Engine::Ref<MyTracksMenuDraftsTab> tab;
    MyTracksMenuDraftsTab::Draft draftMeta;
};
