#pragma once

#include <filesystem>
#include <string>
#include <vector>

struct LevelData;

/// What the server reads of the game's own files. GamePaths knows the folder too, but only while the game
/// runs.
namespace BackEnd::GameData {

/// A file of assets/data.
std::filesystem::path File(const std::filesystem::path& name);
/// A text that changes whenever the file does.
std::string StateOf(const std::filesystem::path& name);
/// The lines of a table, each with so many cells.
std::vector<std::vector<std::string>> ReadTable(const std::string& name, size_t columns);
/// The ids of the levels that come with the game.
const std::vector<std::string>& Levels();
/// Where one of them stands, as File and StateOf take it.
std::filesystem::path FileOf(const std::string& levelId);
/// One of them with the runs of its opponents.
LevelData ReadLevel(const std::string& levelId);

}  // namespace BackEnd::GameData
