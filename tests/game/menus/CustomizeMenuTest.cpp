/*
 * Saves an outfit from the menu and loads it back, under a name that is also a path.
 */
#include "game/menus/developer/CustomizeMenu.h"

#include "tests/game/economy/EconomyTest.h"

using namespace Engine;

using OutfitTool = EconomyTest;

TEST_F(OutfitTool, KeepsAnOutfitUnderASafeName) {
    // Taken as it is, the name would lead out of the folder.
    const std::string name = "../Zebra";
    CustomizeMenu& menu = *CustomizeMenu::Open();
    application->RunFor(1);
    ASSERT_EQ(menu.currentVariation.parts.size(), 6u);
    menu.currentVariation.variationName = name;
    menu.currentVariation.parts[3].pattern = "stripes";
    menu.SaveVariation();
    application->RunFor(1);
    EXPECT_EQ(CustomizeMenu::FileOf(name).dir.filename(), "Outfits");
    EXPECT_TRUE(CustomizeMenu::FileOf(name).Exists());

    // A new outfit has no stripes, so those seen later must come from loading.
    menu.CreateNewVariation("");
    EXPECT_EQ(menu.currentVariation.parts[3].pattern, "empty");
    menu.LoadVariation(name);
    application->RunFor(1);
    EXPECT_EQ(menu.currentVariation.parts[3].pattern, "stripes");
}
