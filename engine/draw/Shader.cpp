#include "engine/draw/Shader.h"

#include "engine/core/Files.h"
#include "engine/data/FormatError.h"

#include <regex>
#include <sstream>

namespace Engine {
namespace {

// The numbers in `0.6`, `vec4(1.0)` or `vec4(1, 0, 0, 1)`; a single one counts for all four.
Vector4 ReadDefault(std::string text) {
    text.erase(0, text.find('(') + 1);
    std::istringstream numbers(std::regex_replace(text, std::regex("[,)]"), " "));
    Vector4 value(0);
    if (!(numbers >> value.x)) return value;
    if (!(numbers >> value.y)) return Vector4(value.x);
    numbers >> value.z >> value.w;
    return value;
}

}  // namespace

Shader::Shader(const std::string& file) {
    Read(file);
}

void Shader::Read(const std::filesystem::path& file) {
    static const std::regex include(R"(#include "(.+)\")");
    static const std::regex uniform(R"(uniform\s+(\w+)\s+(_\w+)\s*(?:=([^;]*))?;)");
    static const std::regex pragma(R"(#pragma\s+(\w+)\s+(\w+))");
    std::istringstream lines(ReadFile(file));
    for (std::string line; std::getline(lines, line); source += line + "\n") {
        std::smatch found;
        if (std::regex_search(line, found, include)) {
            Read(file.parent_path() / found[1].str());
            line.clear();
        } else if (std::regex_search(line, found, uniform)) {
            const std::string type = found[1], name = found[2];
            const auto kind = type == "float"  ? Property::Kind::Number
                              : type == "vec4" ? Property::Kind::Vector
                                               : Property::Kind::Texture;
            properties.push_back({name, kind, ReadDefault(found[3])});
            line = "uniform " + type + " " + name + ";";  // phones know no defaults
        } else if (std::regex_search(line, found, pragma)) {
            const std::string name = found[1], value = found[2];
            if (name == "queue")
                renderQueue = std::stoi(value);
            else if (name == "blend" && (value == "alpha" || value == "add"))
                blend = value == "alpha" ? Blend::Alpha : Blend::Add;
            else if (name == "depth" && (value == "test" || value == "off"))
                depth = value == "test" ? Depth::Test : Depth::Off;
            else if (name == "sides" && value == "both")
                isTwoSided = true;
            else
                throw FormatError(file.string() + " has an unknown line: " + line);
            line.clear();
        }
    }
}

int Shader::Find(std::string_view name) const {
    for (size_t i = 0; i < properties.size(); ++i)
        if (properties[i].name == name) return static_cast<int>(i);
    return -1;
}

}  // namespace Engine
