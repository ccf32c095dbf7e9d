/*
 * Plays through the hub as a player would, with clicks and drags on the real menus, and checks
 * what the bar, the popups, the goal toast and the options then show and store. The fixture loads
 * the mission tables, switches the bar on and opens the main menu before each test. Tests change
 * the user data directly where playing would take too long, then let the application run so that
 * the interface can catch up. The helpers run on after each touch, because a path can only be
 * found once its menu is there.
 */
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/input/Touches.h"
#include "engine/ui/LocalisedText.h"
#include "engine/ui/Rectangle.h"
#include "game/account/ChangeAvatarPopup.h"
#include "game/account/LoginPopup.h"
#include "game/account/SelectNationPopup.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/UserNation.h"
#include "game/backend/records/Onboarding.h"
#include "game/backend/records/Profile.h"
#include "game/backend/records/Settings.h"
#include "game/backend/records/Stats.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/hub/HubBar.h"
#include "game/hub/MainMenu.h"
#include "game/levels/LevelFinder.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/menus/MenuTransition.h"
#include "game/menus/TopBar.h"
#include "game/missions/DailyGoalToast.h"
#include "game/missions/DailyGoalsMenu.h"
#include "game/missions/MissionManager.h"
#include "game/missions/Missions.h"
#include "game/options/OptionsConfigureButtonsPopup.h"
#include "game/options/OptionsPopup.h"
#include "game/play/TrackRace.h"
#include "game/race/HUD.h"
#include "game/race/HUDGame.h"
#include "game/services/Audio.h"
#include "game/services/GameABTests.h"
#include "tests/flows/CurrentMenu.h"
#include "tests/flows/Hand.h"
#include "tests/game/economy/EconomyTest.h"
#include "tests/game/economy/SmallTables.h"

using namespace Engine;
using ZarvoNet::Qrux::UserNation;
using ZarvoNet::Qrux::UserData::Missions;
using ZarvoNet::Qrux::UserData::Onboarding;
using ZarvoNet::Qrux::UserData::PlayerProgression;
using ZarvoNet::Qrux::UserData::Profile;
using ZarvoNet::Qrux::UserData::Settings;
using ZarvoNet::Qrux::UserData::Stats;

namespace {

class Hub : public EconomyTest {
protected:
    Hub() {
        EXPECT_EQ(LoadTables(MissionManager::Load), "");
        // With this flag off and the verbose onboarding the goal toast stays away, so the tests
        // that need the toast rely on it.
        UserDataManager::Get<Onboarding>().data.career.hasExplainedDailyGoalsMainMenuRace = true;
        TopBar::SetActive(true);
        MainMenu::Open();
        application->RunFor(1);
    }
    void Click(const char* path) {
        Hand::Click(path);
        // A second lets menus open or close before the next path is looked up.
        application->RunFor(1);
    }
    void Drag(const Vector2& from, const Vector2& to) {
        Touches::Begin(from);
        // The touch begins, moves and ends with a frame between each, so that the game sees every
        // state of it. Without the frames it could miss the move.
        application->RunFrame();
        Touches::Move(to);
        application->RunFrame();
        Touches::End();
        application->RunFor(0.1);
    }
    static Settings& settings() { return UserDataManager::Get<Settings>().data; }
};

}  // namespace

