#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Dial.h"
#include "game/menus/AfterRaceMenu.h"
#include "game/menus/boards/RacerPanel.h"
#include "game/showroom/ThingPicture.h"
#include "game/versus/VersusOutcome.h"
#include "game/versus/VersusTrophies.h"

class VersusMode;

/// What follows each run of a versus match: who leads, how much time is left, and the way to the next run. At
/// the end it shows the result and gives the winner his gear bag.
class VersusEndRaceMenu : public AfterRaceMenu<VersusEndRaceMenu> {
public:
    Engine::Ref<Engine::Text> title;
    Engine::Ref<RacerPanel> you, opponent;
    Engine::Ref<VersusTrophies> yourTrophies, opponentTrophies;  ///< from the result on
    Engine::Ref<Engine::SceneObject> sign;                       ///< "VS"; until the result

    Engine::Ref<Engine::SceneObject> clockPanel;
    Engine::Ref<Engine::Dial> dial;
    Engine::Ref<Engine::Picture> clockIcon;
    Engine::Ref<Engine::Text> clock, hint;

    Engine::Ref<Engine::SceneObject> bagPanel;  ///< for a winner, until he has claimed what is in it
    Engine::Ref<ThingPicture> bag;
    Engine::Ref<Engine::Text> bagName;
    Engine::Ref<Engine::Button> claimButton;

    Engine::Ref<Engine::SceneObject> closeButton, trophy;  ///< before the title
    Engine::Ref<Engine::Button> restartButton, watchButton, menuButton, newRaceButton;

    void Init(VersusMode& mode);
    /// Without an outcome nobody has won, and nobody has lost anything.
    void ShowResult(const std::optional<VersusOutcome>& outcome);

    void OnEnter() override;
    void OnLeave() override;
    void OnFrame() override;
    /// Who has won leaves when he has claimed his bag.
    void OnClickClose() override;

    void OnClickRestartButton();
    void OnClickWatchButton();
    void OnClickNewRace();
    void OnClickClaimNewLootBox();

    ENGINE_DESCRIBE(VersusEndRaceMenu, (AfterRaceMenu), title, you, opponent, yourTrophies, opponentTrophies,
                    sign, clockPanel, dial, clockIcon, clock, hint, bagPanel, bag, bagName, claimButton,
                    closeButton, trophy, restartButton, watchButton, menuButton, newRaceButton,
                    OnClickRestartButton, OnClickWatchButton, OnClickNewRace, OnClickClaimNewLootBox)

private:
    void ShowClock();
    std::string TellWhatCounts(bool isOver) const;
    void ShowRiders();
    void ShowLeader(bool isYou);
    void MoveGaps() const;
    void AllowToLeave(bool isAllowed);

    Engine::Ref<VersusMode> versusMode;
    std::optional<bool> isLeading;
    bool hasResult = false;
};

/// The result of a match shows.
struct VersusResultNews {
    VersusEndRaceMenu& menu;
    bool hasWon;
};
