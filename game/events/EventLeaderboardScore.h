#pragma once

#include "engine/ui/Control.h"
#include "game/backend/User.h"

/// The button on a BoardRow that leads to a race against the player there.
class EventLeaderboardScore : public Engine::Component {
public:
    Engine::Ref<Engine::Button> vsButton;

    /// Nobody races against himself, or on all tracks at once; and nobody races when the event is over.
    void Init(const User& user, bool isEventActive, bool isOverall);
    void OnClickVS();

    ENGINE_DESCRIBE(EventLeaderboardScore, (Engine::Component), vsButton, OnClickVS)

private:
    std::string userId;
};
