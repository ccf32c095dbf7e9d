/*
 * Runs the table check on the game's own tables, where it must find nothing, and on copies with
 * deliberate errors, where it must name the place. The copies are changed on disk before an
 * application is started with their folder as its assets. Errors in single cells are all planted
 * together, while tables that cannot be read at all are tried one at a time.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "game/developer/TableCheck.h"
#include "tests/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace fs = std::filesystem;

namespace {

// Copies the files of three folders, keeping the folder layout, so that a test can change them
// without touching the game. Subfolders are left out.
void CopyTables(const fs::path& folder) {
    const fs::path game = Engine::Application::Options().assetsFolder.parent_path();
    for (const char* part : {"assets/data", "assets/texts/tables", "art/economy"}) {
        fs::create_directories(folder / part);
        for (const auto& entry : fs::directory_iterator(game / part))
            if (entry.is_regular_file()) fs::copy(entry.path(), folder / part);
    }
}

}  // namespace

TEST(TableCheck, FindsNoFaultInTheGame) {
    const Engine::Application application;
    EXPECT_EQ(TableCheck::FindFaults(), std::vector<std::string>());
}

TEST(TableCheck, NamesEachCellThatIsWrong) {
    // What is replaced in a table, and the place that must be named.
    const std::vector<std::array<std::string, 4>> faults{
        {"Bike Upgrades - Engine", "engine_t1_mesh0", "engine_t0_mesh0", "line 3, cell 10"},
        {"RiderGear - Sets", ",oat_milk", ",goat_milk", "line 3, cell 8"},
        {"Boss Equipment", "boss_zone1", "boss_zone9", "line 2, cell 3"},
        {"Colors Item Groups", ",rough_sand", ",rough_stone", "line 2, cell 2"},
        {"Gacha Rewards", "12.5%", "13.5%", "line 2, cell 6"},
        {"Lootbox Distribution", ",75%,23%,2%", ",75%,32%,2%", "line 8, cell 1"},
        {"Box Configuration", "bag-scrappy", "bag-scruffy", "line 2, cell 7"},
        {"Store Layout", "free_bag,20h", "free_bug,20h", "line 2, cell 19"},
        {"Daily Goals Import Sheet - Goals", "goal_first_wins", "goal_worst_wins", "line 2, cell 4"},
        {"Versus Ranking", "League_1", "League_0", "line 2, cell 3"},
    };
    const TemporaryFolder folder;
    CopyTables(folder.path);
    // All ten errors are present in the same run, so one of them must not keep the check from
    // reporting the others.
    for (const auto& [table, text, replacement, place] : faults) {
        const fs::path file = folder.path / "assets/data" / (table + ".csv");
        std::string content = Engine::ReadFile(file);
        // Only the first occurrence is replaced, and the expected places rely on that. If an
        // edited table no longer contains the text, find gives npos and replace throws, so this
        // list has to follow the tables.
        content.replace(content.find(text), text.size(), replacement);
        Engine::ReplaceFile(file, content);
    }
    const Engine::Application application({.assetsFolder = folder.path / "assets"});
    std::string found;
    for (const std::string& fault : TableCheck::FindFaults()) found += fault + '\n';
    // The place is where the check reports, which need not be the changed cell: shares of 75, 32
    // and 2 add up to 109, and cell 1 of that line is named.
    for (const auto& [table, text, replacement, place] : faults)
        EXPECT_NE(found.find(table + ".csv, " + place + ": "), std::string::npos)
            << table << ", " << place << '\n'
            << found;
}

TEST(TableCheck, RefusesWhatTheGameCannotRead) {
    // The first change differs only in case and makes the goal type unknown. The second renames a
    // column, and its fault names just the line, as there is no cell to point at.
    for (const auto& [table, text, replacement, fault] : std::vector<std::array<std::string, 4>>{
             {"Daily Goals Import Sheet - Goals", "Career Wins", "career wins",
              "line 2, cell 2: Unknown Daily Goal type"},
             {"Store Layout", ",Price,", ",Cost,", "line 2: There is no column \"Price\""},
         }) {
        // A new folder for each round keeps the error of one table out of the next.
        const TemporaryFolder folder;
        CopyTables(folder.path);
        const fs::path file = folder.path / "assets/data" / (table + ".csv");
        std::string content = Engine::ReadFile(file);
        content.replace(content.find(text), text.size(), replacement);
        Engine::ReplaceFile(file, content);
        const Engine::Application application({.assetsFolder = folder.path / "assets"});
        const auto faults = TableCheck::FindFaults();
        // An unreadable table gives exactly one fault, and the assertion also guards the access to
        // the first element.
        ASSERT_EQ(faults.size(), 1u);
        EXPECT_NE(faults[0].find(table + ".csv, " + fault), std::string::npos) << faults[0];
    }
}
