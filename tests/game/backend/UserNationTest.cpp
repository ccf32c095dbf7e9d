/*
 * Checks that the nation and region tables load and can be searched, that contradictory tables are
 * refused, and that a flag picture is fetched from a web server. Loading only settles while the
 * application runs, so the table tests run it for a moment before they look at the result. The
 * flag test changes the server's answer under way to go from a failed download to a good one.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Culture.h"
#include "engine/data/Service.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Rectangle.h"
#include "game/backend/CountryFlag.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserNation.h"
#include "tests/TemporaryFolder.h"
#include "tests/WebServer.h"

#include <gtest/gtest.h>

using namespace ZarvoNet;
using Qrux::UserNation;

TEST(UserNationTest, TheTablesOfTheGameAreWhole) {
    Engine::Application application;
    const auto loaded = UserNation::LoadNations(application.helper());
    application.RunFor(0.1);
    ASSERT_TRUE(loaded.isResolved()) << loaded.failure().message;
    EXPECT_GT(UserNation::nations().size(), 200u);
    // The flag files are named after the id in lower case, such as se.png for SE, so a new nation
    // in the table needs its picture too.
    for (const UserNation& nation : UserNation::nations())
        EXPECT_TRUE(exists(application.options.assetsFolder / "flags" /
                           (Engine::Culture::invariant.ToLower(nation.id) + ".png")))
            << nation.id;
    const UserNation& sweden = *UserNation::GetNation("SE");
    EXPECT_EQ(sweden.TryGetNativeName(), "Sverige");
    EXPECT_EQ(sweden.GetRegion("AC")->TryGetNativeName(), "Västerbottens län");
    EXPECT_EQ(sweden.GetRegion("ZZ"), nullptr);
    EXPECT_EQ(UserNation::GetNation(""), nullptr);
    EXPECT_EQ(UserNation::GetNation("ZZ"), nullptr);
}

TEST(UserNationTest, TablesThatDoNotFitTogetherAreRefused) {
    // The three pairs are a nation listed twice, a region listed twice within one nation, and a
    // region whose nation NO is not in the nations table.
    for (const auto& [nations, regions] :
         {std::pair("SE,a,\nSE,b,\n", ""), {"SE,a,\n", "SE,A,x,\nSE,A,y,\n"}, {"SE,a,\n", "NO,A,x,\n"}}) {
        const TemporaryFolder folder;
        Engine::ReplaceFile(folder.path / "data" / "Nations.csv", nations);
        Engine::ReplaceFile(folder.path / "data" / "Regions.csv", regions);
        Engine::Application application({.assetsFolder = folder.path});
        const auto loaded = UserNation::LoadNations(application.helper());
        application.RunFor(0.1);
        EXPECT_TRUE(loaded.isRejected()) << nations << regions;
    }
}

TEST(CountryFlagTest, TriesAgainFromTimeToTimeAndTakesTheShapeOfTheFlag) {
    std::string answer = "no picture";
    // The answer is captured by reference, so assigning to it later changes what the next request
    // gets.
    const WebServer server([&](const auto&) { return WebServer::Answer{answer}; });
    Engine::Application application;
    Engine::Service<GlobalSettings>().serverUrl = server.address();
    auto& picture = Engine::SceneObject::Create("flag").Add<Engine::Picture>();
    picture.rectangle().SetSize({10, 10});
    picture.object().Add<CountryFlag>().SetNation("SE");
    // A single request in nine seconds shows that a failure is not followed by a new try in each
    // frame. The next try has to come within the two seconds run further down.
    application.RunFor(9);
    EXPECT_EQ(server.requests().size(), 1u);
    // The server's address already ends with a slash, hence the two at the front of the path.
    EXPECT_EQ(server.requests()[0].path, "//flags/png250px/se.png");
    EXPECT_FALSE(picture.texture);

    answer = Engine::Image(8, 5).ToPng();
    application.RunFor(2);
    EXPECT_TRUE(picture.texture);
    // The height of 10 stays and the width follows the picture: 10 * 8 / 5 = 16.
    EXPECT_EQ(picture.rectangle().size(), Engine::Vector2(16, 10));

    picture.object().SetActive(false);
    picture.object().Find<CountryFlag>()->SetNation("BR");
    // No frame has run since the nation changed, so the old picture must be gone at once and not
    // only when the new one arrives.
    EXPECT_FALSE(picture.texture) << "the flag of another nation";
}
