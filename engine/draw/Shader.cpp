/*
 * Reads a shader file line by line when a Shader is made, and sorts it into settings, material
 * properties and source text for the graphics card. Includes are read by recursion, so their
 * source lands where the include stood, and their settings and properties join the same object. A
 * later queue, blend or depth line replaces an earlier one.
 */
#include "engine/draw/Shader.h"

#include "engine/core/Files.h"
#include "engine/data/FormatError.h"

#include <algorithm>
#include <map>
#include <sstream>

namespace Engine {
namespace {

// The numbers in `0.6;`, `vec4(1.0);` or `vec4(1, 0, 0, 1);`; a single one counts for all four.
Vector4 ReadDefault(std::string text) {
    // Without a bracket find gives npos, and npos + 1 wraps to 0, so nothing is cut. Reading then
    // stops at the first character that belongs to no number, such as the semicolon after 0.6.
    text.erase(0, text.find('(') + 1);
    std::ranges::replace(text, ',', ' ');
    std::istringstream numbers(text);
    Vector4 value(0);
    if (!(numbers >> value.x)) return value;
    if (!(numbers >> value.y)) return Vector4(value.x);
    numbers >> value.z >> value.w;
    return value;
}

template <class T>
using Words = std::map<std::string_view, T>;

}  // namespace

Shader::Shader(std::string path) : file(std::move(path)) {
    Read(file);
}

void Shader::Read(const std::filesystem::path& part) {
    std::istringstream lines(ReadFile(part));
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string kind, type, name;
        words >> kind >> type >> name;
        // A bad number in stoi, an unknown word in a table and a missing name in substr all raise
        // kinds of std::logic_error, so one handler can name the file and the line.
        try {
            if (kind == "#include")
                Read(part.parent_path() / type.substr(1, type.size() - 2));
            else if (kind == "#pragma")
                ReadSetting(type, name);
            else if (kind == "uniform" && name.starts_with('_'))
                ReadProperty(type, name.substr(0, name.find(';')), line);
            else
                source += line + "\n";
        } catch (const std::logic_error&) {  // a word or number that is none
            throw FormatError(part.string() + " has an unknown line: " + line);
        }
    }
}

void Shader::ReadSetting(const std::string& setting, const std::string& value) {
    if (setting == "queue")
        renderQueue = std::stoi(value);
    else if (setting == "blend")
        blend = Words<Blend>{{"add", Blend::Add}, {"alpha", Blend::Alpha}}.at(value);
    else if (setting == "depth")
        depth = Words<Depth>{{"test", Depth::Test}, {"off", Depth::Off}}.at(value);
    else if (setting == "sides" && value == "both")
        isTwoSided = true;
    else
        throw std::out_of_range(setting);
}

void Shader::ReadProperty(const std::string& type, const std::string& name, const std::string& line) {
    using enum Property::Kind;
    // A type that is not in the table, such as mat4, makes at() throw, which Read reports as an
    // unknown line.
    const auto kind =
        Words<Property::Kind>{{"float", Number}, {"vec4", Vector}, {"sampler2D", Texture}}.at(type);
    const size_t value = line.find('=');
    properties.push_back({name, kind, ReadDefault(value == line.npos ? "" : line.substr(value + 1))});
    source += "uniform " + type + " " + name + ";\n";  // phones know no defaults
}

int Shader::Find(std::string_view name) const {
    for (size_t i = 0; i < properties.size(); ++i)
        if (properties[i].name == name) return static_cast<int>(i);
    return -1;
}

}  // namespace Engine
