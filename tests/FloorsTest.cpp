/*
 * The source folders form floors, and this test holds them to that order. It turns the table into
 * a map from folder to floor, reads the files below every listed folder and looks up where their
 * quoted includes lead. A last pass goes the other way, over the folders that exist under engine
 * and game, so that a new folder can't stay out of the table and escape the rule.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"

#include <map>

#include <gtest/gtest.h>

namespace {

// Folders from the ground up. Each may include those of the floors below, and none of its own floor.
const std::vector<std::vector<std::string>> floors{
    {"engine/math"},
    {"engine/core"},
    {"engine/data"},
    {"engine/bodies", "engine/input", "engine/net", "engine/sound"},
    {"engine/draw"},
    {"engine/motion"},
    {"engine/ui", "engine/video"},
    {"game/foundation"},
    {"game/physics", "game/backend"},
    {"game/services"},
    {"game/economy"},
    {"game/simulation"},
    {"game/levels"},
    {"game/graphics"},
    {"game/race", "game/showroom", "game/menus"},
    {"game/missions"},
    {"game/account"},
    {"game/options"},
    {"game/play"},
    {"game/store"},
    {"game/garage"},
    {"game/editor"},
    {"game/tracks", "game/career", "game/versus", "game/events"},
    {"game/hub"},
    {"game/developer"},
    {"game/firststeps"},
    {"game/shell"},
};

}  // namespace

TEST(Floors, AreIncludedFromAboveOnly) {
    std::map<std::string, size_t> floorOf;
    for (size_t floor = 0; floor < floors.size(); ++floor)
        for (const std::string& folder : floors[floor]) floorOf[folder] = floor;
    const std::filesystem::path root = Engine::Application::Options().assetsFolder.parent_path();
    for (const auto& [folder, floor] : floorOf) {
        ASSERT_TRUE(exists(root / folder)) << folder;
        for (const auto& file : std::filesystem::recursive_directory_iterator(root / folder)) {
            if (!file.is_regular_file()) continue;
            const std::string text = Engine::ReadFile(file.path());
            constexpr std::string_view start = "#include \"";
            for (size_t at = 0; (at = text.find(start, at)) != std::string::npos;) {
                at += start.size();
                // Cuts the path at its second slash: in engine/core/Files.h the slashes are at 6
                // and 11, which leaves "engine/core". A path with a single slash runs on to a
                // later slash in the text, so it matches no folder and fails below.
                const std::string included = text.substr(at, text.find('/', text.find('/', at) + 1) - at);
                const auto found = floorOf.find(included);
                // An include whose folder isn't in the table counts as not below.
                const bool isBelow = found != floorOf.end() && found->second < floor;
                EXPECT_TRUE(isBelow || included == folder) << file.path() << " includes " << included;
            }
        }
    }
    for (const char* part : {"engine", "game"})
        for (const auto& folder : std::filesystem::directory_iterator(root / part))
            EXPECT_TRUE(floorOf.contains(std::string(part) + '/' + folder.path().filename().string()))
                << folder.path() << " has no floor";
}
