#include "engine/draw/Shader.h"

#include "engine/core/Files.h"
#include "engine/data/FormatError.h"

#include <algorithm>
#include <sstream>

namespace Engine {
namespace {

// The numbers in `0.6;`, `vec4(1.0);` or `vec4(1, 0, 0, 1);`; a single one counts for all four.
Vector4 ReadDefault(std::string text) {
    text.erase(0, text.find('(') + 1);
    std::ranges::replace(text, ',', ' ');
    std::istringstream numbers(text);
    Vector4 value(0);
    if (!(numbers >> value.x)) return value;
    if (!(numbers >> value.y)) return Vector4(value.x);
    numbers >> value.z >> value.w;
    return value;
}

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
        if (kind == "#include") {
            Read(part.parent_path() / type.substr(1, type.size() - 2));
        } else if (kind == "uniform" && name.starts_with('_')) {
            name.erase(std::min(name.find(';'), name.size()));
            const size_t value = line.find('=');
            properties.push_back({name,
                                  type == "float"  ? Property::Kind::Number
                                  : type == "vec4" ? Property::Kind::Vector
                                                   : Property::Kind::Texture,
                                  ReadDefault(value == std::string::npos ? "" : line.substr(value + 1))});
            source += "uniform " + type + " " + name + ";\n";  // phones know no defaults
        } else if (kind == "#pragma") {
            if (type == "queue")
                renderQueue = std::stoi(name);
            else if (type == "blend")
                blend = name == "add" ? Blend::Add : Blend::Alpha;
            else if (type == "depth")
                depth = name == "test" ? Depth::Test : Depth::Off;
            else if (type == "sides")
                isTwoSided = true;
            else
                throw FormatError(part.string() + " has an unknown line: " + line);
        } else {
            source += line + "\n";
        }
    }
}

int Shader::Find(std::string_view name) const {
    for (size_t i = 0; i < properties.size(); ++i)
        if (properties[i].name == name) return static_cast<int>(i);
    return -1;
}

}  // namespace Engine
