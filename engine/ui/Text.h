#pragma once

#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"
#include "engine/ui/RichText.h"

namespace Engine {

/// All that decides where the letters of a text stand, but for the room that it has.
struct TextFormat {
    /// What happens to a text that is too wide, or too high when it wraps.
    enum class Fit {
        Overflow,  ///< it goes on beyond its rectangle
        Ellipsis,  ///< it ends in "..."
        /// Its letters become smaller, down to `leastSize`. A line without tags, such as a name, that is
        /// still too long then ends in "...".
        Shrink
    };
    BOOST_DESCRIBE_NESTED_ENUM(Fit, Overflow, Ellipsis, Shrink)

    std::string text;
    bool isRich = true;  ///< has tags, see RichText
    TextStyle style = TextStyle::Body;
    float size = 22;  ///< of the letters, in canvas units
    float leastSize = 18;
    bool wraps = false;          ///< breaks into lines at the rectangle's width
    float lineDistance = 1.36f;  ///< from line to line, as a share of the size
    Fit fit = Fit::Overflow;
    bool hasEqualDigits = false;  ///< all digits are equally wide, so that running numbers do not jump

    bool operator==(const TextFormat&) const = default;

    ENGINE_DESCRIBE(TextFormat, (), text, isRich, style, size, leastSize, wraps, lineDistance, fit,
                    hasEqualDigits)
};

/// A text on a canvas. Its capitals, not its whole letters, stand in the middle of where they should.
class Text : public Graphic, public LayoutWish, public TextFormat {
public:
    Vector2 alignment{0, 0.5f};  ///< within the rectangle: (0, 0.5) is at the left, half way up
    float outline = 0;           ///< its width in canvas units
    Colour outlineColour = Colour::black;

    /// As wide as it is without wrapping, as high as it is at its present width.
    Vector2 preferredSize() const override;
    /// The size of what is seen: up to the ends of the longest line, from the first line's capitals to the
    /// last line's foot.
    Vector2 renderedSize() const;

    /// Where a character begins, from the left end of the rectangle; behind the last one, where the text
    /// ends. For texts of one line.
    float PlaceOf(size_t character) const;
    /// The character before which a cursor at that place stands.
    size_t CharacterAt(float place) const;

    void Draw(Brush& brush) override;

    ENGINE_DESCRIBE(Text, (Graphic, TextFormat), alignment, outline, outlineColour)

private:
    struct Letter {
        const Font::Glyph* glyph;  ///< none for a picture
        size_t character;
        size_t run;
        Vector2 pen;  ///< from the left end of its line's foot
        float width;
    };
    struct Line {
        size_t end;  ///< behind its last letter
        float width;
        float size;  ///< of its largest letters
    };
    /// The letters in their places. It is made anew when the format or the room changes.
    struct Layout {
        TextFormat format;
        float width = 0, height = 0;  ///< the room for the lines

        RichText rich;
        std::vector<uint8_t> directions;  ///< of the characters, see DirectionsOf
        std::vector<Letter> letters;      ///< in the order of reading until Arrange, then from left to right
        std::vector<Line> lines;
        float scale = 1;     ///< of everything, when the letters had to shrink
        float capitals = 0;  ///< their height, as a share of the size
    };

    /// Lays the text out within a room, if it is not so already.
    void Update(Layout& layout, float width, float height) const;
    void PlaceLetters(Layout& layout) const;
    void AddLetters(Layout& layout, const RichText::Run& run, size_t runIndex, size_t start,
                    size_t end) const;
    static void BreakLines(Layout& layout, float width);
    void Shorten(Layout& layout) const;
    static void Arrange(Layout& layout);
    static Vector2 SizeOf(const Layout& layout);
    void DrawLetters(Brush& brush, const Layout& layout, bool areOutlines) const;
    const Layout& current() const;

    mutable Layout shown;
    mutable Layout unbounded;  ///< for the size that it prefers
    mutable std::vector<Font::Letter> shaped;
};

}  // namespace Engine
