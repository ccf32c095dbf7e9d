/*
 * Keeps settings as strings in a map and writes them out as one line per key. The first letter of
 * a value tells its type, 'i' or 't', and reading it as the other type gives the default. Load
 * sets the path that Save writes to and drops what was there before; the setters and Remove change
 * only memory.
 */
#include "engine/core/Preferences.h"

#include "engine/core/Files.h"
#include "engine/core/Log.h"

#include <charconv>
#include <fstream>

namespace Engine {
namespace {

// A line of the file is "key\tvalue\n"; these three characters and the backslash are escaped in both.
std::string Escape(std::string_view text) {
    std::string result;
    for (const char c : text) {
        if (c == '\\')
            result += "\\\\";
        else if (c == '\t')
            result += "\\t";
        else if (c == '\n')
            result += "\\n";
        else
            result += c;
    }
    return result;
}

std::string Unescape(std::string_view text) {
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        // A backslash at the very end has nothing to escape and is kept.
        if (text[i] != '\\' || i + 1 == text.size()) {
            result += text[i];
            continue;
        }
        const char c = text[++i];
        // An escaped backslash takes the last branch, as does any unknown escape, which just loses
        // its backslash.
        result += c == 't' ? '\t' : c == 'n' ? '\n' : c;
    }
    return result;
}

}  // namespace

void Preferences::Load(const std::filesystem::path& file) {
    path = file;
    values.clear();
    std::ifstream stream(path, std::ios::binary);
    // Escape leaves no raw tab in a key, so the first tab is the separator. Lines without one are
    // skipped, and of a repeated key the last line counts.
    for (std::string line; std::getline(stream, line);)
        if (const size_t tab = line.find('\t'); tab != std::string::npos)
            values[Unescape(std::string_view(line).substr(0, tab))] =
                Unescape(std::string_view(line).substr(tab + 1));
}

void Preferences::Save() {
    // Before Load has given a path there is nowhere to save to.
    if (path.empty()) return;
    std::string text;
    for (const auto& [key, value] : values) text += Escape(key) + '\t' + Escape(value) + '\n';
    if (saveWithFrame()) return saveWithFrame()(path, std::move(text));
    try {
        ReplaceFile(path, text);
    } catch (const std::exception& error) {
        Log::Exception(error);
    }
}

int Preferences::GetInt(std::string_view key, int defaultValue) const {
    const auto found = values.find(key);
    if (found == values.end() || !found->second.starts_with('i')) return defaultValue;
    int value = defaultValue;
    // "i42" gives 42. Where no number follows the letter, or it does not fit an int, from_chars
    // leaves the default in place.
    std::from_chars(found->second.data() + 1, found->second.data() + found->second.size(), value);
    return value;
}

std::string Preferences::GetText(std::string_view key, std::string_view defaultValue) const {
    const auto found = values.find(key);
    const bool isText = found != values.end() && found->second.starts_with('t');
    return isText ? found->second.substr(1) : std::string(defaultValue);
}

void Preferences::SetInt(std::string_view key, int value) {
    // Replaces a value of either type: 7 is stored as "i7".
    values[std::string(key)] = 'i' + std::to_string(value);
}
void Preferences::SetText(std::string_view key, std::string_view value) {
    values[std::string(key)] = 't' + std::string(value);
}

void Preferences::Remove(std::string_view key) {
    if (const auto found = values.find(key); found != values.end()) values.erase(found);
}

}  // namespace Engine
