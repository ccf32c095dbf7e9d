/*
 * Builds whole levels in two environments and inspects what is drawn, mostly by walking over the
 * MeshRenderers below the level. The fixture makes the level object from the environment under
 * test and a generated track; Build() hands that track over and lets time pass until the scenery
 * stands. Tests change the data, the settings or the scenery's lists first and then build again on
 * the same level. Light variations are checked through LevelEffects, and the last test covers a
 * particle effect that needs no level.
 */
#include "engine/core/Application.h"
#include "engine/data/Enum.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/ParticleSystem.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Settings.h"
#include "game/levels/Level.h"
#include "game/levels/LevelEffects.h"
#include "game/levels/LevelEnvironmentType.h"
#include "game/levels/LevelMeta.h"
#include "game/levels/LevelRandomParticle.h"
#include "game/levels/LevelScenery.h"
#include "game/levels/TrackGenerator.h"

#include <set>

#include <gtest/gtest.h>

using namespace Engine;

namespace {

class LevelSceneryTest : public testing::TestWithParam<LevelEnvironmentType> {
protected:
    // Generator seed and options are fixed, so differences between two builds come from what a
    // test changes.
    LevelSceneryTest() { data.trackData = TrackGenerator(5).Generate({.length = 150, .laps = 2}); }

    // Building goes on over several frames, hence the run before the result is read. A failed
    // check in here leaves this function but not the test that called it, since a fatal failure of
    // GoogleTest just returns.
    void Build() {
        const Promise<> built = level.Build(data);
        application.RunFor(0.1);
        if (built.isRejected()) FAIL() << built.failure().message;
        ASSERT_TRUE(built.isResolved());
    }

    // All that is drawn, with its place: the same text means the same picture.
    std::string Contents() {
        std::string text;
        level.object().ForEach<MeshRenderer>([&](const MeshRenderer& renderer) {
            const Vector3 centre = renderer.bounds().centre();
            text += renderer.object().name + " " + std::to_string(centre.x) + " " + std::to_string(centre.y) +
                    "\n";
        });
        return text;
    }

    // Must be declared before level, whose initialiser already creates scene objects, and so is
    // also destroyed after it.
    Application application;
    LevelData data;
    Level& level = *LevelEnvironmentTypeMethods::LoadLevel(GetParam())->Instantiate().Find<Level>();
};

}  // namespace

INSTANTIATE_TEST_SUITE_P(Environments, LevelSceneryTest,
                         testing::Values(LevelEnvironmentType::Egypt, LevelEnvironmentType::Iceland),
                         [](const auto& test) { return NameOf(test.param); });

TEST_P(LevelSceneryTest, WheelsStandOnTheGroundThatIsSeen) {
    Build();
    int checked = 0;
    level.object().ForEach<MeshRenderer>([&](const MeshRenderer& renderer) {
        if (renderer.object().name != "Track") return;
        const MeshData& mesh = renderer.mesh->data();
        for (size_t i = 0; i < mesh.positions.size(); ++i) {
            const Vector3& place = mesh.positions[i];
            // Leaves the part the wheels can touch: at most 1.7 m to either side of the middle,
            // and surfaces that face upwards. Walls and undersides would have other heights at the
            // same x.
            if (std::abs(place.z) > 1.7f || mesh.normals[i].y < 0.2f) continue;
            ASSERT_NEAR(place.y, level.GetCachedElevation(place.x), 0.04f) << place.x << " " << place.z;
            ++checked;
        }
    });
    // Makes sure that the filter above has not skipped nearly everything, in which case the test
    // would pass without proving much.
    EXPECT_GT(checked, 10000);
}

TEST_P(LevelSceneryTest, TheSeedDecidesWhatStandsWhere) {
    Build();
    const std::string first = Contents();
    // The second build on the same level must replace the first. Scenery left over from it would
    // appear twice in the text.
    Build();
    EXPECT_EQ(Contents(), first);
    data.seed = 5;
    Build();
    EXPECT_NE(Contents(), first);
}

TEST_P(LevelSceneryTest, LeavesOutGrassAndPebblesWhenThePlayerWants) {
    const auto countCorners = [this] {
        Build();
        size_t small = 0, large = 0;
        level.object().ForEach<MeshRenderer>([&](const MeshRenderer& renderer) {
            const bool isBatch = renderer.object().name == "Batch";
            (isBatch ? small : large) += renderer.mesh->data().positions.size();
        });
        return std::pair(small, large);
    };
    const auto [small, large] = countCorners();
    // Takes effect with the next Build(), which countCorners calls. Batches must lose more than a
    // fifth of their corners, everything else must stay as it was.
    UserDataManager::Get<ZarvoNet::Qrux::UserData::Settings>().data.graphicsTrackDetails = 0;
    const auto [fewer, same] = countCorners();
    EXPECT_LT(fewer, 0.8 * static_cast<double>(small));
    EXPECT_EQ(same, large);
}

TEST_P(LevelSceneryTest, StandsOnlyAroundTheCamera) {
    // 40 laps of about 150 m make some 6000 m, so all the places looked from below lie on the
    // course.
    data.trackData.laps = 40;
    Build();
    auto& camera = SceneObject::Create("Camera").Add<Camera>();
    const auto lookFrom = [&](float x) {
        camera.object().transform.SetPosition({x, 0, -11});
        // The scenery follows the camera while the application runs, so it needs time after each
        // jump.
        application.RunFor(1);
        int things = 0;
        bool hasGround = false;
        level.object().ForEach<MeshRenderer>([&](const MeshRenderer& renderer) {
            const Bounds box = renderer.bounds();
            hasGround |= renderer.object().name == "Track" && box.min.x <= x && x <= box.max.x;
            ++things;
        });
        EXPECT_TRUE(hasGround) << x;
        return things;
    };
    const int few = lookFrom(150);
    // If pieces stayed behind or the whole course were built, the count would grow far beyond that
    // of the first place.
    for (const float x : {1000.0f, 3000.0f, 5000.0f}) EXPECT_LT(lookFrom(x), 3 * few) << x;
    // Back at the first place nearly the same number must stand there, so things are taken away as
    // well as added.
    EXPECT_NEAR(lookFrom(150), few, 0.1 * few);
}

