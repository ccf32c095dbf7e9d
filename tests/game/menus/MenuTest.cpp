/*
 * Runs menus in a real application, frame by frame, and checks which one is current, which objects
 * stay active and in what order the hooks come. The test menu adds a word to one static string in
 * each hook, so a single comparison covers both the order and the number of calls. Opening makes a
 * menu current at once, but its hooks run in the frames that follow, so most checks wait until no
 * transition is left.
 */
#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Service.h"
#include "engine/input/Keys.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "game/hub/MainMenu.h"
#include "game/menus/Menu.h"
#include "game/menus/MenuTransition.h"
#include "tests/flows/CurrentMenu.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

/// Writes down what happens to it.
struct TestMenu : BareMenu<TestMenu> {
    static inline std::string story;

    void BeforeEnter() override { story += "enter "; }
    void OnEnter() override { story += "entered "; }
    void BeforeLeave() override {
        // The word is written before the throw, so the story keeps it. A story of "leave left "
        // then also proves that a throwing hook does not stop the switch: OnLeave still comes.
        story += "leave ";
        throw std::runtime_error("a broken hook");
    }
    void OnLeave() override { story += "left "; }
    bool isDoneLoading() const override { return isLoaded; }

    bool isLoaded = true;
};

class Menus : public testing::Test {
protected:
    // The string is static and outlives the fixture, so words of an earlier test would otherwise
    // show up in this one.
    Menus() { TestMenu::story.clear(); }

    /// A menu like any other, but for its template: those of the main menu do.
    static TestMenu& Make() {
        SceneObject& object = MainMenu::Create()->object();
        object.Find<MainMenu>()->RemoveNow();
        return object.Add<TestMenu>();
    }
    static int Count() {
        int count = 0;
        // The main menu is inactive under an open child and still has to be counted, so the search
        // must take in inactive objects.
        ForEachInScenes<Menu<>>([&](Menu<>&) { ++count; }, true);
        return count;
    }
    void Finish() {
        // One frame runs even if no transition is under way yet, since a switch that was just
        // asked for begins in a frame.
        do application.RunFrame();
        while (MenuTransition::isTransitioning());
    }

    Application application;
};

}  // namespace

TEST_F(Menus, OneFollowsTheOther) {
    MainMenu* main = MainMenu::Open();
    Finish();
    TestMenu* child = TestMenu::Open(&Make(), [] { TestMenu::story += "ready "; });
    EXPECT_EQ(Menu<>::current(), child);
    EXPECT_TRUE(main->object().isActive());
    // Holds the switch between BeforeEnter and OnEnter: a second later only "enter " has been
    // written, and input is still off.
    child->isLoaded = false;
    application.RunFor(1);
    EXPECT_EQ(TestMenu::story, "enter ");
    EXPECT_TRUE(Service<EventSystem>().isOff());
    EXPECT_TRUE(main->object().isActive()) << "stays until the next one is ready";
    EXPECT_EQ(main->canvasGroup->alpha, 1);
    child->isLoaded = true;
    Finish();
    EXPECT_EQ(TestMenu::story, "enter ready entered ");
    EXPECT_FALSE(Service<EventSystem>().isOff());
    EXPECT_FALSE(main->object().isActive());

    // It allows no menu over it, so the next one takes its place.
    TestMenu* other = TestMenu::Open(&Make());
    Finish();
    EXPECT_EQ(Count(), 2);
    // The parent is the main menu and not the first child, which is gone: the two menus counted
    // are the main menu and this one.
    EXPECT_EQ(other->parent, main);
    TestMenu::story.clear();
    other->Close();
    other->Close();
    Finish();
    EXPECT_EQ(TestMenu::story, "leave left ");
    EXPECT_TRUE(main->object().isActive());
    EXPECT_EQ(Count(), 1);
}

