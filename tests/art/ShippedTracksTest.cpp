/*
 * Makes the data and the meta text of tracks anew from their recipes and compares them with the
 * files that the game loads. Each of the two recipe files has its own folder of levels, with Data
 * and Meta below it.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/data/Json.h"
#include "game/levels/LevelDataFormat.h"
#include "tools/shipping/Recipe.h"

#include <gtest/gtest.h>

using namespace Engine;

// Who changes only a recipe would be believed, and the game would go on with the old track.
TEST(ShippedTracks, AreThoseOfTheirRecipes) {
    const Application application;
    const auto root = Application::Options().assetsFolder.parent_path();
    for (const auto& [recipes, folder] : {std::pair("art/tracks.json", "assets/data/Levels"),
                                          {"art/built.json", "assets/data/Levels/Built"}}) {
        for (const Recipe& recipe : Recipe::ReadAll(root / recipes)) {
            const auto levels = root / folder;
            const LevelData shipped =
                LevelDataFormat::ReadShipped(nullptr, ReadFile(levels / "Data" / (recipe.id + ".data.qrux")));
            const std::string meta = ReadFile(levels / "Meta" / (recipe.id + ".meta.qrux"));
            // The track is compared by HaveSameTrack after reading, but the meta file as text, so
            // there even a change of layout counts as a difference.
            EXPECT_TRUE(HaveSameTrack(recipe.MakeData(), shipped) &&
                        Json::Write(recipe.MakeMeta(), Json::Dialect::File) == meta)
                << recipes << " tells of another " << recipe.id << ". ./tool ship makes it";
        }
    }
}
