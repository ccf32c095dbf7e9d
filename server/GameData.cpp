/*
 * Finds and reads the game's data files for the server: tables, the list of levels and the levels
 * themselves. All paths go through File, so names are relative to the data folder.
 */
#include "server/GameData.h"

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/data/Json.h"
#include "game/foundation/CSVReader.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/LevelManager.h"

namespace BackEnd::GameData {

std::filesystem::path File(const std::filesystem::path& name) {
    return Engine::Application::Options().assetsFolder / "data" / name;
}

// Made of name, size and time of the last change, without reading the content. A file that does
// not exist makes file_size throw.
std::string StateOf(const std::filesystem::path& name) {
    const auto file = File(name);
    return name.string() + " " + std::to_string(file_size(file)) + " " +
           std::to_string(last_write_time(file).time_since_epoch().count()) + "\n";
}

std::vector<std::vector<std::string>> ReadTable(const std::string& name, size_t columns) {
    CSVReader reader(Engine::ReadFile(File(name)));
    std::vector<std::vector<std::string>> lines;
    // ReadNextLine fills the same cells again for each line, so every line is stored as a copy.
    std::vector<std::string> cells(columns);
    while (reader.ReadNextLine(cells)) lines.push_back(cells);
    return lines;
}

const std::vector<std::string>& Levels() {
    // Read at the first call and kept until the program ends, so the reference stays valid, but a
    // later change of the file goes unnoticed.
    static const auto shipped =
        Engine::Json::Read<LevelManager::BundledLevels>(Engine::ReadFile(File("Levels/levels.json")));
    return shipped.levels;
}

std::filesystem::path FileOf(const std::string& levelId) {
    return "Levels/Data/" + levelId + ".data.qrux";
}

LevelData ReadLevel(const std::string& levelId) {
    return LevelDataFormat::ReadShipped(nullptr, Engine::ReadFile(File(FileOf(levelId))));
}

}  // namespace BackEnd::GameData
