/*
 * Turns exact decimals into text and back and compares them by value. A number is a whole
 * coefficient with a count of decimals; work that could outgrow 128 bits runs in 512-bit integers,
 * which are narrowed only after rounding.
 */
#include "engine/data/Decimal.h"

#include <algorithm>

#include <boost/multiprecision/cpp_int.hpp>

namespace Engine {
namespace {

// Holds every number until it is rounded.
using Wide = boost::multiprecision::int512_t;

constexpr int maxDigits = 28;

Wide PowerOfTen(int exponent) {
    return pow(Wide(10), static_cast<unsigned>(exponent));
}

// Halves go to the even neighbour. Both numbers must be positive.
Wide DivideRounded(const Wide& value, const Wide& divisor) {
    const Wide quotient = value / divisor, twiceRest = value % divisor * 2;
    const bool isUp = twiceRest > divisor || (twiceRest == divisor && quotient % 2 != 0);
    return isUp ? quotient + 1 : quotient;
}

}  // namespace

std::string Decimal::ToText() const {
    std::string text = Wide(coefficient < 0 ? -coefficient : coefficient).str();
    const auto places = static_cast<size_t>(decimals);
    // Leaves at least one digit before the point: 5 with 2 decimals becomes 005 and then 0.05.
    if (text.size() <= places) text.insert(0, places + 1 - text.size(), '0');
    if (places > 0) text.insert(text.size() - places, ".");
    return coefficient < 0 ? '-' + text : text;
}

std::optional<Decimal> Decimal::Parse(std::string_view text) {
    const bool isNegative = text.starts_with('-');
    if (isNegative || text.starts_with('+')) text.remove_prefix(1);
    const size_t point = std::min(text.find('.'), text.size());
    std::string digits(text.substr(0, point));
    // A second point stays among the digits and fails the check below.
    if (point < text.size()) digits += text.substr(point + 1);
    // A hundred digits need about 333 bits, so the value cannot overflow.
    const bool isNumber =
        !digits.empty() && digits.size() <= 100 &&
        std::all_of(digits.begin(), digits.end(), [](char c) { return c >= '0' && c <= '9'; });
    if (!isNumber) return {};
    Wide value = 0;
    for (const char digit : digits) value = value * 10 + (digit - '0');

    // All digits that are too many are rounded away in one go.
    const int places = static_cast<int>(digits.size() - point);
    int surplus = std::max(0, places - maxDigits);
    // Each round starts again from the full value, since rounding a rounded number could turn just
    // under a half into a half.
    Wide rounded = DivideRounded(value, PowerOfTen(surplus));
    while (rounded >= PowerOfTen(maxDigits)) rounded = DivideRounded(value, PowerOfTen(++surplus));
    // Whole digits cannot be dropped: 29 nines without decimals need a surplus of 1 with 0 places.
    if (surplus > places) return {};
    const auto coefficient = static_cast<__int128>(rounded);
    return Decimal(isNegative ? -coefficient : coefficient, places - surplus);
}

std::weak_ordering operator<=>(const Decimal& a, const Decimal& b) {
    // Each side takes the other's decimals: 1.50 and 1.5 both become 1500.
    const Wide left = Wide(a.coefficient) * PowerOfTen(b.decimals);
    const Wide right = Wide(b.coefficient) * PowerOfTen(a.decimals);
    return left.compare(right) <=> 0;
}

}  // namespace Engine
