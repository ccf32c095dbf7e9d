#include "engine/core/Application.h"
#include "engine/core/Files.h"

#include <map>

#include <gtest/gtest.h>

namespace {

// Folders from the ground up. Each may include those of its own floor and of the floors below.
const std::vector<std::vector<std::string>> floors{
    {"engine/core", "engine/data", "engine/math"},
    {"engine/bodies", "engine/draw", "engine/input", "engine/motion", "engine/net", "engine/sound"},
    {"engine/ui", "engine/video"},
    {"game/foundation"},
    {"game/physics"},
    {"game/backend", "game/economy", "game/services"},
    {"game/simulation"},
    {"game/levels"},
    {"game/graphics"},
    {"game/editor", "game/menus", "game/missions", "game/race", "game/scenes", "game/shell"},
};

}  // namespace

TEST(Floors, AreIncludedFromAboveOnly) {
    std::map<std::string, size_t> floorOf;
    for (size_t floor = 0; floor < floors.size(); ++floor)
        for (const std::string& folder : floors[floor]) floorOf[folder] = floor;
    const std::filesystem::path root = Engine::Application::Options().assetsFolder.parent_path();
    for (const auto& [folder, floor] : floorOf) {
        if (!exists(root / folder)) continue;
        for (const auto& file : std::filesystem::recursive_directory_iterator(root / folder)) {
            if (!file.is_regular_file()) continue;
            const std::string text = Engine::ReadFile(file.path());
            constexpr std::string_view start = "#include \"";
            for (size_t at = 0; (at = text.find(start, at)) != std::string::npos;) {
                at += start.size();
                const std::string included = text.substr(at, text.find('/', text.find('/', at) + 1) - at);
                const auto found = floorOf.find(included);
                EXPECT_TRUE(found != floorOf.end() && found->second <= floor)
                    << file.path() << " includes " << included;
            }
        }
    }
}
