/*
 * Loads the program's real models and checks that their parts stand where they were modelled, then
 * feeds damaged copies to the loader. Resources::Load finds a model by its name and Instantiate
 * builds its parts below a given object, where FindDescendant picks them out. The tests depend on
 * the names and measures in the model files, so a changed model may need new numbers here.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/SceneObject.h"
#include "engine/data/FormatError.h"
#include "engine/data/Resources.h"
#include "engine/draw/Model.h"
#include "engine/draw/SkinnedMeshRenderer.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(ModelTest, StandsAsItWasModelled) {
    Application application;
    SceneObject& bike = SceneObject::Create("Bike");
    Resources::Load<Model>("Bike")->Instantiate(bike);
    const SceneObject* wheel = bike.FindDescendant("wheel_front");
    ASSERT_TRUE(wheel);
    EXPECT_LT(glm::length(wheel->transform.position() - Vector3(1.45f, 0.356f, 0)), 1e-3f);
    const Bounds bounds = wheel->Find<MeshRenderer>()->bounds();
    // The wheel touches the ground.
    EXPECT_NEAR(bounds.min.y, 0, 0.02f);
    EXPECT_NEAR(bounds.centre().x, 1.45f, 0.02f);

    // The camera looks at the rider's right side, so his left hand is farther away.
    SceneObject& rider = SceneObject::Create("Rider");
    Resources::Load<Model>("Rider")->Instantiate(rider);
    EXPECT_GT(rider.FindDescendant("hand.L")->transform.position().z, 0.2f);
    const auto* gloves = rider.FindDescendant("gloves")->Find<SkinnedMeshRenderer>();
    ASSERT_TRUE(gloves);
    EXPECT_EQ(gloves->bones.size(), 16u);
    // At rest the bones leave every position where it was modelled.
    for (size_t i = 0; i < gloves->bones.size(); ++i) {
        // At rest a bone's matrix undoes its bind pose, so the product must leave any point alone;
        // (1, 1, 1) would show a turn, a shift or a scaling.
        const glm::mat4 moved = gloves->bones[i]->transform.matrix() * gloves->mesh->data().bindPoses[i];
        EXPECT_LT(glm::length(Vector3(moved * Vector4(1, 1, 1, 1)) - Vector3(1)), 1e-3f) << i;
    }
}

TEST(ModelTest, RefusesBrokenFiles) {
    Application application;
    const std::string whole = ReadFile(application.options.assetsFolder / "models/Bike.glb");
    const std::filesystem::path broken = testing::TempDir() + "ModelTest.glb";
    // Nothing at all, a cut after 2000 bytes and a cut in the middle.
    for (const std::string& content :
         {std::string(), whole.substr(0, 2000), whole.substr(0, whole.size() / 2)}) {
        ReplaceFile(broken, content);
        EXPECT_THROW(Model::LoadAsset(broken.string()), FormatError) << content.size();
    }
    std::filesystem::remove(broken);
}
