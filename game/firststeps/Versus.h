#pragma once

namespace Engine {
class SceneObject;
}

class LootBoxPopup;
class MainMenuVersusButton;

/// The tutorial of versus and of gear bags, from the invitation on the main menu to the first bag that the
/// player opens. Screens tell it what happens; it decides whether there is something to say.
namespace Onboarding::Versus {

// --- On the way to the race

void OnOpenMainMenu(MainMenuVersusButton& button);
void OnClickVersusButton(const MainMenuVersusButton& button);
/// Who has an account needs no explanation why he should have one.
void OnMatchmakeWithoutLogin();
void OnOpenLogin();
void OnLeaveLogin();
void OnMatchmakingScreen();
void OnLeaveMatchmakingScreen();

// --- In the race

void OnEnterRace();  ///< the countdown begins
void OnStartRace();
void OnRestart();
void OnExitRace();
void OnUpdateEndRaceLead(bool isLeading);
void OnEndRaceResult(bool hasWon, Engine::SceneObject& claimButton);
void OnClickNewRace();
void OnClickClaimLootBox();

// --- Gear bags

/// A new one has come, and no other one is opening.
void OnEnterLootBoxPopup(LootBoxPopup& popup);
/// A new one has come while another one is opening.
void OnShowLootBoxPopupDismantleMessage(Engine::SceneObject& dismantleButton);
void OnCloseLootBoxPopup();
void OnClickedAnythingAtLootBoxPopup();
void OnShowLastLootBoxCard();
void OnClickLootBoxRewardPopupClaim();

}  // namespace Onboarding::Versus
