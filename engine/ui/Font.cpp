/*
 * Turns text into placed glyphs, and draws each glyph once, as a field of distances, on one
 * texture that every typeface shares. Shape cuts a text into runs that one typeface can show, has
 * HarfBuzz arrange each run, and fetches the glyphs through GlyphOf, which draws those it has not
 * met before. FontFor chooses the typeface and falls back on the fonts of the system. The
 * typefaces, the texture and the pen that fills it live in the Collection service, so a glyph
 * drawn for one text can move all of them on to a larger texture.
 */
#include "engine/ui/Font.h"

#include "engine/data/PerEnumerator.h"
#include "engine/data/Service.h"
#include "engine/draw/Texture.h"
#include "engine/ui/GlyphOutline.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include <hb-ft.h>
#include <hb.h>
#include FT_FREETYPE_H

namespace Engine {
namespace {

constexpr int largePixels = 96;  // titles fill a large screen
constexpr int smallPixels = 56;
constexpr int textureWidth = 2048;
constexpr int firstTextureHeight = 512;

// FreeType starts with the first call. When that fails the exception leaves the static unset, so
// the next call tries again.
FT_Library Library() {
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made) != 0) throw std::runtime_error("Texts cannot be drawn");
        return made;
    }();
    return library;
}

// FreeType counts in 64ths of a pixel: 1312 is 20.5 pixels.
float FromFixed(FT_Pos value) {
    return static_cast<float>(value) / 64.f;
}

// Finds a font of the system that has a character. Emoji come as pictures, which outlines cannot show.
std::pair<std::string, int> FindFileWith(char32_t character) {
    FcCharSet* characters = FcCharSetCreate();
    FcCharSetAddChar(characters, character);
    FcPattern* wanted = FcPatternCreate();
    FcPatternAddCharSet(wanted, FC_CHARSET, characters);
    FcPatternAddBool(wanted, FC_SCALABLE, FcTrue);
    FcPatternAddBool(wanted, FC_COLOR, FcFalse);
    FcPatternAddInteger(wanted, FC_WEIGHT, FC_WEIGHT_BOLD);
    // Both substitutions have to come before FcFontMatch, which expects a completed pattern.
    FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result;
    FcPattern* match = FcFontMatch(nullptr, wanted, &result);

    std::pair<std::string, int> found;
    FcChar8* file = nullptr;
    FcCharSet* has = nullptr;
    // Fontconfig answers with the nearest font even when that lacks the character, so its own set
    // of characters decides. Otherwise the name stays empty, which tells FontFor that nobody has
    // it.
    if (match && FcPatternGetString(match, FC_FILE, 0, &file) == FcResultMatch &&
        FcPatternGetCharSet(match, FC_CHARSET, 0, &has) == FcResultMatch &&
        FcCharSetHasChar(has, character)) {
        // The name belongs to the match, so it is copied before the match is destroyed.
        found.first = reinterpret_cast<const char*>(file);
        FcPatternGetInteger(match, FC_INDEX, 0, &found.second);
    }
    if (match) FcPatternDestroy(match);
    FcPatternDestroy(wanted);
    FcCharSetDestroy(characters);
    return found;
}

}  // namespace

// A face of FreeType and the HarfBuzz font that measures with it, both at one fixed size in
// pixels.
struct Font::File {
    File(const std::string& name, int index, int pixels) {
        if (FT_New_Face(Library(), name.c_str(), index, &face) != 0)
            throw std::runtime_error("The font " + name + " is missing or broken");
        // This comes before the HarfBuzz font is made, because that takes its scale from the size
        // of the face. A width of 0 means the same as the height.
        FT_Set_Pixel_Sizes(face, 0, static_cast<FT_UInt>(pixels));
        // The font holds a reference of its own to the face, so each of the two is released once
        // in the destructor.
        font = hb_ft_font_create_referenced(face);
        // The same flags as in GlyphOf, so that the widths belong to the outlines that are drawn.
        hb_ft_font_set_load_flags(font, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP);
    }
    ~File() {
        hb_font_destroy(font);
        FT_Done_Face(face);
    }
    File(const File&) = delete;

