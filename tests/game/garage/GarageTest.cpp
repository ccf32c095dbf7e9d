/*
 * Drives the garage page by clicks and by direct calls to its tabs, then compares the Equipment
 * record in the user data. The fixture fills the wallet, opens the page and lets the application
 * run after each click so that the page can follow. Several tests call Restart to see that a
 * choice was kept and not just shown.
 */
#include "engine/core/Scene.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/ItemColorManager.h"
#include "game/economy/RiderGearManager.h"
#include "game/garage/GarageMenu.h"
#include "game/garage/InventoryRiderTab.h"
#include "game/showroom/MenuBackground.h"
#include "game/showroom/PodiumRenderTexture.h"
#include "tests/flows/Hand.h"
#include "tests/game/economy/EconomyTest.h"

using ZarvoNet::Qrux::UserData::Equipment;

namespace {

class Garage : public EconomyTest {
protected:
    // Two engines come on top of the start equipment, so that one other than the worn one can be
    // picked.
    Garage() {
        wallet().TakeStartEquipment();
        for (const char* id : {"engine_t2_epic", "engine_t3_common"}) wallet().EarnItems(id, 1);
        wallet().Save();
    }

    static const Equipment& equipment() { return UserDataManager::Get<Equipment>().data; }
    static std::string engine() { return equipment().bike.bikePartsIds.at(BikePartType::Engine); }

    void Enter() {
        GarageMenu::Open();
        application->RunFor(1);
    }
    void Click(const std::string& path) {
        Hand::Click(path);
        application->RunFor(0.5);
    }
    // The rows of the list that is shown, by what stands on them.
    void ClickRow(const std::string& text) {
        Hand::ClickText(text);
        application->RunFor(0.5);
    }
};

}  // namespace

TEST_F(Garage, APartCountsWhenItIsEquipped) {
    const std::string first = engine();
    // The first round answers No, the second Yes. The engine is compared with the first one again
    // in round two, which also shows that No changed nothing.
    for (const char* answer : {"No", "Yes"}) {
        Enter();
        Click("Bike/Categories/Engine");
        ClickRow(BikePartManager::GetBikePart("engine_t2_epic")->localizedName());
        // Choosing a row alone leaves the record as it is; the question comes when the page is
        // closed.
        EXPECT_EQ(engine(), first);
        Menu<>::current()->OnClickClose();
        application->RunFor(1);
        Click(std::string("AlertPopup/Panel/") + answer);
        application->RunFor(1);
    }
    EXPECT_EQ(engine(), "engine_t2_epic");
    Restart();
    EXPECT_EQ(engine(), "engine_t2_epic");
}

TEST_F(Garage, AnotherLanguageLeavesThePageOpen) {
    Enter();
    Click("Pages/Rider");
    auto& garage = *static_cast<GarageMenu*>(Menu<>::current());
    // Entering again without having left must not fall back to the page with index 0.
    garage.BeforeEnter();  // as when the language changes
    EXPECT_EQ(garage.pages->chosen(), 1);
    EXPECT_FALSE(garage.garageTabs[0]->object().isActive());
    EXPECT_TRUE(garage.garageTabs[1]->object().isActive());
}

TEST_F(Garage, ColoursBelongToThePart) {
    Enter();
    Click("Bike/SubTabs/Design");
    Engine::FindInScenes<InventoryBikeTab>()->OnClickBikeColor0(1);
    // The override is filed under the id of the plastic, not under its slot, so the colour stays
    // with that one part.
    const std::string plastic = equipment().bike.bikePartsIds.at(BikePartType::Plastic);
    const std::string colour = equipment().overrideBikePartColor0.at(plastic);
    Restart();
    EXPECT_EQ(equipment().overrideBikePartColor0.at(plastic), colour);
    Enter();
    Click("Bike/SubTabs/Design");
    // This row removes the entry instead of storing a colour, so the map ends up empty.
    Engine::FindInScenes<InventoryBikeTab>()->OnClickBikeColor0(2);  // the way back
    EXPECT_TRUE(equipment().overrideBikePartColor0.empty());
}

// He may have looked at the back of his helmet.
TEST_F(Garage, WhatIsLookedAtNextIsSeenFromItsOwnSide) {
    Enter();
    Click("Pages/Rider");
    auto& picture = Hand::Find<PodiumRenderTexture>("GarageMenu/Stage");
    picture.OnPotentialDrag({});
    picture.OnDrag({.movement = {200, 0}});
    picture.OnEndDrag({});
    application->RunFor(1);
    const Engine::Transform& stage = MenuBackground::Load().podiumRoot->transform;
    // For a rotation, w is the cosine of half the turn: below 0.9 means turned by more than 51
    // degrees, above 0.999 by less than 6.
    EXPECT_LT(stage.localRotation().w, 0.9f);
    Click("Rider/Categories/Boots");
    application->RunFor(2);
    EXPECT_GT(stage.localRotation().w, 0.999f);
}

// Colours that a garment came in are no items, so the list has a way back to them.
TEST_F(Garage, AGarmentCanHaveItsOwnColoursBack) {
    Enter();
    Click("Pages/Rider");
    auto& tab = *Engine::FindInScenes<InventoryRiderTab>();
    const Equipment::Rider before = equipment().rider;
    const auto colours = ItemColorManager::allColors().Owned();
    // The way back is the row after the last colour, so the number of colours is its index: with
    // 12 colours, rows 0 to 11 are colours and row 12 leads back.
    const auto wayBack = static_cast<int>(colours.size());
    EXPECT_EQ(tab.colors0->selectedItemIndex(), wayBack);
    tab.OnClickColor0(0);
    EXPECT_FALSE(equipment().rider == before);
    tab.OnClickColor0(wayBack);
    EXPECT_TRUE(equipment().rider == before);

    tab.OnClickColor1(0);
    // The new helmet brings its own first colour, while the second colour chosen just before
    // carries over to it.
    Thing{"gear_krokodyn_helmet"}.Equip();
    EXPECT_EQ(equipment().rider.riderGearColor0.at(RiderGearType::Helmet), "frozen_peas");
    EXPECT_EQ(equipment().rider.riderGearColor1.at(RiderGearType::Helmet), colours.front()->id);
}

TEST_F(Garage, WhatIsPutOnStaysOn) {
    for (const RiderGearSet* set : RiderGearManager::GetAllRiderEquippableSets())
        RiderGearManager::EarnEquippableRiderGearSet(set->id, "test");
    Enter();
    Click("Pages/Rider");
    auto* tab = Engine::FindInScenes<InventoryRiderTab>();
    // Opens a category and expects that looking alone changes nothing that is worn. A list that
    // equipped its selected row on opening would fail here.
    const auto look = [&](const char* category) {
        const Equipment::Rider before = equipment().rider;
        Click(std::string("Rider/Categories/") + category);
        EXPECT_TRUE(equipment().rider == before) << category;
    };
    tab->OnClickColor0(1);
    look("Set");
    tab->OnClickSet(2);
    Thing{"gear_krokodyn_helmet"}.Equip();  // as the store does
    const Equipment::Rider worn = equipment().rider;
    EXPECT_EQ(worn.riderGearDecal.at(RiderGearType::Helmet), "gear_krokodyn_helmet");
    look("Boots");
    look("Set");
    // From here on the page is reached by path alone, since tab was found before the restart.
    Restart();
    Enter();
    Click("Pages/Rider");
    look("Set");
    EXPECT_TRUE(equipment().rider == worn);
}
