/*
 * Turns a text into placed letters and draws them. Update makes a layout in a fixed order: read
 * the runs, find the directions, place letters, break lines, shrink or shorten what does not fit,
 * and arrange. Until Arrange runs, letters are in order of reading, which breaking and shortening
 * rely on; after it they stand from left to right within each line. Widths in a layout are
 * unscaled, so whoever compares them with the room applies its scale. Drawing and finding places
 * share the cached layout of current(), so they agree.
 */
#include "engine/ui/Text.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/draw/Texture.h"
#include "engine/ui/Directions.h"
#include "engine/ui/Rectangle.h"

#include <algorithm>
#include <limits>

namespace Engine {

ENGINE_TYPE(Text)

namespace {

constexpr float endless = std::numeric_limits<float>::max();
constexpr float tolerance = 0.1f;  // so that a text fits into a room of just its own size
constexpr std::u32string_view ellipsis = U"\u2026";

// As shares of the size.
constexpr float digitCell = 0.6f, signCell = 0.3f;
constexpr float pictureSize = 1.25f;

// The width of its cell when digits are equally wide; 0 for other characters.
float CellOf(char32_t character) {
    return character >= U'0' && character <= U'9'   ? digitCell
           : character == U'.' || character == U':' ? signCell
                                                    : 0;
}

bool IsLeftwards(uint8_t direction) {
    return direction % 2 == 1;
}

}  // namespace

void Text::Update(Layout& layout, float width, float height) const {
    const TextFormat& format = *this;
    // Empty lines mark a layout that was never made, since BreakLines leaves at least one, even
    // for an empty text.
    if (!layout.lines.empty() && layout.format == format && layout.width == width && layout.height == height)
        return;
    layout.format = format;
    layout.width = width;
    layout.height = height;

    layout.rich.Read(text, isRich, style, size);
    if (!isRich && !wraps) std::ranges::replace(layout.rich.characters, U'\n', U' ');
    // Looked up by the index of a character, so it is made only after the characters are final.
    layout.directions = DirectionsOf(layout.rich.characters);
    layout.capitals = Font::Of(style).capitalHeight();
    layout.scale = 1;
    PlaceLetters(layout);
    // The room is divided by the scale because widths are unscaled: 300 units at a scale of 0.75
    // hold 400.
    const auto breakLines = [&] { BreakLines(layout, wraps ? (width + tolerance) / layout.scale : endless); };
    const auto fits = [&] {
        const Vector2 needed = SizeOf(layout);
        return needed.x <= width + tolerance && needed.y <= height + tolerance;
    };
    // A word rather becomes smaller than that it is broken.
    const auto breaksWord = [&] {
        // A line that ends in anything but a blank or a line break was cut within a word; a cut
        // behind a slash counts too. The last line simply ends, so it is left out.
        return std::any_of(layout.lines.begin(), layout.lines.end() - 1, [&](const Line& line) {
            return layout.rich.characters[layout.letters[line.end - 1].character] > U' ';
        });
    };
    breakLines();
    if (fit == Fit::Shrink) {
        const float least = std::min(leastSize / size, 1.f);
        while ((!fits() || breaksWord()) && layout.scale > least) {
            // With size 40 and leastSize 30, least is 0.75: seven steps lead to about 0.751, and
            // the eighth stops at 0.75. Lines are broken anew each time, since more letters fit
            // into one.
            layout.scale = std::max(layout.scale * 0.96f, least);
            breakLines();
        }
    }
    // What players wrote, which has no tags, can be of any length.
    const bool canBeCut = fit == Fit::Ellipsis || (fit == Fit::Shrink && !isRich && !wraps);
    if (canBeCut && !fits()) Shorten(layout);
    Arrange(layout);
}

// Goes through the runs in order of reading. A picture or a line break becomes one letter without
// a glyph, so that the later steps need no special case; what lies between is shaped in stretches
// of one run and one direction.
void Text::PlaceLetters(Layout& layout) const {
    layout.letters.clear();
    size_t start = 0;
    for (size_t i = 0; i < layout.rich.runs.size(); ++i) {
        const RichText::Run& run = layout.rich.runs[i];
        if (run.picture) {
            layout.letters.push_back({nullptr, start, i, {0, 0}, run.size * pictureSize});
        } else {
            while (start < run.end) {
                if (layout.rich.characters[start] == U'\n') {
                    layout.letters.push_back({nullptr, start++, i, {0, 0}, 0});
                    continue;
                }
                size_t end = start + 1;
                while (end < run.end && layout.rich.characters[end] != U'\n' &&
                       layout.directions[end] == layout.directions[start])
                    ++end;
                AddLetters(layout, run, i, start, end);
                start = end;
            }
        }
        start = run.end;
    }
}

void Text::AddLetters(Layout& layout, const RichText::Run& run, size_t runIndex, size_t start,
                      size_t end) const {
    shaped.clear();
    const std::u32string_view characters = std::u32string_view(layout.rich.characters).substr(0, end);
    Font::Of(run.style).Shape(characters.substr(start), IsLeftwards(layout.directions[start]), shaped,
                              !hasEqualDigits);
    for (const Font::Letter& letter : shaped) {
        const size_t character = start + letter.character;
        const float cell = hasEqualDigits ? CellOf(characters[character]) : 0;
        const float width = cell > 0 ? cell : letter.width;
        // Centres the glyph in its cell: one 0.5 wide in a cell of 0.6 moves by 0.05.
        const Vector2 shift = letter.shift + Vector2((width - letter.width) / 2, 0);
        layout.letters.push_back({letter.glyph, character, runIndex, shift * run.size, width * run.size});
    }
}

// Fills each line as far as it goes. With letters 10 wide and a width of 45, "ab cde" breaks when
// d comes: the first line ends behind the blank with width 20, c moves down, and length goes on
// from 10.
void Text::BreakLines(Layout& layout, float width) {
    layout.lines.clear();
    const auto characterOf = [&](size_t letter) {
        return layout.rich.characters[layout.letters[letter].character];
    };
    // wordStart is the length before the last blank, so the width of a line broken there leaves
    // that blank out.
    float length = 0, wordStart = 0;
    size_t lineStart = 0, lastBlank = 0, lastSlash = 0;
    for (size_t i = 0; i < layout.letters.size(); ++i) {
        const char32_t character = characterOf(i);
        if (character == U'\n') {
            layout.lines.push_back({i + 1, length, 0});
            length = 0;
            lineStart = lastBlank = i + 1;
            continue;
        }
        if (character == U' ') {
            lastBlank = i + 1;
            wordStart = length;
        } else if (length + layout.letters[i].width > width && i > lineStart) {
            // The word that does not fit begins the next line; one that is too long for any is broken, a path
            // between its folders.
            const bool hasBlank = lastBlank > lineStart;
            const size_t end = hasBlank ? lastBlank : lastSlash > lineStart ? lastSlash : i;
            float rest = 0;
            for (size_t j = end; j < i; ++j) rest += layout.letters[j].width;
            layout.lines.push_back({end, hasBlank ? wordStart : length - rest, 0});
            length = rest;
            lineStart = lastBlank = end;
        }
        length += layout.letters[i].width;
        if (character == U'/') lastSlash = i + 1;
    }
    layout.lines.push_back({layout.letters.size(), length, 0});

    // A line is as high as its largest run; one without letters, as after a final line break,
    // takes the size of the format.
    size_t letter = 0;
    for (Line& line : layout.lines) {
        for (; letter < line.end; ++letter)
            line.size = std::max(line.size, layout.rich.runs[layout.letters[letter].run].size);
        if (line.size == 0) line.size = layout.format.size;
    }
}

// Drops lines from the end until the height fits, keeping at least one, then letters of the last
// line until the dots fit. At scale 1, with letters 10 wide, dots of 12 and a room of 90, a line
// of 100 loses three letters and ends at 82.
void Text::Shorten(Layout& layout) const {
    while (layout.lines.size() > 1 && SizeOf(layout).y > layout.height + tolerance) layout.lines.pop_back();
    Line& last = layout.lines.back();
    const size_t lineStart = layout.lines.size() > 1 ? layout.lines[layout.lines.size() - 2].end : 0;
    layout.letters.resize(last.end);

    const size_t run = layout.letters.empty() ? 0 : layout.letters.back().run;
    shaped.clear();
    Font::Of(layout.rich.runs[run].style).Shape(ellipsis, false, shaped);
    const float dots = shaped.front().width * layout.rich.runs[run].size;
    while (layout.letters.size() > lineStart &&
           ((last.width + dots) * layout.scale > layout.width ||
            layout.rich.characters[layout.letters.back().character] <= U' ')) {
        last.width -= layout.letters.back().width;
        layout.letters.pop_back();
    }
    // The dots borrow the character of the last letter kept, so that looking up their direction
    // finds an entry.
    const size_t character = layout.letters.empty() ? 0 : layout.letters.back().character;
    layout.letters.push_back({shaped.front().glyph, character, run, {0, 0}, dots});
    last = {layout.letters.size(), last.width + dots, last.size};
}

// What is read first belongs to the first line, wherever it stands there: so this comes after all lines are
// made.
void Text::Arrange(Layout& layout) {
    const uint8_t deepest = layout.directions.empty() ? 0 : std::ranges::max(layout.directions);
    if (deepest == 0) return;
    auto start = layout.letters.begin();
    for (const Line& line : layout.lines) {
        const auto end = layout.letters.begin() + static_cast<std::ptrdiff_t>(line.end);
        // The blank at which a line was broken takes no room, and can now stand before the others.
        if (end != layout.letters.end() && layout.rich.characters[(end - 1)->character] == U' ')
            (end - 1)->width = 0;
        // From the deepest level up, every stretch at least that deep is turned round. For a b C D
        // 1 2 E with levels 0 0 1 1 2 2 1, the first pass turns 1 2, the second all behind b: a b
        // E 1 2 D C, where the number reads rightly again.
        for (uint8_t direction = deepest; direction > 0; --direction) {
            const auto isWithin = [&](const Letter& letter) {
                return layout.directions[letter.character] >= direction;
            };
            for (auto from = start; from != end;) {
                const auto to = std::find_if_not(from, end, isWithin);
                std::reverse(from, to);
                from = std::find_if(to, end, isWithin);
            }
        }
        start = end;
    }
}

Vector2 Text::SizeOf(const Layout& layout) {
    // The first line counts only with its capitals, the others with their full distance: two lines
    // of size 40, with capitals 0.7 and distance 1.2, give 28 + 48 = 76.
    float width = 0, height = layout.lines.front().size * (layout.capitals - layout.format.lineDistance);
    for (const Line& line : layout.lines) {
        width = std::max(width, line.width);
        height += line.size * layout.format.lineDistance;
    }
    return Vector2(width, height) * layout.scale;
}

const Text::Layout& Text::current() const {
    const Vector2 room = rectangle().size();
    const bool isBound = fit != Fit::Overflow;
    // A side that does not bind the text is passed as endless, so that a change of the rectangle
    // there keeps the cached layout.
    Update(shown, wraps || isBound ? room.x : endless, isBound ? room.y : endless);
    return shown;
}

// The width is that of the text without wrapping, the height that of its lines as they are wrapped
// now. unbounded is a cache of its own, so that measuring does not throw away the layout that is
// drawn.
Vector2 Text::preferredSize() const {
    const bool isBound = wraps || fit != Fit::Overflow;
    if (isBound) Update(unbounded, endless, endless);
    const Layout& free = isBound ? unbounded : current();
    const Layout& broken = wraps ? current() : free;
    const float firstLine = broken.lines.front().size * (lineDistance - broken.capitals);
    return {SizeOf(free).x, SizeOf(broken).y + firstLine * broken.scale};
}

Vector2 Text::renderedSize() const {
    return SizeOf(current());
}

float Text::PlaceOf(size_t character) const {
    const Layout& layout = current();
    float pen = (rectangle().size().x - layout.lines.front().width * layout.scale) * alignment.x;
    if (layout.letters.empty()) return pen;
    // The next letter begins there, or the last one ends. Several can show the same character.
    const auto isNearer = [&](const Letter& a, const Letter& b) {
        const bool isBefore = a.character < character;
        if (isBefore != (b.character < character)) return !isBefore;
        return isBefore ? a.character > b.character : a.character < b.character;
    };
    // The first character from the wanted one on that has a letter, or else the last before it.
    // Letters may no longer be in order of reading, so all are compared.
    const size_t nearest = std::ranges::min_element(layout.letters, isNearer)->character;
    float left = endless, right = 0;
    for (const Letter& letter : layout.letters) {
        if (letter.character == nearest) left = std::min(left, pen);
        pen += letter.width * layout.scale;
        if (letter.character == nearest) right = pen;
    }
    const bool isBehind = nearest < character;
    // Reading enters a letter at its left and leaves it at its right, or the reverse when it goes
    // leftwards. For character 3 of "abc", c is nearest and lies before it, so its right edge is
    // given.
    return isBehind == IsLeftwards(layout.directions[nearest]) ? left : right;
}

size_t Text::CharacterAt(float place) const {
    const Layout& layout = current();
    float start = (rectangle().size().x - layout.lines.front().width * layout.scale) * alignment.x;
    for (const Letter& letter : layout.letters) {
        const float width = letter.width * layout.scale;
        // Left of its middle, a letter gives the character at its left edge, which is the next one
        // when read leftwards. With letters 10 wide from 0, a place of 14 gives character 1, and
        // 16 gives 2.
        if (place < start + width / 2)
            return letter.character + IsLeftwards(layout.directions[letter.character]);
        start += width;
    }
    if (layout.letters.empty()) return 0;
    const size_t last = layout.letters.back().character;
    return IsLeftwards(layout.directions[last]) ? last : layout.rich.characters.size();
}

void Text::Draw(Brush& brush) {
    const Layout& layout = current();
    if (layout.letters.empty()) return;
    if (outline > 0) DrawLetters(brush, layout, true);  // all outlines lie below all letters
    DrawLetters(brush, layout, false);
}

void Text::DrawLetters(Brush& brush, const Layout& layout, bool areOutlines) const {
    const Rect room = rectangle().rect();
    const Vector2 block = SizeOf(layout);
    // The first line's capitals begin at the top of the block, not a whole line below it.
    const float firstGap = layout.lines.front().size * (lineDistance - layout.capitals) * layout.scale;
    // A baseline, still one line distance above the first, because the loop steps down before it
    // draws.
    float foot = room.bottom() + (room.height - block.y) * alignment.y + block.y + firstGap;
    const auto faded = [&](const Colour& own) { return own * Colour{1, 1, 1, colour.a}; };

    size_t i = 0;
    for (const Line& line : layout.lines) {
        foot -= line.size * lineDistance * layout.scale;
        const float middle = foot + line.size * layout.capitals * layout.scale / 2;
        float pen = room.left() + (room.width - line.width * layout.scale) * alignment.x;
        for (; i < line.end; ++i) {
            const Letter& letter = layout.letters[i];
            const RichText::Run& run = layout.rich.runs[letter.run];
            const float letterSize = run.size * layout.scale;
            const Colour runColour = run.colour ? faded(*run.colour) : colour;
            if (run.picture && !areOutlines) {
                const float side = letterSize * pictureSize;
                brush.AddPicture(run.picture, {pen, middle - side / 2, side, side},
                                 run.isTinted ? runColour : faded(Colour::white));
            } else if (letter.glyph && letter.glyph->part.width > 0) {
                const Font::Glyph& glyph = *letter.glyph;
                const Rect& place = glyph.place;
                const Vector2 start = Vector2(pen, foot) + letter.pen * layout.scale;
                brush.Add(Font::texture(),
                          {.place = {start.x + place.x * letterSize, start.y + place.y * letterSize,
                                     place.width * letterSize, place.height * letterSize},
                           .part = Font::ShareOf(glyph),
                           .colour = areOutlines ? faded(outlineColour) : runColour,
                           .reach = glyph.pixels * Font::reach,
                           .grow = areOutlines ? outline * glyph.pixels / letterSize : 0,
                           .lean = run.style == TextStyle::Big ? Brush::lean : 0,
                           .base = middle});
            }
            // Moves on for what is not drawn too, so that outlines and letters get the same
            // places.
            pen += letter.width * layout.scale;
        }
    }
}

}  // namespace Engine
