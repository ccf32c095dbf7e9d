// ./tool sheets ADDRESSES [KIND...]: brings design tables from the spreadsheets that designers fill.
// ADDRESSES is a file that names where each table is published as comma-separated text:
//     {"Store Layout.csv": "https://...", "Boss Equipment.csv": "https://..."}
// KIND limits them to those about one thing. Nothing changes unless all tables fit together.

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/data/Json.h"
#include "game/developer/CSVDownloader.h"
#include "game/foundation/PathUtil.h"
#include "tools/Tool.h"

#include <algorithm>
#include <iostream>

namespace {

using CSVDownloader::CSVDownloadInformation;

// Those of some kinds, or all when none are named.
CSVDownloadInformation Choose(const CSVDownloadInformation& addresses,
                              const std::vector<std::string>& kinds) {
    CSVDownloadInformation chosen;
    size_t known = 0;
    for (const auto& [kind, tables] : CSVDownloader::tables())
        for (const std::string& table : tables) {
            const auto address = addresses.find(table);
            if (address == addresses.end()) continue;
            ++known;
            if (kinds.empty() || std::ranges::count(kinds, kind)) chosen[table] = address->second;
        }
    if (known < addresses.size()) throw std::runtime_error("There are addresses of tables that nobody knows");
    return chosen;
}

[[noreturn]] void Refuse() {
    std::string use = "usage: ./tool sheets ADDRESSES [KIND...], with KIND one of:";
    for (const auto& [kind, tables] : CSVDownloader::tables()) use += ' ' + kind;
    throw Misuse(use);
}

}  // namespace

int Run(int count, char** arguments) {
    const std::vector<std::string> kinds(arguments + std::min(count, 2), arguments + count);
    const auto isKnown = [](const std::string& kind) { return CSVDownloader::tables().contains(kind); };
    if (count < 2 || !std::ranges::all_of(kinds, isKnown)) Refuse();
    std::string file = arguments[1];
    if (!std::filesystem::exists(file)) file = Utils::PathUtil::ToLinuxFriendlyPath(file);
    const auto addresses = Engine::Json::Read<CSVDownloadInformation>(Engine::ReadFile(file));
    const auto wanted = Choose(addresses, kinds);
    const auto faults =
        CSVDownloader::DownloadSpreadsheets(Engine::Application::Options().assetsFolder, wanted);
    for (const std::string& fault : faults) std::cerr << fault << '\n';
    if (!faults.empty()) return 1;
    for (const auto& [table, address] : wanted) std::cout << table << '\n';
    return 0;
}
