#pragma once

#include "engine/core/SceneObject.h"
#include "engine/ui/Control.h"
#include "engine/ui/Text.h"
#include "game/backend/RaceEvent.h"

/// A race event in the list of all: when it runs, and the way into it.
class EventCard : public Engine::Component {
public:
    Engine::Ref<Engine::Text> title, timer;
    Engine::Ref<Engine::Text> rules, firstPrize;
    Engine::Ref<Engine::Button> openButton;
    Engine::Ref<Engine::SceneObject> liveView, upcomingView, pastView;  ///< one of them shows
    Engine::Ref<Engine::SceneObject> highlightRoot, unclaimedPrizesTag;

    // `now` is a moment of the server's clock.
    void Init(std::shared_ptr<RaceEvent> event, const Engine::DateTime& now);
    /// Tells how long it is until the event begins or ends.
    void ShowTime(const Engine::DateTime& now);
    const RaceEvent& raceEvent() const { return *shownEvent; }
    void SetHighlighted(bool isHighlighted) { highlightRoot->SetActive(isHighlighted); }
    void ShowUnclaimedPrizes();

    void OnClickOpen();

    ENGINE_DESCRIBE(EventCard, (Engine::Component), title, timer, rules, firstPrize, openButton, liveView,
                    upcomingView, pastView, highlightRoot, unclaimedPrizesTag, OnClickOpen)

private:
    std::shared_ptr<RaceEvent> shownEvent;
};
