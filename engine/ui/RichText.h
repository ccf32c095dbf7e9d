#pragma once

#include "engine/math/Colour.h"
#include "engine/ui/Font.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// A text with tags, taken apart:
///
///     <color=#F4B957>  </color>       also #RGB, #RRGGBBAA, red, green, blue, yellow, white, black, orange
///     <size=30>  </size>              also 85% of the text's own size, and +18 and -16;
///                                     never below 18, which is the least that can be read
///     <b>  </b>                       labels' heavy letters
///     <i>  </i>                       the big, leaning ones
///     <sprite name=xp>                a picture from textures/Icons, as high as the text
///     <br>                            a new line
///
/// A tag that is never closed holds up to the end; what is none of these stays as it is.
struct RichText {
    /// Characters that look alike.
    struct Run {
        size_t end;  ///< behind its last character; it begins where the one before ends
        TextStyle style;
        float size;
        std::optional<Colour> colour;      ///< another one than the text's own
        std::shared_ptr<Texture> picture;  ///< in the place of the run's only character
        bool isTinted;                     ///< the picture is white and takes the colour of the text
    };

    std::u32string characters;
    std::vector<Run> runs;  ///< there is always one

    /// Reads UTF-8. When it is not rich, every character stands for itself.
    void Read(std::string_view text, bool isRich, TextStyle style, float size);

    /// A player's name, or any other text from outside, as a part of a rich text: it is shown as it is.
    static std::string Literal(std::string_view text);
};

}  // namespace Engine
