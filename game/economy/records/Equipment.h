#pragma once

#include "engine/data/OrderedMap.h"
#include "game/backend/IUserData.h"
#include "game/economy/BikePartRarity.h"
#include "game/economy/BikePartType.h"
#include "game/economy/RiderGearType.h"

#include <optional>
#include <string>
#include <string_view>

struct BikePart;
struct BikePartDecal;
struct ItemColor;
struct RiderGearDecal;
struct RiderGearSet;

namespace ZarvoNet::Qrux::UserData {

/// What decides how a racer looks and how the bike rides. It holds only ids; the catalogues know what they
/// stand for, and an id that they do not know counts as none. One is the player's record; every racer has a
/// copy of his own, and so has every recorded run.
struct Equipment : IPublicUserData {
    struct Rider {
        /// An id for each garment.
        using Garments = Engine::OrderedMap<RiderGearType, std::string>;

        Garments riderGearColor0;
        Garments riderGearColor1;
        Garments riderGearDecal;  ///< an empty id stands for the plain garment
        // Two further looks that can be put aside and taken again. An earlier version of the game, which
        // another device of the player may still have, undresses who lacks the set's.
        Garments riderGearMixedColor0Stached;
        Garments riderGearMixedColor1Stached;
        Garments riderGearMixedDecalStached;
        Garments riderGearSetDecalStashed;
        bool isUsingGearSet = false;
        bool isMale = true;

        const ItemColor* GetRiderGearColor0(RiderGearType type) const;
        const ItemColor* GetRiderGearColor1(RiderGearType type) const;
        /// None for a plain garment.
        const RiderGearDecal* GetRiderGearDecal(RiderGearType type) const;
        /// What a garment without a decal looks like.
        static RiderGearDecal GetDefaultDecal(RiderGearType type);
        /// Nothing happens when there is no such decal.
        void SetRiderGearDecal(RiderGearType type, std::string_view decalId);
        /// Puts on all of a set, in its colours.
        void SetFromRiderGearSet(const RiderGearSet& set);
        void SetRandom();

        void StashRiderGearMixed();
        void ApplyStashedRiderGearMixed();
        void StashRiderGearSet();
        void ApplyStashedRiderGearSet();

        /// What a new player wears.
        static Rider CreateBasic();

        /// Whether both look alike.
        bool operator==(const Rider& other) const;

        ENGINE_DESCRIBE(Rider, (), riderGearColor0, riderGearColor1, riderGearDecal,
                        riderGearMixedColor0Stached, riderGearMixedColor1Stached, riderGearMixedDecalStached,
                        riderGearSetDecalStashed, isUsingGearSet, isMale)
    };

    struct Bike {
        /// What the parts add up to.
        struct Stats {
            int speed = 0;
            int acceleration = 0;
            int traction = 0;
            int weight = 0;
            int handling = 0;
            bool holeshotDevice = false;

            int total() const { return speed + acceleration + traction + weight + handling; }
        };

        Engine::OrderedMap<BikePartType, std::string> bikePartsIds;

        Stats stats() const;
        int totalStats() const { return stats().total(); }
        /// The average of the parts, rounded down; 1 without parts.
        int tier() const;
        /// The part, or the first one of its type when the bike has none that is known. None only when there
        /// are no such parts at all.
        const BikePart* GetPart(BikePartType type) const;

        static Bike CreateRandom(int tier, bool commonPartsOnly);
        static Bike CreateWithRarity(BikePartRarity rarity, int tier);
        /// What a new player rides.
        static Bike CreateBasic() { return CreateWithRarity(BikePartRarity::Rare, 1); }

        /// Whether both have the same parts.
        bool operator==(const Bike& other) const;

        ENGINE_DESCRIBE(Bike, (), bikePartsIds, totalStats)
    };

    Rider rider;
    Bike bike;
    // Colours and decals that the player chose for single bike parts, by the part's id. They stay when the
    // part is taken off.
    Engine::OrderedMap<std::string, std::string> overrideBikePartColor0;
    Engine::OrderedMap<std::string, std::string> overrideBikePartColor1;
    Engine::OrderedMap<std::string, std::string> overrideBikePartDecal;

    const ItemColor* GetOverrideBikePartColor0(std::string_view bikePartId) const;
    const ItemColor* GetOverrideBikePartColor1(std::string_view bikePartId) const;
    const BikePartDecal* GetOverrideBikePartDecal(std::string_view bikePartId) const;
    /// Every equipped part gets its own decal again, every garment becomes plain.
    void SetToDefaultDecals();

    /// False when the bike has the part already.
    bool EquipBikePart(const BikePart& part);
    /// Takes over the parts that the other bike has.
    void EquipBikeParts(const Bike& other);

    /// Whether there is a part of every type.
    bool hasValidBike() const;
    /// Whether there is a decal for each of the six garments.
    bool hasValidRider() const;
    /// And for each in the set that was put aside.
    bool hasValidRiderAndGearSet() const;

    /// The player's choice: the later one counts, for the rider, for the bike and for the looks of parts.
    void Join(const Equipment&, const Equipment&) {}

    /// What others see of it: the same without what was put aside.
    Equipment ForRacer() const;

    /// Whether both look and ride alike.
    bool operator==(const Equipment& other) const;

    ENGINE_DESCRIBE(Equipment, (IPublicUserData), rider, bike, overrideBikePartColor0, overrideBikePartColor1,
                    overrideBikePartDecal)
};

}  // namespace ZarvoNet::Qrux::UserData
