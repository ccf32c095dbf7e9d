#pragma once

#include <string>
#include <string_view>

namespace Engine {

/// How people of a language write numbers and dates and put words in order. Only texts that players see use
/// the current culture; data that programs read uses the invariant one.
struct Culture {
    std::string_view language;  ///< "en", "sv"; empty for the invariant culture
    std::string_view decimalSeparator;
    std::string_view groupSeparator;  ///< between groups of three digits
    std::string_view percentSign;     ///< with the space before it, if any
    std::string_view shortDate;       ///< pattern for DateTime::ToText
    std::string_view dateAndTime;     ///< pattern for DateTime::ToText

    static const Culture invariant;
    static const Culture english;
    static const Culture swedish;

    /// A text in small letters.
    std::string ToLower(std::string_view text) const;
    /// Negative when the first text stands before the second in a list, 0 when they are the same. When it
    /// ignores case, "a" and "A" are the same.
    int Compare(std::string_view first, std::string_view second, bool ignoresCase = false) const;

    /// That of the language which the player reads: Localisation::SetLanguage sets it.
    static const Culture& Current();
    static void SetCurrent(const Culture& culture);
    /// The culture of a language by its code ("sv"); English when it is none of ours.
    static const Culture& Of(std::string_view language);
};

inline constexpr Culture Culture::invariant{"", ".", ",", "%", "MM/dd/yyyy", "MM/dd/yyyy HH:mm:ss"};
inline constexpr Culture Culture::english{"en", ".", ",", "%", "M/d/yyyy", "M/d/yyyy h:mm:ss tt"};
inline constexpr Culture Culture::swedish{"sv",      ",",          "\u00A0",
                                          "\u00A0%", "yyyy-MM-dd", "yyyy-MM-dd HH:mm:ss"};

}  // namespace Engine
