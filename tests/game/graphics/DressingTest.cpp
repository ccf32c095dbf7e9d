/*
 * Dresses a bike and a rider from Equipment records and examines the resulting meshes, materials
 * and captured pictures. Compose and SetEquipment return promises, so frames are run until these
 * are settled, and only then is the result read.
 */
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "game/economy/RiderGearManager.h"
#include "game/graphics/BikeGraphicsComposer.h"
#include "game/graphics/RiderEquipment.h"
#include "tests/game/economy/EconomyTest.h"

using namespace Engine;
using ZarvoNet::Qrux::UserData::Equipment;

namespace {

/// A racer without a graphics card.
class DressingTest : public EconomyTest {
protected:
    static constexpr auto race = BikeGraphicsComposer::Detail::Race;

    // Gives up after 60 frames. A promise that is still pending by then, or that was settled
    // without being resolved, fails the test.
    void Wait(const Promise<>& promise) {
        for (int frame = 0; frame < 60 && promise.isPending(); ++frame) application->RunFrame();
        EXPECT_TRUE(promise.isResolved());
    }
    static SkinnedMeshRenderer& FigureOf(const Component& component) {
        return *component.object().FindChild("figure")->Find<SkinnedMeshRenderer>();
    }

    BikeGraphicsComposer& bike =
        *Resources::Load<Template>("Player/BikeRig")->Instantiate().Find<BikeGraphicsComposer>();
    RiderEquipment& rider =
        *Resources::Load<Template>("Player/RiderGraphics")->Instantiate().Find<RiderEquipment>();
};

}  // namespace

TEST_F(DressingTest, ABikeIsWholeWhateverItsRecordLacks) {
    Equipment whole, lacking;
    whole.bike = Equipment::Bike::CreateRandom(1, true);
    lacking.bike = whole.bike;
    // One record names an unknown engine and has no wheels, and the third in the loop is empty.
    // Equal vertex counts show that the gaps were filled.
    lacking.bike.bikePartsIds[BikePartType::Engine] = "sold_long_ago";
    lacking.bike.bikePartsIds.erase(BikePartType::Wheels);
    size_t size = 0;
    for (const Equipment& equipment : {whole, lacking, Equipment()}) {
        Wait(bike.Compose(equipment, race));
        const size_t now = FigureOf(bike).mesh->data().positions.size();
        // size is 0 before the first bike, which is therefore compared with itself; each later one
        // must match the one before it.
        EXPECT_EQ(now, size == 0 ? now : size);
        size = now;
    }
    EXPECT_EQ(FigureOf(bike).mesh->data().parts.size(), 1u) << "a bike is drawn at once";
}

TEST_F(DressingTest, OnlyTheLastOfSeveralLooksIsSeen) {
    const auto trianglesOf = [&](int tier) {
        Equipment equipment;
        equipment.bike = Equipment::Bike::CreateWithRarity(BikePartRarity::Common, tier);
        Wait(bike.Compose(equipment, race));
        return FigureOf(bike).mesh->data().parts.front().size();
    };
    const size_t wanted = trianglesOf(5);
    // If both tiers gave equal counts, the last check could not tell which look had won.
    ASSERT_NE(trianglesOf(1), wanted);
    Equipment old, latest;
    old.bike = Equipment::Bike::CreateWithRarity(BikePartRarity::Common, 1);
    latest.bike = Equipment::Bike::CreateWithRarity(BikePartRarity::Common, 5);
    // The second look is asked for before anything waits for the first. Both promises must
    // resolve, even the one whose look is overtaken.
    const Promise<> first = bike.Compose(old, race), second = bike.Compose(latest, race);
    Wait(first);
    Wait(second);
    EXPECT_EQ(FigureOf(bike).mesh->data().parts.front().size(), wanted);
}

TEST_F(DressingTest, WhatNobodyWearsAnyMoreIsFreed) {
    // Weak pointers, because shared ones would themselves keep the textures alive.
    std::vector<std::weak_ptr<Texture>> worn;
    Equipment::Rider gear;
    for (const RiderGearSet* set : RiderGearManager::GetAllRiderEquippableSets()) {
        gear.SetFromRiderGearSet(*set);
        Wait(rider.SetEquipment(gear, RiderEquipment::Detail::Race));
        worn.push_back(FigureOf(rider).materials.front()->TextureOf("_Diffuse"));
    }
    application->RunFor(0.1);
    ASSERT_GT(worn.size(), 2u);
    // Comparing addresses singles out the last entry: it alone must still be alive, as its gear is
    // still worn.
    for (const auto& texture : worn) EXPECT_EQ(texture.expired(), &texture != &worn.back());
}

TEST_F(DressingTest, ALookIsPaintedAlikeBeforeItIsSeenAndWhenSomebodyFirstLooks) {
    SceneObject::Create("eye").Add<Camera>().object().transform.SetPosition({0, 0.5f, -4});
    const auto show = [&] {
        Equipment equipment;
        equipment.bike = Equipment::Bike::CreateWithRarity(BikePartRarity::Common, 5);
        Wait(bike.Compose(equipment, race));
        Wait(rider.SetEquipment(equipment.rider, RiderEquipment::Detail::Race));
        return Screen::Capture();
    };
    // Both calls compose equal records. The second picture is taken after something has been drawn
    // and must still match the first byte for byte.
    const Image first = show();  // until then nothing was drawn
    EXPECT_TRUE(show().data() == first.data());
}