TEST_F(Hub, CountsUpWhatThePlayerHasGained) {
    constexpr int64_t fortune = 5'000'000'123;  // more than 32 bits hold
    // Earns just the difference, so the total is the fortune whatever the wallet held before.
    wallet().EarnSoft(fortune - wallet().softAmount());
    PlayerProgression& progression = UserDataManager::Get<PlayerProgression>().data;
    const int64_t xp =
        PlayerProgression::CalculateMaxXpForLevel(1) + PlayerProgression::CalculateMaxXpForLevel(2);
    // The two halves add up to xp + 1 even for an odd number: 301 gives 150 and 152, which is 302.
    // That fills levels 1 and 2 and puts the player on level 3 with one point.
    progression.AddXp(xp / 2);
    progression.AddXp(xp - xp / 2 + 1);
    const HubBar& bar = *FindInScenes<HubBar>();
    const Text& level = *bar.playerProfile->playerLevelText;
    TopBar::instance()->Update();
    // The counting starts from the old level, though the progression is already at the new one.
    EXPECT_EQ(level.text, "1");
    application->RunFrame();
    EXPECT_TRUE(bar.levelUpText->isActive());
    // A second Update in the middle of the counting must neither stop it nor keep it from ending
    // at 3.
    TopBar::instance()->Update();  // as after any popup
    application->RunFor(10);
    EXPECT_EQ(level.text, "3");
    EXPECT_FALSE(bar.levelUpText->isActive());

    // What a gear bag holds comes with a popup, and the new level is told after it.
    OptionsPopup::Open()->Init();
    application->RunFor(1);
    // Exactly enough for the next level, while the popup is open. The announcement has to wait for
    // the popup to close.
    progression.AddXp(progression.xpLeftForNextLevel());
    application->RunFor(3);
    EXPECT_FALSE(bar.levelUpText->isActive());
    Popup<>::current()->Close();
    application->RunFor(1);
    EXPECT_TRUE(bar.levelUpText->isActive());
    EXPECT_EQ(Hand::Find<Text>("Main/Brass/Amount").text, "5,000,000,123");

    // At the highest level more experience must not raise the number that is shown.
    progression.level = PlayerProgression::maxLevel;
    progression.currentXp = 0;
    progression.AddXp(100);
    TopBar::instance()->Update();
    application->RunFor(2);
    EXPECT_EQ(level.text, "99");
}

TEST_F(Hub, TheBarTellsOfTheMenuThatIsSeen) {
    Menu<>::OpenMainMenu([] { DailyGoalsMenu::Open()->Init(); });  // as after a sign-in on the way there
    const SceneObject& title = *TopBar::instance()->subMenuRoot;
    // Becomes true if in any frame the title is on while the goals are not there yet or still have
    // an alpha of 0.
    bool isAhead = false;
    // Checks after the loop body, so the first frame counts even if the transition has not begun
    // before it.
    do {
        application->RunFrame();
        const auto* goals = FindInScenes<DailyGoalsMenu>();
        isAhead |= title.isActiveItself() && !(goals && goals->canvasGroup->alpha > 0);
    } while (MenuTransition::isTransitioning());
    EXPECT_FALSE(isAhead);
    EXPECT_TRUE(title.isActiveItself());
}

TEST_F(Hub, TheBarComesWithTheMenuBelowIt) {
    Menu<>::CloseAll();
    application->RunFor(1);
    Menu<>::OpenMainMenu();
    const CanvasGroup& bar = *TopBar::instance()->group;
    // Counts frames in which the menu can be seen already but the bar not at all. Two of them are
    // tolerated.
    int late = 0;  // frames
    do {
        application->RunFrame();
        late += Menu<>::current()->canvasGroup->alpha > 0 && bar.alpha == 0;
    } while (MenuTransition::isTransitioning());
    EXPECT_LE(late, 2);
}

TEST_F(Hub, ThePlayersNameLeadsToWhatHeHasDone) {
    Click("Profile/Picture");  // which is kept with his account
    EXPECT_TRUE(FindInScenes<LoginPopup>());
    EXPECT_FALSE(FindInScenes<ChangeAvatarPopup>());
    Popup<>::DestroyAll();
    // From here on there is an account, so the same click on the picture leads to the avatars
    // instead of the login.
    Service<ZarvoNet::GlobalSettings>().credential = ZarvoNet::Credential{.userId = "me", .username = "Mara"};
    Stats& stats = UserDataManager::Get<Stats>().data;
    stats.backflips = 1312;
    // 3725 seconds are 1 hour, 2 minutes and 5 seconds, and the page drops the seconds.
    stats.timePlayed = 3725;
    application->RunFor(0.1);
    Click("Main/Profile");
    EXPECT_EQ(Hand::Find<Text>("Rider/Name/Text").text, "Mara");
    EXPECT_EQ(Hand::Find<Text>("Backflips/Value").text, "1,312");
    EXPECT_EQ(Hand::Find<Text>("Time/Value").text, "1<size=-10>H</size> 2<size=-10>M</size>");
    Click("Title/Back");
    EXPECT_TRUE(CurrentMenu<MainMenu>());

    Click("Profile/Picture");
    // The error has to open over the avatar popup and leave it there, so the player can try again.
    Click("Panel/Confirm");  // which fails without a server
    EXPECT_TRUE(FindInScenes<GenericErrorPopup>());
    EXPECT_TRUE(FindInScenes<ChangeAvatarPopup>());
}

