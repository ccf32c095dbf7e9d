#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

struct BikePart;
struct BikePartDecal;
struct ItemColor;
struct RiderGearDecal;

/// Something that players buy, win and wear, whichever table it stands in.
struct Item {
    enum class Type : int32_t { Unknown, BikePart, BikeDecal, Color, RiderGear };

    std::string id;
    Type type = Type::Unknown;
    std::string picture;  ///< a texture
    int tier = 0;         ///< of the bikes that it is made for; 0 for all
    int worth = 0;        ///< what a player gets instead who has it already, in soft currency

    // What it is: one of these, or none for what stands in no table.
    const BikePart* part = nullptr;
    const BikePartDecal* decal = nullptr;
    const ItemColor* color = nullptr;
    const RiderGearDecal* garment = nullptr;

    // Texts for screens.
    /// What stands above its name, such as "Rare tier 2"; empty for what stands in no table.
    std::string kind() const;
    /// Empty for what has no text.
    std::string name() const;

    /// What stands in no table is of type Unknown.
    static Item Find(std::string_view id);
    /// All that have this id: more than one only when the tables are wrong.
    static std::vector<Item> FindAll(std::string_view id);

    /// The texture with a brand's sign.
    static std::string SignOf(std::string_view brand);
};
