/*
 * Downloads two tables from a local web server into a copy of the game's data and checks that they
 * are stored only if both are good. The zones page is valid in each download and the boss page
 * varies, so an unchanged zones file shows that one bad page holds back the other. The number of
 * reported faults tells success from failure.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "game/developer/CSVDownloader.h"
#include "tests/TemporaryFolder.h"
#include "tests/WebServer.h"

#include <gtest/gtest.h>

namespace fs = std::filesystem;

TEST(CSVDownloader, TakesOnlyWhatFitsAllOtherTables) {
    const fs::path game = Engine::Application::Options().assetsFolder.parent_path();
    const TemporaryFolder folder;
    fs::create_directories(folder.path / "assets");
    // Texts and art are only read and can be links. The data folder is copied below, because a
    // download overwrites files in it.
    for (const char* part : {"assets/texts", "art"})
        fs::create_directory_symlink(game / part, folder.path / part);
    fs::copy(game / "assets/data", folder.path / "assets/data");
    const auto read = [&](const char* table) {
        return Engine::ReadFile(folder.path / "assets/data" / table);
    };
    const std::string zones = read("Zone Unlock Requirement.csv"), bosses = read("Boss Equipment.csv");
    // The new zones table differs from the old one only in its first line; everything after the
    // first line break is kept.
    const std::map<std::string, std::string> pages{{"/zones", "2,50\n" + zones.substr(zones.find('\n') + 1)},
                                                   {"/bosses", bosses},
                                                   {"/broken", "Zone,Name\n1,nobody,nothing,1,\n"},
                                                   {"/heading", "Zone,Name\n"}};
    const WebServer web([&](const WebServer::Request& request) {
        const auto page = pages.find(request.path);
        // A path without a page, such as "/missing", is answered with 404.
        return page == pages.end() ? WebServer::Answer{"", 404} : WebServer::Answer{page->second};
    });
    const auto download = [&](const std::string& bossPage) {
        // Only the number of faults is handed on; 0 means that the tables were taken.
        return CSVDownloader::DownloadSpreadsheets(folder.path / "assets",
                                                   {{"Zone Unlock Requirement.csv", web.address() + "zones"},
                                                    {"Boss Equipment.csv", web.address() + bossPage}})
            .size();
    };
    for (const char* page : {"broken", "heading", "missing"}) {
        // Tried are a page with a malformed row, one with a heading alone, and one that does not
        // exist.
        EXPECT_GT(download(page), 0u) << page;
        EXPECT_EQ(read("Zone Unlock Requirement.csv"), zones) << page;
    }
    EXPECT_EQ(download("bosses"), 0u);
    EXPECT_EQ(read("Zone Unlock Requirement.csv"), pages.at("/zones"));
    EXPECT_EQ(read("Boss Equipment.csv"), bosses);
}
