/*
 * Saves and loads outfits through the customize menu, with names that are awkward as file names.
 * Saving and opening need some frames, so the application runs for a second before a result is
 * checked. The last test follows a saved outfit into the load popup and back out as the chosen
 * name.
 */
#include "game/developer/CustomizeMenu.h"
#include "game/developer/LoadOutfitPopup.h"
#include "game/menus/GenericErrorPopup.h"
#include "tests/flows/Hand.h"
#include "tests/game/economy/EconomyTest.h"

using namespace Engine;

using OutfitTool = EconomyTest;

TEST_F(OutfitTool, KeepsAnOutfitUnderASafeName) {
    // Taken literally, this name would lead out of the folder; the file must still end up directly
    // in Outfits.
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

    // The new outfit replaces the striped part, so the stripes found after loading can only come
    // from the file.
    menu.CreateNewVariation("");
    EXPECT_EQ(menu.currentVariation.parts[3].pattern, "empty");
    menu.LoadVariation(name);
    application->RunFor(1);
    EXPECT_EQ(menu.currentVariation.parts[3].pattern, "stripes");
}

TEST_F(OutfitTool, SaysThatAnOutfitCannotBeKept) {
    CustomizeMenu& menu = *CustomizeMenu::Open();
    application->RunFor(1);
    // Unlike "../Zebra", this name cannot be turned into a file, and the player must be told so.
    menu.currentVariation.variationName = "..";
    menu.SaveVariation();
    application->RunFor(1);
    EXPECT_TRUE(FindInScenes<GenericErrorPopup>());
}

TEST_F(OutfitTool, ListsWhatWasKeptAndSkipsWhatIsBroken) {
    CustomizeMenu& menu = *CustomizeMenu::Open();
    application->RunFor(1);
    // The name looks like markup and must come back unchanged through file, list and callback.
    menu.currentVariation.variationName = "Zebra <b>";
    menu.SaveVariation();
    // A file that cannot be read as an outfit gets no row, which is why just one is expected
    // below.
    CustomizeMenu::FileOf("Broken").WriteData("{");
    application->RunFor(1);

    LoadOutfitPopup& popup = *LoadOutfitPopup::Open();
    std::string chosen;
    popup.Init([&](const std::string& name) { chosen = name; });
    application->RunFor(1);
    const auto& rows = popup.list->object().children();
    ASSERT_EQ(rows.size(), 1u);
    EXPECT_TRUE(rows[0]->FindChild("Picture")->Find<Picture>()->texture);
    EXPECT_FALSE(popup.noVariationsAvailable->isActive());
    Hand::Click(*rows[0]);
    EXPECT_EQ(chosen, "Zebra <b>");
}
