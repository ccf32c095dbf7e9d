#include "game/firststeps/Versus.h"

#include "engine/core/PerRun.h"
#include "engine/data/Localisation.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Onboarding.h"
#include "game/economy/Wallet.h"
#include "game/firststeps/Overlay.h"
#include "game/firststeps/Settings.h"
#include "game/services/Analytics.h"
#include "game/store/LootBoxPopup.h"
#include "game/versus/MainMenuVersusButton.h"

using namespace Engine;
using ZarvoNet::Qrux::Wallet;

namespace Onboarding::Versus {
namespace {

using Steps = ZarvoNet::Qrux::UserData::Onboarding::Versus;

struct State {
    bool isFirstRace = false;         ///< the player is on his way to it, or in it
    bool shouldDismantleBag = false;  ///< he was advised to
};
PerRun<State> state;

auto& record() {
    return UserDataManager::Get<ZarvoNet::Qrux::UserData::Onboarding>();
}
const Steps& steps() {
    return record().data.versus;
}
void Complete(bool Steps::*step) {
    record().data.versus.*step = true;
    record().Save();
}
bool IsNew(bool Steps::*step) {
    return !skipOnboarding() && !(steps().*step);
}

std::string Text(std::string_view term) {
    return Settings::Text("Versus/" + std::string(term));
}

void LeaveFirstRace(std::string_view action) {
    Overlay::Hide();
    if (state->isFirstRace) Analytics::OnboardingEvent(action);
}

}  // namespace

// --- On the way to the race

void OnOpenMainMenu(MainMenuVersusButton& button) {
    if (!IsNew(&Steps::hasClickedVersus) || steps().hasSeenLoginScreen || !button.canPlayNewRace() ||
        !record().data.career.hasExplainedDailyGoalsMainMenuClaim)
        return;
    Analytics::OnboardingEvent("versus_main_menu");
    Overlay::Show()
        .BlockScreen()
        .CloneOnTop(button.object(), true)
        .ShowText(Text("Invitation"))
        .SetPosition(AnchorPresets::BottomCenter, {0, 232})
        .ShowArrow(button.object(), -90, {0, 76});
}

void OnClickVersusButton(const MainMenuVersusButton& button) {
    if (!IsNew(&Steps::hasClickedVersus) || !button.canPlayNewRace()) return;
    Overlay::Hide();
    Complete(&Steps::hasClickedVersus);
}

void OnMatchmakeWithoutLogin() {
    Overlay::Hide();
}

void OnOpenLogin() {
    if (!IsNew(&Steps::hasSeenLoginScreen) || steps().hasFinishedFirstRace) return;
    Analytics::OnboardingEvent("versus_login");
    Overlay::Show()
        .UnblockScreen()
        .ClearClones()
        .ShowText(Text("Login"))
        .SetPosition(AnchorPresets::BottomLeft, {40, 0});
    Complete(&Steps::hasSeenLoginScreen);
}

void OnLeaveLogin() {
    Overlay::Hide();
}

void OnMatchmakingScreen() {
    if (skipOnboarding()) return;
    state->isFirstRace = !steps().hasFinishedFirstRace;
    if (state->isFirstRace) Analytics::OnboardingEvent("versus_matchmaking");
}

void OnLeaveMatchmakingScreen() {
    Overlay::Hide();
}

// --- In the race

void OnEnterRace() {
    if (!IsNew(&Steps::hasFinishedFirstRace)) return;
    Analytics::OnboardingEvent("versus_start_race");
    Overlay::Show().ShowText(Text("Rules")).SetPosition(AnchorPresets::BottomRight, {-20, 20});
}

void OnStartRace() {
    constexpr float readingTime = 4;  // seconds
    if (Overlay::hasInstance()) Overlay::instance().HideAfterSeconds(readingTime);
}

void OnRestart() {
    Overlay::Hide();
    if (!steps().hasFinishedFirstRace) Analytics::OnboardingEvent("versus_restart");
}

void OnExitRace() {
    LeaveFirstRace("versus_exit_race");
}

void OnUpdateEndRaceLead(bool isLeading) {
    if (!IsNew(&Steps::hasFinishedFirstRun) || steps().hasFinishedFirstRace) return;
    Overlay::Show().ShowText(Text("FirstRun")).SetPosition(AnchorPresets::BottomLeft, {-140, -60});
    Analytics::OnboardingEvent(isLeading ? "versus_lead" : "versus_2nd_place");
    Complete(&Steps::hasFinishedFirstRun);
}

void OnEndRaceResult(bool hasWon, SceneObject& claimButton) {
    if (!IsNew(&Steps::hasFinishedFirstRace)) return;
    Analytics::OnboardingEvent(hasWon ? "versus_won" : "versus_lost");
    Overlay& overlay = Overlay::Show()
                           .ShowText(Text(hasWon ? "Won" : "Lost"))
                           .SetPosition(hasWon ? AnchorPresets::BottomLeft : AnchorPresets::MiddleRight,
                                        hasWon ? Vector2(0, -60) : Vector2(-40, 40));
    if (hasWon) overlay.ShowArrow(claimButton, -90, {0, 44});
    Complete(&Steps::hasFinishedFirstRace);
}

void OnClickNewRace() {
    LeaveFirstRace("versus_new_race");
}

void OnClickClaimLootBox() {
    LeaveFirstRace("versus_claim_loot_box");
}

// --- Gear bags

namespace {

// Opening the first bag at once is a present.
void ShowGiftMessage(Ref<LootBoxPopup> popup) {
    if (!popup || steps().hasShownLootBoxPopupMessage) return;
    Analytics::OnboardingEvent("versus_get_medals");
    Wallet::instance().GivePresent("onboarding_versus_open_loot_box_gift", {.hard = 100});
    Complete(&Steps::hasShownLootBoxPopupMessage);
    Overlay::Show()
        .BlockScreen()
        .ShowTextForceVerbose(Text("Gift"))
        .SetPosition(AnchorPresets::MiddleRight, {-40, 0})
        .HideButton()
        .ClearClones()
        .CloneOnTop(popup->openNewBoxButton->object(), true)
        .ShowArrow(popup->openNewBoxButton->object(), -90, {0, 44});
}

}  // namespace

void OnEnterLootBoxPopup(LootBoxPopup& popup) {
    if (!IsNew(&Steps::hasShownLootBoxPopupMessage)) return;
    if (isSimpleOnboarding()) return ShowGiftMessage(popup);
    Overlay::Show()
        .BlockScreen()
        .HideArrow()
        .ShowText(Text("GearBags"))
        .SetPosition(AnchorPresets::BottomRight, {-20, 20})
        .CloneOnTop(popup.newBox->object())
        .ShowButton(Localisation::Text("Onboarding/Next"), [popup = Ref(popup)] { ShowGiftMessage(popup); });
}

void OnShowLootBoxPopupDismantleMessage(SceneObject& dismantleButton) {
    if (!IsNew(&Steps::hasShownLootBoxPopupDismantleMessage)) return;
    Analytics::OnboardingEvent("versus_dismantle_bag");
    const auto explain = [button = Ref(dismantleButton)] {
        Overlay& overlay =
            Overlay::Show().UnblockScreen().ShowTextForceVerbose(Text("Dismantles")).HideButton();
        if (button) overlay.ShowArrow(*button, -90, {0, 44});
        state->shouldDismantleBag = true;
        Complete(&Steps::hasShownLootBoxPopupDismantleMessage);
    };
    Overlay::Show()
        .HideArrow()
        .BlockScreen()
        .ShowText(Text("Dismantle"))
        .SetPosition(AnchorPresets::TopCenter, {0, -20})
        .ShowButton(Localisation::Text("Onboarding/Next"), explain);
}

void OnCloseLootBoxPopup() {
    Overlay::Hide();
}

void OnClickedAnythingAtLootBoxPopup() {
    if (state->shouldDismantleBag) Analytics::OnboardingEvent("versus_dismantle_bag_click_anything");
    Overlay::Hide();
}

void OnShowLastLootBoxCard() {
    if (!IsNew(&Steps::hasShownLootBoxRewardPopupMessage)) return;
    Complete(&Steps::hasShownLootBoxRewardPopupMessage);
    Analytics::OnboardingEvent("versus_open_loot_box");
}

void OnClickLootBoxRewardPopupClaim() {
    if (!steps().hasShownLootBoxPopupMessage || steps().hasShownClaimRewardMessage) return;
    Analytics::OnboardingEvent("versus_claim_loot_box_rewards");
    Overlay::Show().ShowText(Text("Claimed")).SetPosition(AnchorPresets::TopCenter, {0, -20});
    Complete(&Steps::hasShownClaimRewardMessage);
}

}  // namespace Onboarding::Versus
