/*
 * Leads a new player through his first races, the pages after them and the menus, one step at a
 * time. Begin subscribes the handlers to race news, end-of-race pages, screens and used controls.
 * A handler reads the flags in the player's onboarding record to see which step is due, shows it
 * on the shared Overlay and sets its flag. The flags build on each other: the main menu waits for
 * the second win, and the third track waits for the daily goals. Some steps lock or hide buttons,
 * which a later step or OnSkip has to give back.
 */
#include "game/firststeps/Career.h"

#include "engine/core/PerRun.h"
#include "engine/data/Service.h"
#include "engine/input/Devices.h"
#include "engine/ui/EventSystem.h"
#include "game/account/LoginPopup.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Onboarding.h"
#include "game/career/CareerMenu.h"
#include "game/career/CareerMode.h"
#include "game/career/CareerOverlay.h"
#include "game/career/CareerRaces.h"
#include "game/career/EndRaceMenu.h"
#include "game/economy/CareerManager.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/Career.h"
#include "game/firststeps/Lessons.h"
#include "game/firststeps/Overlay.h"
#include "game/firststeps/Settings.h"
#include "game/hub/HubBar.h"
#include "game/hub/MainMenu.h"
#include "game/menus/TopBar.h"
#include "game/missions/DailyGoalsMenu.h"
#include "game/missions/Missions.h"
#include "game/race/ButtonNames.h"
#include "game/race/HUD.h"
#include "game/race/HUDGame.h"
#include "game/race/Player.h"
#include "game/race/PlayerInput.h"
#include "game/services/Analytics.h"
#include "game/services/Audio.h"
#include "game/store/DisplayItemWidget.h"
#include "game/versus/MainMenuVersusButton.h"

#include <algorithm>

using namespace Engine;
using ZarvoNet::Qrux::Wallet;
using ZarvoNet::Qrux::UserData::Missions;

