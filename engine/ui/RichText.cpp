/*
 * Takes a tagged text apart into one row of characters and a list of runs, which record where they
 * end and what style, size and colour hold up to there. Read offers what stands in angle brackets
 * to the Reader, and what that refuses goes in character by character. The Reader keeps a stack
 * for styles, one for sizes and one for colours, and ends the current run before a stack changes.
 * Literal prepares text from outside by marking its brackets, so that Read does not try them as
 * tags.
 */
#include "engine/ui/RichText.h"

#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Unicode.h"
#include "engine/draw/Texture.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <charconv>
#include <utility>

namespace Engine {
namespace {

// Stands before a character that is nothing but itself.
constexpr char literalMark = '\x02';

constexpr char32_t pictureCharacter = U'\uFFFC';

std::optional<Colour> ParseColour(std::string_view value) {
    using Named = std::pair<std::string_view, std::string_view>;
    static constexpr std::array<Named, 7> names{{{"red", "#FF0000"},
                                                 {"green", "#008000"},
                                                 {"blue", "#0000FF"},
                                                 {"yellow", "#FFEB04"},
                                                 {"white", "#FFFFFF"},
                                                 {"black", "#000000"},
                                                 {"orange", "#FF8000"}}};
    const auto named = std::ranges::find(names, value, &Named::first);
    // The fallback for Parse, with a red below 0 to tell a failure from real colours such as
    // black.
    const Colour none{-1, 0, 0, 0};
    const Colour colour = Colour::Parse(named == names.end() ? value : named->second, none);
    return colour == none ? std::nullopt : std::optional(colour);
}

// Nobody can read letters below this size.
constexpr float leastSize = 18;

std::optional<float> ParseSize(std::string_view value, float ownSize) {
    const bool isRelative = value.starts_with('+') || value.starts_with('-');
    const bool isShare = value.ends_with('%');
    // from_chars takes a minus but no plus, so only the plus is removed and the minus stays as the
    // number's sign.
    if (value.starts_with('+')) value.remove_prefix(1);
    if (isShare) value.remove_suffix(1);
    float number = 0;
    const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
    // The number has to fill the whole value: "30px" is refused.
    if (error != std::errc() || end != value.data() + value.size()) return {};
    // The least size gives way to a text that is itself smaller: at 40, "85%" gives 34 and "-30"
    // is raised from 10 to 18, while at 14, "50%" stays at 14.
    return std::max(isRelative ? ownSize + number
                    : isShare  ? ownSize * number / 100
                               : number,
                    std::min(ownSize, leastSize));
}

std::shared_ptr<Texture> FindIcon(std::string_view name) {
    // Slashes and dots are refused, so a name cannot lead out of the folder. The cast is needed
    // because isalnum is undefined for negative values.
    const bool isPlain = std::ranges::all_of(
        name, [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == ' ' || c == '-'; });
    return isPlain ? Resources::Load<Texture>("Icons/" + std::string(name)) : nullptr;
}

// Icons have one colour or ink lines around all others, so the first pixel tells.
bool IsWhite(const Image& icon) {
    // Skips transparent and faint pixels, whose colour says little; an icon without a solid pixel
    // counts as not white.
    const auto pixel = std::ranges::find_if(icon.data(), [](const Image::Pixel& p) { return p[3] > 200; });
    return pixel != icon.data().end() && std::min({(*pixel)[0], (*pixel)[1], (*pixel)[2]}) > 200;
}

// What the tags that are open say.
class Reader {
public:
    Reader(RichText& target, TextStyle textStyle, float textSize)
        : rich(target), style(textStyle), size(textSize) {}

    void Add(char32_t character) { rich.characters.push_back(character); }

