#pragma once

#include "engine/core/DateTime.h"
#include "engine/data/Culture.h"
#include "engine/data/Decimal.h"
#include "engine/data/FormatError.h"

#include <concepts>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>

namespace Engine {

/// A value that Format can write. It refers to texts, which must outlive it.
struct FormatValue {
    std::variant<int32_t, int64_t, float, double, Decimal, bool, std::string_view, DateTime, TimeSpan> value;

    template <std::integral Integer>
    FormatValue(Integer number) {
        if constexpr (std::same_as<Integer, bool>)
            value = number;
        else if constexpr (sizeof(Integer) < 4 || std::same_as<Integer, int32_t>)
            value = static_cast<int32_t>(number);
        else
            value = static_cast<int64_t>(number);
    }
    template <class Other>
    requires(!std::integral<Other>) FormatValue(const Other& other) : value(other) {}
    FormatValue(const char* text) : value(std::string_view(text)) {}
    FormatValue(const std::string& text) : value(std::string_view(text)) {}
};

/// Fills a format text that may come from outside the program. "{0}" stands for the first value, "{{" and
/// "}}" for braces. Behind a colon may stand, with n as a number:
///   Dn     an integer with at least n digits
///   xn     an integer in hexadecimal with at least n digits
///   Fn     a number with n decimals
///   Nn     the same with separators between groups of digits
///   Gn     a number with at most n significant digits and no zeros at its end
///   0.00   a number with as many decimals
/// Without it, numbers get the shortest text that reads back the same, dates their date and time.
/// Raises FormatError for a text that breaks these rules or asks for a value that is not there.
std::string FormatValues(const Culture& culture, std::string_view format,
                         std::initializer_list<FormatValue> values);

template <class... Values>
std::string Format(const Culture& culture, std::string_view format, const Values&... values) {
    return FormatValues(culture, format, {FormatValue(values)...});
}
/// In the current culture.
template <class... Values>
std::string Format(std::string_view format, const Values&... values) {
    return FormatValues(Culture::Current(), format, {FormatValue(values)...});
}

}  // namespace Engine
