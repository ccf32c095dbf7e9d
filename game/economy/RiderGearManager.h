#pragma once

#include "game/economy/Catalogue.h"
#include "game/economy/DesignTable.h"
#include "game/economy/ItemColor.h"
#include "game/economy/RiderGearDecal.h"
#include "game/economy/RiderGearSet.h"

#include <optional>

/// All garments, and the outfits that are made of them.
namespace RiderGearManager {

/// The six garments, without RiderGearType::Set.
const std::vector<RiderGearType>& garments();

Engine::Promise<> Load(Engine::Component& listener);

const Catalogue<RiderGearDecal>& allRiderGearDecals();
const Catalogue<RiderGearSet>& allRiderGearSets();
// None when there is no such thing.
const RiderGearDecal* GetRiderGearDecal(std::string_view id);
const RiderGearSet* GetRiderGearSet(std::string_view id);
std::vector<const RiderGearSet*> GetAllRiderGearFallbackSets();
std::vector<const RiderGearSet*> GetAllRiderEquippableSets();

/// The outfits that the player has all of.
std::vector<const RiderGearSet*> GetAllOwnedEquippableRiderGearSets();
/// Gives the player all garments of a set.
void EarnEquippableRiderGearSet(std::string_view id, const std::string& source);

/// What a set wears in a place; none, which is logged, when its brand makes nothing for there.
const RiderGearDecal* GetRiderGearSetDecal(const RiderGearSet& set, RiderGearType type);
const ItemColor* GetRiderGearSetColor0(const RiderGearSet& set, RiderGearType type);
const ItemColor* GetRiderGearSetColor1(const RiderGearSet& set, RiderGearType type);
/// The colours that a garment comes in: those of the first outfit that it belongs to. One without a decal is
/// plain.
RiderGearSet::Garment GetOwnColors(RiderGearType type, const RiderGearDecal* decal);
/// The first garment of a brand, in any case, for a place; empty when there is none.
std::string GetRiderGearDecalIdForBrand(std::string_view brand, RiderGearType type);

/// A garment as the design tables write it, in any case.
std::optional<RiderGearType> GetTypeFromString(std::string_view text);

}  // namespace RiderGearManager
