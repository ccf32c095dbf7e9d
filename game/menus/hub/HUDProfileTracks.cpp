/*
 * Lists the tracks that one rider has published, sorted by a column that the player picks. Setup
 * only empties the list for a new rider; Populate fetches with the current order and cursor, and
 * keeps the cursor of the answer for the next call.
 */
#include "game/menus/hub/HUDProfileTracks.h"

#include "engine/data/Format.h"
#include "engine/data/Type.h"
#include "game/foundation/NumberUtil.h"
#include "game/levels/LevelManager.h"
#include "game/menus/GenericErrorPopup.h"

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
    // Clicks on one column go round ascending, descending, none; a column whose two orders are not
    // in use begins with ascending. The signs follow the same steps, and the other columns show
    // "none".
    order = wasDescending ? Order::None : wasAscending ? descending : ascending;
    for (size_t i = 0; i < headers.size(); ++i) {
        const char* sign = i != column || wasDescending ? "none" : wasAscending ? "desc" : "asc";
        headers[i]->SetParameter("ORDER", std::string("<sprite name=sort-") + sign + ">");
    }
    // The cursor came from a list in the old order, so the new one starts from the beginning.
    cursor.reset();
    Populate();
}

void HUDProfileTracks::Populate() {
    const auto page = LevelManager::FetchPublishedLevelsFromUser(*this, userId, order, cursor);
    page.Fail(*this, [](const Failure& failure) { GenericErrorPopup::Open()->Init(failure); });
    // asked keeps the id from the time of the request, as Setup may change userId before the
    // answer comes.
    page.Done(*this, [this, asked = userId](const auto& answer) {
        if (asked != userId) return;  // somebody else's tracks are wanted by now
        levelList->RemoveChildren();
        nothing->SetActive(answer.levels.empty());
        for (const auto& level : answer.levels) {
            const SceneObject& made = row->Instantiate(&*levelList);
            const auto write = [&](std::string_view name, std::string text) {
                made.FindChild(name)->template Find<Text>()->text = std::move(text);
            };
            write("Name", level.name);
            write("Rating", Format("{0:F0}%", level.ratingRatio * 100));
            write("Attempts", Utils::NumberUtil::FormatNumber(level.globalAttempts));
        }
        cursor = answer.cursor;
    });
}