// Such as the events, which lead to the daily goals, which lead to the events.
TEST_F(Menus, NoneOpensOverItself) {
    struct Between : BareMenu<Between> {};
    MainMenu* main = MainMenu::Open();
    // The first round opens the same type directly over itself, the second with another menu in
    // between. Both times everything down to the earlier one of that type goes, so two menus
    // remain out of three or four.
    for (const bool isBetween : {false, true}) {
        Finish();
        TestMenu* first = TestMenu::Open(&Make());
        first->allowChildMenus = true;
        Finish();
        if (isBetween) {
            SceneObject& object = Make().object();
            object.Find<TestMenu>()->RemoveNow();
            Between::Open(&object.Add<Between>())->allowChildMenus = true;
            Finish();
            EXPECT_EQ(Count(), 3);
        }
        TestMenu* second = TestMenu::Open(&Make());
        Finish();
        EXPECT_EQ(second->parent, main);
        EXPECT_EQ(Count(), 2);
        second->Close();
    }
}

TEST_F(Menus, WhatIsAskedForInOneFrameIsOneSwitch) {
    MainMenu* main = MainMenu::Open();
    Finish();
    TestMenu::Open(&Make());
    // Replaces the request above before a frame has run, so the first menu gets no hook at all and
    // the story holds one "enter entered ".
    TestMenu* last = TestMenu::Open(&Make());
    Finish();
    EXPECT_EQ(TestMenu::story, "enter entered ");
    EXPECT_EQ(Count(), 2);
    EXPECT_EQ(last->parent, main);

    Menu<>::CloseAll();
    Finish();
    EXPECT_EQ(Count(), 0);
    EXPECT_EQ(Menu<>::current(), nullptr);
}

// Whoever comes back and knows where he wants to go need not wait until everything stands still.
TEST_F(Menus, WhatIsSeenOfAMenuCanBeUsed) {
    MainMenu::Open();
    Finish();
    for (const bool hasKey : {false, true}) {
        TestMenu::story.clear();
        TestMenu::Open(&Make());
        // Long enough for input to be on again, but too short for the transition to end. Closing
        // must work in this gap.
        application.RunFor(0.35);
        EXPECT_TRUE(MenuTransition::isTransitioning());
        EXPECT_FALSE(Service<EventSystem>().isOff());
        if (hasKey)
            Keys::Press(Key::Escape);
        else
            Menu<>::current()->Close();
        application.RunFrame();
        Keys::Release(Key::Escape);
        application.RunFrame();
        EXPECT_TRUE(Service<EventSystem>().isOff());
        Finish();
        EXPECT_EQ(TestMenu::story, "enter entered leave left ");
        EXPECT_TRUE(CurrentMenu<MainMenu>());
    }
}

TEST_F(Menus, TheBackKeyGoesToWhoIsInFront) {
    struct Board : Component, BackTarget {
        void OnBack() override { ++timesBack; }
        int timesBack = 0;
    };
    SceneObject& behind = SceneObject::Create("Board");
    behind.Add<Canvas>();
    const auto& board = behind.Add<Board>();
    const auto goBack = [&] {
        Keys::Press(Key::Escape);
        application.RunFrame();
        Keys::Release(Key::Escape);
        Finish();
        // Lets the double click time pass, so that the next press is not taken for a second one of
        // the same pair.
        application.RunFor(EventSystem::doubleClickTime);
    };
    MainMenu* main = MainMenu::Open();
    Finish();
    TestMenu::Open(&Make());
    Finish();
    // The first round closes the menu over the main menu. In the second the main menu is in front
    // itself: it stays, and the board behind still hears nothing.
    for (const char* where : {"a menu", "the main menu"}) {
        goBack();
        EXPECT_EQ(Menu<>::current(), main) << where;
        EXPECT_EQ(board.timesBack, 0) << where;
    }
    Menu<>::Stash();
    Finish();
    goBack();
    EXPECT_EQ(board.timesBack, 1) << "no menu shows";
    EXPECT_TRUE(Menu<>::current()->isMenuStash());
}
