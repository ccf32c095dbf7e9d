#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// What the store knows of the things that it sells.
namespace StoreManager {

enum class ItemType : int32_t { Unknown, BikePart, BikeDecal, Color, RiderGear };

/// What an id stands for, whatever its case and the blanks around it.
ItemType GetItemType(std::string_view itemKey);
std::string GetItemNameLocalized(std::string_view itemKey);
/// The same below a line that says what it is.
std::string GetItemNameAndPrefixLocalized(std::string_view itemKey);

}  // namespace StoreManager
