/*
 * Works through the gallery with Hand in one sitting: a choice, a text field and the turning of
 * the pages. Each step starts from the screen that the one before has left, so their order
 * matters.
 */
#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/InputField.h"
#include "tests/flows/Hand.h"

#include <gtest/gtest.h>

using namespace Engine;

// A player tries everything that the gallery shows.
TEST(GalleryFlow, TheMouseAndTheKeyboardWorkEverything) {
    Application application;
    Resources::Load<Template>("Scenes/Gallery")->Instantiate();
    application.RunFor(0.2);

    Hand::Click("Normal/Choice");
    EXPECT_TRUE(Hand::Find<DropDown>("Normal/Choice").isOpen());
    Hand::ClickText("Asia");
    EXPECT_EQ(Hand::Find<DropDown>("Normal/Choice").value(), 2);

    Hand::Click("Normal/Field");
    // Type goes to the end first, so the new text lands behind "Mara Holt".
    Hand::Type(" Jr");
    EXPECT_EQ(Hand::Find<InputField>("Normal/Field").text(), "Mara Holt Jr");
    Hand::Click("Normal/Toggle");
    EXPECT_FALSE(Hand::Find<InputField>("Normal/Field").hasKeyboard());

    for (const char* page : {"Gallery/Menu", "Gallery/Texts", "Gallery/Motion"}) {
        SCOPED_TRACE(page);
        Hand::Click("Turner/Next");
        application.RunFor(0.2);
        EXPECT_TRUE(Resources::Load<Template>(page));
    }
    Hand::ClickText("RACE");
    application.RunFor(0.2);
    // This turn has to bring Choice back on the screen, or Find would throw.
    Hand::Click("Turner/Next");
    EXPECT_TRUE(Hand::Find<DropDown>("Normal/Choice").canUse());
}
