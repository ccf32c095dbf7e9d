/*
 * Leads the player from the invitation on the main menu through login, first race and result to
 * his gear bags. Begin hooks the handlers to screens, news and presses; they ask the player's
 * record whether a step is still due, speak through the shared Overlay and mark the step as done.
 * The flags in the record also order the steps: the press on the versus button opens the way for
 * the login text, and the first result silences the rules of the race.
 */
#include "game/firststeps/Versus.h"

#include "engine/core/PerRun.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/ui/EventSystem.h"
#include "game/account/LoginPopup.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Onboarding.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/LootBoxInfo.h"
#include "game/firststeps/Lessons.h"
#include "game/firststeps/Overlay.h"
#include "game/firststeps/Settings.h"
#include "game/foundation/TimeUtil.h"
#include "game/hub/MainMenu.h"
#include "game/services/Analytics.h"
#include "game/store/LootBoxPopup.h"
#include "game/store/LootBoxRewardPopup.h"
#include "game/versus/MainMenuVersusButton.h"
#include "game/versus/VersusEndRaceMenu.h"
#include "game/versus/VersusMatchmaker.h"

using namespace Engine;
using ZarvoNet::Qrux::Wallet;
using ZarvoNet::Qrux::UserData::LootBoxInfo;

namespace Onboarding::Versus {
namespace {

using Steps = ZarvoNet::Qrux::UserData::Onboarding::Versus;

// Neither flag decides what is shown; they only settle which analytics events are sent.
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
// With tutorials switched off no step is new, yet none is marked as done: handlers that ask here
// first simply return.
bool IsNew(bool Steps::*step) {
    return !skipOnboarding() && !(steps().*step);
}

// Beside the title of a result, where there is room for three lines.
// In short lessons he says nothing, and the way out of them has that place.
void SpeakBesideTitle(std::string text) {
    // SpeakBriefly repeats the last text, so ShowText has to come first.
    Overlay::Show()
        .ShowText(std::move(text))
        .SpeakBriefly(AnchorPresets::TopRight, {-40, -10}, 660)
        .PlaceSkip({1, 1}, {-40, -40});
}

std::string Text(std::string_view term, Localisation::Parameters parameters = {}) {
    return Settings::Text("Versus/" + std::string(term), std::move(parameters));
}

const LootBoxInfo& bags() {
    return UserDataManager::Get<LootBoxInfo>().data;
}

void TellFirstRace(std::string_view action) {
    if (state->isFirstRace) Analytics::OnboardingEvent(action);
}

VersusEndRaceMenu* shownResult() {
    return dynamic_cast<VersusEndRaceMenu*>(Menu<>::current());
}

// --- On the way to the race

void OnOpenMainMenu(MainMenuVersusButton& button) {
    // Nothing is marked here, so the invitation can return with each visit to the main menu until
    // OnClickVersusButton records the press.
    if (!IsNew(&Steps::hasClickedVersus) || steps().hasSeenLoginScreen || !button.canPlayNewRace() ||
        !record().data.career.hasExplainedDailyGoalsMainMenuClaim)
        return;
    Analytics::OnboardingEvent("versus_main_menu");
    Overlay::Show()
        .BlockScreen()
        .CloneOnTop(button.object(), true)
        .ShowText(Text("Invitation"))
        .SetPosition(AnchorPresets::BottomCenter, {-40, 290})
        .ShowArrow(button.object(), -90, {0, 76});
}

// On the way to versus. Who has an account needs no explanation why he should have one.
void OnOpenLogin(LoginPopup&) {
    if (!IsNew(&Steps::hasSeenLoginScreen) || !steps().hasClickedVersus || steps().hasFinishedFirstRace)
        return;
    Analytics::OnboardingEvent("versus_login");
    // The invitation may still be fading, and this step would take over its blocked screen and
    // lifted button; both are undone so that the popup can be used.
    Overlay::Show()
        .UnblockScreen()
        .ClearClones()
        .ShowText(Text("Login"))
        .SetPosition(AnchorPresets::BottomLeft, {40, 0});
    Complete(&Steps::hasSeenLoginScreen);
}

void OnClickVersusButton(const MainMenuVersusButton& button) {
    if (button.isUnlocked() && IsNew(&Steps::hasClickedVersus) && button.canPlayNewRace())
        Complete(&Steps::hasClickedVersus);
}

void OnMatchmakingScreen() {
    // Goes before the flag is set anew. After the first result hasFinishedFirstRace is already
    // true, so isFirstRace turns false below and the event for a further race would be lost.
    if (shownResult()) TellFirstRace("versus_new_race");
    if (skipOnboarding()) return;
    state->isFirstRace = !steps().hasFinishedFirstRace;
    if (state->isFirstRace) Analytics::OnboardingEvent("versus_matchmaking");
}

// --- In the race

void OnEnterRace() {
    // Asks for a finished race, not for a started one: who leaves his first race before its result
    // is told the rules again in the next.
    if (!IsNew(&Steps::hasFinishedFirstRace)) return;
    Analytics::OnboardingEvent("versus_start_race");
    Overlay::Show().ShowText(Text("Rules")).SpeakInRace();
}

void OnStartRace() {
    constexpr float readingTime = 4;  // seconds
    // Looks the Overlay up instead of calling Show, which would bring one up in races where nobody
    // speaks.
    if (FindService<Overlay>()) Service<Overlay>().HideAfterSeconds(readingTime);
}

void OnRestart() {
    Overlay::Hide();
    if (!steps().hasFinishedFirstRace) Analytics::OnboardingEvent("versus_restart");
}

// The lead changes only the analytics event; the text is the same whether the player is first or
// second.
void OnUpdateEndRaceLead(bool isLeading) {
    if (!IsNew(&Steps::hasFinishedFirstRun) || steps().hasFinishedFirstRace) return;
    SpeakBesideTitle(Text("FirstRun"));
    Analytics::OnboardingEvent(isLeading ? "versus_lead" : "versus_2nd_place");
    Complete(&Steps::hasFinishedFirstRun);
}

void OnEndRaceResult(const VersusResultNews& news) {
    const bool hasWon = news.hasWon;
    if (!IsNew(&Steps::hasFinishedFirstRace)) return;
    Analytics::OnboardingEvent(hasWon ? "versus_won" : "versus_lost");
    SpeakBesideTitle(Text(hasWon ? "Won" : "Lost"));
    // SpeakBesideTitle has just called Show, so the Overlay is there to take the arrow. A loser
    // gets none.
    if (hasWon) Service<Overlay>().ShowArrow(news.menu.claimButton->object(), -90, {0, 44});
    Complete(&Steps::hasFinishedFirstRace);
}

// The match comes when the level has been there for a while.
Routine WaitForMatch(VersusMode& race) {
    co_await Until([&race] { return race.match; });
    // A resumed match passes over OnEnterRace, so neither the rules nor the start event come for
    // it.
    if (!race.match->isResumed) OnEnterRace();
}

void OnRace(const RaceNews& news) {
    auto* race = dynamic_cast<VersusMode*>(&news.mode);
    if (!race) return;
    switch (news.moment) {
        case RaceNews::Moment::Ready:
            if (!race->match) race->StartRoutine(WaitForMatch(*race));
            break;
        case RaceNews::Moment::Start:
            OnStartRace();
            break;
        case RaceNews::Moment::Restart:
            OnRestart();
            break;
        case RaceNews::Moment::Leave:
            if (race->isExiting) TellFirstRace("versus_exit_race");
            break;
        default:
            break;
    }
}

void OnEnterEndRaceMenu(VersusEndRaceMenu&) {
    const auto* race = FindInScenes<VersusMode>();
    if (!race || race->timeLeft() <= 0) return;
    // A comparison below 0 means that the player leads; 0 counts as second place.
    OnUpdateEndRaceLead(race->match->challenge.CompareTo(race->match->opponentChallenge) < 0);
}

// --- Gear bags

// Opening the first bag at once is a present.
void ShowGiftMessage(Ref<LootBoxPopup> popup) {
    // Asked anew because NEXT may be pressed long after the popup opened: the popup or the bag can
    // be gone by then. The last test keeps the present from being given twice.
    if (!popup || !bags().temporaryLootBox || steps().hasShownLootBoxPopupMessage) return;
    const std::string wait = Utils::TimeUtil::ToStringCountdownDays(bags().temporaryLootBox->openDuration);
    Analytics::OnboardingEvent("versus_get_medals");
    Service<Wallet>().GivePresent("onboarding_versus_open_loot_box_gift", {.hard = 100});
    Complete(&Steps::hasShownLootBoxPopupMessage);
    // Half the popup's height: if that is 1000, middle is 500 and the bubble is placed 500 - 104 =
    // 396 above the lower edge.
    const float middle = popup->object().Find<Rectangle>()->size().y / 2;  // where the bags are
    // Follows the explanation on the same Overlay, so its button and lifted bag are removed.
    // ClearClones must precede CloneOnTop, or it would take the new clone away too. The text is
    // forced because short tutorials leave out a bubble without a button.
    Overlay::Show()
        .BlockScreen()
        .ShowTextForceVerbose(Text("Gift", {{"TIME", wait}}))
        .SetPosition(AnchorPresets::BottomRight, {-20, middle - 104})
        .HideButton()
        .ClearClones()
        .CloneOnTop(popup->openNewBoxButton->object(), true)
        .ShowArrow(popup->openNewBoxButton->object(), -90, {0, 44});
}

void OnEnterLootBoxPopup(LootBoxPopup& popup) {
    // The step is marked only in ShowGiftMessage, so who leaves before NEXT gets the explanation
    // again.
    if (!IsNew(&Steps::hasShownLootBoxPopupMessage)) return;
    if (isSimpleOnboarding()) return ShowGiftMessage(popup);
    Overlay::Show()
        .BlockScreen()
        .HideArrow()
        .ShowText(Text("GearBags"))
        .SetPosition(AnchorPresets::BottomRight, {-20, 20})
        .CloneOnTop(popup.newBox->bag->object())
        .ShowButton(Localisation::Text("Onboarding/Next"), [popup = Ref(popup)] { ShowGiftMessage(popup); });
}

void OnShowLootBoxPopupDismantleMessage(SceneObject& dismantleButton) {
    if (!IsNew(&Steps::hasShownLootBoxPopupDismantleMessage)) return;
    Analytics::OnboardingEvent("versus_dismantle_bag");
    // Runs when NEXT is pressed, perhaps after the popup has gone, hence the Ref and its tests.
    // OnClickedAnythingAtLootBoxPopup switches the hidden hint on again. The step is marked only
    // here, so leaving early keeps it due.
    const auto explain = [button = Ref(dismantleButton)] {
        const std::string count = std::to_string(LootBoxInfo::dismantlesPerPeriod);
        // He speaks where the popup says much the same.
        if (button) button->FindInParents<LootBoxPopup>()->hintLabel->object().parent()->SetActive(false);
        Overlay& overlay = Overlay::Show()
                               .UnblockScreen()
                               .ShowTextForceVerbose(Text("Dismantles", {{"COUNT", count}}))
                               .SpeakBriefly(AnchorPresets::TopLeft, {40, 0}, 860)
                               .HideButton();
        overlay.briefSkip->SetPosition({-428, -30});             // between the signs of the bag
        if (button) overlay.ShowArrow(*button, -90, {-60, 44});  // beside the time that the bag takes
        state->shouldDismantleBag = true;
        Complete(&Steps::hasShownLootBoxPopupDismantleMessage);
    };
    Overlay::Show()
        .HideArrow()
        .BlockScreen()
        .ShowText(Text("Dismantle"))
        .SetPosition(AnchorPresets::BottomRight, {-20, 20})
        .ShowButton(Localisation::Text("Onboarding/Next"), explain);
}

void OnEnterBags(LootBoxPopup& popup) {
    // One lesson at most begins here. While the new bag can be dismantled the gift is not tried,
    // even if the dismantle lesson is over.
    if (popup.dismantleNewBoxButton->isInteractable)
        OnShowLootBoxPopupDismantleMessage(popup.dismantleNewBoxButton->object());
    else if (!bags().currentLootBox)
        OnEnterLootBoxPopup(popup);
}

void OnClickedAnythingAtLootBoxPopup(const LootBoxPopup& popup) {
    if (state->shouldDismantleBag) Analytics::OnboardingEvent("versus_dismantle_bag_click_anything");
    popup.hintLabel->object().parent()->SetActive(true);
    Overlay::Hide();
}

void OnShowLastLootBoxCard() {
    if (!IsNew(&Steps::hasShownLootBoxRewardPopupMessage)) return;
    Complete(&Steps::hasShownLootBoxRewardPopupMessage);
    Analytics::OnboardingEvent("versus_open_loot_box");
}

// Bags come from the store, too, where nobody waits for the next race.
void OnClickLootBoxRewardPopupClaim() {
    if (!shownResult() || !steps().hasShownLootBoxPopupMessage || !IsNew(&Steps::hasShownClaimRewardMessage))
        return;
    Analytics::OnboardingEvent("versus_claim_loot_box_rewards");
    // Where the bag was.
    Overlay::Show().ShowText(Text("Claimed")).SpeakBriefly(AnchorPresets::MiddleRight, {-40, 0}, 524);
    Complete(&Steps::hasShownClaimRewardMessage);
}

// Climbs from the pressed control to what holds it, so a press on any control inside the bag popup
// ends the lesson there.
void OnUse(const SceneObject& control) {
    if (const auto* button = control.FindInParents<MainMenuVersusButton>()) OnClickVersusButton(*button);
    if (const auto* popup = control.FindInParents<LootBoxPopup>()) OnClickedAnythingAtLootBoxPopup(*popup);
    const auto* openedBag = control.FindInParents<LootBoxRewardPopup>();
    if (openedBag && openedBag->areCardsOpen()) OnShowLastLootBoxCard();
}

}  // namespace

void Begin(Lessons& lessons) {
    using enum GameScreen::Moment;
    lessons.When<MainMenu>(Enter, [](MainMenu& menu) { OnOpenMainMenu(*menu.versusButton); });
    lessons.When<LoginPopup>(BeforeEnter, OnOpenLogin);
    // The login text has no button to end it, so it goes with its popup.
    lessons.When<LoginPopup>(BeforeLeave, [](LoginPopup&) { Overlay::Hide(); });
    News<VersusSearchNews>().Add(lessons, [](const VersusSearchNews&) { OnMatchmakingScreen(); });
    News<RaceNews>().Add(lessons, OnRace);
    lessons.When<VersusEndRaceMenu>(Enter, OnEnterEndRaceMenu);
    News<VersusResultNews>().Add(lessons, OnEndRaceResult);
    lessons.When<LootBoxPopup>(BeforeEnter, [](LootBoxPopup&) {
        if (shownResult()) TellFirstRace("versus_claim_loot_box");
    });
    lessons.When<LootBoxPopup>(Enter, OnEnterBags);
    lessons.When<LootBoxRewardPopup>(BeforeLeave,
                                     [](LootBoxRewardPopup&) { OnClickLootBoxRewardPopupClaim(); });
    // Without this hook no press would complete the invitation, and it would return on later
    // visits.
    Service<EventSystem>().onUse.Add(lessons, [](const Control& control) { OnUse(control.object()); });
}

}  // namespace Onboarding::Versus
