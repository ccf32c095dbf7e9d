#pragma once

#include "engine/math/Rect.h"

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include <boost/describe/enum.hpp>

namespace Engine {

class Texture;

/// The kinds of letters in the game.
enum class TextStyle {
    Big,    ///< titles, names, numbers and buttons: heavy, leaning forward
    Body,   ///< sentences
    Strong  ///< labels and notes
};
BOOST_DESCRIBE_ENUM(TextStyle, Big, Body, Strong)

/// A typeface. Each glyph is drawn once, when it is first needed, as a field of distances for Brush::Glyph:
/// so it is sharp at every size and can have an outline. Characters that the typeface lacks come from any
/// other on the system that has them; what nobody has is a box. Lengths are shares of the letters' size, but
/// for those on the texture.
class Font {
public:
    /// Raises a std::runtime_error when a font file is missing or broken.
    static const Font& Of(TextStyle style);

    /// The texture that holds the glyphs of all typefaces. It can grow with each new glyph, so ask for it
    /// with each drawing.
    static const std::shared_ptr<Texture>& texture();
    /// How far around its edge a glyph's field of distances goes: the width of the widest outline.
    static constexpr float reach = 1 / 6.f;

    struct Glyph {
        Rect place;        ///< from the pen, which stands on the line under the letters
        Rect part;         ///< of the texture, in pixels; empty when there is nothing to see
        float pixels = 1;  ///< the size at which it was drawn on the texture
    };

    /// A glyph's part of the texture, as shares of its width and height.
    static Rect ShareOf(const Glyph& glyph);

    /// A glyph of a text. The pen moves on by `width` behind it.
    struct Letter {
        const Glyph* glyph;
        size_t character;  ///< the first one of the text that it shows
        Vector2 shift;     ///< from the pen
        float width;
    };
    /// Adds the glyphs of a text without line breaks that is read in one direction, in the order of reading.
    /// Without kerning no letter cares which one is beside it.
    void Shape(std::u32string_view text, bool isLeftwards, std::vector<Letter>& letters,
               bool hasKerning = true) const;

    float capitalHeight() const { return capital; }

    ~Font();

private:
    struct File;
    struct Collection;

    Font(const std::string& file, int index, int pixels);

    const Font& FontFor(char32_t character) const;
    const Glyph& GlyphOf(uint32_t id) const;

    std::unique_ptr<File> file;
    int pixelsPerSize;  ///< at which glyphs are drawn on the texture
    float capital = 0;
    mutable std::unordered_map<uint32_t, Glyph> glyphs;
};

}  // namespace Engine
