/*
 * Takes a request's body apart into the JSON text and the files that came with it. Form::Read
 * chooses by the content type between ReadParts, for bodies in parts, and FindField with
 * DecodeUrl, for url-encoded ones. Broken input gives no form at all instead of half of one.
 */
#include "server/Form.h"

#include <charconv>

namespace BackEnd {
namespace {

// In bytes, 4 MiB, counted after decoding.
constexpr size_t longestEnvelope = 4 << 20;
constexpr size_t mostFiles = 12;

// Takes the text up to a mark away, and the mark too. None without the mark.
std::optional<std::string_view> TakeUntil(std::string_view& text, std::string_view mark) {
    const size_t end = text.find(mark);
    if (end == text.npos) return {};
    const std::string_view taken = text.substr(0, end);
    text.remove_prefix(end + mark.size());
    return taken;
}

// Turns "a%2Fb+c" into "a/b c". None when a percent sign is not followed by two hexadecimal
// digits.
std::optional<std::string> DecodeUrl(std::string_view text) {
    std::string decoded;
    decoded.reserve(text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '%') {
            decoded += text[i] == '+' ? ' ' : text[i];
            continue;
        }
        unsigned char value = 0;
        const char* digits = text.data() + i + 1;
        // The length is checked first, so that from_chars never reads past the end. It stops at
        // the first wrong character, which is how "%4G" is noticed.
        if (i + 2 >= text.size() || std::from_chars(digits, digits + 2, value, 16).ptr != digits + 2)
            return {};
        decoded += static_cast<char>(value);
        i += 2;
    }
    return decoded;
}

std::optional<Form> ReadParts(std::string_view body, std::string_view boundary) {
    Form form;
    // The line break before a boundary belongs to the mark and not to the data. The first boundary
    // may stand at the very start of the body, so it is compared without these two characters.
    const std::string mark = "\r\n--" + std::string(boundary);
    if (!body.starts_with(std::string_view(mark).substr(2))) return {};
    body.remove_prefix(mark.size() - 2);
    // After the last boundary come two dashes instead of another part.
    while (!body.starts_with("--")) {
        const auto header = TakeUntil(body, "\r\n\r\n");
        const auto data = TakeUntil(body, mark);
        // Once all the files allowed are there, any further part makes the form broken, even
        // "json".
        if (!header || !data || form.files.size() == mostFiles) return {};
        std::string_view rest = *header;
        // The space in front keeps this from matching the end of "filename=".
        if (!TakeUntil(rest, " name=\"")) return {};
        const std::string name(TakeUntil(rest, "\"").value_or(""));
        if (name == "json")
            form.envelope = *data;
        else
            form.files.push_back({name, std::string(*data)});
    }
    return form;
}

}  // namespace

std::optional<std::string> Form::FindField(std::string_view text, std::string_view name) {
    while (!text.empty()) {
        const std::string_view field = text.substr(0, text.find('&'));
        // The equals sign must follow at once, or "js" would find "json=1". In "a=1&b=2", the
        // search for "b" drops four characters and then returns "2".
        if (field.starts_with(name) && field.substr(name.size()).starts_with('=')) {
            // A byte takes up to three characters when encoded, so a longer field is refused
            // before any memory is spent on decoding it.
            if (field.size() > longestEnvelope * 3) return {};
            return DecodeUrl(field.substr(name.size() + 1));
        }
        // The last field has no "&" behind it, hence the minimum.
        text.remove_prefix(std::min(field.size() + 1, text.size()));
    }
    return "";
}

std::optional<Form> Form::Read(std::string_view contentType, std::string_view body) {
    std::optional<Form> form;
    if (contentType.starts_with("multipart/form-data")) {
        if (!TakeUntil(contentType, "boundary=")) return {};
        // TakeUntil has moved contentType to just behind "boundary=". Other parameters may follow
        // after a semicolon, and the value may stand in quotes.
        std::string_view boundary = contentType.substr(0, contentType.find(';'));
        if (boundary.starts_with('"')) boundary = boundary.substr(1, boundary.find('"', 1) - 1);
        if (boundary.empty()) return {};
        form = ReadParts(body, boundary);
    } else if (auto envelope = FindField(body, "json")) {
        // A missing field gives a form with an empty envelope, not none.
        form = Form{std::move(*envelope), {}};
    }
    if (form && form->envelope.size() > longestEnvelope) return {};
    return form;
}

}  // namespace BackEnd
