/*
 * Checks the way between screen and world for an orthographic and a perspective camera, on the
 * plane z = 0. A finger's width is taken into the world and back to the screen, where it must have
 * its first size again.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "game/foundation/BoundsUtil.h"
#include "game/foundation/CameraUtil.h"

#include <gtest/gtest.h>

using namespace Engine;
using namespace Utils;

TEST(CameraUtil, MeasuresFingersInTheWorldForBothKindsOfCameras) {
    Application application;
    Camera& camera = SceneObject::Create("Camera").Add<Camera>();
    camera.object().transform.SetPosition({3, 4, -10});
    for (const bool isOrthographic : {true, false}) {
        camera.isOrthographic = isOrthographic;
        const Vector3 corner = CameraUtil::ScreenToWorldPoint({0, 0}, camera);
        EXPECT_NEAR(corner.z, 0, 1e-4f);
        const float finger = CameraUtil::FingerWidthInWorld(camera);
        const Vector3 end = CameraUtil::WorldToScreenPoint({corner.x + finger, corner.y, 0}, camera);
        EXPECT_NEAR(end.x, CameraUtil::FingerWidthInScreen(), 0.01f);
        EXPECT_NEAR(end.y, 0, 0.01f);
        // The rest measures the box an orthographic camera sees, which a perspective one does not
        // have.
        if (!isOrthographic) continue;
        const Bounds view = BoundsUtil::FromOrthoView(camera);
        EXPECT_NEAR(glm::distance(view.min, corner), 0, 0.001f);
        // Halfway to a box without size the height is halved, and orthographicSize is half the
        // height of the view.
        EXPECT_NEAR(BoundsUtil::Lerp(view, {corner, corner}, 0.5f).size().y, camera.orthographicSize, 0.001f);
    }
}
