#pragma once

#include "game/events/EventMode.h"
#include "game/events/EventRaceButton.h"
#include "game/menus/AfterRaceMenu.h"
#include "game/menus/boards/RacerPanel.h"

namespace ZarvoNet {
class CountryFlag;
}

/// What follows every run on a track of a race event: the times of the player and of his opponent, his places
/// on the boards, and the next try as long as there is time left.
class EventEndRaceMenu : public AfterRaceMenu<EventEndRaceMenu> {
public:
    Engine::Ref<Engine::Text> resultLabel, trackNameLabel;
    Engine::Ref<RacerPanel> yourPanel, opponentPanel;
    Engine::Ref<Engine::SceneObject> versusNode;  ///< between the two

    Engine::Ref<Engine::SceneObject> eventTimeNode;  ///< the time that is left; not in a jam
    Engine::Ref<Engine::Text> eventTimeLabel;
    Engine::Ref<Engine::SceneObject> clockGreen, clockRed;  ///< one of them shows

    Engine::Ref<Engine::SceneObject> newRankNode;  ///< the places that a new best time has brought
    Engine::Ref<Engine::Text> newGlobalRankLabel, newNationalRankLabel;
    Engine::Ref<Engine::SceneObject> bestTimeNode;
    Engine::Ref<Engine::Text> yourBestTimeTitle, yourBestTimeLabel;
    Engine::Ref<Engine::Text> bestGlobalRankLabel, bestNationalRankLabel;
    std::vector<Engine::Ref<ZarvoNet::CountryFlag>> yourNationalIcons;
    Engine::Ref<ZarvoNet::CountryFlag> opponentNationalIcon;

    Engine::Ref<Engine::SceneObject> restartButton;
    Engine::Ref<EventRaceButton> raceButton;                        ///< shown when the session is over
    Engine::Ref<Engine::SceneObject> endSessionButton, menuButton;  ///< one of them shows
    Engine::Ref<Engine::SceneObject> loadingNewRace;

    void Init(EventMode& mode);
    /// The server has taken the time of this run, or could not; then it may do so later.
    void OnHighscoreUpdated(bool isTaken);

    void OnCreate() override;
    void OnEnter() override;
    void OnFrame() override;
    void OnClose() override;

    /// The back key, too.
    void OnClickRestartButton();
    void OnClickClose() override { OnClickRestartButton(); }
    void OnClickEndSession();
    void OnClickNewRace();

    ENGINE_DESCRIBE(EventEndRaceMenu, (AfterRaceMenu), resultLabel, trackNameLabel, yourPanel, opponentPanel,
                    versusNode, eventTimeNode, eventTimeLabel, clockGreen, clockRed, newRankNode,
                    newGlobalRankLabel, newNationalRankLabel, bestTimeNode, yourBestTimeTitle,
                    yourBestTimeLabel, bestGlobalRankLabel, bestNationalRankLabel, yourNationalIcons,
                    opponentNationalIcon, restartButton, raceButton, endSessionButton, menuButton,
                    loadingNewRace, OnClickRestartButton, OnClickEndSession, OnClickNewRace)

private:
    void ShowRacers();
    void ShowBestTime(std::optional<float> best, bool isOld);
    void ShowNewRanks(const EventRanks& ranks);
    void TellFinish(bool didImprove) const;
    void SetBusy(bool isBusy);
    void Restart();

    Engine::Ref<EventMode> eventMode;
    std::optional<float> highscoreOnEnter;
    bool isWaitingForRanks = false;  ///< the run was the player's best one
    bool didWin = false;
};

/// The server has taken a new best time of the player.
struct EventTimeNews {};
