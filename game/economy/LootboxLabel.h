#pragma once

#include "game/economy/BikePart.h"
#include "game/economy/Reward.h"
#include "game/economy/RiderGearType.h"
#include "game/foundation/CSVReaderStreamingAssets.h"

#include <utility>
#include <vector>

namespace CSVLootboxReader {

/// Values and the percentage of all cases in which each is drawn, in the order of the table.
template <class T>
using Chances = std::vector<std::pair<T, int>>;

struct LootboxDropChance {
    std::string title;
    double dropChance = 0;  ///< 0.25 for 25 %
};

/// Something that a gear bag can give, with an example of it.
using GenericItem = std::pair<Reward, LootboxDropChance>;

/// The tier that something has in a bag: that of the bag, the next one (1), or any up to it (2).
int GetChosenTier(int typeOfTier, int minTier, int maxTier, int currentTier);

/// One kind of thing that a gear bag can give.
struct LootboxLabel {
    std::string place;        ///< where the tables have it
    int labelDropChance = 0;  ///< among the labels of its channel, in percent

    virtual ~LootboxLabel() = default;
    /// Reads what stands behind the chance, and the lines below.
    virtual void Read(CSVReaderStreamingAssets& table) = 0;
    /// Tells of chances that do not add up to 100.
    virtual std::string ErrorCheck() const = 0;
    /// Draws a thing for a bag of this tier and adds it to the reward.
    virtual void Roll(int tier, Reward& reward) const = 0;
    /// What players see of the label before they open a bag of this tier; the examples are drawn anew each
    /// time.
    virtual std::vector<GenericItem> GetGenericItemsAndDropChances(int tier) const = 0;
};

struct LootboxExperienceLabel : LootboxLabel {
    float minFactor = 0, maxFactor = 0;  ///< of what the player's level aims at

    // For the level that he has now.
    int minXp() const;
    int maxXp() const;

    void Read(CSVReaderStreamingAssets& table) override;
    std::string ErrorCheck() const override;
    void Roll(int tier, Reward& reward) const override;
    std::vector<GenericItem> GetGenericItemsAndDropChances(int tier) const override;
};

struct LootboxBikePartLabel : LootboxLabel {
    Chances<BikePartType> bikePartToPercentage;
    Chances<BikePartRarity> rarityToPercentage;
    Chances<int> tierPercentages;  ///< by the first argument of GetChosenTier

    void Read(CSVReaderStreamingAssets& table) override;
    std::string ErrorCheck() const override;
    void Roll(int tier, Reward& reward) const override;
    std::vector<GenericItem> GetGenericItemsAndDropChances(int tier) const override;
};

struct LootboxRiderGearLabel : LootboxLabel {
    Chances<RiderGearType> riderTypeToPercentage;
    Chances<int> brandTierPercentages;

    void Read(CSVReaderStreamingAssets& table) override;
    std::string ErrorCheck() const override;
    void Roll(int tier, Reward& reward) const override;
    std::vector<GenericItem> GetGenericItemsAndDropChances(int tier) const override;
};

struct LootboxBikeDecalLabel : LootboxLabel {
    Chances<BikePartType> bikePartToPercentage;
    Chances<int> brandTierPercentages;
    Chances<int> tierPercentages;  ///< by the first argument of GetChosenTier

    void Read(CSVReaderStreamingAssets& table) override;
    std::string ErrorCheck() const override;
    void Roll(int tier, Reward& reward) const override;
    std::vector<GenericItem> GetGenericItemsAndDropChances(int tier) const override;
};

struct LootboxColorLabel : LootboxLabel {
    Chances<int> colorTierPercentages;

    void Read(CSVReaderStreamingAssets& table) override;
    std::string ErrorCheck() const override;
    void Roll(int tier, Reward& reward) const override;
    std::vector<GenericItem> GetGenericItemsAndDropChances(int tier) const override;
};

/// Decals of tires and wheels fit parts of every tier.
struct WheelsAndTiresDecalsLabel : LootboxLabel {
    Chances<BikePartType> bikePartToPercentage;

    void Read(CSVReaderStreamingAssets& table) override;
    std::string ErrorCheck() const override;
    void Roll(int tier, Reward& reward) const override;
    std::vector<GenericItem> GetGenericItemsAndDropChances(int tier) const override;
};

}  // namespace CSVLootboxReader
