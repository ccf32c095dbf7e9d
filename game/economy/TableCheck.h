#pragma once

#include <string>
#include <vector>

/// For designers: finds in the tables what can be read but leads nowhere, is never seen or would surprise
/// players.
namespace TableCheck {

/// What is wrong, each with file, line and cell. The catalogues must be loaded.
std::vector<std::string> FindFaults();

}  // namespace TableCheck
