/*
 * Plays the tutorial by pressing what the chief's overlay points at, and checks that this leads
 * on, that it can be left, and that nothing stays blocked afterwards. A test sets up a server if
 * it wants one and calls Begin, which replaces the application and waits for the first menu; Act
 * then makes one step and FollowTheChief repeats it. Both report names of pressed objects, which
 * serve as the trace when something fails. WholeTutorial adds what a player does while the chief
 * is silent, and compares the lessons logged by its server with a fixed list. Later tests write
 * saved progress directly to reach a certain place sooner.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Scene.h"
#include "engine/data/Enum.h"
#include "engine/data/Service.h"
#include "engine/input/Controllers.h"
#include "engine/input/Keys.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Chooser.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Neighbour.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Ring.h"
#include "engine/ui/Text.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Onboarding.h"
#include "game/career/CareerMenu.h"
#include "game/career/CareerMode.h"
#include "game/career/CareerRaces.h"
#include "game/career/EndRaceMenu.h"
#include "game/economy/CareerManager.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/Career.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/firststeps/Overlay.h"
#include "game/foundation/News.h"
#include "game/hub/HubBar.h"
#include "game/hub/MainMenu.h"
#include "game/menus/Popup.h"
#include "game/menus/TopBar.h"
#include "game/missions/DailyGoalToast.h"
#include "game/missions/Missions.h"
#include "game/race/HUD.h"
#include "game/race/HUDGame.h"
#include "game/services/GameABTests.h"
#include "game/shell/EntryPoint.h"
#include "game/versus/VersusEndRaceMenu.h"
#include "game/versus/VersusMatchmaker.h"
#include "server/Riders.h"
#include "server/Server.h"
#include "tests/TemporaryFolder.h"
#include "tests/flows/CurrentMenu.h"
#include "tests/flows/Flaws.h"
#include "tests/flows/Hand.h"
#include "tests/flows/RunUntil.h"
#include "tests/server/ServerInside.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <sstream>

#include <gtest/gtest.h>

using namespace Engine;
using Onboarding::Overlay;
using ZarvoNet::Qrux::UserData::Missions;

namespace {

// Asked anew at each call instead of being kept, since Begin replaces the application and loads
// the data of another or the same player.
const auto& Steps() {
    return UserDataManager::Get<ZarvoNet::Qrux::UserData::Onboarding>().data.career;
}

// Somebody who reads nothing: he holds the throttle in races, and presses what the crew chief points at.
struct TutorialFlow : testing::Test {
    // Members are destroyed in reverse order: the application goes first, then the server it talks
    // to, and the folder both write to goes last.
    const TemporaryFolder folder;
    std::optional<BackEnd::Server> server;
    std::optional<Application> application;
    // Without a value the game chooses the version by itself.
    std::optional<OnboardingVersion> variant;
    bool hasMouse = true;        // else he presses Enter, and nothing else
    bool hasController = false;  // and does all that keys do on that
    // The object of the control that was used last. The listener added in Begin sets it, and Use
    // clears it before it presses.
    Ref<const SceneObject> used;

    // Can be called again with the same folder, which is how tests close and reopen the game. The
    // server has to be there before, because Connect reads its address, and Connect in turn runs
    // before the entry point is added.
    void Begin(const std::filesystem::path& dataFolder) {
        application.reset();
        application.emplace(Application::Options{.dataFolder = dataFolder});
        application->preferences.SetInt("AgreedToTOS", 1);
        if (variant) GameABTests::onboarding.SetDebugOverrideVersion(*variant);
        Service<EventSystem>().onUse.Add(Service<EventSystem>(),
                                         [this](const Control& control) { used = control.object(); });
        Connect();
        SceneObject::Create("EntryPoint").Add<EntryPoint>();
        RunUntil([] { return Menu<>::current(); });
    }
    // Without a server the game gets an address on this machine, so no real server is reached.
    // WholeTutorial overrides this to put its own server in place.
    virtual void Connect() {
        auto& settings = Service<ZarvoNet::GlobalSettings>();
        settings.serverUrl = server ? server->url() : "http://127.0.0.1:1/";
        settings.ownerPassword = server ? server->ownerPassword() : "";
    }
    // On a controller each key but Escape becomes the same lower button, so Up and Enter are one
    // and the same there. The tests on skipping challenges depend on that.
    void Hold(Key key, bool isHeld) const {
        // Its lower button is for throttle and menus.
        const auto part = key == Key::Escape ? ControllerPart::EastButton : ControllerPart::SouthButton;
        if (hasController)
            Controllers::Move(part, isHeld ? 1 : 0);
        else if (isHeld)
            Keys::Press(key);
        else
            Keys::Release(key);
    }
    // Holds from the moment the race is loaded until a menu that ends it is current. Another menu
    // over the race does not count as its end.
    static bool isRacing() {
        const auto* race = FindInScenes<PlayMode>();
        return race && race->gameCore.isLoaded && !(Menu<>::current() && Menu<>::current()->endsRace());
    }
    // Without a mouse Enter goes to whatever is chosen, not to the target. So the comparison at
    // the end also checks that the game itself has put the choice on what the chief points at.
    void Use(SceneObject& target) {
        if (hasMouse) return Hand::Click(target);
        used = nullptr;
        // Fetched before the press, which may close the screen that the target is on.
        const Ref<SceneObject> wanted = target.FindInChildren<Control>()->object();
        // Where it costs something the first one only shows the ring.
        for (int i = 0; i < 2 && !used; ++i) {
            Hold(Key::Enter, true);
            application->RunFor(0.1);
            Hold(Key::Enter, false);
            application->RunFor(0.1);
        }
        EXPECT_EQ(used, wanted.get());
    }
    static bool isTellingNewLevel() {
        return TopBar::instance()->object().Find<HubBar>()->newLevelNote->isActive();
    }
    /// One press, or a race. Says what he pressed; nothing when he does not know what to do.
    std::string Act() {
        // Comes before the question for a race, because the chief can speak over a race that is
        // loaded but takes no input yet. Holding the throttle would not get past him.
        if (FindService<Overlay>() && Service<Overlay>().button->isActive()) {
            Use(Service<Overlay>().button->object());
            application->RunFor(1);
            return "NEXT";
        }
        if (isRacing()) {
            Hold(Key::Up, true);
            // At most 3600 frames. If the race is still going on then, the next call takes up the
            // throttle again.
            for (int i = 0; i < 60 * 60 && isRacing(); ++i) application->RunFrame();
            Hold(Key::Up, false);
            application->RunFor(2);
            return "race";
        }
        SceneObject* target = FindService<Overlay>() ? Service<Overlay>().target() : nullptr;
        // An empty name tells the callers that the chief asks for nothing now. They wait or act on
        // their own.
        if (!target) return "";
        // Copied now, since the target may be gone after it was pressed.
        const std::string name = target->name;
        Hold(Key::Escape, true);  // the back key leads nowhere meanwhile
        application->RunFor(1);
        Hold(Key::Escape, false);
        Use(*target);
        bool isHidden = false;
        // Watches each frame, as the note may be over the next target for a short time and be gone
        // at the end. The old target is just compared here and not read, because the press may
        // have removed it.
        for (int i = 0; i < 120; ++i) {
            application->RunFrame();
            isHidden |= FindService<Overlay>() && Service<Overlay>().target() != target &&
                        Service<Overlay>().target() && isTellingNewLevel();
        }
        EXPECT_FALSE(isHidden) << "The news of a level lies over what comes after " << name;
        return name;
    }
    /// Until he has got there, at most so many actions long.
    std::vector<std::string> FollowTheChief(const std::function<bool()>& isDone, size_t most = 60) {
        // Empty answers are recorded as well and count towards the limit, so a chief who stays
        // silent ends the loop after that many waits of a second. The goal is checked before each
        // action, so none follows once it is reached.
        std::vector<std::string> actions;
        while (!isDone() && actions.size() < most) {
            actions.push_back(Act());
            if (actions.back().empty()) application->RunFor(1);
        }
        return actions;
    }
    // Waits up to five seconds for the chief, skips him if he came, leaves a career race and
    // closes one menu per second until the main menu is there. It works from wherever the player
    // stopped, so tests can call it at different steps.
    void GoOnAlone() {
        for (int i = 0; i < 10 && !FindService<Overlay>(); ++i) application->RunFor(0.5);
        if (FindService<Overlay>()) Service<Overlay>().OnClickSkipOnboarding();
        application->RunFor(1);
        EXPECT_FALSE(FindService<Overlay>());
        if (auto* race = FindInScenes<CareerMode>()) race->ExitToMenu();
        for (int i = 0; i < 10 && !CurrentMenu<MainMenu>(); ++i) {
            application->RunFor(1);
            if (Menu<>::current()) Menu<>::current()->OnClickClose();
        }
        EXPECT_TRUE(CurrentMenu<MainMenu>());
        application->RunFor(1);  // an offer may just have come
        // What the chief had blocked or marked must be undone: input is on again, and no ring is
        // left enabled.
        EXPECT_FALSE(Service<EventSystem>().isOff());
        ForEachInScenes<Ring>([](const Ring& ring) { EXPECT_FALSE(ring.isEnabled()) << ring.object().name; },
                              true);
    }
    static bool areGoalsExplained() { return Steps().hasExplainedDailyGoalsMainMenuRace; }
    // The flag alone would also be true in a menu later on, so the race has to be running too.
    static bool isAtThirdTrack() { return Steps().hasExplainedTrackChallenges && isRacing(); }
};

}  // namespace

TEST_F(TutorialFlow, LeadsWhoeverFollowsTheArrowsToTheThirdTrack) {
    server.emplace(BackEnd::Server::Options{.dataFolder = folder.path / "server"});
    Begin(folder.path / "player");
    // Can follow Begin, because the flags are read at each press.
    hasMouse = false;
    const auto actions = FollowTheChief(isAtThirdTrack);
    EXPECT_TRUE(isAtThirdTrack()) << testing::PrintToString(actions);
    GoOnAlone();
}

TEST_F(TutorialFlow, NeedsNothingButAController) {
    server.emplace(BackEnd::Server::Options{.dataFolder = folder.path / "server"});
    Begin(folder.path / "player");
    hasMouse = false;
    hasController = true;
    const auto actions = FollowTheChief(isAtThirdTrack);
    EXPECT_TRUE(isAtThirdTrack()) << testing::PrintToString(actions);
}

// The first goals of the day need no server.
TEST_F(TutorialFlow, LeadsToTheThirdTrackWithoutAConnection) {
    Begin(folder.path);
    const auto actions = FollowTheChief(isAtThirdTrack);
    EXPECT_TRUE(isAtThirdTrack()) << testing::PrintToString(actions);
    // Having reached the track is not enough, a goal must also have been claimed on the way.
    EXPECT_TRUE(std::ranges::count(actions, "Claim")) << testing::PrintToString(actions);
    GoOnAlone();
}

// Somebody closes the game again and again, each time one step further; and somebody else has enough there,
// and goes on alone.
TEST_F(TutorialFlow, CanBeLeftAtEveryStep) {
    server.emplace(BackEnd::Server::Options{.dataFolder = folder.path / "server"});
    const auto player = folder.path / "player", other = folder.path / "other";
    Begin(player);
    // Each round goes on from what the last one saved and may take one action more: one, then two,
    // up to eight. That makes at most 36 actions in all before the limit below fails the test.
    for (size_t steps = 1; !areGoalsExplained(); ++steps) {
        ASSERT_LT(steps, 9u);
        application->RunFor(2);
        const auto actions = FollowTheChief(areGoalsExplained, steps);
        SCOPED_TRACE(testing::PrintToString(actions));
        application->RunFor(10);  // until all is saved
        // Closed before the copy, so that no file changes while it is being copied.
        application.reset();
        // The copy has to start from nothing, since copying onto files that exist is an error by
        // default.
        std::filesystem::remove_all(other);
        std::filesystem::copy(player, other, std::filesystem::copy_options::recursive);
        // Leaving the tutorial is tried on the copy, so that the player himself still has it
        // before him in the next round.
        Begin(other);
        GoOnAlone();
        Begin(player);
    }
}

// The same player up to the second zone. Where the chief says nothing he goes back to the main menu while
// something new waits there, and else presses what catches the eye. Every race ends after some metres, and is
// won.
struct WholeTutorial : TutorialFlow, testing::WithParamInterface<std::tuple<OnboardingVersion, std::string>> {
    std::optional<ServerInside> riders;

    void Connect() override {
        // A fixed date, so that what depends on the day is the same in each run.
        application->clock.DriveByHand(DateTime::FromDate(2026, 5, 6));
        // Keeps its files in the fixture's folder, which is where ReadLessons looks for the
        // events.
        riders.emplace(3, folder.path);
        BackEnd::Riders::Invite(riders->storage);
        GameMode::debug().earlyFinishLinePosition = 20;
        GameMode::debug().winRaceTime = 1;
    }
    static const auto& VersusSteps() {
        return UserDataManager::Get<ZarvoNet::Qrux::UserData::Onboarding>().data.versus;
    }
    /// Between the third track and the last ones there is nothing new.
    static void WinTracksTo(int last) {
        const auto& career = UserDataManager::Get<ZarvoNet::Qrux::UserData::Career>().data;
        // Tracks count from 1 but are completed by an index from 0: with 4 as the next track and
        // 11 as the last, this passes 3 to 10. Nothing happens if the next track is already past
        // the last or there is none.
        for (int track = career.GetZoneProgress(1).nextTrack(); track > 0 && track <= last; ++track)
            CareerMode::CompleteTrack(1, track - 1, true, 0);
    }
    // The order decides. A popup comes first because it lies over the menus; then the ways back to
    // the main menu while versus is new; then the career. An EndRaceMenu without a usable way back
    // falls through to what catches the eye.
    static SceneObject* WayOn() {
        const bool isVersusNew = CareerManager::isVersusUnlocked() && !VersusSteps().hasClickedVersus;
        if (Popup<>::current()) return FindWhatCatchesTheEye();
        if (auto* result = CurrentMenu<EndRaceMenu>();
            result && isVersusNew && result->menuButton->isActive())
            return &*result->menuButton;
        if (auto* result = CurrentMenu<VersusEndRaceMenu>()) return &result->menuButton->object();
        if (CurrentMenu<CareerMenu>() && isVersusNew) return &Hand::Find("Title/Back");
        if (CurrentMenu<MainMenu>()) return &Hand::Find("MainMenu/Career");
        return FindWhatCatchesTheEye();
    }
    // One pass over the controls that can be used and reached, without those whose hint is final.
    // One with a first hint wins even over a sun found earlier, a sun counts while nothing better
    // is known, and otherwise the first control found is taken. Null means that there is nothing
    // to press.
    static SceneObject* FindWhatCatchesTheEye() {
        Control *first = nullptr, *any = nullptr;
        ForEachInScenes<Control>([&](Control& control) {
            if (!control.object().Find<Rectangle>() || !control.canUse() || !control.isInReach()) return;
            const KeyHint* hint = control.object().Find<KeyHint>();
            if (hint && hint->isFinal) return;
            if ((hint && hint->isFirst) || (!first && control.isSun())) first = &control;
            if (!any) any = &control;
        });
        const Control* found = first ? first : any;
        return found ? &found->object() : nullptr;
    }
    /// By arrows alone, as the eye would go.
    void Choose(const Control& wanted) {
        // Presses the arrow of the longer distance and looks again where the choice went: a way of
        // (300, -80) means Right, one of (50, -80) means Down. With nothing chosen yet it reckons
        // from the origin. The limit stops it where arrows lead round in a circle.
        for (int i = 0; i < 12 && Service<Chooser>().chosen() != &wanted; ++i) {
            const Control* chosen = Service<Chooser>().chosen();
            const Vector2 way =
                wanted.placeOnScreen().centre() - (chosen ? chosen->placeOnScreen().centre() : Vector2(0));
            const bool isBeside = std::abs(way.x) > std::abs(way.y);
            Tap(isBeside ? (way.x > 0 ? Key::Right : Key::Left) : way.y > 0 ? Key::Up : Key::Down);
        }
        EXPECT_EQ(Service<Chooser>().chosen(), &wanted) << wanted.object().name;
    }
    // One frame sees the key down and one sees it up, so two taps in a row stay separate.
    void Tap(Key key) {
        Keys::Press(key);
        application->RunFrame();
        Keys::Release(key);
        application->RunFrame();
    }
    // Either opponents are still being sought, or the result is shown without its button for a new
    // race. There is nothing sensible to press in both cases.
    bool isWaiting() const {
        const auto* match = CurrentMenu<VersusEndRaceMenu>();
        return FindInScenes<VersusMatchmaker>() || (match && !match->newRaceButton->object().isActive());
    }
    // Answers like Act, with the name of what was pressed or an empty one. Unlike Use it has to
    // travel to the control by arrows first, because no chief has put the choice there.
    std::string ActAlone() {
        SceneObject* way = WayOn();
        if (!way) return "";
        const std::string name = way->name;
        if (hasMouse) {
            Hand::Click(*way);
        } else {
            Choose(*way->FindInChildren<Control>());
            Tap(Key::Enter);
        }
        application->RunFor(1);
        return name;
    }
    /// Nothing that one needs or looks at lies below the chief and what he says.
    void CheckPlaceOfTheChief() const {
        // Nothing is judged while he fades in or out.
        if (!FindService<Overlay>() || Service<Overlay>().group->alpha < 1) return;
        // Flaws that do not name the overlay are left to other tests. The veil is excepted, as it
        // is meant to lie over things.
        for (const std::string& flaw : FindFlaws())
            EXPECT_TRUE(flaw.find("OnboardingOverlay") == flaw.npos || flaw.ends_with("/Veil")) << flaw;
        const Overlay& overlay = Service<Overlay>();
        std::vector<Rect> covered;
        // Parts that are hidden now cover nothing.
        const auto cover = [&](SceneObject& part) {
            if (part.isActive()) covered.push_back(PlaceOnScreen(part));
        };
        cover(overlay.bubble->object());
        cover(overlay.briefPanel->object());
        cover(overlay.briefBubble->object());
        cover(overlay.briefSkip->object());
        cover(*overlay.loneSkip);
        cover(*overlay.leftAvatar);
        cover(*overlay.rightAvatar);
        const auto& lifted = overlay.background->lifted;
        // A width above 0 replaces that of the rectangle. Left-aligned headlines pass the width of
        // their words, since the rectangle can reach far beyond them; for other alignments the
        // left edge would be wrong, so they keep the whole rectangle.
        const auto check = [&](Component& part, float width = 0) {
            Rectangle* rectangle = part.object().Find<Rectangle>();
            const bool isOwn = part.object().FindInParents<Overlay>();
            // What he keeps the player from may lie below him.
            const bool isNeeded =
                !overlay.background->object().isActive() ||
                std::ranges::any_of(lifted, [&](const SceneObject* free) {
                    // A part is free if it or anything above it was lifted over the background.
                    for (const SceneObject* above = &part.object(); above; above = above->parent())
                        if (above == free) return true;
                    return false;
                });
            // A popup already covers what is outside of it, so the chief may too.
            const bool isBelowPopup = Popup<>::current() && !part.object().FindInParents<Popup<>>();
            if (!rectangle || isOwn || !isNeeded || isBelowPopup) return;
            Rect place = PlaceOnScreen(part.object());
            if (width > 0) place.width = width;
            for (const Rect& chief : covered)
                EXPECT_FALSE(place.Overlaps(chief))
                    << overlay.label->text << " lies over " << part.object().name;
        };
        // Smaller texts are not checked, just headlines from this size on.
        constexpr float headline = 46;
        ForEachInScenes<Control>([&](Control& control) {
            if (control.canUse()) check(control);
        });
        ForEachInScenes<Text>([&](Text& text) {
            const bool isLeft = text.alignment.x == 0;
            if (text.size >= headline && !text.text.empty()) check(text, isLeft ? text.renderedSize().x : 0);
        });
        if (const auto* toast = FindService<DailyGoalToast>(); toast && toast->object().isActive())
            check(*toast->banner);
    }
    /// What the lessons have told of the player, in their order.
    std::vector<std::string> ReadLessons() const {
        // Takes the lines that mention "onboarding" in quotes and cuts out the action up to the
        // next quote: "action":"show_equip" gives show_equip. Lines without an action are skipped
        // before the position is used.
        std::vector<std::string> lessons;
        std::istringstream events(ReadFile(folder.path / "events.jsonl"));
        for (std::string line; std::getline(events, line);) {
            constexpr std::string_view sign = "\"action\":\"";
            const size_t place = line.find(sign);
            if (line.find("\"onboarding\"") == line.npos || place == line.npos) continue;
            const size_t start = place + sign.size();
            lessons.push_back(line.substr(start, line.find('"', start) - start));
        }
        return lessons;
    }
};

TEST_P(WholeTutorial, LeadsFromTheFirstStartIntoTheSecondZone) {
    variant = std::get<0>(GetParam());
    hasMouse = std::get<1>(GetParam()) == "Mouse";
    Begin(folder.path / "player");
    const auto& career = UserDataManager::Get<ZarvoNet::Qrux::UserData::Career>().data;

    std::vector<std::string> actions;
    // Each round either waits or records one entry. The limit of 120 thus counts actions and idle
    // rounds, but not the time spent on waiting for other riders.
    while (!career.GetZoneProgress(2).isUnlocked()) {
        SCOPED_TRACE(testing::PrintToString(actions));
        ASSERT_LT(actions.size(), 120u);
        // Stops at the first failed check, so that the trace shows the actions that led there and
        // is not buried under later failures.
        if (HasFailure()) return;
        if (isWaiting()) {
            riders->Pass(1, 0.1);
            continue;
        }
        CheckPlaceOfTheChief();
        // Asked in each round from this lesson on, but without effect once the next track is past
        // 11. The tracks that remain are ridden for real.
        if (VersusSteps().hasShownClaimRewardMessage) WinTracksTo(11);
        actions.push_back(Act());
        // The chief goes first, and the player decides alone just when he has nothing to say. If
        // that gives nothing either, the empty entry stays in the list and half a second passes.
        if (actions.back().empty()) actions.back() = ActAlone();
        if (actions.back().empty()) application->RunFor(0.5);
    }
    application->RunFor(6);  // until all is sent
    // The lessons must have been followed to the end, not ended by a skip.
    EXPECT_FALSE(Onboarding::skipOnboarding());
    const std::vector<std::string> all{"start_first_track",
                                       "throttle_button",
                                       "won_first_race",
                                       "first_result_page",
                                       "start_second_track",
                                       "won_second_race",
                                       "second_reward_page",
                                       "show_equip",
                                       "press_equip",
                                       "second_result_page",
                                       "main_menu_daily_goal",
                                       "claim_daily_goal",
                                       "race_next_daily_goal",
                                       "press_race_daily_goal",
                                       "show_third_track",
                                       "versus_main_menu",
                                       "versus_login",
                                       "versus_matchmaking",
                                       "versus_start_race",
                                       "versus_lead",
                                       "versus_won",
                                       "versus_claim_loot_box",
                                       "versus_get_medals",
                                       "versus_open_loot_box",
                                       "versus_claim_loot_box_rewards",
                                       "versus_exit_race",
                                       "explain_first_boss",
                                       "can_unlock_zone_2",
                                       "claim_zone_2_coins",
                                       "show_unlock_zone_2_popup",
                                       "buy_zone_2"};
    // The whole lists are compared, so a lesson that is missing, repeated or out of order fails,
    // in both versions and with either device.
    EXPECT_EQ(ReadLessons(), all);
}

// Two versions times two devices make four runs. Each is named after its version and device, so a
// failure tells which one it was.
INSTANTIATE_TEST_SUITE_P(
    , WholeTutorial,
    testing::Combine(testing::Values(OnboardingVersion::Verbose, OnboardingVersion::Simple),
                     testing::Values("Mouse", "Keys")),
    [](const auto& run) { return std::string(NameOf(std::get<0>(run.param))) + std::get<1>(run.param); });

TEST_F(TutorialFlow, TheMapLeadsToTheBossAndIntoTheSecondZone) {
    Begin(folder.path);
    RunUntil(isRacing);
    auto& steps = UserDataManager::Get<ZarvoNet::Qrux::UserData::Onboarding>().data;
    // Filled by position, so this depends on the order of the fields. With these lessons and
    // versus marked as done, the chief has nothing left to explain but the boss and the next zone.
    steps.career = {true, true, true, true, true, true, true, true, true, true, true};
    steps.versus.hasClickedVersus = true;
    auto& career = UserDataManager::Get<ZarvoNet::Qrux::UserData::Career>().data;
    const auto win = [&](int track) {
        // The track counts from 1 here and from 0 in the saved progress, so the first one is
        // passed as 0.
        career.UpdateProgress(track - 1, 1, 0, true);
        CareerManager::InitZoneProgress(1);
    };
    for (int track = 1; track < CareerManager::bossTrackNumber; ++track) win(track);
    FindInScenes<CareerMode>()->ExitToMenu();
    // The race has to be gone as well, or the map would be opened over a scene that is still being
    // left.
    RunUntil([] { return !FindInScenes<CareerMode>() && CurrentMenu<MainMenu>(); });

    CareerMenu::Open();
    RunUntil([] { return FindService<Overlay>(); });
    // The boss is not beaten yet, so the press opens a popup and the chief is done for now.
    EXPECT_EQ(Act(), "Boss");
    EXPECT_TRUE(Popup<>::current());
    EXPECT_FALSE(FindService<Overlay>());
    // Both are closed, so that the map opens afresh below and the chief looks at the new progress.
    Popup<>::current()->Close();
    Menu<>::current()->Close();
    application->RunFor(1);

    win(CareerManager::bossTrackNumber);
    UserDataManager::Get<ZarvoNet::Qrux::UserData::PlayerProgression>().data.level =
        CareerManager::GetRequiredLevel(2);
    Service<ZarvoNet::Qrux::Wallet>().EarnSoft(CareerManager::GetRequiredSoftCurrency(2));
    // Read after the price was earned and before the map opens, so the difference of 300 is what
    // opening the map brings in.
    const int64_t before = Service<ZarvoNet::Qrux::Wallet>().softAmount();
    CareerMenu::Open();
    RunUntil([] { return FindService<Overlay>(); });
    EXPECT_EQ(Service<ZarvoNet::Qrux::Wallet>().softAmount(), before + 300);
    // Which object it is does not matter, as long as the chief asks for something before the
    // purchase.
    EXPECT_NE(Act(), "");
    EXPECT_EQ(Act(), "Buy");
    EXPECT_TRUE(career.GetZoneProgress(2).isUnlocked());
    EXPECT_FALSE(FindService<Overlay>());
}

TEST_F(TutorialFlow, WhoeverSkipsTheChallengesOrWantsToStartCanRide) {
    Begin(folder.path);
    RunUntil(isRacing);
    auto& steps = UserDataManager::Get<ZarvoNet::Qrux::UserData::Onboarding>().data.career;
    steps.hasWonFirstRace = steps.hasWonSecondRace = true;
    // The lower button of a controller is the throttle, but here it presses what he is asked.
    for (const std::string_view what : {"key", "button", "tap in a slow frame", "way out"}) {
        SCOPED_TRACE(what);
        // Both the held button and the tap come from a controller, the other two ways do not.
        hasController = what == "button" || what.starts_with("tap");
        // Set back in each round, because the round before has explained the challenges and the
        // chief would not come again.
        steps.hasExplainedTrackChallenges = false;
        FindInScenes<CareerMode>()->ExitToMenu();
        RunUntil([] { return !FindInScenes<CareerMode>(); });
        CareerManager::StartRace(1, 3);
        RunUntil([] { return isRacing() && FindService<Overlay>(); });
        const GameCore& race = FindInScenes<CareerMode>()->gameCore;
        EXPECT_FALSE(race.permissions.allowPlayerInput);
        // Puts the choice into use, so that the check further down, that nothing is chosen any
        // more, has something to prove.
        Service<Chooser>().Begin();
        application->RunFor(1);
        if (what == "way out")
            Service<Overlay>().OnClickSkipOnboarding();
        else
            Hold(Key::Up, true);
        // Released before a frame has run, so press and release fall into the same frame. The game
        // still has to take it as a press.
        if (what.starts_with("tap")) Hold(Key::Up, false);
        application->RunFor(0.1);
        Hold(Key::Up, false);
        application->RunFor(0.1);
        EXPECT_FALSE(Service<Chooser>().chosen()) << "he wants nothing of the chief any more";
        application->RunFor(1);
        EXPECT_TRUE(race.permissions.allowPlayerInput);
        // The throttle key both dismisses the chief and starts the race. On a controller the same
        // button answers him, so it must not start the race as well, and neither does skipping
        // him; the rider may then start when he wants.
        EXPECT_EQ(race.hasRaceStarted, what == "key");
    }
}

TEST_F(TutorialFlow, TheFirstOpponentsLookPlain) {
    Begin(folder.path);
    RunUntil(isRacing);
    const auto& players = FindInScenes<CareerMode>()->gameCore.players();
    // Without an opponent the loop below would pass and check nothing.
    ASSERT_GT(players.size(), 1u);
    for (const Player* player : players) {
        if (player->isPlayersOwn()) continue;
        EXPECT_TRUE(player->equipment().hasValidRider());
        // No decal on the jersey is what makes them plain.
        EXPECT_FALSE(player->equipment().rider.GetRiderGearDecal(RiderGearType::Jersey));
    }
}

TEST_F(TutorialFlow, WhoeverSkipsItAfterALostRaceCanGoOn) {
    Begin(folder.path);
    RunUntil(isRacing);
    HUDGame& hud = HUD::game();
    EXPECT_FALSE(hud.pauseButton->isActive());
    // Skipping has to give back what the lesson took away, here the button for the pause.
    Overlay::Show().OnClickSkipOnboarding();
    EXPECT_TRUE(hud.pauseButton->isActive());

    GameABTests::onboarding.SetDebugOverrideVersion(OnboardingVersion::Verbose);
    auto* menu = EndRaceMenu::Open();
    // Sends the news of the result page by hand, so that the chief reacts to it without a race
    // having been finished.
    News<EndRacePageNews>()({*menu, menu->podiumPage->object(), false});
    const auto& next = *menu->podiumPage->continueButton->Find<Control>();
    EXPECT_FALSE(next.isInteractable);
    Service<Overlay>().OnClickSkipOnboarding();
    // Were it still locked, the player could not leave this page once the chief is gone.
    EXPECT_TRUE(next.isInteractable);
}

TEST_F(TutorialFlow, NewGoalsComeOnTheDayAfterItWasSkipped) {
    // Returns a copy, so the goals kept in "first" stay valid when Begin replaces the application.
    const auto goals = [] { return UserDataManager::Get<Missions>().data.dailyGoals; };
    const auto today = DateTime::FromDate(2026, 7, 10);
    // Starts again on the same folder, so the server knows its players from before and merely has
    // another date.
    const auto startServer = [&](const DateTime& now) {
        server.reset();
        server.emplace(BackEnd::Server::Options{.dataFolder = folder.path / "server", .now = now});
    };
    startServer(today);
    Begin(folder.path / "player");
    FollowTheChief([] { return Steps().hasExplainedMainMenu; });
    const auto first = goals();
    // Needed for the call of back() on these goals further down.
    ASSERT_FALSE(first.empty());
    GoOnAlone();
    application->RunFor(10);  // until all is saved
    // The running application still knows the old server; the Begin that follows connects to the
    // new one.
    startServer(today + TimeSpan::Days(2));
    Begin(folder.path / "player");
    // After the start the list may be empty or still hold the old goals, so this waits for one
    // that was received later than the last of those.
    RunUntil([&] { return !goals().empty() && goals().back().receivedTime > first.back().receivedTime; });
}
