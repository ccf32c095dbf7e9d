/*
 * Reads from a table what each kind of thing in a gear bag depends on, draws one such thing for a
 * bag, and lists for players what may come out. Read goes first and fills the percentages or
 * factors of a label; it leaves labelDropChance alone, which the listings need as well. Roll then
 * draws type, rarity or tier one after another, filters the tables of the item managers with them
 * and adds one random match to the reward. The listings multiply the same percentages into a
 * chance instead of drawing from them. Neither changes the label, but both depend on the item
 * tables, and experience also on the player's present level.
 */
#include "game/economy/LootboxLabel.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/data/Format.h"
#include "engine/data/Localisation.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/Draw.h"
#include "game/economy/ItemColorManager.h"
#include "game/economy/RiderGearManager.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/foundation/ListExt.h"
#include "game/foundation/StringExt.h"

#include <algorithm>

using Engine::Format;
using Engine::NameOf;
using Engine::Localisation::Text;
using ZarvoNet::Qrux::UserData::PlayerProgression;

namespace CSVLootboxReader {
namespace {

// Brand tiers and colour tiers run from 1 to this number. It is also what Roll falls back on when
// no such tier could be drawn.
constexpr int numBrandTiers = 4;
// The rules are the values 0, 1 and 2 that GetChosenTier takes as its first argument.
constexpr int numTierRules = 3;

// --- Reading

// Goes to the second cell of the next line.
void NextLine(CSVReaderStreamingAssets& table) {
    // A label has a fixed number of lines, so a table that stops earlier is an error and not a
    // shorter label.
    if (!table.ReadNextLine()) throw Engine::FormatError("The table ends within a label");
    table.MoveCurrentPostIndex(1);
}

// Names up to the first empty cell, and below each its chance.
template <class T>
Chances<T> ReadChances(CSVReaderStreamingAssets& table, std::optional<T> (*parse)(std::string_view)) {
    // The names stand in one line and their percentages in the next, so the values are collected
    // with 0 first and filled in the same order afterwards. Tires and Wheels above 70 and 30
    // become (Tires, 70) and (Wheels, 30). The cursor must stand on the first name, and ends
    // behind the last percentage.
    Chances<T> chances;
    for (std::string name; !table.EndOfRow() && !(name = table.GetNextString()).empty();) {
        const std::optional<T> value = parse(name);
        if (!value) throw Engine::FormatError("There is no \"" + name + '"');
        if (std::ranges::find(chances, *value, &std::pair<T, int>::first) != chances.end())
            throw Engine::FormatError('"' + name + "\" is there twice");
        chances.emplace_back(*value, 0);
    }
    NextLine(table);
    for (auto& [value, percent] : chances) percent = table.GetNextPercentageInt(0);
    return chances;
}

// The chances of `count` values from `first` on, below a line of headings.
Chances<int> ReadChances(CSVReaderStreamingAssets& table, int first, int count) {
    // The first step reaches the headings, which are skipped unread, and the second the
    // percentages. The values come from the position alone: with first 0 and count 3 the cells
    // belong to 0, 1 and 2.
    NextLine(table);
    NextLine(table);
    Chances<int> chances;
    for (int value = first; value < first + count; ++value)
        chances.emplace_back(value, table.GetNextPercentageInt(0));
    return chances;
}

// --- Drawing

float ExperienceTarget() {
    const int level = UserDataManager::Get<PlayerProgression>().data.level;
    return static_cast<float>(PlayerProgression::GetExperienceTargetForLevel(level));
}

// Draws a value by its percentage. Draw::Weighted hands back a null pointer when it draws nothing,
// and then the caller's fallback is used, so Roll has a value to go on with in either case.
template <class T>
T Pick(const Chances<T>& chances, T otherwise) {
    const auto* drawn = Draw::Weighted(chances, &std::pair<T, int>::second);
    return drawn ? drawn->first : otherwise;
}

// The percentages are for the rules, not for tiers: first a rule is drawn, then GetChosenTier
// applies it to the bag's tier. Without a drawn rule it is the last one, 2, a random tier.
int PickTier(const Chances<int>& tierPercentages, int tier) {
    return GetChosenTier(Pick(tierPercentages, numTierRules - 1), 1, BikePart::maxTier, tier);
}

// Adds one of the items, under its id in lower case. An empty list is only logged and leaves the
// reward as it was, so the rest of the bag is still given out.
template <class T>
void AddOneOf(const std::vector<const T*>& items, Reward& reward, const std::string& what) {
    if (items.empty())
        Engine::Log::Error("A gear bag gives no " + what + ", as there is none");
    else
        reward.AddItem(StringExt::ToLower(RandomExt::Element(items)->id), 1);
}

// Both ends of the tier range count. Roll passes the same tier twice to get exactly that one,
// while the listing asks for everything from 1 up.
auto PartsOf(BikePartType type, BikePartRarity rarity, int minTier, int maxTier) {
    return BikePartManager::allParts().Where([=](const BikePart& part) {
        return part.type == type && part.rarity == rarity && part.tier >= minTier && part.tier <= maxTier;
    });
}

auto DecalsOf(BikePartType type) {
    return BikePartManager::allPartDecals().Where(
        [=](const BikePartDecal& decal) { return decal.type == type; });
}

// For the listing, which has a row for each brand tier and does not tell part tiers apart.
auto DecalsOf(BikePartType type, int brandTier) {
    return BikePartManager::allPartDecals().Where(
        [=](const BikePartDecal& decal) { return decal.type == type && decal.brandTier == brandTier; });
}

// For Roll: brandTier is the tier of the brand, and tier that of the bike part which the decal is
// for.
auto DecalsOf(BikePartType type, int brandTier, int tier) {
    return BikePartManager::allPartDecals().Where([=](const BikePartDecal& decal) {
        return decal.type == type && decal.brandTier == brandTier && decal.tier == tier;
    });
}

auto ColorsOf(int tier) {
    return ItemColorManager::allColors().Where([=](const ItemColor& color) { return color.tier == tier; });
}

// --- Listing and checking

template <class T>
int Sum(const Chances<T>& chances) {
    int sum = 0;
    for (const auto& [value, percent] : chances) sum += percent;
    return sum;
}

// Multiplies up to three percentages into a fraction of 1; those left out count as 100 and change
// nothing. 40, 50 and 25 give 0.4 * 0.5 * 0.25 = 0.05. Dividing by 100.0 keeps the whole
// calculation in floating point.
double Share(int a, int b = 100, int c = 100) {
    return a / 100.0 * b / 100.0 * c / 100.0;
}

// Without items the row keeps its title and chance and has an empty reward as its example, so the
// listed chances stay complete.
template <class T>
GenericItem Example(const std::vector<const T*>& items, std::string title, double chance) {
    Reward example;
    if (!items.empty()) example.AddItem(StringExt::ToLower(RandomExt::Element(items)->id), 1);
    return {example, {std::move(title), chance}};
}

}  // namespace

int GetChosenTier(int typeOfTier, int minTier, int maxTier, int currentTier) {
    // Right for the rules 0 and 1 as it stands: a bag of tier 3 gives 3 or 4. Any other rule
    // replaces it with a random tier below.
    int tier = currentTier + typeOfTier;
    if (typeOfTier != 0 && typeOfTier != 1)
        tier = Engine::Application::Current().random.Int(1, currentTier + 1);
    // Keeps rule 1 within the tiers there are: a bag that has the highest tier already gives that
    // tier again.
    return std::clamp(tier, minTier, maxTier);
}

// --- Experience

int LootboxExperienceLabel::minXp() const {
    // The cast cuts off the fraction: a factor of 0.25 and a target of 250 make 62, not 63. The
    // result grows with the player's level, so it is worked out at each call and not kept.
    return static_cast<int>(minFactor * ExperienceTarget());
}

int LootboxExperienceLabel::maxXp() const {
    return static_cast<int>(maxFactor * ExperienceTarget());
}

void LootboxExperienceLabel::Read(CSVReaderStreamingAssets& table) {
    // The cells hold multiples such as 0.5x, so the x and spaces around the number go before it is
    // converted. The lower factor comes first.
    for (float* factor : {&minFactor, &maxFactor})
        *factor = StringExt::ToFloat(StringExt::Trim(table.GetNextString(), " x"));
}

std::string LootboxExperienceLabel::ErrorCheck() const {
    return "";
}

void LootboxExperienceLabel::Roll(int /*tier*/, Reward& reward) const {
    // Adds to the experience that is already in the reward, so what other labels gave is kept. The
    // bag's tier plays no part, only the player's level.
    reward.xp += Engine::Application::Current().random.Int(minXp(), maxXp());
}

std::vector<GenericItem> LootboxExperienceLabel::GetGenericItemsAndDropChances(int /*tier*/) const {
    // One row is enough, as there is nothing to choose between: the example shows the lower end,
    // and the title names both.
    return {{Reward(0, 0, minXp()),
             {Text("Bags/Experience", {{"MIN", std::to_string(minXp())}, {"MAX", std::to_string(maxXp())}}),
              Share(labelDropChance)}}};
}

// --- Bike parts

void LootboxBikePartLabel::Read(CSVReaderStreamingAssets& table) {
    // Six lines: part types and their chances, rarities and their chances, headings, and the
    // chances of the tier rules. Only the rarities need a NextLine here, because the reading of
    // numbered values steps over its headings by itself.
    bikePartToPercentage = ReadChances(table, BikePart::GetTypeFromString);
    NextLine(table);
    rarityToPercentage = ReadChances(table, BikePart::GetRarityFromString);
    tierPercentages = ReadChances(table, 0, numTierRules);
}

std::string LootboxBikePartLabel::ErrorCheck() const {
    const int types = Sum(bikePartToPercentage), rarities = Sum(rarityToPercentage),
              tiers = Sum(tierPercentages);
    // One wrong sum is enough for a message, which then shows all three.
    if (types == 100 && rarities == 100 && tiers == 100) return "";
    return Format("LootboxBikePartLabel : bikePart:{0}%, rarity:{1}%, tier:{2}%", types, rarities, tiers);
}

void LootboxBikePartLabel::Roll(int tier, Reward& reward) const {
    const BikePartType type = Pick(bikePartToPercentage, BikePartType::HandleBar);
    const BikePartRarity rarity = Pick(rarityToPercentage, BikePartRarity::Common);
    const int partTier = PickTier(tierPercentages, tier);
    // Type, rarity and tier are drawn independently, so they can meet in a combination that the
    // tables have no part for.
    auto parts = PartsOf(type, rarity, partTier, partTier);
    if (parts.empty()) {
        Engine::Log::Error(Format(
            "BikePartLabel cannot find a bikePart with these parameters: tier:{0}, type:{1}, rarity:{2}",
            partTier, NameOf(type), NameOf(rarity)));
        // The first part of the table stands in, whatever its type, rarity and tier. Only when
        // there are no parts at all does AddOneOf find the list empty.
        if (!BikePartManager::allParts().empty()) parts = {&BikePartManager::allParts()[0]};
    }
    AddOneOf(parts, reward, "bike part");
}

std::vector<GenericItem> LootboxBikePartLabel::GetGenericItemsAndDropChances(int tier) const {
    // Rule 1 can reach one tier above the bag, so examples come from all tiers up to there. The
    // tier rules do not enter the chance, which is that of type and rarity over all tiers
    // together.
    const int topTier = std::min(tier + 1, BikePart::maxTier);
    std::vector<GenericItem> items;
    for (const auto& [type, typePercent] : bikePartToPercentage)
        for (const auto& [rarity, rarityPercent] : rarityToPercentage)
            if (const double chance = Share(labelDropChance, typePercent, rarityPercent); chance > 0)
                items.push_back(Example(PartsOf(type, rarity, 1, topTier),
                                        Text("Bags/Part", {{"TIER", std::to_string(topTier)},
                                                           {"RARITY", Text("Bags/" + NameOf(rarity))},
                                                           {"PART", Text("Bags/" + NameOf(type))}}),
                                        chance));
    return items;
}

// --- Rider gear

void LootboxRiderGearLabel::Read(CSVReaderStreamingAssets& table) {
    // Four lines: gear types, their chances, headings, and the chances of brand tiers 1 to 4.
    riderTypeToPercentage = ReadChances(table, RiderGearManager::GetTypeFromString);
    brandTierPercentages = ReadChances(table, 1, numBrandTiers);
}

std::string LootboxRiderGearLabel::ErrorCheck() const {
    const int brandTiers = Sum(brandTierPercentages), types = Sum(riderTypeToPercentage);
    // Brand tiers are checked first, so a wrong sum of the types is reported only once these add
    // up to 100.
    if (brandTiers != 100) return Format("LootboxRiderGearLabel: brandTierPercentage {0}", brandTiers);
    return types == 100 ? "" : Format("LootboxRiderGearLabel: riderTypePercentage {0}", types);
}

void LootboxRiderGearLabel::Roll(int /*tier*/, Reward& reward) const {
    const RiderGearType type = Pick(riderTypeToPercentage, RiderGearType::Helmet);
    const int brandTier = Pick(brandTierPercentages, numBrandTiers);
    // Pieces that belong to a set are left out of the draw.
    const auto gear = RiderGearManager::allRiderGearDecals().Where([=](const RiderGearDecal& decal) {
        return decal.type == type && decal.brandTier == brandTier && !decal.isPartOfSet;
    });
    AddOneOf(gear, reward, NameOf(type) + " of brand tier " + std::to_string(brandTier));
}

std::vector<GenericItem> LootboxRiderGearLabel::GetGenericItemsAndDropChances(int /*tier*/) const {
    std::vector<GenericItem> items;
    // A row stands for a gear type with all its brand tiers, so only the label's and the type's
    // percentages make up its chance.
    for (const auto& [type, percent] : riderTypeToPercentage) {
        const auto gear = RiderGearManager::allRiderGearDecals().Where(
            [type = type](const RiderGearDecal& decal) { return decal.type == type; });
        items.push_back(Example(gear, Text("Bags/" + NameOf(type)), Share(labelDropChance, percent)));
    }
    return items;
}

// --- Decals for bike parts

void LootboxBikeDecalLabel::Read(CSVReaderStreamingAssets& table) {
    bikePartToPercentage = ReadChances(table, BikePart::GetTypeFromString);
    brandTierPercentages = ReadChances(table, 1, numBrandTiers);
    tierPercentages = ReadChances(table, 0, numTierRules);
}

std::string LootboxBikeDecalLabel::ErrorCheck() const {
    // Roll looks for decals of one part tier, while those of tires and wheels fit every tier and
    // have WheelsAndTiresDecalsLabel. Naming them here is reported even at 0 percent, before any
    // sum is looked at.
    for (const auto& [type, percent] : bikePartToPercentage)
        if (type == BikePartType::Tires || type == BikePartType::Wheels)
            return "LootboxBikeDecalLabel: Contains Tires or wheels.";
    const int types = Sum(bikePartToPercentage), brandTiers = Sum(brandTierPercentages),
              tiers = Sum(tierPercentages);
    if (types == 100 && brandTiers == 100 && tiers == 100) return "";
    return Format("LootboxBikeDecalLabel: tier:{0}, brandTierPercentage {1}, bikePartPercentage:{2}", tiers,
                  brandTiers, types);
}

void LootboxBikeDecalLabel::Roll(int tier, Reward& reward) const {
    const BikePartType type = Pick(bikePartToPercentage, BikePartType::HandleBar);
    const int brandTier = Pick(brandTierPercentages, numBrandTiers);
    const int partTier = PickTier(tierPercentages, tier);
    auto decals = DecalsOf(type, brandTier, partTier);
    if (decals.empty()) {
        // When the drawn brand tier has no decal, the others are tried in random order; type and
        // part tier stay as drawn. After a 3 these are 1, 2 and 4. The list must match
        // numBrandTiers.
        std::vector<int> others{1, 2, 3, 4};
        std::erase(others, brandTier);
        ListExt::Randomize(others);
        // The test inside the loop keeps the first match: once decals is filled, the remaining
        // brand tiers are passed over.
        for (const int other : others)
            if (decals.empty()) decals = DecalsOf(type, other, partTier);
    }
    if (decals.empty()) Engine::Log::Error("Decal extended search failed!");
    AddOneOf(decals, reward, "decal for " + NameOf(type) + " of tier " + std::to_string(partTier));
}

std::vector<GenericItem> LootboxBikeDecalLabel::GetGenericItemsAndDropChances(int /*tier*/) const {
    std::vector<GenericItem> items;
    // One row for each pair of part type and brand tier, and the tier in the title is that of the
    // brand. Pairs with a chance of 0 are listed too.
    for (const auto& [type, typePercent] : bikePartToPercentage)
        for (const auto& [brandTier, tierPercent] : brandTierPercentages)
            items.push_back(Example(DecalsOf(type, brandTier),
                                    Text("Bags/DecalOfTier", {{"TIER", std::to_string(brandTier)},
                                                              {"PART", Text("Bags/" + NameOf(type))}}),
                                    Share(labelDropChance, typePercent, tierPercent)));
    return items;
}

// --- Colours

void LootboxColorLabel::Read(CSVReaderStreamingAssets& table) {
    // The headings stand in the label's own line, so a single step leads to the percentages,
    // unlike in ReadChances. The values are appended, so Read must run only once for a label.
    NextLine(table);
    for (int tier = 1; tier <= numBrandTiers; ++tier)
        colorTierPercentages.emplace_back(tier, table.GetNextPercentageInt(0));
}

std::string LootboxColorLabel::ErrorCheck() const {
    const int sum = Sum(colorTierPercentages);
    return sum == 100 ? "" : Format("LootboxColorLabel: brandTierPercentage {0}", sum);
}

void LootboxColorLabel::Roll(int /*tier*/, Reward& reward) const {
    const int colorTier = Pick(colorTierPercentages, numBrandTiers);
    AddOneOf(ColorsOf(colorTier), reward, "colour of tier " + std::to_string(colorTier));
}

std::vector<GenericItem> LootboxColorLabel::GetGenericItemsAndDropChances(int /*tier*/) const {
    std::vector<GenericItem> items;
    for (const auto& [tier, percent] : colorTierPercentages)
        items.push_back(Example(ColorsOf(tier), Text("Bags/Color", {{"TIER", std::to_string(tier)}}),
                                Share(labelDropChance, percent)));
    return items;
}

// --- Decals for tires and wheels

void WheelsAndTiresDecalsLabel::Read(CSVReaderStreamingAssets& table) {
    bikePartToPercentage = ReadChances(table, BikePart::GetTypeFromString);
}

std::string WheelsAndTiresDecalsLabel::ErrorCheck() const {
    const int sum = Sum(bikePartToPercentage);
    return sum == 100 ? "" : Format("WheelsAndTiresDecalsLabel: Percentage : {0}", sum);
}

void WheelsAndTiresDecalsLabel::Roll(int /*tier*/, Reward& reward) const {
    // HandleBar is neither of the two expected types, so a draw without a result shows up in the
    // log through the test below.
    const BikePartType type = Pick(bikePartToPercentage, BikePartType::HandleBar);
    if (type != BikePartType::Tires && type != BikePartType::Wheels)
        Engine::Log::Error("WheelsAndTiresDecalsLabel - is not a decal of type Tires nor wheels");
    // Needs no tier, as these decals fit all of them. Another type has only been logged by now,
    // and a decal of it is still given.
    AddOneOf(DecalsOf(type), reward, "decal for " + NameOf(type));
}

std::vector<GenericItem> WheelsAndTiresDecalsLabel::GetGenericItemsAndDropChances(int /*tier*/) const {
    std::vector<GenericItem> items;
    for (const auto& [type, percent] : bikePartToPercentage)
        items.push_back(Example(DecalsOf(type), Text("Bags/Decal", {{"PART", Text("Bags/" + NameOf(type))}}),
                                Share(labelDropChance, percent)));
    return items;
}

}  // namespace CSVLootboxReader