TEST_F(Hub, GoalsAreAlsoShownToThoseWhoSkipTheTutorial) {
    UserDataManager::Get<Onboarding>().data.career.hasExplainedDailyGoalsMainMenuRace = false;
    DailyGoalToast::Preload();
    for (const auto& [version, isShown] :
         {std::pair(OnboardingVersion::Verbose, false), std::pair(OnboardingVersion::NoOnboarding, true)}) {
        // The explanation is still outstanding in both rounds. With the verbose onboarding it
        // holds the toast back, and without onboarding nothing does.
        GameABTests::onboarding.SetDebugOverrideVersion(version);
        auto& goal = UserDataManager::Get<Missions>().data.dailyGoals.at(0);
        // More than one, so that a single win is progress and not yet completion.
        ASSERT_GT(goal.amount, 1);
        // Both the progress and what has been shown of it go back to zero, or the second round
        // would start from the win of the first.
        goal.stored = goal.current = goal.shownStored = goal.shownCurrent = 0;
        MissionManager::OnWinCareerRace();
        application->RunFor(0.5);
        EXPECT_EQ(Service<DailyGoalToast>().object().isActive(), isShown);
    }
}

TEST_F(Hub, AGoalThatIsReachedInARaceIsShownHoweverSmallTheLastStepWas) {
    UserDataManager::Get<Onboarding>().data.career.hasExplainedDailyGoalsMainMenuRace = true;
    DailyGoalToast::Preload();
    auto& goal = UserDataManager::Get<Missions>().data.dailyGoals.at(0);
    goal.type = "Wheelie";
    goal.amount = 20;
    // Half a second of wheelie takes this from 19.5 to the 20 that are needed.
    goal.current = 19.5f;
    // Marks the progress so far as already shown, so that only the last half is news.
    goal.shownCurrent = goal.currentProgress();
    MissionManager::OnRaceEvent({.kind = MissionEvent::Kind::WheelieCompleted, .seconds = 0.5f});
    application->RunFor(0.5);
    EXPECT_TRUE(Service<DailyGoalToast>().object().isActive());
}

TEST_F(Hub, AGoalThatIsReachedAgainAfterARestartIsToldAgain) {
    UserDataManager::Get<Onboarding>().data.career.hasExplainedDailyGoalsMainMenuRace = true;
    DailyGoalToast::Preload();
    auto& goal = UserDataManager::Get<Missions>().data.dailyGoals.at(0);
    goal.type = "Wheelie";
    goal.amount = 20;
    // Stored progress outlasts an aborted race, and what the race added does not. Each round
    // therefore goes from 19.5 to 20, and the abort takes it back to 19.5.
    goal.SetStored(19.5f);
    goal.shownCurrent = goal.shownStored = goal.storedProgress();
    for (int start = 0; start < 2; ++start) {
        MissionManager::OnRaceEvent({.kind = MissionEvent::Kind::WheelieCompleted, .seconds = 0.5f});
        application->RunFor(0.5);
        EXPECT_TRUE(Service<DailyGoalToast>().object().isActive()) << start;
        // Three seconds more, before the abort gives the goal up again. After it no toast may be
        // left.
        application->RunFor(3);
        MissionManager::OnRaceEvent({.kind = MissionEvent::Kind::AbortCurrentRace});
        application->RunFor(0.5);
        EXPECT_FALSE(Service<DailyGoalToast>().object().isActive()) << start;
    }
}

