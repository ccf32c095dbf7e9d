/*
 * Builds a small scene of landscape, bike and rider and moves camera and rider in slow sine waves.
 * OnCreate loads the models, remembers how chest and head are turned at rest, and adds sun, fog
 * and camera. OnFrame then computes each pose anew from the clock and those rest rotations, so
 * nothing adds up from frame to frame.
 */
#include "game/scenes/Quarry.h"

#include "engine/core/Application.h"
#include "engine/data/Resources.h"
#include "engine/data/Type.h"
#include "engine/draw/Atmosphere.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Light.h"
#include "engine/draw/Model.h"
#include "engine/input/Keys.h"

#include <cmath>
#include <numbers>

using namespace Engine;

ENGINE_TYPE(Quarry)

namespace {

const Vector3 bikeMiddle(-0.35f, 0.85f, 0);

// From -1 to 1 and back, once in a number of seconds.
float Swing(double seconds, double offset = 0) {
    // Swing(4) is 0 at 0 seconds, 1 at 1 second and -1 at 3 seconds; the offset moves that wave in
    // time.
    const double time = Application::Current().clock.time + offset;
    return static_cast<float>(std::sin(time / seconds * 2 * std::numbers::pi));
}

}  // namespace

void Quarry::OnCreate() {
    Resources::Load<Model>("Quarry")->Instantiate("Landscape", &object());
    SceneObject& bike = Resources::Load<Model>("Bike")->Instantiate("Bike", &object());
    SceneObject& rider = Resources::Load<Model>("Rider")->Instantiate("Rider", &bike);
    bike.transform.SetLocalPosition({-1.1f, -0.01f, 0});
    bike.transform.SetLocalRotation(AngleAxis(-1.9f, {0, 0, 1}));  // as the ground lies under its wheels
    chest = rider.FindDescendant("chest");
    head = rider.FindDescendant("head");
    // Taken after the bike was tilted, since these are rotations in the world and contain that
    // tilt.
    chestAtRest = chest->transform.rotation();
    headAtRest = head->transform.rotation();

    AddSunlight();
    camera = SceneObject::Create("Camera", &object());
    camera->Add<Camera>().hasLensEffects = true;
    PlaceCamera();
}

void Quarry::AddSunlight() {
    SceneObject& sun = SceneObject::Create("Sun", &object());
    sun.transform.SetLocalRotation(LookRotation({-0.472f, -0.755f, 0.456f}));
    sun.Add<Light>();
    const auto air = [](float distance, float share, const char* colour) {
        return Atmosphere::FogLayer{distance, share, Colour::Parse(colour, Colour::white)};
    };
    // The fog grows from no share at 16 to 0.95 at 1500, so what is near stays clear.
    sun.Add<Atmosphere>().SetFog({air(0, 0, "#FFD9A6"), air(16, 0, "#FFD9A6"), air(45, 0.14f, "#FFD2A4"),
                                  air(110, 0.42f, "#F9C9AC"), air(260, 0.7f, "#EFC6B8"),
                                  air(600, 0.84f, "#DDC3C8"), air(1500, 0.95f, "#EAD3CC")});
}

void Quarry::OnFrame() {
    if (Keys::wentDown(Key::Escape)) Application::Current().Quit();
    PlaceCamera();
    MoveRider();
}

// To and fro on the open side of the quarry.
void Quarry::PlaceCamera() {
    // Swings between -30 and 2 degrees, while the distance goes from 4.5 to 5.9.
    const Quaternion around = AngleAxis(16 * Swing(40, -3.5) - 14, {0, 1, 0});
    const float distance = 5.2f + 0.7f * Swing(31);
    camera->transform.SetLocalPosition(bikeMiddle + around * Vector3(0, 0.09f * distance, -distance));
    const Vector3 target = bikeMiddle + Vector3(0.25f, 0.12f, 0);
    camera->transform.SetLocalRotation(LookRotation(target - camera->transform.localPosition()));
}

// He breathes and looks around.
void Quarry::MoveRider() {
    chest->transform.SetRotation(AngleAxis(0.6f * Swing(3.4), {0, 0, 1}) * chestAtRest);
    // At most 14 + 14 + 6 = 34 degrees and at least -6, so he looks mostly to one side.
    const float towardsCamera = 14 + 14 * Swing(11, 1) + 6 * Swing(4.7);
    // The head comes after the chest, so that its rotation in the world holds even if the chest
    // carries it.
    head->transform.SetRotation(AngleAxis(towardsCamera, {0, 1, 0}) * AngleAxis(3 * Swing(7), {0, 0, 1}) *
                                headAtRest);
}
