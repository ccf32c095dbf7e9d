/*
 * Checks how a service is found or made. Service takes a component that is already in the scene,
 * or else makes one, while FindService only looks. A component type with a templatePath is made
 * from that template, and asking for it throws as long as the template is missing.
 */
#include "engine/data/Service.h"

#include "engine/data/Type.h"
#include "tests/engine/data/AssetsTest.h"

using Engine::FindService, Engine::Service;

namespace {

struct Catalogue : Engine::Component {};

struct Curtain : Engine::Component {
    static constexpr std::string_view templatePath = "Services/Curtain";
    int volume = 0;
    ENGINE_DESCRIBE(Curtain, (Engine::Component), volume)
};
ENGINE_TYPE(Curtain)

using ServiceTest = AssetsTest;

}  // namespace

TEST_F(ServiceTest, ThereIsOneAndItIsMadeWhenSomebodyAsks) {
    EXPECT_FALSE(FindService<Catalogue>());
    Catalogue& placed = Engine::SceneObject::Create("placed").Add<Catalogue>();
    Catalogue& second = Engine::SceneObject::Create("second").Add<Catalogue>();
    EXPECT_EQ(&Service<Catalogue>(), &placed);

    // Both have to go, or Service would find the one left over.
    placed.object().RemoveNow();
    second.object().RemoveNow();
    EXPECT_FALSE(FindService<Catalogue>());
    const Catalogue& made = Service<Catalogue>();
    EXPECT_EQ(&Service<Catalogue>(), &made);
}

TEST_F(ServiceTest, ATemplateMakesTheOneThatNamesIt) {
    EXPECT_THROW(Service<Curtain>(), std::runtime_error);  // until there is one
    // The path is templatePath below the templates folder; 7 instead of the default 0 proves that
    // the template was used.
    Write("templates/Services/Curtain.xml", "<Object><Curtain volume='7'/></Object>");
    EXPECT_EQ(Service<Curtain>().volume, 7);
}
