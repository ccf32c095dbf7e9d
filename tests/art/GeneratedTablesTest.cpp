/*
 * Runs a copy of the table generator in a temporary folder and compares the files found there with
 * those of the source tree, byte by byte, so the tree itself is never written to.
 */
#include "engine/core/Application.h"
#include "tests/TemporaryFolder.h"

#include <cstdlib>

#include <gtest/gtest.h>

namespace fs = std::filesystem;

// Who changes only a table or its texts would lose that to the next run of the generator.
TEST(GeneratedTables, AreWhatTheGeneratorWrites) {
    const fs::path root = Engine::Application::Options().assetsFolder.parent_path();
    const TemporaryFolder folder;
    fs::create_directories(folder.path / "assets/data");
    fs::create_directories(folder.path / "assets/texts/tables");
    fs::create_directory(folder.path / "art");
    fs::copy(root / "art/economy", folder.path / "art/economy");
    // -B keeps Python from leaving compiled modules in the folder, which the loop would take for
    // generated files.
    ASSERT_EQ(std::system(("python3 -B " + (folder.path / "art/economy/generate.py").string()).c_str()), 0);
    for (const auto& written : fs::recursive_directory_iterator(folder.path)) {
        if (!written.is_regular_file()) continue;
        // The same relative path names the file in both trees.
        const fs::path name = written.path().lexically_relative(folder.path);
        const std::string compare = "diff '" + (root / name).string() + "' '" + written.path().string() + "'";
        EXPECT_EQ(std::system(compare.c_str()), 0)
            << "art/economy/generate.py writes another " << name << ": change it there, then run it";
    }
}
