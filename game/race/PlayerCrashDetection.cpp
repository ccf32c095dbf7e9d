/*
 * OnCreate listens to the wheels, and a touch of either sets IsCrashing on the animator found
 * below this object.
 */
#include "game/race/PlayerCrashDetection.h"

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/motion/Animator.h"

ENGINE_TYPE(PlayerCrashDetection)

void PlayerCrashDetection::OnCreate() {
    // A wheel may be left unset; the other still works.
    for (Engine::RigidBody* wheel : {frontWheelDetector.get(), rearWheelDetector.get()})
        if (wheel) wheel->onTouch.Add(*this, [this](const auto& touch) { OnCollision(touch); });
}

void PlayerCrashDetection::OnCollision(const Engine::RigidBody::Touch& touch) {
    Engine::Log::Info("Oj! Olyckan har varit framme: " + (touch.other ? touch.other->name : ""));
    if (auto* figure = object().FindInChildren<Engine::Animator>()) figure->Set("IsCrashing", 1);
}
