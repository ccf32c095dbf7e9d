#pragma once

#include <compare>
#include <concepts>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

/// An exact decimal number for money and table cells, with 28 significant digits. It remembers how many
/// decimals it was written with: 1.50 stays 1.50, though it equals 1.5. A result too large for it raises
/// std::overflow_error, a division by zero std::domain_error.
class Decimal {
public:
    Decimal() = default;
    template <std::integral Integer>
    Decimal(Integer value) : coefficient(value) {}

    /// The number that a double stands for to a human eye: 15 significant digits of it.
    static Decimal FromDouble(double value);
    double ToDouble() const;

    /// "-12.50", with a point in every culture.
    std::string ToText() const;
    static std::optional<Decimal> Parse(std::string_view text);

    /// Rounds to a number of decimals, halves to the even neighbour.
    Decimal Round(int decimals) const;

    Decimal operator-() const { return Decimal(-coefficient, decimals); }
    friend Decimal operator+(const Decimal& a, const Decimal& b);
    friend Decimal operator-(const Decimal& a, const Decimal& b) { return a + -b; }
    friend Decimal operator*(const Decimal& a, const Decimal& b);
    friend Decimal operator/(const Decimal& a, const Decimal& b);
    friend std::weak_ordering operator<=>(const Decimal& a, const Decimal& b);
    friend bool operator==(const Decimal& a, const Decimal& b) { return (a <=> b) == 0; }

private:
    Decimal(__int128 coefficient, int decimals) : coefficient(coefficient), decimals(decimals) {}
    Decimal WithoutTrailingZeros() const;
    template <class Wide>
    static Decimal Narrow(const Wide& coefficient, int decimals);

    __int128 coefficient = 0;  ///< the number without its point: 150 for 1.50
    int decimals = 0;          ///< digits behind the point, 0 to 28
};

}  // namespace Engine
