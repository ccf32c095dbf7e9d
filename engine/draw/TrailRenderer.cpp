/*
 * Each fixed step ages, adds and drops points along the object's path, and Collect turns what is
 * left into triangles for the camera that asks. Both work on the same list of points, in which
 * isStart cuts the trail into separate ribbons. Width and colour are worked out from a point's age
 * at drawing time, so the points store neither.
 */
#include "engine/draw/TrailRenderer.h"

#include "engine/core/Clock.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/draw/Camera.h"

#include <algorithm>

namespace Engine {

ENGINE_TYPE(TrailRenderer)

void TrailRenderer::OnFixedStep() {
    for (Point& point : points) point.age += Clock::fixedStepFloat;
    std::erase_if(points, [this](const Point& point) { return point.age > life; });

    const Vector3 place = object().transform.position();
    // TakeWay stands first so that it is called in each step, even when nothing is growing.
    const bool isFollowing = TakeWay() && isGrowing && points.size() > 1;
    isGrowing = isEmitting;
    if (!isEmitting) return;
    if (!isFollowing) points.push_back({place, 0, true});
    if (isFollowing) points.pop_back();
    points.push_back({place, 0, false});
    // The copy becomes the moving end, and the point before it stays. With a spacing of 0.1 and
    // 0.04 a step, points stay at 0.12, 0.24 and so on.
    if (glm::distance(place, points[points.size() - 2].position) >= spacing) points.push_back(points.back());
}

Bounds TrailRenderer::bounds() const {
    Bounds centres;
    float widest = 0;
    for (const Point& point : points) {
        centres.Enclose(point.position);
        widest = std::max(widest, width * FactorAt(widthOverLife, point.age / life));
    }
    return centres.isEmpty() ? centres : Bounds::FromCentre(centres.centre(), centres.size() + widest);
}

void TrailRenderer::Collect(const Camera& camera, std::vector<DrawCall>& calls) {
    MeshData& data = mesh.Edit();
    data.positions.clear();
    data.colours.clear();
    data.uvs.clear();
    data.parts.front().clear();
    for (size_t i = 0; i < points.size(); ++i) {
        const bool isJoined = i > 0 && !points[i].isStart;
        const bool isLast = i + 1 == points.size() || points[i + 1].isStart;
        // Both neighbours give the direction, so two pieces share their corners at a bend. At an
        // end the point itself takes the place of the missing neighbour.
        const Vector3 way = points[isLast ? i : i + 1].position - points[isJoined ? i - 1 : i].position;
        const float time = points[i].age / life;
        const Vector3 side = Normalize(glm::cross(way, camera.object().transform.forward())) *
                             (0.5f * width * FactorAt(widthOverLife, time));
        const Colour shown = (colour * colourOverLife.Evaluate(time)).ToLinear();
        for (const float edge : {0.0f, 1.0f}) {
            data.positions.push_back(points[i].position + side * (2 * edge - 1));
            data.colours.push_back(shown);
            data.uvs.emplace_back(time, edge);
        }
        const auto corner = static_cast<uint32_t>(2 * i);
        // Point 1 owns corners 2 and 3, so its triangles are 0, 1, 2 and 2, 1, 3.
        if (isJoined)
            for (const uint32_t ahead : {0, 1, 2, 2, 1, 3}) data.parts.front().push_back(corner - 2 + ahead);
    }
    Draw(mesh, calls);
}

}  // namespace Engine
