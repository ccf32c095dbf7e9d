#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Text.h"
#include "game/backend/RaceEvent.h"

/// How often the player may still race on a track of an event, with the way there; or when he may again.
class EventRaceButton : public Engine::Component {
public:
    Engine::Ref<Engine::Text> label;          ///< the time until there are free sessions
    Engine::Ref<Engine::Text> sessionsLabel;  ///< what the player should know
    Engine::Ref<Engine::Text> countLabel;     ///< the number alone, on a splash of mud
    Engine::Ref<Engine::SceneObject> splat;   ///< that splash; not in a jam, where nobody counts
    Engine::Ref<Engine::SceneObject> raceButton, waitNode;

    void Init(std::shared_ptr<const RaceEvent> event, size_t track);
    bool hasEventEnded() const;

    void OnFrame() override;

    ENGINE_DESCRIBE(EventRaceButton, (Engine::Component), label, sessionsLabel, countLabel, splat, raceButton,
                    waitNode)

private:
    void ShowSessions(int count);

    std::shared_ptr<const RaceEvent> raceEvent;
    size_t trackIndex = 0;
    std::optional<int> sessions;  ///< that are shown; none when it has to show them anew
    int64_t secondsShown = -1;    ///< until there are free ones
};
