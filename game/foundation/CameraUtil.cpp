/*
 * Converts lengths step by step: centimetres to inches, inches to pixels by the screen's density,
 * and pixels to world units by what the camera shows. Points go through the camera directly.
 */
#include "game/foundation/CameraUtil.h"

#include "engine/core/SceneObject.h"
#include "engine/draw/Screen.h"

using Engine::Camera;
using Engine::Vector2;
using Engine::Vector3;

namespace Utils::CameraUtil {

Vector3 ScreenToWorldPoint(const Vector2& screenPosition, const Camera& camera) {
    // The depth is the camera's distance from the plane z = 0: a camera at z = -10 gives 10.
    return camera.ScreenToWorld({screenPosition, -camera.object().transform.position().z});
}

Vector3 WorldToScreenPoint(const Vector3& worldPosition, const Camera& camera) {
    return camera.WorldToScreen(worldPosition);
}

Vector2 GetScreenSize(const Camera& camera) {
    return {camera.pixelWidth(), camera.pixelHeight()};
}

float InchesToScreen(float inches) {
    return Engine::Screen::dotsPerInch() * inches;
}

float CentimetersToScreen(float centimeters) {
    return InchesToScreen(CentimeterToInches(centimeters));
}

float FingerWidthInScreen() {
    return CentimetersToScreen(FingerWidthInCentimeters());
}

float InchesToWorld(float inches, const Camera& camera) {
    const float top = ScreenToWorldPoint({0, camera.pixelHeight()}, camera).y;
    const float bottom = ScreenToWorldPoint({0, 0}, camera).y;
    // The view's full height gives the world units per pixel: at 100 dots per inch, with 1000
    // pixels showing 10 units, one inch is 100 * 10 / 1000 = 1 unit.
    return InchesToScreen(inches) * (top - bottom) / camera.pixelHeight();
}

float CentimetersToWorld(float centimeters, const Camera& camera) {
    return InchesToWorld(CentimeterToInches(centimeters), camera);
}

float FingerWidthInWorld(const Camera& camera) {
    return CentimetersToWorld(FingerWidthInCentimeters(), camera);
}

}  // namespace Utils::CameraUtil
