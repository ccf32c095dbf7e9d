/*
 * Fits a square box in the sun's axes around the part of a camera's view between two distances.
 * The eight corners of that part give a centre and a radius; the centre is then snapped to whole
 * pixels, and the turn into the sun's axes is joined with the projection of the box.
 */
#include "engine/draw/ShadowArea.h"

#include "engine/math/Bounds.h"
#include "engine/math/Quaternion.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include <glm/gtc/matrix_transform.hpp>

namespace Engine {

ShadowArea ShadowArea::Around(const glm::mat4& fromClip, const Vector3& eye, const Vector3& gaze,
                              float nearest, float farthest, const Vector3& toSun, int mapSize) {
    std::vector<Vector3> corners;
    Bounds seen;
    for (const float x : {-1.0f, 1.0f})
        for (const float y : {-1.0f, 1.0f}) {
            const Vector4 front = fromClip * Vector4(x, y, -1, 1), back = fromClip * Vector4(x, y, 1, 1);
            const Vector3 origin = Vector3(front) / front.w;
            const Vector3 way = Vector3(back) / back.w - origin;
            // How deep the front plane lies along the gaze. With planes at 1 and 101 metres, a
            // distance of 51 is (51 - 1) / 100 = 0.5 of the way.
            const float start = glm::dot(origin - eye, gaze);
            for (const float distance : {nearest, farthest}) {
                corners.push_back(origin + way * ((distance - start) / glm::dot(way, gaze)));
                seen.Enclose(corners.back());
            }
        }
    // A ball around them has the same size whatever way the camera looks.
    float radius = 0;
    for (const Vector3& corner : corners) radius = std::max(radius, glm::length(corner - seen.centre()));
    // Rounding up absorbs small errors of calculation that would otherwise change the size of a
    // pixel from picture to picture.
    radius = std::ceil(radius);

    const glm::mat4 turn = glm::mat4_cast(glm::inverse(LookRotation(-toSun)));
    Vector3 middle(turn * Vector4(seen.centre(), 1));
    const float pixel = 2 * radius / static_cast<float>(mapSize);
    // With a radius of 64 and 1024 pixels, a pixel is 0.125 metres, and 3.3 becomes 26 * 0.125 =
    // 3.25.
    middle.x = std::floor(middle.x / pixel) * pixel;
    middle.y = std::floor(middle.y / pixel) * pixel;
    constexpr float reachTowardsSun = 200;  // metres from which things still throw a shadow into the area
    const glm::mat4 box =
        glm::orthoLH_NO(middle.x - radius, middle.x + radius, middle.y - radius, middle.y + radius,
                        middle.z - radius - reachTowardsSun, middle.z + radius);
    return {box * turn, radius};
}

}  // namespace Engine
