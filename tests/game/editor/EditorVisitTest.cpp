/*
 * Goes from the main menu into the editor and back, and checks what is left on the screen and in
 * the stored drafts. Opening, leaving and loading all take time, so each step runs the application
 * before the next one looks at the result. A draft with a name leaves at once, while one without a
 * name leads through a question and a field for it.
 */
#include "engine/data/Service.h"
#include "engine/ui/EventSystem.h"
#include "game/editor/Editor.h"
#include "game/editor/HUDEditor.h"
#include "game/hub/MainMenu.h"
#include "game/levels/DraftManager.h"
#include "game/menus/Popup.h"
#include "game/menus/TopBar.h"
#include "tests/flows/CurrentMenu.h"
#include "tests/flows/Hand.h"
#include "tests/game/economy/EconomyTest.h"
#include "tests/game/editor/Raise.h"

using namespace Engine;
using LevelEditor::Editor;

namespace {

/// From the menus into the track editor and back.
class EditorVisitTest : public EconomyTest {
protected:
    EditorVisitTest() {
        TopBar::SetActive(true);
        MainMenu::Open();
        application->RunFor(1);
        Editor::OpenNew();
        application->RunFor(3);
    }
};

}  // namespace

TEST_F(EditorVisitTest, LeavesTheTrackAsItWasForTheNextTime) {
    EXPECT_FALSE(TopBar::isActive());
    EXPECT_FALSE(Service<EventSystem>().isOff());
    Raise(15, 3);
    const auto draft = Service<Editor>().draftMeta;
    // Named beforehand, so that Home leaves without asking.
    draft->name = "Dune";
    Hand::Click("Frame/Home");
    application->RunFor(3);
    EXPECT_FALSE(FindInScenes<Editor>());
    EXPECT_TRUE(CurrentMenu<MainMenu>());
    EXPECT_TRUE(Menu<>::current()->object().isActive());
    EXPECT_TRUE(TopBar::isActive());
    EXPECT_FALSE(Service<EventSystem>().isOff());

    Restart(true);
    const auto& drafts = Service<DraftManager>().manifest();
    // Exactly one draft, so the visit and the leaving have not stored it twice.
    ASSERT_EQ(drafts.size(), 1u);
    const auto level = Service<DraftManager>().Load(drafts[0]);
    // The level is a promise, and value() needs it to be resolved.
    application->RunFor(1);
    MainMenu::Open();
    application->RunFor(1);
    Editor::Open(drafts[0], level.value());
    application->RunFor(3);
    EXPECT_NEAR(Service<Editor>().trackData().GetElevation(15), 3, 0.01f);
}

TEST_F(EditorVisitTest, AsksForANameBeforeItIsLeft) {
    const auto click = [&](const char* path) {
        Hand::Click(path);
        application->RunFor(1.5);
    };
    Raise(15, 3);
    click("Frame/Home");
    // Closing the question means staying, and so does cancelling after YES further down.
    click("AlertPopup/Panel/Close");
    EXPECT_TRUE(FindInScenes<Editor>());
    click("Frame/Home");
    Hand::ClickText("YES");
    application->RunFor(1);
    click("Panel/Cancel");
    EXPECT_TRUE(FindInScenes<Editor>());
    // Input has to work again after the cancelled leaving, or the player would be stuck.
    EXPECT_FALSE(Service<EventSystem>().isOff());

    click("Frame/Home");
    Hand::ClickText("YES");
    application->RunFor(1);
    click("Panel/Field");
    // The spaces around the name are not kept.
    Hand::Type("  Dune ");
    click("Panel/Save");
    application->RunFor(2);
    EXPECT_FALSE(FindInScenes<Editor>());
    EXPECT_EQ(Service<DraftManager>().manifest().at(0)->name, "Dune");
}
