/*
 * Merges two JSON files of text values into one map, where the owner's values replace the game's
 * of the same name. Give keeps a text that describes both files and reads them again only when it
 * differs, all under the mutex. Read tries the whole file first, then each line by itself.
 */
#include "server/RemoteValues.h"

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "server/GameData.h"

#include <fstream>
#include <sstream>

namespace BackEnd {
namespace {

const std::string file = "RemoteConfiguration.json";

}  // namespace

RemoteValues::RemoteValues(const std::filesystem::path& dataFolder) : own(absolute(dataFolder) / file) {}

RemoteValues::Values RemoteValues::Give() {
    const std::lock_guard lock(mutex);
    std::error_code isMissing;
    const bool hasOwn = is_regular_file(own, isMissing);
    std::string now = GameData::StateOf(file);
    if (hasOwn) now += GameData::StateOf(own) + (std::ifstream(own) ? "open" : "closed");
    // The state was taken before the reading, so a file that changes in between differs at the
    // next call and is read again.
    if (now != state) {
        values = Read(GameData::File(file));
        if (hasOwn)
            for (const auto& [name, value] : Read(own)) values[name] = value;
        state = now;
    }
    return values;
}

RemoteValues::Values RemoteValues::Read(const std::filesystem::path& path) {
    std::string text;
    try {
        text = Engine::ReadFile(path);
        return Engine::Json::Read<Values>(text);
    } catch (const std::runtime_error& error) {
        Engine::Log::Error(path.string() + ": " + error.what());
    }
    Values values;
    std::istringstream lines(text);
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        if (line.find('"') == line.npos) continue;  // a bracket, or nothing
        // Without its comma, "a": "1", becomes {"a": "1"}, which can be parsed alone.
        line.resize(line.find_last_not_of(" \t\r,") + 1);
        try {
            for (const auto& [name, value] : Engine::Json::Read<Values>('{' + line + '}'))
                values[name] = value;
        } catch (const Engine::FormatError&) {
            Engine::Log::Error(path.string() + ": line " + std::to_string(number) + " is left out");
        }
    }
    return values;
}

}  // namespace BackEnd
