/*
 * Remembers which tutorial steps the player has been through, as plain flags in three groups for
 * career, versus and events. A new record has every flag down, and restarting the tutorials puts
 * such a fresh record in place of the old one. Joining works on whole groups, while the career
 * group also answers whether a track still belongs to the beginning.
 */
#pragma once

#include "game/backend/IUserData.h"

namespace ZarvoNet::Qrux::UserData {

/// The steps of the tutorials that the player has behind him.
struct Onboarding : IUserData {
    struct Career {
        bool hasExplainedRestartButton = false;
        // A race that is finished but lost raises hasFinishedFirstRace alone. IsBeginning goes by
        // the two flags for winning, so the track remains a beginning one until it is won.
        bool hasFinishedFirstRace = false;
        bool hasWonFirstRace = false;
        bool hasShownResultPage1 = false;
        bool hasWonSecondRace = false;
        bool hasShownRewardPage2 = false;
        bool hasShownResultPage2 = false;
        bool hasExplainedMainMenu = false;
        bool hasExplainedDailyGoalsMainMenuClaim = false;
        bool hasExplainedDailyGoalsMainMenuRace = false;
        bool hasShownTrack3 = false;
        bool hasExplainedFirstBoss = false;
        bool hasShownArrowOnZone2 = false;
        bool hasShownUnlockZone2Popup = false;
        bool hasExplainedTrackChallenges = false;

        /// Whether a track is one of the two on which every player begins, and still to be won.
        bool IsBeginning(int zone, int track) const {
            // Zone 1, track 2 gives true until hasWonSecondRace is raised, whatever the state of
            // track 1. Track 3, or any track of zone 2, gives false.
            return zone == 1 && ((track == 1 && !hasWonFirstRace) || (track == 2 && !hasWonSecondRace));
        }

        // A new flag has to be named here too, since the description covers just the members in
        // its list.
        ENGINE_DESCRIBE(Career, (), hasExplainedRestartButton, hasFinishedFirstRace, hasWonFirstRace,
                        hasShownResultPage1, hasWonSecondRace, hasShownRewardPage2, hasShownResultPage2,
                        hasExplainedMainMenu, hasExplainedDailyGoalsMainMenuClaim,
                        hasExplainedDailyGoalsMainMenuRace, hasShownTrack3, hasExplainedFirstBoss,
                        hasShownArrowOnZone2, hasShownUnlockZone2Popup, hasExplainedTrackChallenges)
    };
    struct Versus {
        bool hasClickedVersus = false;
        bool hasSeenLoginScreen = false;
        bool hasFinishedFirstRun = false;
        bool hasFinishedFirstRace = false;
        bool hasShownLootBoxPopupMessage = false;
        bool hasShownLootBoxRewardPopupMessage = false;
        bool hasShownClaimRewardMessage = false;
        bool hasShownLootBoxPopupDismantleMessage = false;

        ENGINE_DESCRIBE(Versus, (), hasClickedVersus, hasSeenLoginScreen, hasFinishedFirstRun,
                        hasFinishedFirstRace, hasShownLootBoxPopupMessage, hasShownLootBoxRewardPopupMessage,
                        hasShownClaimRewardMessage, hasShownLootBoxPopupDismantleMessage)
    };
    // The name hasFinishedFirstRace occurs in all three groups. They are separate flags, and
    // raising one leaves the others as they are.
    struct Events {
        bool hasEnteredEventsMenu = false;
        bool hasEnteredJamEvent = false;
        bool hasFinishedFirstRace = false;

        ENGINE_DESCRIBE(Events, (), hasEnteredEventsMenu, hasEnteredJamEvent, hasFinishedFirstRace)
    };

    Career career;
    Versus versus;
    Events events;

    /// The tutorials begin anew. The caller saves the record.
    void RestartOnboarding() { *this = {}; }
    /// Nobody is taught twice.
    void Join(const Onboarding& one, const Onboarding& other);

    // A further group needs its place in this list and a line of its own in Join.
    ENGINE_DESCRIBE(Onboarding, (IUserData), career, versus, events)
};

}  // namespace ZarvoNet::Qrux::UserData