    FT_Face face = nullptr;
    hb_font_t* font = nullptr;
};

// All fonts of a run and their texture, which is filled row by row.
struct Font::Collection {
    PerEnumerator<TextStyle, std::unique_ptr<Font>> styles;
    std::unordered_map<std::string, std::unique_ptr<Font>> others;  ///< of the system, by file and index
    std::unordered_map<char32_t, const Font*> fontsOfCharacters;    ///< for what the styles lack

    std::shared_ptr<Texture> texture;
    int penX = 0, penY = 0, rowHeight = 0;

    // Finds room for a picture.
    std::pair<int, int> Place(int width, int height) {
        // A row ends where the next picture does not fit: with the pen at 2000, a width of 60
        // would reach 2060 of 2048. The next row starts above the tallest picture of this one.
        if (penX + width > textureWidth) {
            penX = 0;
            penY += rowHeight;
            rowHeight = 0;
        }
        if (!texture || penY + height > texture->image().height()) Grow();
        const std::pair place(penX, penY);
        penX += width;
        rowHeight = std::max(rowHeight, height);
        return place;
    }

    // Doubles the height, from 512 to 1024 and so on, and makes a new Texture. Whoever still holds
    // the former one does not see later glyphs.
    void Grow() {
        const int height = texture ? texture->image().height() * 2 : firstTextureHeight;
        Image larger(textureWidth, height, {0, 0, 0, 255});
        // Only the height changes, so the old pixels keep their places, and with them each
        // Glyph::part stays right. The rest is 0, which means far outside of any glyph.
        if (texture) std::ranges::copy(texture->image().data(), larger.data().begin());
        texture = std::make_shared<Texture>(std::move(larger));
        texture->SetData(true);
        texture->hasMipmaps = false;
    }
};

Font::Font(const std::string& fileName, int index, int pixels)
    : file(std::make_unique<File>(fileName, index, pixels)), pixelsPerSize(pixels) {
    // The height of an H stands for all capitals: 42 pixels at a size of 56 give 0.75. It stays 0
    // when the H cannot be loaded.
    if (FT_Load_Char(file->face, 'H', FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) == 0)
        capital = FromFixed(file->face->glyph->metrics.horiBearingY) / static_cast<float>(pixels);
}

Font::~Font() = default;

const Font& Font::Of(TextStyle style) {
    static constexpr PerEnumerator<TextStyle, std::pair<const char*, int>> files{
        {TextStyle::Big, {QRUX_BIG, largePixels}},
        {TextStyle::Body, {QRUX_BODY, smallPixels}},
        {TextStyle::Strong, {QRUX_STRONG, smallPixels}},
    };
    auto& font = Service<Collection>().styles[style];
    // The constructor is private, so std::make_unique cannot call it. The Font stays at its
    // address from then on, and callers may keep the reference.
    if (!font) font.reset(new Font(files[style].first, 0, files[style].second));
    return *font;
}

const std::shared_ptr<Texture>& Font::texture() {
    return Service<Collection>().texture;
}

// The result holds until the texture grows: a part at 256 of 512 lies at 0.5, and at 0.25 once the
// height is 1024.
Rect Font::ShareOf(const Glyph& glyph) {
    const Image& image = texture()->image();
    const Vector2 whole(image.width(), image.height());
    return {glyph.part.x / whole.x, glyph.part.y / whole.y, glyph.part.width / whole.x,
            glyph.part.height / whole.y};
}

const Font& Font::FontFor(char32_t character) const {
    // ASCII stays with this typeface without a search, even if it lacks the character. Index 0 is
    // FreeType's sign for a missing one.
    if (character < 128 || FT_Get_Char_Index(file->face, character) != 0) return *this;
    auto& fonts = Service<Collection>().fontsOfCharacters;
    const auto known = fonts.find(character);
    // A null that is stored here means that the system was searched in vain, so the slow search is
    // not repeated.
    if (known != fonts.end()) return known->second ? *known->second : *this;
    const auto [fileName, index] = FindFileWith(character);
    const Font* found = nullptr;
    if (!fileName.empty()) {
        // Characters found in the same file share one Font. Shape compares addresses, so they also
        // stay together in one run.
        auto& font = Service<Collection>().others[fileName + ":" + std::to_string(index)];
        if (!font) font.reset(new Font(fileName, index, smallPixels));
        found = font.get();
    }
    fonts.emplace(character, found);
    return found ? *found : *this;
}

