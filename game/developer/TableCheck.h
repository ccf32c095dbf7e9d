#pragma once

#include <string>
#include <vector>

/// For designers: loads the tables as the game does at its start, and finds in them what can be read but
/// leads nowhere, is never seen or would surprise players.
namespace TableCheck {

/// What is wrong, each with file, line and cell. With a table that the game cannot read, that alone.
std::vector<std::string> FindFaults();

}  // namespace TableCheck
