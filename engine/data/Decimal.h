#pragma once

#include <compare>
#include <concepts>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

/// An exact decimal number for money and table cells, with 28 significant digits. It remembers how many
/// decimals it was written with: 1.50 stays 1.50, though it equals 1.5.
class Decimal {
public:
    Decimal() = default;
    template <std::integral Integer>
    Decimal(Integer value) : coefficient(value) {}

    /// "-12.50", with a point in every culture.
    std::string ToText() const;
    /// Digits that are too many are rounded, halves to the even neighbour. None for what is no number, or too
    /// large.
    static std::optional<Decimal> Parse(std::string_view text);

    friend std::weak_ordering operator<=>(const Decimal& a, const Decimal& b);
    friend bool operator==(const Decimal& a, const Decimal& b) { return (a <=> b) == 0; }

private:
    Decimal(__int128 coefficient, int decimals) : coefficient(coefficient), decimals(decimals) {}

    __int128 coefficient = 0;  ///< the number without its point: 150 for 1.50
    int decimals = 0;          ///< digits behind the point, 0 to 28
};

}  // namespace Engine
