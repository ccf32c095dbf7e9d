#pragma once

#include "engine/core/Promise.h"

class CareerBuyZonePopup;
class CareerMenu;
class CareerMode;
class CareerZoneButton;
class DailyGoalsMenu;
class EndRaceMenu;

namespace Engine {
class SceneObject;
}

/// The first steps of a new player: two races, his first part, the daily goals, the third track; later the
/// first boss and the way to the second zone. Races and menus call these at their moments; each shows the
/// step that is due, if one is, and what has been shown stands in the player's record.
namespace Onboarding::Career {

/// Begins the first of the two races that he has not won. Resolves to false when there is none.
Engine::Promise<bool> PlayFirstUnplayedTutorialTrack();

/// Gives back what it has kept from a player who has now skipped all tutorials.
void OnSkip();

// --- In a race

void OnStartRace(CareerMode& career);
/// Switches the parts of the overlay on that the player knows by now.
void UpdateHUD();
void OnCrash(CareerMode& career);
void OnRestartRace();
void OnOpenLogin();
/// Whether the race goes on for somebody who has just signed in; else he needs the menus anew.
bool OnLoggedInFromRace(bool isNewAccount, const CareerMode* career);

// --- After a race

/// A place of 0 is the first one.
void OnShowPodiumPage(EndRaceMenu& menu, bool unlockedNextTrack);
/// The first win leads to the result at once.
bool ShouldSkipEndRaceMenuRewardsPage();
void OnShowRewardsPage(EndRaceMenu& menu);
void OnShowEquipBikePart(Engine::SceneObject& equipButton);
void OnClickEquipBikePart(EndRaceMenu& menu);
void OnShowResultPage(EndRaceMenu& menu);
void OnClickNextTrackButton();
void OnExitToMenu();

// --- In the menus

void OnEnterMainMenu();
void OnClickMainMenuDailyGoalsButton();
void OnEnterDailyGoalsMenu(DailyGoalsMenu& menu);
void OnClickDailyGoalsClaim(DailyGoalsMenu& menu);
void OnClickDailyGoalsRace();
void OnShowCurrentCareerTrackButton(CareerMenu& menu);
void OnClickCareerTrackButton();
void OnFirstBossUnlocked(CareerMenu& menu);
void OnClickedFightFirstBoss();
void OnCanUnlockNewZone(CareerZoneButton& zoneButton);
void OnShowCareerBuyZonePopup(CareerBuyZonePopup& popup);
void OnClickedCareerBuyZone(int zone);

}  // namespace Onboarding::Career
