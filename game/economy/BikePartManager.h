#pragma once

#include "game/economy/BikePart.h"
#include "game/economy/BikePartDecal.h"
#include "game/economy/Catalogue.h"
#include "game/economy/DesignTable.h"

/// All bike parts and all decals for them. Parts of one type stand in the order of their table.
namespace BikePartManager {

Engine::Promise<> Load(Engine::Component& listener);
/// The table of each type.
const std::vector<std::pair<BikePartType, std::string>>& fileNames();

const Catalogue<BikePart>& allParts();
/// None when there is no such part.
const BikePart* GetBikePart(std::string_view id);
std::vector<const BikePart*> GetAllBikePartsOfType(BikePartType type);
std::vector<const BikePart*> GetAllOwnedBikeParts(BikePartType type);
/// The first one of its kind. Tires and wheels fit every bike, so their tier does not matter.
const BikePart* GetBikePartOfTypeAndTier(BikePartType type, int tier);

const Catalogue<BikePartDecal>& allPartDecals();
/// None when there is no such decal.
const BikePartDecal* GetBikePartDecal(std::string_view id);

}  // namespace BikePartManager