TEST_P(LevelSceneryTest, CanGoWhileItIsBuilt) {
    const auto built = level.Build(data);
    // One frame starts the work, then the level goes in the middle of it. The rest must stop
    // without touching what is gone, and the promise stays open: neither success nor failure is
    // reported.
    application.RunFrame();
    level.object().RemoveNow();
    application.RunFor(0.1);
    EXPECT_TRUE(built.isPending());
}

TEST_P(LevelSceneryTest, FailuresReachWhoWaits) {
    const auto build = [&] {
        const Promise<> built = level.Build(data);
        application.RunFor(0.1);
        return built;
    };
    // Each step takes away the cause of the failure before it, so each rejection has a reason of
    // its own. The last build shows that the same level can still be built after three failures.
    data.trackData.laps = 0;
    EXPECT_TRUE(build().isRejected());
    data.trackData.laps = 1;
    LevelScenery& scenery = *level.object().Find<LevelScenery>();
    scenery.layers.front().pieces = {"Unicorn"};
    EXPECT_TRUE(build().isRejected());
    scenery.layers.clear();
    // Tiles are laid one after another, so one without length would never get to the end of the
    // course.
    scenery.tiles = {"Arm"};  // has next to no length
    EXPECT_TRUE(build().isRejected());
    scenery.tiles.clear();
    EXPECT_TRUE(build().isResolved());
}

TEST_P(LevelSceneryTest, HasALightForEveryVariation) {
    LevelEffects& effects = *level.object().Find<LevelEffects>();
    // Ends with "default", so the loop checks a change in both directions: the sky of the chosen
    // variation is on and the others are off.
    for (const std::string_view name : {"evening", "default"}) {
        EXPECT_TRUE(effects.HasVariation(name));
        effects.SetVariation(name);
        EXPECT_EQ(effects.currentSetting().variation, name);
        for (const auto& setting : effects.settings)
            EXPECT_EQ(setting.sky->isActive(), setting.variation == name);
    }
    for (const auto& setting : effects.settings) {
        EXPECT_GT(setting.fogSkyColor().b, 0) << setting.variation;
        EXPECT_GT(setting.trackFogColor().b, 0) << setting.variation;
        // The sun stands ahead of the racers, so what falls away from them is brighter than what rises.
        EXPECT_GT(setting.LightingRamp(0.4f).g, setting.LightingRamp(0.9f).g) << setting.variation;
    }
    // Leaves the default first; otherwise an unknown name that changed nothing would look like the
    // fallback.
    effects.SetVariation("evening");
    effects.SetVariation("never heard of");
    EXPECT_EQ(effects.currentSetting().variation, "default");
}

TEST_P(LevelSceneryTest, EveryVariationHasAPictureOfItsOwn) {
    using LevelEnvironmentTypeMethods::LoadPicture;
    std::set<std::shared_ptr<Texture>> pictures;
    const auto& settings = level.object().Find<LevelEffects>()->settings;
    for (const auto& setting : settings) {
        const auto picture = LoadPicture(GetParam(), setting.variation);
        // insert() reports false for a pointer that is already in the set, so two variations that
        // share a picture fail here, as does one without any.
        EXPECT_TRUE(picture && pictures.insert(picture).second) << setting.variation;
    }
    // A name that leads to another folder is treated like an unknown variation and gives the
    // default picture. Comparing pointers works because the same picture is loaded as the same
    // object.
    EXPECT_EQ(LoadPicture(GetParam(), "../Icons/heart"), LoadPicture(GetParam(), "default"));
}

TEST_P(LevelSceneryTest, EveryVariationCanBeBuilt) {
    const LevelEffects& effects = *level.object().Find<LevelEffects>();
    data.meta = std::make_shared<LevelMeta>();
    for (const auto& setting : effects.settings) {
        SCOPED_TRACE(setting.variation);
        // Build() takes the variation from the meta, so nothing here calls SetVariation itself.
        data.meta->environmentVariation = setting.variation;
        Build();
        EXPECT_EQ(effects.currentSetting().variation, setting.variation);
    }
}

TEST(LevelRandomParticleTest, PlaysNowAndThen) {
    Application application;
    SceneObject& object = SceneObject::Create("Geyser");
    // Hidden while it is put together, so that the effect starts with the values set below and not
    // with its defaults.
    object.SetActive(false);
    auto& particles = SceneObject::Create("Steam", &object).Add<ParticleSystem>();
    particles.playsWhenShown = false;
    particles.duration = 0.5f;
    particles.rateOverTime = 60;
    auto& effect = object.Add<LevelRandomParticle>();
    // Equal ends take the chance out of the delay, which is why an exact number of plays can be
    // expected.
    effect.randomStartDelayTime = {2, 2};  // and no sounds
    object.SetActive(true);
    int plays = 0;
    // 90 steps of 0.1 s make 9 s. A play is counted at the step where the particles change from
    // still to playing, so one that lasts several steps counts once.
    for (int i = 0; i < 90; ++i) {
        const bool wasPlaying = particles.isPlaying();
        application.RunFor(0.1);
        plays += particles.isPlaying() && !wasPlaying;
    }
    EXPECT_EQ(plays, 4);
}
