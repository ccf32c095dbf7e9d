#include "engine/data/Decimal.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>

#include <boost/multiprecision/cpp_int.hpp>

namespace Engine {
namespace {

// Holds every product and quotient until it is rounded.
using Wide = boost::multiprecision::int512_t;

constexpr int maxDigits = 28;

Wide PowerOfTen(int exponent) {
    return pow(Wide(10), static_cast<unsigned>(exponent));
}

// Halves go to the even neighbour. The divisor must be positive.
Wide DivideRounded(const Wide& value, const Wide& divisor) {
    Wide quotient = value / divisor;
    const Wide twiceRest = abs(value % divisor) * 2;
    if (twiceRest > divisor || (twiceRest == divisor && quotient % 2 != 0)) quotient += value < 0 ? -1 : 1;
    return quotient;
}

}  // namespace

// Rounds away all digits that are too many in one go.
template <class Number>
Decimal Decimal::Narrow(const Number& value, int decimals) {
    int surplus = std::max(0, decimals - maxDigits);
    Wide rounded = DivideRounded(value, PowerOfTen(surplus));
    while (abs(rounded) >= PowerOfTen(maxDigits)) rounded = DivideRounded(value, PowerOfTen(++surplus));
    if (surplus > decimals) throw std::overflow_error("The number is too large for a decimal");
    return {static_cast<__int128>(rounded), decimals - surplus};
}

Decimal Decimal::WithoutTrailingZeros() const {
    Decimal result = *this;
    for (; result.decimals > 0 && result.coefficient % 10 == 0; --result.decimals) result.coefficient /= 10;
    return result;
}

Decimal Decimal::FromDouble(double value) {
    if (!(std::abs(value) < 1e28)) throw std::overflow_error("The number is too large for a decimal");
    char text[32];  // such as "-1.50000000000000e+02"
    char* const end = std::to_chars(text, text + sizeof text, value, std::chars_format::scientific, 14).ptr;
    char* const mark = std::find(text, end, 'e');
    int exponent = 0;
    std::from_chars(mark + (mark[1] == '+' ? 2 : 1), end, exponent);
    if (exponent < -maxDigits) return {};
    const Decimal digits = Parse({text, mark}).value();
    const Wide scaled = Wide(digits.coefficient) * PowerOfTen(maxDigits + exponent);
    return Narrow(scaled, digits.decimals + maxDigits).WithoutTrailingZeros();
}

double Decimal::ToDouble() const {
    return std::stod(ToText());
}

std::string Decimal::ToText() const {
    std::string text = Wide(coefficient < 0 ? -coefficient : coefficient).str();
    const auto places = static_cast<size_t>(decimals);
    if (text.size() <= places) text.insert(0, places + 1 - text.size(), '0');
    if (places > 0) text.insert(text.size() - places, ".");
    return coefficient < 0 ? '-' + text : text;
}

std::optional<Decimal> Decimal::Parse(std::string_view text) {
    const bool isNegative = text.starts_with('-');
    if (isNegative || text.starts_with('+')) text.remove_prefix(1);
    const size_t point = std::min(text.find('.'), text.size());
    std::string digits(text.substr(0, point));
    if (point < text.size()) digits += text.substr(point + 1);
    const bool isNumber =
        !digits.empty() && digits.size() <= 100 &&
        std::all_of(digits.begin(), digits.end(), [](char c) { return c >= '0' && c <= '9'; });
    if (!isNumber) return {};
    Wide value = 0;
    for (const char digit : digits) value = value * 10 + (digit - '0');
    try {
        return Narrow(isNegative ? Wide(-value) : value, static_cast<int>(digits.size() - point));
    } catch (const std::overflow_error&) {
        return {};
    }
}

Decimal Decimal::Round(int places) const {
    if (places >= decimals) return *this;
    return {static_cast<__int128>(DivideRounded(coefficient, PowerOfTen(decimals - places))), places};
}

Decimal operator+(const Decimal& a, const Decimal& b) {
    const int decimals = std::max(a.decimals, b.decimals);
    return Decimal::Narrow(Wide(a.coefficient) * PowerOfTen(decimals - a.decimals) +
                               Wide(b.coefficient) * PowerOfTen(decimals - b.decimals),
                           decimals);
}

Decimal operator*(const Decimal& a, const Decimal& b) {
    return Decimal::Narrow(Wide(a.coefficient) * b.coefficient, a.decimals + b.decimals);
}

Decimal operator/(const Decimal& a, const Decimal& b) {
    if (b.coefficient == 0) throw std::domain_error("Division by zero");
    constexpr int extraDigits = 3 * maxDigits;
    const Wide quotient = Wide(a.coefficient) * PowerOfTen(extraDigits) / b.coefficient;
    return Decimal::Narrow(quotient, a.decimals - b.decimals + extraDigits).WithoutTrailingZeros();
}

std::weak_ordering operator<=>(const Decimal& a, const Decimal& b) {
    const Wide left = Wide(a.coefficient) * PowerOfTen(b.decimals);
    const Wide right = Wide(b.coefficient) * PowerOfTen(a.decimals);
    return left.compare(right) <=> 0;
}

}  // namespace Engine
