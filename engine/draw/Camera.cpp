/*
 * Lists the active cameras of the scenes and converts points between world, viewport and screen.
 * Main, OnScreen and IntoTextures rest on Active. In converted points z is the distance along the
 * view direction, not a clip depth, so ScreenToWorld can undo WorldToScreen, and ScreenToRay gets
 * its line from two such points.
 */
#include "engine/draw/Camera.h"

#include "engine/core/Scene.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Screen.h"

#include <algorithm>

#include <glm/gtc/matrix_transform.hpp>

namespace Engine {

ENGINE_TYPE(Camera)

std::optional<Vector3> Ray::AtDepth(float depth) const {
    const float distance = (depth - origin.z) / direction.z;
    // Checked after the division: with a direction.z of 0 the quotient is infinite or NaN and is
    // thrown away here. Depths behind the origin give none.
    if (direction.z == 0 || distance < 0) return std::nullopt;
    return origin + direction * distance;
}

Camera* Camera::Main() {
    const auto all = OnScreen();
    return all.empty() ? nullptr : all.front();
}

std::vector<Camera*> Camera::OnScreen() {
    return Active(false);
}

std::vector<Camera*> Camera::IntoTextures() {
    return Active(true);
}

std::vector<Camera*> Camera::Active(bool hasTarget) {
    std::vector<Camera*> all;
    ForEachInScenes<Camera>([&](Camera& camera) {
        if (camera.isActive() && (camera.target != nullptr) == hasTarget) all.push_back(&camera);
    });
    // Stable, so cameras of equal depth keep the order of the scenes; Main takes the first, one of
    // the lowest depth.
    std::ranges::stable_sort(all, std::less(), &Camera::depth);
    return all;
}

Vector2 Camera::pictureSize() const {
    return target ? Vector2(target->image().width(), target->image().height())
                  : Vector2(Screen::width(), Screen::height());
}

glm::mat4 Camera::viewMatrix() const {
    const Transform& place = object().transform;
    return glm::mat4_cast(glm::inverse(place.rotation())) * glm::translate(glm::mat4(1), -place.position());
}

glm::mat4 Camera::ProjectionMatrix(float aspect) const {
    if (isOrthographic) {
        // orthographicSize is half the height: 5 with an aspect of 2 shows 20 by 10.
        const float halfWidth = orthographicSize * aspect;
        return glm::orthoLH_NO(-halfWidth, halfWidth, -orthographicSize, orthographicSize, nearPlane,
                               farPlane);
    }
    return glm::perspectiveLH_NO(glm::radians(fieldOfView), aspect, nearPlane, farPlane);
}

Vector3 Camera::WorldToViewport(const Vector3& point) const {
    const Vector4 seen = viewMatrix() * Vector4(point, 1);
    const Vector4 clip = projectionMatrix() * seen;
    return {clip.x / clip.w * 0.5f + 0.5f, clip.y / clip.w * 0.5f + 0.5f, seen.z};
}

Vector3 Camera::WorldToScreen(const Vector3& point) const {
    const Vector3 share = WorldToViewport(point);
    return {viewport.x * pictureSize().x + share.x * pixelWidth(),
            viewport.y * pictureSize().y + share.y * pixelHeight(), share.z};
}

Vector3 Camera::ScreenToWorld(const Vector3& point) const {
    const float x = (point.x - viewport.x * pictureSize().x) / pixelWidth() * 2 - 1;
    const float y = (point.y - viewport.y * pictureSize().y) / pixelHeight() * 2 - 1;
    const glm::mat4 projection = projectionMatrix();
    // What a perspective camera sees grows with the distance.
    const float spread = isOrthographic ? 1 : point.z;
    // Undoes the projection: its diagonal holds the scales of x and y, so dividing by them leads
    // back to view space.
    const Vector3 seen(x * spread / projection[0][0], y * spread / projection[1][1], point.z);
    const Transform& place = object().transform;
    return place.position() + place.rotation() * seen;
}

Ray Camera::ScreenToRay(const Vector2& point) const {
    // Two points at one pixel, one unit of depth apart, give the direction for both projections:
    // parallel rays when orthographic, spreading ones otherwise.
    const Vector3 origin = ScreenToWorld({point, nearPlane});
    return {origin, Normalize(ScreenToWorld({point, nearPlane + 1}) - origin)};
}

Image Camera::TakePicture(int width, int height) const {
    return Service<Painter>().Paint(*this, width, height);
}

}  // namespace Engine
