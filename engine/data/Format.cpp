/*
 * Fills the places in a format text with values. FormatValues splits the text and hands each
 * value, with what stands behind the colon, to a Writer that std::visit calls with the value's own
 * type. Finite numbers, except integers in D or x form, pass as plain decimal text through Number,
 * which rounds decimal digits, so all number types round alike. The separators of the culture come
 * in only when Number writes its text.
 */
#include "engine/data/Format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <iterator>

namespace Engine {
namespace {

// The digits of a number and where its point stands among them: 0.05 is "5" with the point at -1. Digits
// beyond either end are zeros.
struct Number {
    bool isNegative = false;
    std::string digits;
    int point = 0;

    explicit Number(std::string_view text) {
        isNegative = text.starts_with('-');
        if (isNegative) text.remove_prefix(1);
        point = static_cast<int>(std::min(text.find('.'), text.size()));
        std::copy_if(text.begin(), text.end(), std::back_inserter(digits), [](char c) { return c != '.'; });
        // For 0.05 the digits are 005 with the point at 1; dropping two zeros leaves 5 and moves
        // the point to -1. Zero keeps no digits at all and so loses its minus sign.
        const size_t zeros = std::min(digits.find_first_not_of('0'), digits.size());
        digits.erase(0, zeros);
        point -= static_cast<int>(zeros);
        isNegative = isNegative && !digits.empty();
    }

    char Digit(int index) const {
        return index >= 0 && index < static_cast<int>(digits.size()) ? digits[static_cast<size_t>(index)]
                                                                     : '0';
    }

    // Keeps the first digits, rounded as people do it: halves away from zero.
    void Round(int count) {
        // The count starts at the first digit that is not zero. It may be negative; then Digit
        // gives 0 and nothing rounds up.
        if (count >= static_cast<int>(digits.size())) return;
        const bool isUp = Digit(count) >= '5';
        digits.resize(static_cast<size_t>(std::max(count, 0)));
        if (isUp) {
            while (digits.ends_with('9')) digits.pop_back();
            // Only nines were kept, or nothing: 9.96 with one decimal goes from 99 to 1 with the
            // point moved from 1 to 2, which reads 10.0.
            if (digits.empty()) {
                digits = "0";
                ++point;
            }
            ++digits.back();
        }
        // -0.4 without decimals is written as 0, not -0.
        if (digits.empty()) isNegative = false;
    }

    std::string ToText(int decimals, const Culture& culture, bool isGrouped = false) const {
        std::string text = isNegative ? "-" : "";
        // Starts at 1 or more so that 0.05 gets its 0 before the point. A separator follows where
        // a multiple of three digits remains: 1234567 gets one after 1 and one after 4.
        for (int left = std::max(point, 1); left > 0; --left) {
            text += Digit(point - left);
            if (isGrouped && left > 1 && left % 3 == 1) text += culture.groupSeparator;
        }
        if (decimals > 0) text += culture.decimalSeparator;
        for (int i = 0; i < decimals; ++i) text += Digit(point + i);
        return text;
    }

    int decimals() const { return std::max(0, static_cast<int>(digits.size()) - point); }
};

// Writes one value as the text behind its colon asks for.
struct Writer {
    const Culture& culture;
    std::string_view specifier;

    std::string operator()(int32_t number) const {
        // Goes through 32 bits so that -1 in hexadecimal has 8 digits, not 16.
        return WriteInteger(number, static_cast<uint32_t>(number));
    }
    std::string operator()(int64_t number) const {
        return WriteInteger(number, static_cast<uint64_t>(number));
    }
    std::string operator()(float number) const { return WriteFloat(number); }
    std::string operator()(double number) const { return WriteFloat(number); }
    std::string operator()(const Decimal& number) const { return WriteNumber(number.ToText()); }
    std::string operator()(bool flag) const { return flag ? "True" : "False"; }
    std::string operator()(std::string_view text) const { return std::string(text); }
    std::string operator()(const DateTime& time) const { return time.ToText(culture.dateAndTime); }
    std::string operator()(TimeSpan span) const { return span.ToText(); }

private:
    [[noreturn]] void Fail() const {
        throw FormatError("Cannot write a number as \"" + std::string(specifier) + '"');
    }

