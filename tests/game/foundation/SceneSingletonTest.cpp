/*
 * Checks where a scene singleton comes from: the first one placed in the scene, a new one made on
 * request, or the template that its class names.
 */
#include "engine/data/Type.h"
#include "game/foundation/SceneSingleton.h"
#include "tests/engine/data/AssetsTest.h"

namespace {

struct Catalogue : Utils::SceneSingleton<Catalogue> {};

struct Curtain : Utils::SceneSingleton<Curtain> {
    static constexpr std::string_view templatePath = "Services/Curtain";
    int volume = 0;
    ENGINE_DESCRIBE(Curtain, (SceneSingleton), volume)
};
ENGINE_TYPE(Curtain)

using SceneSingletonTest = AssetsTest;

}  // namespace

TEST_F(SceneSingletonTest, ThereIsOneAndItIsMadeWhenSomebodyAsks) {
    EXPECT_FALSE(Catalogue::hasInstance());
    Catalogue& placed = Engine::SceneObject::Create("placed").Add<Catalogue>();
    Catalogue& second = Engine::SceneObject::Create("second").Add<Catalogue>();
    EXPECT_EQ(&Catalogue::instance(), &placed);

    // Both must go, or the one that remains could be found and nothing new would have to be made.
    placed.object().RemoveNow();
    second.object().RemoveNow();
    EXPECT_FALSE(Catalogue::hasInstance());
    const Catalogue& made = Catalogue::instance();
    EXPECT_EQ(&Catalogue::instance(), &made);
}

TEST_F(SceneSingletonTest, ATemplateMakesTheOneThatNamesIt) {
    // A class with a templatePath gets no plain object in place of a missing template. The failure
    // does not last: once the file is written, the next call succeeds.
    EXPECT_THROW(Curtain::instance(), std::runtime_error);  // until there is one
    Write("templates/Services/Curtain.xml", "<Object><Curtain volume='7'/></Object>");
    EXPECT_EQ(Curtain::instance().volume, 7);
}
