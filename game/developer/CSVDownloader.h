#pragma once

#include "engine/data/OrderedMap.h"

#include <filesystem>
#include <map>
#include <string>
#include <vector>

/// Brings design tables from the spreadsheets on the web that designers fill.
namespace CSVDownloader {

/// The tables that belong together, by what they are about: file names in assets/data.
const std::map<std::string, std::vector<std::string>>& tables();

/// By the name of a table, the web address that gives it as comma-separated text.
using CSVDownloadInformation = Engine::OrderedMap<std::string, std::string>;

/// Downloads tables into an assets folder. They are tried with all others first: when anything does not fit,
/// every table stays as it was. Gives what is wrong, with file, line and cell. It runs a program of its own,
/// so call it where there is none.
std::vector<std::string> DownloadSpreadsheets(const std::filesystem::path& assetsFolder,
                                              const CSVDownloadInformation& information);

}  // namespace CSVDownloader
