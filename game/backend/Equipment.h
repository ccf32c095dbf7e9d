#pragma once

#include "engine/data/Describe.h"
#include "engine/data/Enum.h"
#include "engine/data/OrderedMap.h"
#include "game/economy/BikePartType.h"
#include "game/economy/RiderGearType.h"

#include <string>

namespace ZarvoNet::Qrux::UserData {

/// What decides how a racer looks and how the bike rides. It holds only ids; the catalogues know what they
/// stand for.
struct Equipment {
    struct Rider {
        /// An id for each garment.
        using Garments = Engine::OrderedMap<RiderGearType, std::string>;

        Garments riderGearColor0;
        Garments riderGearColor1;
        Garments riderGearDecal;  ///< an empty id stands for the plain garment
        // What the rider wore before changing between single garments and a whole set.
        Garments riderGearMixedColor0Stached;
        Garments riderGearMixedColor1Stached;
        Garments riderGearMixedDecalStached;
        Garments riderGearSetDecalStashed;
        bool isUsingGearSet = false;
        bool isMale = true;

        ENGINE_DESCRIBE(Rider, (), riderGearColor0, riderGearColor1, riderGearDecal,
                        riderGearMixedColor0Stached, riderGearMixedColor1Stached, riderGearMixedDecalStached,
                        riderGearSetDecalStashed, isUsingGearSet, isMale)
    };

    struct Bike {
        Engine::OrderedMap<BikePartType, std::string> bikePartsIds;

        ENGINE_DESCRIBE(Bike, (), bikePartsIds)
    };

    Rider rider;
    Bike bike;
    // Colours and decals that the player chose for single bike parts, by the part's id.
    Engine::OrderedMap<std::string, std::string> overrideBikePartColor0;
    Engine::OrderedMap<std::string, std::string> overrideBikePartColor1;
    Engine::OrderedMap<std::string, std::string> overrideBikePartDecal;

    /// Whether there is a part of every type.
    bool hasValidBike() const { return bike.bikePartsIds.size() == Engine::ValuesOf<BikePartType>().size(); }
    /// Whether there is a decal for each of the six garments.
    bool hasValidRider() const {
        return rider.riderGearDecal.size() == 6 && !rider.riderGearDecal.contains(RiderGearType::Set);
    }

    ENGINE_DESCRIBE(Equipment, (), rider, bike, overrideBikePartColor0, overrideBikePartColor1,
                    overrideBikePartDecal)
};

}  // namespace ZarvoNet::Qrux::UserData
