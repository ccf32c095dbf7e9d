#pragma once

#include "engine/draw/Camera.h"

/// Converts between the screen, which is measured in pixels from its lower left corner, and the plane z = 0
/// of the world.
namespace Utils::CameraUtil {

/// What lies under a point of the screen, for a camera that looks along the z axis.
Engine::Vector3 ScreenToWorldPoint(const Engine::Vector2& screenPosition, const Engine::Camera& camera);
/// x and y in pixels, z the distance from the camera.
Engine::Vector3 WorldToScreenPoint(const Engine::Vector3& worldPosition, const Engine::Camera& camera);
Engine::Vector2 GetScreenSize(const Engine::Camera& camera);

constexpr float InchesToCentimeter(float inches) {
    return inches * 2.54f;
}
constexpr float CentimeterToInches(float centimeters) {
    return centimeters / 2.54f;
}
constexpr float FingerWidthInCentimeters() {
    return 1;
}

float InchesToScreen(float inches);
float CentimetersToScreen(float centimeters);
float FingerWidthInScreen();

/// How long something in the world is that covers this length of the screen.
float InchesToWorld(float inches, const Engine::Camera& camera);
float CentimetersToWorld(float centimeters, const Engine::Camera& camera);
float FingerWidthInWorld(const Engine::Camera& camera);

}  // namespace Utils::CameraUtil