    // Takes a tag without its brackets; false when it is none.
    bool Take(std::string_view tag) {
        // A tag without a sign is all name and has an empty value. Both positions are held to the
        // tag's length, since substr throws beyond it.
        const size_t sign = std::min(tag.find('='), tag.size());
        const std::string_view name = tag.substr(0, sign);
        std::string_view value = tag.substr(std::min(sign + 1, tag.size()));
        if (value.size() > 1 && value.starts_with('"') && value.ends_with('"'))
            value = value.substr(1, value.size() - 2);
        if (name == "br") {
            Add(U'\n');
        } else if (name == "b" || name == "i") {
            // Both share one stack, so the innermost style replaces the outer one, and either
            // closing tag ends whichever was opened last.
            Change(styles, name == "b" ? TextStyle::Strong : TextStyle::Big);
        } else if (name == "color") {
            const auto colour = ParseColour(value);
            if (!colour) return false;
            Change(colours, *colour);
        } else if (name == "size") {
            // Measured by the text's own size, not by that of a size tag around it.
            const auto parsed = ParseSize(value, size);
            if (!parsed) return false;
            Change(sizes, *parsed);
        } else if (name == "sprite name") {
            auto picture = FindIcon(value);
            if (!picture) return false;
            // Ending the run before and after gives the picture's character a run to itself.
            EndRun();
            Add(pictureCharacter);
            EndRun(picture);
        } else {
            return (name == "/b" || name == "/i") ? Close(styles)
                   : name == "/color"             ? Close(colours)
                   : name == "/size"              ? Close(sizes)
                                                  : false;
        }
        return true;
    }

    // Stores the characters since the last run with what is on top of the stacks now, or the
    // text's own values where a stack is empty. It therefore has to come before a change to them.
    // Without new characters nothing is stored, so tags in a row leave no empty runs.
    void EndRun(const std::shared_ptr<Texture>& picture = nullptr) {
        const size_t start = rich.runs.empty() ? 0 : rich.runs.back().end;
        if (rich.characters.size() == start) return;
        rich.runs.push_back({rich.characters.size(), styles.empty() ? style : styles.back(),
                             sizes.empty() ? size : sizes.back(),
                             colours.empty() ? std::nullopt : std::optional(colours.back()), picture,
                             picture && IsWhite(picture->image())});
    }

private:
    template <class T>
    void Change(std::vector<T>& open, const T& value) {
        EndRun();
        open.push_back(value);
    }
    template <class T>
    bool Close(std::vector<T>& open) {
        // A closing tag with nothing open is still taken, so it vanishes instead of being shown.
        if (open.empty()) return true;
        EndRun();
        open.pop_back();
        return true;
    }

    RichText& rich;
    const TextStyle style;
    const float size;
    std::vector<TextStyle> styles;
    std::vector<float> sizes;
    std::vector<Colour> colours;
};

}  // namespace

void RichText::Read(std::string_view text, bool isRich, TextStyle style, float size) {
    characters.clear();
    runs.clear();
    Reader reader(*this, style, size);
    while (!text.empty()) {
        // Without a closing bracket the '<' is an ordinary character.
        const size_t end = isRich && text[0] == '<' ? text.find('>') : text.npos;
        if (end != text.npos && reader.Take(text.substr(1, end - 1))) {
            text.remove_prefix(end + 1);
            continue;
        }
        // The character behind the mark is added in this same round and so is never tried as a
        // tag. The mark may be the last thing in the text, hence the check that follows.
        if (text[0] == literalMark) text.remove_prefix(1);
        if (!text.empty()) reader.Add(TakeCharacter(text));
    }
    reader.EndRun();
    if (runs.empty()) runs.push_back({0, style, size, {}, {}, false});
}

std::string RichText::Literal(std::string_view text) {
    std::string literal;
    // A parameter that is a term of the game's texts would be translated.
    if (!Localisation::Text(text).empty()) literal += literalMark;
    // Going by bytes is enough: the ones looked for are ASCII and do not occur inside longer UTF-8
    // characters.
    for (const char character : text) {
        if (character == literalMark) continue;
        if (character == '<') literal += literalMark;
        literal += character == '\n' ? ' ' : character;
    }
    return literal;
}

}  // namespace Engine