namespace Onboarding::Career {
namespace {

using Record = ZarvoNet::Qrux::UserData::Onboarding;

// Degrees about the z axis, as the Overlay turns its arrow: 0 leaves it pointing right, 90 turns
// it up.
constexpr float pointsDown = -90, pointsUp = 90, pointsLeft = 180, pointsRight = 0;
constexpr Vector2 skipOnMap(40, 154);  // between its tracks and its zones

// The race whose Ready was handled last. OnRace compares against it to know a new race, and
// OnLeaveLogin reads the track from it.
PerRun<Ref<CareerMode>> currentRace;
PerRun<bool> isShowingCrashHint;

// A reference into the loaded record: a flag set through it counts at once for the next check,
// while Save remains a separate call.
Record::Career& steps() {
    return UserDataManager::Get<Record>().data.career;
}

void Save() {
    UserDataManager::Get<Record>().Save();
}

/// Marks a step as taken, and tells how far players come.
void Take(bool Record::Career::*step, std::string_view action) {
    steps().*step = true;
    Save();
    Analytics::OnboardingEvent(action);
}

// From the middle of the screen, where there is room beside the buttons of its edges.
void PointAt(SceneObject& control) {
    // Opposite corners added give twice the centre, so a sum below 0 means the left half. A button
    // from -500 to -300 sums to -800 and gets its arrow 6% of its width beyond its right edge,
    // pointing left. One on the other half gets it mirrored.
    const auto corners = control.Find<Rectangle>()->worldCorners();
    const bool isLeft = corners[0].x + corners[2].x < 0;
    Overlay::Show().ShowArrowAtRelativeOffset(control, isLeft ? pointsLeft : pointsRight,
                                              {isLeft ? 1.06f : -0.06f, 0.5f});
    Overlay::HighlightButton(&control, true);
}

bool hasGoalToClaim() {
    return std::ranges::any_of(UserDataManager::Get<Missions>().data.dailyGoals, [](const DailyGoal& goal) {
        return goal.isCompleted && !goal.hasClaimedReward;
    });
}

// --- In a race

/// Switches the parts of the overlay on that the player knows by now.
void UpdateHUD() {
    if (skipOnboarding()) return;
    HUDGame& hud = HUD::game();
    // The mode may be another than the career, or its overlay may not be there yet. Then just the
    // two buttons are set.
    if (auto* career = dynamic_cast<CareerMode*>(hud.mode()); career && career->overlay)
        career->overlay->challenges->SetActive(steps().hasExplainedTrackChallenges);
    hud.SetPauseButtonEnabled(steps().hasWonSecondRace);
    // The restart button comes with the first crash hint or the first finished race, whichever is
    // earlier.
    hud.SetRestartButtonEnabled(steps().hasExplainedRestartButton || steps().hasFinishedFirstRace);
    *isShowingCrashHint = false;
}

Routine TeachFirstRace(Ref<CareerMode> career) {
    HUD::game().ShowTutorialArrows(true);
    // The start is looked for only after this half second, so the arrows stand at least that long.
    co_await Seconds(0.5);
    co_await Until([&career] { return career->gameInput.startRace(); });
    HUD::game().ShowTutorialArrows(false);
    Analytics::OnboardingEvent("throttle_button");
}

// Hides the overlay only while the crash hint is on it. The flag is cleared in the same step, so
// when HintAtRestart wakes after the hint has already ended, it does not take away what another
// lesson has shown since.
void EndCrashHint() {
    if (std::exchange(*isShowingCrashHint, false)) Overlay::Hide();
}

Routine HintAtRestart() {
    constexpr double readingTime = 8;  // seconds
    Take(&Record::Career::hasExplainedRestartButton, "crash");
    // The flag just taken switches the restart button on. UpdateHUD also clears
    // isShowingCrashHint, so that one has to be set after this call.
    UpdateHUD();
    Overlay::Show()
        .ShowText(Devices::inUse() == Device::TouchScreen
                      ? Settings::Text("Career/Crash")
                      : Settings::Text("Career/CrashKeys", ButtonNames::All()))
        .SpeakInRace();
    HUD::game().AnimateRestartButton(true);
    *isShowingCrashHint = true;
    // Unscaled time goes on even when the game's time is slowed or stopped, so the hint still
    // ends.
    co_await UnscaledSeconds(readingTime);
    EndCrashHint();
}

// The steps of this frame would take what has pressed "NEXT" for the throttle.
Routine GiveBikeBack(Ref<CareerMode> career) {
    co_await EndOfFrame();
    career->gameCore.permissions.allowPlayerInput = true;
}

Routine ExplainChallenges(Ref<CareerMode> career) {
    // Show ends the step before and runs its onEnd. The onEnd of this step can therefore be set
    // only afterwards.
    Overlay& overlay = Overlay::Show();
    // OnStartRace has already set the flag for the challenges, so this makes them visible before
    // they are lifted above the background.
    UpdateHUD();
    // Held back until the step ends. Hide, a following Show and the removal of the overlay all run
    // onEnd, which starts GiveBikeBack.
    career->gameCore.permissions.allowPlayerInput = false;
    // However this ends, the player gets his bike back.
    overlay.onEnd = [career] {
        if (career) career->StartRoutine(GiveBikeBack(career));
    };
    overlay.ShowText(Settings::Text("Career/Challenges"))
        .SetPosition(AnchorPresets::BottomCenter, {0, 0})
        .BlockScreen()
        .ShowButton(Settings::Text("Next"), [] { Overlay::Hide(); });
    co_await Seconds(0.5);
    // After the wait the overlay or the race may be gone, so both are asked for before the
    // references are used.
    if (FindService<Overlay>() && career) overlay.CloneOnTop(*career->overlay->challenges);
    // Whoever wants to start has read enough. The lower button of a controller presses what he is asked.
    const auto isOver = [career] { return !career || career->gameCore.permissions.allowPlayerInput; };
    // A throttle binding counts only when it goes down now, not while it is held, and not while a
    // popup such as the question about skipping is open.
    const auto isForStart = [](const Binding& binding) {
        return binding != ControllerPart::SouthButton && binding.wentDown() && !Popup<>::current();
    };
    co_await Until([isOver, isForStart] {
        return isOver() || std::ranges::any_of(Service<PlayerInput>().throttle.bindings, isForStart);
    });
    // If the step ended by its button, the bike is already back and there is nothing to hide.
    // Otherwise the throttle ended the wait, and Hide returns the bike through onEnd.
    if (!isOver()) Overlay::Hide();
}

void OnStartRace(CareerMode& career) {
    if (skipOnboarding()) return;
    // What has been won counts as well as the track number. Track 1 teaches the throttle in each
    // new race until it is won; once won, it falls through to the challenges like a later track.
    if (career.zoneTrackNumber == 1 && !steps().hasWonFirstRace) {
        Analytics::OnboardingEvent("start_first_track");
        career.StartRoutine(TeachFirstRace(career));
    } else if (career.zoneTrackNumber == 2 && !steps().hasWonSecondRace) {
        // Whoever starts the second track is past the first result page, even if its step was
        // never shown. With this flag set the podium page no longer skips the rewards.
        Take(&Record::Career::hasShownResultPage1, "start_second_track");
        Overlay::Hide();
    } else if (!steps().hasExplainedTrackChallenges) {
        // Set before the routine begins, because its UpdateHUD reads this flag to show the
        // challenges.
        steps().hasExplainedTrackChallenges = true;
        Save();
        career.StartRoutine(ExplainChallenges(career));
    }
}

void OnCrash(CareerMode& career) {
    if (skipOnboarding() || steps().hasExplainedRestartButton) return;
    // A crash behind the finish line needs no restart. The flag stays unset then, so a later crash
    // can still bring the hint.
    if (const Player* player = career.currentPlayer(); player && !player->hasCrossedFinishLine)
        career.StartRoutine(HintAtRestart());
}

void OnRestartRace() {
    if (skipOnboarding()) return;
    // Asked here because the next Ready lets UpdateHUD clear the flag.
    if (*isShowingCrashHint) Analytics::OnboardingEvent("restart_after_first_crash");
    Overlay::Hide();
    if (!steps().hasWonFirstRace)
        Analytics::OnboardingEvent("restart_first_track");
    else if (!steps().hasWonSecondRace)
        Analytics::OnboardingEvent("restart_second_track");
}

void OnRace(const RaceNews& news) {
    auto* career = dynamic_cast<CareerMode*>(&news.mode);
    if (!career) return;
    switch (news.moment) {
        case RaceNews::Moment::Ready:
            UpdateHUD();
            // A further Ready of the same race finds its own pointer stored and begins no lesson.
            // HUDs are still updated each time, as the flags may have changed since.
            if (std::exchange(*currentRace, career) != career) OnStartRace(*career);
            break;
        case RaceNews::Moment::Crash:
            OnCrash(*career);
            break;
        case RaceNews::Moment::Restart:
            OnRestartRace();
            break;
        case RaceNews::Moment::Finish:
        case RaceNews::Moment::Leave:
            // Only the crash hint is taken away; another step on the overlay stays.
            EndCrashHint();
            break;
        default:
            break;
    }
}

// On the second track he may have signed in with an account that has not won on the first one.
void OnLeaveLogin(LoginPopup&) {
    const CareerMode* career = *currentRace;
    // Applies only to a signed-in player who is on track 2 of a career that IsBeginning accepts
    // for this zone and track.
    if (!career || career->zoneTrackNumber != 2 || !Service<ZarvoNet::GlobalSettings>().isLoggedIn() ||
        !steps().IsBeginning(career->currentPlayingZoneNumber, 2))
        return;
    // Without these flags the podium page would take a win on track 2 for the win of the first
    // race, and would lock the restart button.
    steps().hasShownResultPage1 = steps().hasFinishedFirstRace = steps().hasWonFirstRace = true;
    Save();
}

// --- After a race

void OnShowPodiumPage(EndRaceMenu& menu, bool unlockedNextTrack) {
    if (skipOnboarding()) return;
    menu.skipsRewards = !steps().hasShownResultPage1;  // the first win leads to the result at once
    SceneObject& restart = *menu.podiumPage->restartButton;
    SceneObject& next = *menu.podiumPage->continueButton;
    steps().hasFinishedFirstRace = true;
    // Read before the flags change below. The name of the event, the flag to set and the lock on
    // the restart button all depend on it: a first win sends "won_first_race", a later loss
    // "lost_second_race".
    const bool isFirst = !steps().hasWonFirstRace;
    if (isFirst || !steps().hasWonSecondRace) {
        const std::string race = isFirst ? "first_race" : "second_race";
        Analytics::OnboardingEvent((unlockedNextTrack ? "won_" : "lost_") + race);
        if (unlockedNextTrack)
            (isFirst ? steps().hasWonFirstRace : steps().hasWonSecondRace) = true;
        else
            Overlay::Show()
                .ShowText(Settings::Text("Career/TryAgain"))
                .SpeakBriefly(AnchorPresets::TopRight, {-40, -20}, 460);
        // After a loss in either race the way on is locked. After the first win the restart is
        // locked instead, so one way remains; after the second win both are open.
        next.Find<Control>()->isInteractable = unlockedNextTrack;
        if (isFirst) restart.Find<Control>()->isInteractable = !unlockedNextTrack;
    }
    Save();
    if (steps().hasShownRewardPage2) {
        // He may have come back from the rewards, and what was said there is over.
        menu.rewardPage->continueButton->SetActive(true);
        return Overlay::Hide();
    }
    // After a loss the text set above has to stay, so it is hidden only after a win.
    if (unlockedNextTrack) Overlay::Show().HideText().PlaceSkip({0, 1}, {40, -92});
    // The way on is tried first. After a loss it is locked, and the arrow goes to the restart
    // button.
    for (SceneObject* button : {&next, &restart})
        if (button->isActiveItself() && button->Find<Control>()->isInteractable) return PointAt(*button);
}

void OnShowEquipBikePart(SceneObject& equipButton) {
    if (skipOnboarding() || steps().hasShownResultPage2) return;
    Analytics::OnboardingEvent("show_equip");
    // The offset counts from the upper left corner in parts of the button's size, with y going
    // down. So {0.5, 1.2} lies under its middle, a fifth of its height below the lower edge, and
    // the arrow points up.
    Overlay::Show().ShowArrowAtRelativeOffset(equipButton, pointsUp, {0.5f, 1.2f});
    Overlay::HighlightButton(&equipButton, true);
}

void OnShowRewardsPage(EndRaceMenu& menu) {
    // The first win leads past this page, so the lesson waits until the first result page is
    // marked as shown.
    if (skipOnboarding() || !steps().hasShownResultPage1 || steps().hasShownRewardPage2) return;
    Take(&Record::Career::hasShownRewardPage2, "second_reward_page");
    // Without a part to put on there is nothing to wait for. He may have had it before.
    SceneObject* equipButton = menu.rewardPage->equipButton();
    // With a part to put on, the way on is hidden. OnClickEquipBikePart brings it back, as do
    // OnSkip and a return to the podium page.
    menu.rewardPage->continueButton->SetActive(!equipButton);
    if (!equipButton) return Overlay::Hide();
    Overlay::Show()
        .ShowText(Settings::Text("Career/Rewards"))
        .SpeakBriefly(AnchorPresets::BottomLeft, {40, 8}, 900)
        .HideArrow();
    // The Show in there leaves the text standing and adds the arrow to it.
    OnShowEquipBikePart(*equipButton);
}

void OnClickEquipBikePart(EndRaceMenu& menu) {
    if (steps().hasShownResultPage2) return;
    Analytics::OnboardingEvent("press_equip");
    // Comes before the check for skipping, because OnShowRewardsPage may have hidden this button
    // while the tutorials were still on.
    menu.rewardPage->continueButton->SetActive(true);
    if (skipOnboarding()) return;
    Overlay::Show().HideText();
    PointAt(*menu.rewardPage->continueButton);
}

void OnShowResultPage(EndRaceMenu& menu) {
    if (skipOnboarding()) return;
    if (!steps().hasShownResultPage1) {
        Take(&Record::Career::hasShownResultPage1, "first_result_page");
        Overlay::Show()
            .ShowText(Settings::Text("Career/NextTrack"))
            .SpeakBriefly(AnchorPresets::BottomLeft, {40, 20}, 590);
        // The last line of this method adds the arrow to this button, as hasShownResultPage2 is
        // still false.
        menu.ShowOnlyWayOn(*menu.continueButton);
    } else if (steps().hasShownRewardPage2 && !steps().hasShownResultPage2) {
        // Setting this flag also keeps the last line from moving the arrow from the menu button to
        // the continue button.
        Take(&Record::Career::hasShownResultPage2, "second_result_page");
        if (hasGoalToClaim())
            Overlay::Show()
                .ShowText(Settings::Text("Career/GoalReached"))
                .SpeakBriefly(AnchorPresets::BottomRight, {-40, 8}, 570);
        menu.ShowOnlyWayOn(*menu.menuButton);
        PointAt(*menu.menuButton);
    } else if (!steps().hasShownResultPage2) {
        // Who comes here once more has nothing to hear. There is room for an arrow when no other way is left.
        if (!menu.continueButton->isActiveItself()) return Overlay::Hide();
        Overlay::Show().HideText();
        menu.ShowOnlyWayOn(*menu.continueButton);
    }
    if (!steps().hasShownResultPage2) PointAt(*menu.continueButton);
}

void OnShowPage(const EndRacePageNews& news) {
    // Pages are told apart by address. One that is neither the podium nor the rewards is treated
    // as the result.
    if (&news.page == &news.menu.podiumPage->object())
        OnShowPodiumPage(news.menu, news.hasWon);
    else if (&news.page == &news.menu.rewardPage->object())
        OnShowRewardsPage(news.menu);
    else
        OnShowResultPage(news.menu);
}

// --- In the menus

void OnEnterMainMenu(MainMenu&) {
    Record::Career& done = steps();
    if (skipOnboarding() || !done.hasWonSecondRace) return;
    // The second win implies the steps before it. Marking them keeps their lessons from coming up
    // in a later race.
    done.hasFinishedFirstRace = done.hasWonFirstRace = done.hasShownResultPage1 = done.hasShownRewardPage2 =
        done.hasShownResultPage2 = true;
    // He is led to what is there.
    done.hasExplainedDailyGoalsMainMenuClaim |= !hasGoalToClaim();
    // Without goals there is nothing to lead to. The line above has settled the claim, since an
    // empty list holds none to claim; these two settle the rest, and no text is left.
    if (UserDataManager::Get<Missions>().data.dailyGoals.empty())
        done.hasExplainedMainMenu = done.hasExplainedDailyGoalsMainMenuRace = true;
    // The first open step wins. A player with a goal to claim reads "Career/MainMenu" on his first
    // visit and "Career/ClaimGoal" on the next, if he has not claimed it by then.
    const char* text = !done.hasExplainedMainMenu                  ? "Career/MainMenu"
                       : !done.hasExplainedDailyGoalsMainMenuClaim ? "Career/ClaimGoal"
                       : !done.hasExplainedDailyGoalsMainMenuRace  ? "Career/TackleGoal"
                                                                   : nullptr;
    if (!text) return;
    if (!done.hasExplainedMainMenu) Take(&Record::Career::hasExplainedMainMenu, "main_menu_daily_goal");
    SceneObject& goals = *TopBar::instance()->mainMenuRoot->FindChild("Goals");
    Overlay::Show()
        .ClearClones()
        .BlockScreen()
        .CloneOnTop(goals, true)
        .ShowArrowAtRelativeOffset(goals, pointsRight, {-0.1f, 0.5f})
        .HideButton()
        .ShowText(Settings::Text(text))
        .SetPosition(AnchorPresets::BottomCenter, {0, 0});
}

void OnEnterDailyGoalsMenu(DailyGoalsMenu& menu) {
    if (skipOnboarding()) return;
    const auto explain = [](DailyGoalEntry& entry, SceneObject& button, const char* text) {
        Overlay::Show()
            .ClearClones()
            .BlockScreen()
            .CloneOnTop(entry.object())
            .ShowArrowAtRelativeOffset(button, pointsDown, {0.5f, -0.1f})
            .ShowText(Settings::Text(text))
            .SetPosition(AnchorPresets::BottomLeft, {0, 0});
        Overlay::HighlightButton(&button, true);
    };
    // The claim is taught first, and only on a goal of this type whose claim button is showing.
    if (!steps().hasExplainedDailyGoalsMainMenuClaim)
        if (DailyGoalEntry* entry = menu.Find([](const DailyGoalEntry& goal) {
                return goal.type == "Career Wins" && goal.claimRoot->isActive();
            })) {
            Analytics::OnboardingEvent("claim_daily_goal");
            return explain(*entry, *entry->claimRoot, "Career/DailyGoals");
        }
    if (steps().hasExplainedDailyGoalsMainMenuRace) return;
    // The race button is taught once the claim is settled, on an entry whose action button is
    // showing.
    if (DailyGoalEntry* entry =
            menu.Find([](const DailyGoalEntry& goal) { return goal.actionButton->isActive(); });
        entry && steps().hasExplainedDailyGoalsMainMenuClaim) {
        Analytics::OnboardingEvent("race_next_daily_goal");
        const bool wantsFlips = entry->type == "Backflips Done";
        return explain(*entry, *entry->actionButton, wantsFlips ? "Career/NextFlips" : "Career/NextGoal");
    }
    // Nothing is left to explain here. Closing both steps stops the main menu from leading here
    // again and lets the lesson on the third track come.
    steps().hasExplainedDailyGoalsMainMenuClaim = steps().hasExplainedDailyGoalsMainMenuRace = true;
    Save();
    Overlay::Hide();
}

/// The claim may have brought him a level. He points at nothing while that is told.
Routine GoOnAfterClaim(DailyGoalsMenu& menu) {
    const auto* bar = TopBar::instance()->object().Find<HubBar>();
    co_await Until([bar] { return !bar->isTellingNewLevel(); });
    OnEnterDailyGoalsMenu(menu);
}

void OnClickDailyGoalsClaim(DailyGoalsMenu& menu) {
    if (skipOnboarding()) return;
    // Set before the routine runs OnEnterDailyGoalsMenu again, which then passes over the claim
    // and goes on to the race button.
    steps().hasExplainedDailyGoalsMainMenuClaim = true;
    Save();
    menu.StartRoutine(GoOnAfterClaim(menu));
}

void OnClickDailyGoalsRace() {
    // OnShowCurrentCareerTrackButton waits for this flag before it points out the third track.
    if (!skipOnboarding() && !steps().hasExplainedDailyGoalsMainMenuRace)
        Take(&Record::Career::hasExplainedDailyGoalsMainMenuRace, "press_race_daily_goal");
}

void OnShowCurrentCareerTrackButton(CareerMenu& menu) {
    if (skipOnboarding() || steps().hasShownTrack3 || !steps().hasExplainedDailyGoalsMainMenuRace) return;
    SceneObject& button = *menu.raceButton;
    // The order in this chain matters. ClearClones also removes the arrow, and HideText puts the
    // skip button back in its usual corner, so both come before the calls that set these anew.
    Overlay::Show()
        .ClearClones()
        .HideText()
        .PlaceSkip({0, 0}, skipOnMap)
        .BlockScreen()
        .CloneOnTop(button, true)
        .ShowArrowAtRelativeOffset(button, pointsRight, {-0.05f, 0.5f});
    Take(&Record::Career::hasShownTrack3, "show_third_track");
}

void OnFirstBossUnlocked(CareerMenu& menu) {
    if (skipOnboarding() || steps().hasExplainedFirstBoss) return;
    SceneObject& boss = menu.bossButton->object();
    Overlay::Show()
        .ClearClones()
        .BlockScreen()
        .CloneOnTop(boss, true)
        .ShowText(Settings::Text("Career/Boss"))
        .SetPosition(AnchorPresets::BottomCenter, {0, 0})
        .PlaceSkip({0, 0}, skipOnMap)
        .ShowArrowAtRelativeOffset(boss, pointsRight, {-0.1f, 0.5f});
    Take(&Record::Career::hasExplainedFirstBoss, "explain_first_boss");
}

void OnCanUnlockNewZone(CareerZoneButton& zoneButton) {
    if (skipOnboarding()) return;
    // A popup already shown settles the arrow too, without the present. The record is saved only
    // if that changes the flag.
    if (steps().hasShownUnlockZone2Popup && !std::exchange(steps().hasShownArrowOnZone2, true)) Save();
    if (steps().hasShownArrowOnZone2) return;
    Analytics::OnboardingEvent("can_unlock_zone_2");
    zoneButton.canAfford->SetActive(true);
    Overlay::Show()
        .ClearClones()
        .BlockScreen()
        .CloneOnTop(zoneButton.object(), true)
        .ShowText(Settings::Text("Career/Zone2"))
        .SetPosition(AnchorPresets::BottomRight, {0, 240})
        .PlaceSkip({0, 0}, skipOnMap)
        .ShowArrowAtRelativeOffset(zoneButton.object(), pointsDown, {0.5f, -0.1f})
        .HideButton();
    // The step is marked and saved before the present is given, so the next visit to the map
    // returns early and does not give the 300 again.
    Take(&Record::Career::hasShownArrowOnZone2, "claim_zone_2_coins");
    Service<Wallet>().GivePresent("onboarding_career_unlock_zone_2_gift", {.soft = 300});
}

void OnShowCareerBuyZonePopup(CareerBuyZonePopup& popup) {
    if (skipOnboarding() || !steps().hasShownArrowOnZone2 || steps().hasShownUnlockZone2Popup) return;
    // The step is not marked as taken here, so it can still come when the button works.
    if (!popup.buyButton->isInteractable) return;  // nothing else could be pressed
    Overlay::Show()
        .HideText()
        .PlaceSkip({1, 0}, {-40, 154})  // beside the popup
        .ClearClones()
        .BlockScreen()
        .CloneOnTop(popup.contentRoot->object())
        .ShowArrowAtRelativeOffset(popup.buyButton->object(), pointsLeft, {1.1f, 0.5f});
    Take(&Record::Career::hasShownUnlockZone2Popup, "show_unlock_zone_2_popup");
}

void OnEnterCareerMenu(CareerMenu& menu) {
    const auto& career = UserDataManager::Get<ZarvoNet::Qrux::UserData::Career>().data;
    const int track = career.GetZoneProgress(menu.shownZone()).nextTrack();
    // All three lessons use the same overlay. If several are due in one visit, the later call
    // replaces what the earlier one has shown: the second zone goes before the boss, and the boss
    // before the track.
    if (menu.raceButton->isActive()) OnShowCurrentCareerTrackButton(menu);
    if (CareerManager::IsBossTrack(track) && menu.bossButton->object().isActive()) OnFirstBossUnlocked(menu);
    if (!career.GetZoneProgress(2).isUnlocked() && CareerMenu::HasCompletedEnoughToUnlockZone(2) &&
        CareerMenu::HasLevelEnoughToUnlockZone(2))
        OnCanUnlockNewZone(menu.zoneButton(2));
}

// The map shows a zone as soon as it is bought.
void OnUseMap(const CareerMenu& menu, const SceneObject& control) {
    CareerBuyZonePopup& shop = *menu.buyZonePopup;
    // While the popup is open, a use on the map or in the popup may begin its lesson. The buy
    // button used with the popup closed again and zone 2 on the map counts as the purchase.
    if (shop.isShowing())
        OnShowCareerBuyZonePopup(shop);
    else if (&control == &shop.buyButton->object() && menu.shownZone() == 2)
        Analytics::OnboardingEvent("buy_zone_2");
}

void OnUse(const SceneObject& control) {
    // The parents of a control tell which menu it belongs to. Screens need not report their
    // buttons, but moving a button out of its menu or entry silences its lesson.
    if (const auto* menu = control.FindInParents<CareerMenu>()) OnUseMap(*menu, control);
    if (auto* menu = control.FindInParents<EndRaceMenu>(); menu && control.FindInParents<DisplayItemWidget>())
        OnClickEquipBikePart(*menu);
    const auto* goal = control.FindInParents<DailyGoalEntry>();
    if (goal && &control == goal->claimRoot) OnClickDailyGoalsClaim(*control.FindInParents<DailyGoalsMenu>());
    if (goal && &control == goal->actionButton) OnClickDailyGoalsRace();
}

}  // namespace

Promise<bool> PlayFirstUnplayedTutorialTrack() {
    if (skipOnboarding()) co_return false;
    // Who has won a track without lessons need not win it again for them.
    const auto& career = UserDataManager::Get<ZarvoNet::Qrux::UserData::Career>().data;
    // The index counts from 0, so hasWon(0) asks about track 1. A track without progress gives
    // null and counts as not won.
    const auto hasWon = [&](int index) {
        const auto* track = career.GetTrackProgress(1, index);
        return track && track->won;
    };
    steps().hasWonFirstRace |= hasWon(0);
    steps().hasWonSecondRace |= hasWon(1);
    if (steps().hasWonFirstRace && steps().hasWonSecondRace) co_return false;
    // Track 1 comes first even if only track 2 has been won.
    const int track = steps().hasWonFirstRace ? 2 : 1;
    // A caller has to reckon with a rejected promise here, besides the false for nothing to play.
    if (CareerManager::GetCachedTrackId(1, track).empty())
        throw Rejection("No cached track id for zone 1 track " + std::to_string(track) + ".");
    Analytics::StartupEvent("load_level_meta");
    Service<Audio>().ChangeMusicPlaylist(Audio::PlayLists::RaceMusic, {.fadeTime = 5});
    const auto whenCovered = [] { Analytics::StartupEvent("load_career_mode"); };
    co_await CareerManager::StartRace(1, track, whenCovered, true);
    Analytics::StartupEvent("load_career_mode_success");
    co_return true;
}

void OnSkip() {
    // Each part acts only if its screen or race is there. The override is already set by now, so
    // skipOnboarding holds for whatever these calls set off.
    if (auto* menu = dynamic_cast<MainMenu*>(Menu<>::current())) menu->versusButton->InitState();
    if (auto* race = FindInScenes<CareerMode>(); race && HUD::isShowingGame()) HUD::ShowGame(*race);
    auto* result = dynamic_cast<EndRaceMenu*>(Menu<>::current());
    if (!result) return;
    // Undoes the locks of OnShowPodiumPage and the hidden button of OnShowRewardsPage. A step that
    // keeps something more from the player on these pages needs its counterpart here.
    for (SceneObject* button : {&*result->podiumPage->continueButton, &*result->podiumPage->restartButton})
        button->Find<Control>()->isInteractable = true;
    result->rewardPage->continueButton->SetActive(true);
    result->skipsRewards = false;
    result->ShowWaysOn();
}

void Begin(Lessons& lessons) {
    using enum GameScreen::Moment;
    News<RaceNews>().Add(lessons, OnRace);
    News<EndRacePageNews>().Add(lessons, OnShowPage);
    lessons.When<LoginPopup>(BeforeLeave, OnLeaveLogin);
    lessons.When<MainMenu>(Enter, OnEnterMainMenu);
    lessons.When<DailyGoalsMenu>(Enter, OnEnterDailyGoalsMenu);
    lessons.When<CareerMenu>(Enter, OnEnterCareerMenu);
    Service<EventSystem>().onUse.Add(lessons, [](const Control& control) { OnUse(control.object()); });
}

}  // namespace Onboarding::Career
