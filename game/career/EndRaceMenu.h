#pragma once

#include "engine/ui/Chooser.h"
#include "engine/ui/LocalisedText.h"
#include "game/career/EndRacePodiumPage.h"
#include "game/career/EndRaceResultPage.h"
#include "game/career/EndRaceRewardsPage.h"
#include "game/menus/AfterRaceMenu.h"

/// What follows a race of the career, page after page: the podium, what the race paid, and the result with
/// the ways on.
class EndRaceMenu : public AfterRaceMenu<EndRaceMenu> {
public:
    static constexpr float musicVolume = 0.5f;

    Engine::Ref<EndRacePodiumPage> podiumPage;
    Engine::Ref<EndRaceRewardsPage> rewardPage;  ///< left out when the result tells all
    Engine::Ref<EndRaceResultPage> resultPage;
    Engine::Ref<Engine::SceneObject> continueButton;  ///< to the next track, or where the last ones lead
    Engine::Ref<Engine::LocalisedText> continueLabel;
    Engine::Ref<Engine::SceneObject> lockedNote;  ///< in its place, with what opens the way on
    Engine::Ref<Engine::LocalisedText> lockedText;
    Engine::Ref<Engine::SceneObject> menuButton;
    Engine::Ref<Engine::KeyHint> restartHint;                 ///< where keys begin while the track is not won
    std::vector<Engine::Ref<Engine::SceneObject>> otherWays;  ///< on the result's page
    Engine::Ref<Engine::Rectangle> watchButton;               ///< stands beside the others that there are

    bool skipsRewards = false;  ///< the podium leads to the result at once

    void InitCareer(CareerMode& mode, const CareerMode::Outcome& outcome);

    bool isDoneLoading() const override { return hasLoaded; }
    void OnClose() override;

    /// Leaves a single one of the result's ways on.
    void ShowOnlyWayOn(const Engine::SceneObject& button);
    /// Shows all again that lead on from this track.
    void ShowWaysOn() const;

    void OnClickContinue();
    void OnClickBack() { ShowPage(currentPage - 1); }
    /// The back key leads from the second page to the first one alone: nobody leaves by accident.
    void OnClickClose() override;
    void OnClickRestartButton();
    void OnClickWatchButton();
    void OnClickMenuButton();
    void OnClickNextTrackButton();

    ENGINE_DESCRIBE(EndRaceMenu, (AfterRaceMenu), podiumPage, rewardPage, resultPage, continueButton,
                    continueLabel, lockedNote, lockedText, menuButton, restartHint, otherWays, watchButton,
                    OnClickContinue, OnClickBack, OnClickRestartButton, OnClickWatchButton, OnClickMenuButton,
                    OnClickNextTrackButton)

private:
    /// A boss is met from the map alone.
    bool hasNextTrack() const;
    void ShowPage(size_t page);
    void TellPage();

    Engine::Ref<CareerMode> careerMode;
    std::vector<Engine::Ref<Engine::SceneObject>> pages;
    size_t currentPage = 0;
    bool hasWon = false;      ///< so that the next track is open
    bool isTrackWon = false;  ///< in this race or an earlier one
    bool hasLoaded = false;
    bool hasShownRewards = false;
};

/// A page of the menu shows.
struct EndRacePageNews {
    EndRaceMenu& menu;
    const Engine::SceneObject& page;
    bool hasWon;  ///< so that the next track is open
};