    int Precision(int defaultValue) const {
        int precision = defaultValue;
        const char* const end = specifier.data() + specifier.size();
        if (specifier.size() > 1 && std::from_chars(specifier.data() + 1, end, precision).ptr != end) Fail();
        if (precision < 0 || precision > 99) Fail();
        return precision;
    }

    std::string WriteInteger(int64_t number, uint64_t bits) const {
        const char letter = specifier.empty() ? 'D' : specifier[0];
        if (letter != 'D' && letter != 'x') return WriteNumber(std::to_string(number));
        char digits[24];
        // Negating after the cast also works for the lowest number, whose size does not fit
        // int64_t.
        const uint64_t size = number < 0 ? -static_cast<uint64_t>(number) : static_cast<uint64_t>(number);
        char* const end = letter == 'x' ? std::to_chars(digits, std::end(digits), bits, 16).ptr
                                        : std::to_chars(digits, std::end(digits), size).ptr;
        // The sign does not count as a digit: -42 as D5 is -00042.
        const std::string zeros(static_cast<size_t>(std::max<ptrdiff_t>(0, Precision(1) - (end - digits))),
                                '0');
        return (letter == 'D' && number < 0 ? "-" : "") + zeros + std::string(digits, end);
    }

    template <class Float>
    std::string WriteFloat(Float number) const {
        if (std::isnan(number)) return "NaN";
        if (std::isinf(number)) return number < 0 ? "-Infinity" : "Infinity";
        char text[400];  // the smallest doubles have this many zeros
        // Number cannot read an exponent, so the fixed form is asked for; without a precision it
        // is the shortest that reads back the same.
        return WriteNumber({text, std::to_chars(text, std::end(text), number, std::chars_format::fixed).ptr});
    }

    std::string WriteNumber(std::string_view text) const {
        Number number(text);
        const auto write = [&](int decimals, bool isGrouped = false) {
            // Counts from the first digit: 1234.567 with 2 decimals has its point at 4 and keeps 6
            // digits, 1234.57.
            number.Round(number.point + decimals);
            return number.ToText(decimals, culture, isGrouped);
        };
        if (specifier.empty()) return number.ToText(number.decimals(), culture);
        switch (specifier[0]) {
            case 'F':
                return write(Precision(2));
            case 'N':
            case 'n':
                return write(Precision(2), true);
            case 'G':
                // G3 turns 1234.5 into 123 with the point at 4; the missing digit is written as 0,
                // giving 1230.
                number.Round(Precision(99));
                while (number.digits.ends_with('0')) number.digits.pop_back();
                return number.ToText(number.decimals(), culture);
            case '0': {
                if (specifier == "0") return write(0);
                const std::string_view decimals = specifier.substr(2);
                if (specifier[1] != '.' || decimals.find_first_not_of('0') != std::string_view::npos) Fail();
                return write(static_cast<int>(decimals.size()));
            }
        }
        Fail();
    }
};

}  // namespace

std::string FormatValues(const Culture& culture, std::string_view format,
                         std::initializer_list<FormatValue> values) {
    std::string result;
    for (size_t i = 0; i < format.size(); ++i) {
        const char c = format[i];
        if (c != '{' && c != '}') {
            result += c;
            continue;
        }
        if (i + 1 < format.size() && format[i + 1] == c) {
            result += c;
            ++i;
            continue;
        }
        // For a lone closing brace this finds the brace itself, and the check below refuses it.
        const size_t end = std::min(format.find('}', i), format.size());
        const std::string_view field = format.substr(i + 1, end - i - 1);
        const size_t colon = std::min(field.find(':'), field.size());
        size_t index = 0;
        const auto [rest, error] = std::from_chars(field.data(), field.data() + colon, index);
        // The number must fill everything up to the colon, so {0 } and {} are refused too.
        if (c == '}' || end == format.size() || error != std::errc() || rest != field.data() + colon ||
            index >= values.size())
            throw FormatError("The format text \"" + std::string(format) + "\" does not fit its " +
                              std::to_string(values.size()) + " values");
        // Empty when there is no colon; {0:F2} gives F2.
        const std::string_view specifier = field.substr(std::min(colon + 1, field.size()));
        result += std::visit(Writer{culture, specifier}, values.begin()[index].value);
        i = end;
    }
    return result;
}

}  // namespace Engine