TEST_F(Hub, GoalsAreShownWhenTheyComeCloserAndPaidOnce) {
    auto& goals = UserDataManager::Get<Missions>().data.dailyGoals;
    ASSERT_FALSE(goals.empty());
    DailyGoalToast::Preload();
    // One win for each step of the goal. The toast then shows the progress within half a second,
    // the completion at 3 seconds, and is gone at 6.
    for (int i = 0; i < goals[0].amount; ++i) MissionManager::OnWinCareerRace();
    application->RunFor(0.5);
    EXPECT_TRUE(Service<DailyGoalToast>().defaultRoot->isActive());
    application->RunFor(2.5);
    EXPECT_TRUE(Service<DailyGoalToast>().completedRoot->isActive());
    application->RunFor(3);
    EXPECT_FALSE(Service<DailyGoalToast>().object().isActive());

    Click("Main/Goals");
    const int64_t before = wallet().softAmount(), octane = wallet().hardAmount();
    const auto& entry = *Hand::Find("DailyGoalEntry/Claim").FindInParents<DailyGoalEntry>();
    // Read before the claim, since the entry may change with it. The wallet must then grow by just
    // these two amounts.
    const std::string shown = entry.softCurrencyRewardText->text + " " + entry.hardCurrencyRewardText->text;
    Click("DailyGoalEntry/Claim");
    const int64_t paid = wallet().softAmount() - before;
    EXPECT_GT(paid, 0);
    EXPECT_EQ(std::to_string(paid) + " " + std::to_string(wallet().hardAmount() - octane), shown);
    // The click throws because there is no button left to press, so the reward cannot be asked for
    // twice.
    EXPECT_THROW(Hand::Click("DailyGoalEntry/Claim"), std::runtime_error);
    Wait(TimeSpan::Days(1));  // and the list is a new one
    application->RunFor(2);
    // The change of day must not pay the claimed goal once more.
    EXPECT_EQ(wallet().softAmount(), before + paid);
    EXPECT_FALSE(goals[0].isCompleted);
}

TEST_F(Hub, TodaysGoalIsToldWhileYesterdaysLikeItWaitsForItsClaim) {
    auto& goals = UserDataManager::Get<Missions>().data.dailyGoals;
    // A copy, so it stays valid when the insertion below moves the elements of the list.
    DailyGoal old = goals.at(0);
    old.receivedTime -= TimeSpan::Days(1);
    old.SetStored(static_cast<float>(old.amount));
    // Yesterday's finished goal now comes first and today's moves to index 1. Both are of the same
    // kind, so a win could be credited to the wrong one.
    goals.insert(goals.begin(), old);
    ASSERT_GT(old.amount, 1);
    DailyGoalToast::Preload();
    MissionManager::OnWinCareerRace();
    application->RunFor(0.5);
    EXPECT_TRUE(Service<DailyGoalToast>().object().isActive());
    application->RunFor(2.5);
    // Today's goal has made one step of several. Completion here would mean that the toast told of
    // yesterday's.
    EXPECT_FALSE(Service<DailyGoalToast>().completedRoot->isActive());
    // The key tells the two apart: today's goal cannot be claimed yet, while yesterday's can.
    EXPECT_FALSE(MissionManager::ClaimReward(goals[1].key()));
    EXPECT_TRUE(MissionManager::ClaimReward(old.key()));
}

TEST_F(Hub, OptionsHoldAtOnceAndAfterARestart) {
    // Held across the change of language, so the label has to change its text in place.
    const Text& title = Hand::Find<Text>("Store/Label");
    Click("Settings");
    Click("Languages/Swedish");
    EXPECT_EQ(title.text, "BUTIK");
    Click("AutoThrottle");
    Click("Panel/Sound");
    Click("Panel/Play");
    EXPECT_TRUE(Service<Audio>().isMuted());
    Click("SoundOptionsPopup/Panel/Close");
    // What follows can only come from what was saved, as the game has been started anew.
    Restart();
    EXPECT_TRUE(settings().generalAutoThrottle);
    EXPECT_TRUE(settings().generalDisableSound);
    EXPECT_EQ(application->preferences.GetText("LocalizationLanguage"), "Swedish");
}

