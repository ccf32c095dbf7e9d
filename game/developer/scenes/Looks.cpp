/*
 * Lays out a grid of racers, one for each set of gear that RiderGearManager lists. A running
 * number decides the rest: the rider's sex, the bike's rarity and tier, and the place in the grid.
 * Each racer is a copy of the menu's template, on which the bike and the rider are then dressed
 * from the same Equipment.
 */
#include "game/developer/scenes/Looks.h"

#include "engine/data/Enum.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/data/Type.h"
#include "game/economy/BikePart.h"
#include "game/economy/RiderGearManager.h"
#include "game/economy/RiderGearSet.h"
#include "game/graphics/BikeGraphicsComposer.h"
#include "game/graphics/RiderEquipment.h"

using namespace Engine;
using ZarvoNet::Qrux::UserData::Equipment;

ENGINE_TYPE(Looks)

void Looks::OnFirstFrame() {
    constexpr int columns = 5;
    constexpr float width = 2.88f, height = 2.04f;  // metres
    const auto& rarities = ValuesOf<BikePartRarity>();
    int number = 0;
    for (const RiderGearSet& set : RiderGearManager::allRiderGearSets()) {
        Equipment equipment;
        equipment.rider.SetFromRiderGearSet(set);
        equipment.rider.isMale = number % 2 == 0;
        // Both cycles run off the same number: the tier goes from 1 to 7 and starts over, so
        // number 9 gets tier 3.
        equipment.bike = Equipment::Bike::CreateWithRarity(
            rarities[static_cast<size_t>(number) % rarities.size()], number % BikePart::maxTier + 1);
        SceneObject& racer = Resources::Load<Template>("Menu/Racer")->Instantiate(&object());
        // Rows fill from the left and grow downwards: number 7 stands in column 2 of row 1, at x
        // 5.76 and y -2.04.
        racer.transform.SetLocalPosition({static_cast<float>(number % columns) * width,
                                          -static_cast<float>(number / columns) * height, 0});
        racer.FindInChildren<BikeGraphicsComposer>()->Compose(equipment,
                                                              BikeGraphicsComposer::Detail::Display);
        racer.FindInChildren<RiderEquipment>()->SetEquipment(equipment.rider,
                                                             RiderEquipment::Detail::Display);
        ++number;
    }
}
