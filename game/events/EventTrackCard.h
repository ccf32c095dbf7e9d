#pragma once

#include "engine/ui/CardPicture.h"
#include "game/events/EventRaceButton.h"
#include "game/events/EventRanks.h"
#include "game/levels/LevelManager.h"

namespace ZarvoNet {
class CountryFlag;
}

/// A track of a race event: the player's best time and places there, and the way to the start.
class EventTrackCard : public Engine::Component {
public:
    Engine::Ref<Engine::Text> title, errorLabel, timeLabel;
    Engine::Ref<Engine::CardPicture> view;
    Engine::Ref<Engine::SceneObject> raceScreen, errorScreen;  ///< one of them shows
    Engine::Ref<Engine::Text> globalPercentLabel, nationalPercentLabel, regionalPercentLabel;
    Engine::Ref<ZarvoNet::CountryFlag> flag;
    Engine::Ref<Engine::SceneObject> regionalPercent;  ///< only for who has a region
    Engine::Ref<EventRaceButton> raceButton;

    /// Without a level the card says that it is missing.
    void Init(std::shared_ptr<RaceEvent> event, size_t track, LevelManager::Meta level);
    void ShowRanks(const EventRanks& newRanks);
    /// The player rides for another nation or region now: his places there are not known yet.
    void UpdateNationAndRegion();

    void OnClickRace();
    void OnClickLeaderboard();

    ENGINE_DESCRIBE(EventTrackCard, (Engine::Component), title, errorLabel, timeLabel, view, raceScreen,
                    errorScreen, globalPercentLabel, nationalPercentLabel, regionalPercentLabel, flag,
                    regionalPercent, raceButton, OnClickRace, OnClickLeaderboard)

private:
    std::shared_ptr<RaceEvent> raceEvent;
    size_t trackIndex = 0;
    LevelManager::Meta levelMeta;
    std::optional<float> yourBestTime;
    EventRanks ranks;
};
