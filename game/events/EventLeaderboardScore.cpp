/*
 * Decides for one row whether its race button shows and works, and hands a click, with the row's
 * user id, to the enclosing EventLeaderboardMenu.
 */
#include "game/events/EventLeaderboardScore.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "game/events/EventLeaderboardMenu.h"

ENGINE_TYPE(EventLeaderboardScore)

void EventLeaderboardScore::Init(const User& user, bool isEventActive, bool isOverall) {
    userId = user.userId;
    vsButton->object().SetActive(!isOverall && !user.isMe());
    vsButton->isInteractable = isEventActive;
}

void EventLeaderboardScore::OnClickVS() {
    object().FindInParents<EventLeaderboardMenu>()->OnClickVS(userId);
}