void Font::Shape(std::u32string_view text, bool isLeftwards, std::vector<Letter>& letters,
                 bool hasKerning) const {
    static const hb_feature_t noKerning{HB_TAG('k', 'e', 'r', 'n'), 0, HB_FEATURE_GLOBAL_START,
                                        HB_FEATURE_GLOBAL_END};
    // One buffer serves all calls, so two of them must not run at the same time.
    static hb_buffer_t* const buffer = hb_buffer_create();
    for (size_t start = 0, end = 0; start < text.size(); start = end) {
        const Font& font = FontFor(text[start]);
        while (end < text.size() && &FontFor(text[end]) == &font) ++end;
        hb_buffer_clear_contents(buffer);
        // HarfBuzz gets the whole text and the range of the run. So it sees the neighbours beyond
        // the run, which matters for scripts that join their letters, and its clusters count from
        // the start of the text, as Letter::character needs.
        hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(text.data()),
                            static_cast<int>(text.size()), static_cast<unsigned>(start),
                            static_cast<int>(end - start));
        hb_buffer_guess_segment_properties(buffer);
        // This follows the guess and overrides the direction in it; script and language stay
        // guessed.
        hb_buffer_set_direction(buffer, isLeftwards ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
        hb_shape(font.file->font, buffer, &noKerning, hasKerning ? 0 : 1);
        if (isLeftwards) hb_buffer_reverse(buffer);  // the library gives them from left to right
        unsigned count = 0;
        const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
        const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
        // From 64ths of a pixel to shares of the size: at 56 pixels an advance of 1792 becomes
        // 1792 / 3584 = 0.5. So runs of typefaces drawn at different sizes fit together.
        const float scale = 1 / (64.f * static_cast<float>(font.pixelsPerSize));
        for (unsigned i = 0; i < count; ++i)
            letters.push_back({&font.GlyphOf(infos[i].codepoint), infos[i].cluster,
                               Vector2(places[i].x_offset, places[i].y_offset) * scale,
                               static_cast<float>(places[i].x_advance) * scale});
    }
}

// Letters keep pointers to the result. They stay valid because an unordered_map does not move its
// elements when it grows.
const Font::Glyph& Font::GlyphOf(uint32_t id) const {
    const auto [entry, isNew] = glyphs.try_emplace(id);
    Glyph& glyph = entry->second;
    // The entry exists before anything is drawn. A space, or a glyph that fails to load, therefore
    // stays with an empty part and is not tried again.
    if (!isNew) return glyph;
    const float size = static_cast<float>(pixelsPerSize);
    glyph.pixels = size;
    if (FT_Load_Glyph(file->face, id, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return glyph;
    const GlyphOutline outline(file->face->glyph->outline);
    if (outline.isEmpty()) return glyph;

    // The field needs its full reach around the shape, and one pixel more: 10.33 pixels at a size
    // of 56. A lowest point of (3.2, -0.4) then gives the corner (-8, -11), on whole pixels.
    const float room = size * reach + 1;
    const Vector2 corner = glm::floor(outline.lowest() - room);
    const Vector2 extent = glm::ceil(outline.highest() + room) - corner;
    const int width = static_cast<int>(extent.x), height = static_cast<int>(extent.y);
    const std::vector<uint8_t> distances = outline.Distances(corner, width, height, size * reach);
    // Place can put another texture in the place of the present one, so the image is fetched only
    // afterwards.
    const auto [left, bottom] = Service<Collection>().Place(width, height);
    Image& image = Service<Collection>().texture->Edit();
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            image.At(left + x, bottom + y)[0] = distances[static_cast<size_t>(y * width + x)];
    glyph.part = {static_cast<float>(left), static_cast<float>(bottom), extent.x, extent.y};
    glyph.place = {corner.x / size, corner.y / size, extent.x / size, extent.y / size};
    return glyph;
}

}  // namespace Engine