TEST_F(Hub, RaceButtonsStayWhereTheyWereLaid) {
    const ControlLayout before = settings().controlsCurrentLayout;
    // The first round leaves by the back button and must change nothing, the second one confirms.
    // In this order the second also starts from the old layout.
    for (const bool isKept : {false, true}) {
        OptionsConfigureButtonsPopup::Open()->Init();
        application->RunFor(1);
        Drag({133, 100}, {233, 200});    // the throttle
        Drag({1147, 100}, {1800, 100});  // no farther than to the edge
        Drag({233, 200}, {640, 440});    // on the panel, and away again
        // Ends where the first drag ended, so the detour over the panel adds nothing to the move.
        Drag({640, 440}, {233, 200});
        isKept ? Hand::Click("Panel/Done") : Popup<>::current()->OnClickBack();
        application->RunFor(1);
        const ControlLayout& layout = settings().controlsCurrentLayout;
        const Vector2 moved = layout.throttleButtonPosition - before.throttleButtonPosition;
        // The layout has 1.5 units for each unit of a touch, so a drag by 100 moves the button by
        // 150.
        EXPECT_NEAR(moved.x, isKept ? 150 : 0, 1);
        EXPECT_NEAR(moved.y, isKept ? 150 : 0, 1);
        // The finger goes on to 1800, but the button stops at 960 - 93 = 867.
        EXPECT_NEAR(layout.leanLeftButtonPosition.x, isKept ? 960 - 93 : before.leanLeftButtonPosition.x, 1);
        EXPECT_EQ(layout.brakeButtonPosition, before.brakeButtonPosition);
    }
}

TEST_F(Hub, ANationWithoutRegionsHasNone) {
    EXPECT_EQ(LoadTables(UserNation::LoadNations), "");
    const auto choose = [&](bool hasRegions) {
        SelectNationPopup& popup = *SelectNationPopup::Open();
        application->RunFor(1);
        // Takes the first nation that has regions, or the first that has none. The tables need one
        // of each, as the result is used unchecked.
        const auto found = std::ranges::find(UserNation::nations(), hasRegions, [](const UserNation& nation) {
            return !nation.regions.empty();
        });
        const auto& choices = popup.nationDropdown->choices;
        // The dropdown works with indices, so the nation is looked up by the name shown in the
        // list.
        popup.nationDropdown->SetValue(
            static_cast<int>(std::ranges::find(choices, found->localizedName()) - choices.begin()));
        EXPECT_EQ(popup.regionDropdown->object().isActive(), hasRegions);
        Click("Select/Continue");
        return found->id;
    };
    const Profile& profile = UserDataManager::Get<Profile>().data;
    // The macro takes the key by reference and reads it when it compares, so it sees the new
    // choice whichever argument is evaluated first.
    EXPECT_EQ(choose(true), profile.nationKey);
    EXPECT_NE(profile.regionKey, "");
    EXPECT_EQ(choose(false), profile.nationKey);
    // The region chosen with the nation before must not stay behind.
    EXPECT_EQ(profile.regionKey, "");
}

TEST_F(Hub, WhatIsChangedInAPauseHoldsInTheRace) {
    // Puts the menus aside and hides the bar, so that the clicks below meet the race's own
    // buttons.
    Menu<>::Stash();
    TopBar::SetActive(false);
    application->RunFor(1);
    const auto loaded = TrackRace::LoadGame(LevelFinder::Generate(1), 0);
    while (loaded.isPending()) application->RunFrame();
    HUD::game().raceButtons->SetActive(true);
    application->RunFrame();
    // Finds the button anew on each call, so the place is that of the button as it is then.
    const auto place = [] { return Hand::Find("RaceButtons/Throttle").Find<Rectangle>()->position(); };
    const Vector2 before = place();
    Click("Pause");
    Click("Panel/Options");
    Click("Panel/Buttons");
    Drag({133, 100}, {233, 200});
    Click("Panel/Done");
    Click("Panel/Sound");
    Click("Panel/Play");
    // The first step back leaves the sound options and the second the options, until Resume can be
    // reached.
    Popup<>::current()->OnClickBack();
    application->RunFor(1);
    Popup<>::current()->OnClickBack();
    application->RunFor(1);
    Click("Panel/Resume");
    // The pause must be over for the clock as well, not only on the screen.
    EXPECT_EQ(application->clock.timeScale, 1);
    EXPECT_TRUE(Service<Audio>().isMuted());
    EXPECT_NEAR(place().x, before.x + 150, 1);
    EXPECT_NEAR(place().y, before.y + 150, 1);
}
