/*
 * Lists a rider's published tracks one page at a time, in the order picked by the headers. Setup
 * only stores the id and empties the list; the request goes out from Populate, when the component
 * shows or the order changes. Each answer leaves a cursor from which the next request goes on, and
 * resetting it leads back to the first page.
 */
#include "game/hub/HUDProfileTracks.h"

#include "engine/data/Type.h"
#include "engine/ui/ScrollView.h"
#include "game/levels/LevelManager.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/tracks/UserTracksTrackListEntry.h"

using namespace Engine;

ENGINE_TYPE(HUDProfileTracks)

void HUDProfileTracks::Setup(const std::string& newUserId) {
    userId = newUserId;
    cursor.reset();
    levelList->RemoveChildren();
}

void HUDProfileTracks::OnCreate() {
    for (LocalisedText* header : headers) header->SetParameter("ORDER", "<sprite name=sort-none>");
}

void HUDProfileTracks::Sort(size_t column, Order ascending, Order descending) {
    const bool wasAscending = order == ascending, wasDescending = order == descending;
    // Clicks on one header go from ascending to descending to none. Another column matches neither
    // of its orders yet, so it starts with ascending.
    order = wasDescending ? Order::None : wasAscending ? descending : ascending;
    for (size_t i = 0; i < headers.size(); ++i) {
        const char* sign = i != column || wasDescending ? "none" : wasAscending ? "desc" : "asc";
        headers[i]->SetParameter("ORDER", std::string("<sprite name=sort-") + sign + ">");
    }
    ShowFirstPage();
}

void HUDProfileTracks::ShowFirstPage() {
    cursor.reset();
    Populate();
}

void HUDProfileTracks::Populate() {
    const auto page = LevelManager::FetchPublishedLevelsFromUser(*this, userId, order, cursor);
    page.Fail(*this, [](const Failure& failure) { GenericErrorPopup::Open()->Init(failure); });
    // The id is copied when asking, so that a late answer can be told from one for the rider shown
    // now.
    page.Done(*this, [this, asked = userId](const auto& answer) {
        if (asked != userId) return;  // somebody else's tracks are wanted by now
        levelList->RemoveChildren();
        levelList->FindInParents<ScrollView>()->SetScrolled({0, 0});
        nothing->SetActive(answer.levels.empty());
        for (const auto& level : answer.levels) {
            auto meta = std::make_shared<LevelMeta>(level);
            LevelManager::Cache(meta);
            row->Instantiate(&*levelList)
                .Find<UserTracksTrackListEntry>()
                ->Init(std::move(meta), false, [self = Ref(*this)] {
                    // The row may call back after the list is gone, so it holds a Ref and checks
                    // it.
                    if (self) self->ShowFirstPage();
                });
        }
        cursor = answer.cursor;
    });
}
