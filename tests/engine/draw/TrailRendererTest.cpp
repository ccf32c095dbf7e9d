/*
 * Moves an object along the x axis in small frames, switches its trail off and on, and looks in
 * the collected mesh for the places that the ribbon covers. Pieces must stay where they were
 * emitted, leave a gap where nothing was, and vanish with age.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/draw/Camera.h"
#include "engine/draw/TrailRenderer.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(TrailRendererTest, HangsWhereItsObjectWentWhileItEmitted) {
    Application application;
    TrailRenderer& trail = SceneObject::Create("Trail").Add<TrailRenderer>();
    const Camera& camera = SceneObject::Create("Camera").Add<Camera>();
    const auto move = [&](float from, float to) {
        // Quarters are exact in a float, so the loop does reach its last place.
        for (float x = from; x <= to; x += 0.25f) {
            trail.object().transform.SetPosition({x, 0, 0});
            application.RunFrame();
        }
    };
    // Whether the ribbon covers a place.
    const auto covers = [&](float x) {
        // Collected anew for each question; front() needs at least one draw call, even when the
        // ribbon has run out.
        std::vector<DrawCall> calls;
        trail.Collect(camera, calls);
        const MeshData& data = calls.front().mesh->data();
        const std::vector<uint32_t>& corners = data.parts.front();
        // A triangle covers x if its first and third corners lie on different sides of it.
        for (size_t i = 0; i < corners.size(); i += 3)
            if ((data.positions[corners[i]].x < x) != (data.positions[corners[i + 2]].x < x)) return true;
        return false;
    };
    move(0, 3);
    EXPECT_TRUE(covers(0.1f));
    EXPECT_TRUE(covers(2.9f));
    trail.isEmitting = false;
    move(3, 4);
    trail.isEmitting = true;
    move(4, 5);
    EXPECT_TRUE(covers(2.9f));
    EXPECT_FALSE(covers(3.5f));
    EXPECT_TRUE(covers(4.9f));
    EXPECT_NEAR(trail.bounds().max.x, 5.1f, 0.01f);

    for (int i = 0; i < 40; ++i) application.RunFrame();  // it stands still for longer than a piece stays
    EXPECT_FALSE(covers(4.9f));
    move(5, 6);
    EXPECT_TRUE(covers(5.1f));
}
