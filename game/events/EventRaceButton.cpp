/*
 * Each frame it compares the sessions left with the number on screen and redraws the button only
 * when they differ. While the count is 0 it also keeps the waiting time up to date. Init has to
 * come before hasEventEnded, which reads the event unchecked; OnFrame does nothing until then.
 */
#include "game/events/EventRaceButton.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/events/EventSession.h"
#include "game/foundation/TimeUtil.h"

using namespace Engine;
using Utils::TimeUtil::serverTime;

ENGINE_TYPE(EventRaceButton)

void EventRaceButton::Init(std::shared_ptr<const RaceEvent> event, size_t track) {
    raceEvent = std::move(event);
    trackIndex = track;
    sessions.reset();
}

bool EventRaceButton::hasEventEnded() const {
    return raceEvent->HasEnded(serverTime());
}

void EventRaceButton::OnFrame() {
    if (!raceEvent) return;
    constexpr int ended = -1;
    // The end outranks the count: with 2 sessions left in an event that is over, this is -1, so
    // the way to the race goes.
    const int now = hasEventEnded() ? ended : EventSession::Count(*raceEvent, trackIndex);
    if (sessions != now) ShowSessions(now);
    if (now != 0) return;
    const TimeSpan wait = raceEvent->TimeUntilFreeSessions(serverTime());
    const auto seconds = static_cast<int64_t>(wait.totalSeconds());
    // Many frames fall into one second, and the text is written once for it. ShowSessions sets
    // secondsShown back so that a new wait is written at once.
    if (std::exchange(secondsShown, seconds) != seconds)
        label->text = Utils::TimeUtil::ToUIString(wait, -10, true);
}

void EventRaceButton::ShowSessions(int count) {
    sessions = count;
    secondsShown = -1;
    const bool isCounted = count > 0 && !raceEvent->isJamEvent();
    splat->SetActive(isCounted);
    countLabel->text = std::to_string(count);
    raceButton->SetActive(count > 0);
    waitNode->SetActive(count == 0);
    const bool isLast = isCounted && count == 1;
    // The order matters: a jam with 1 session is not counted, so it skips SessionLeft and ends at
    // AllSessions.
    sessionsLabel->text = Localisation::Text(count < 0    ? "Menus/Events/Over"
                                             : count == 0 ? "Menus/Events/NoSessions"
                                             : isLast     ? "Menus/Events/SessionLeft"
                                             : isCounted  ? "Menus/Events/SessionsLeft"
                                                          : "Menus/Events/AllSessions");
}
