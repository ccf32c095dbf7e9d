/*
 * Composes a part on a stage of its own, fits the camera to it and then turns it in each frame. A
 * new part replaces the stage, and without a stage OnFrame does nothing.
 */
#include "game/showroom/BikePartModel.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "engine/math/Quaternion.h"
#include "engine/ui/Rectangle.h"
#include "game/graphics/BikeGraphicsComposer.h"

#include <algorithm>
#include <cmath>

using namespace Engine;

ENGINE_TYPE(BikePartModel)

void BikePartModel::SetBikePart(BikePart part) {
    Clear();
    SetStage("Menu/Components/BikePartModel");
    auto& composer = *stage->FindInChildren<BikeGraphicsComposer>();
    composer.Compose(std::move(part)).Done(composer, [this, &composer] {
        const auto& figure = *composer.object().FindInChildren<SkinnedMeshRenderer>();
        const Bounds box = figure.mesh->bounds();
        if (box.isEmpty()) return;
        constexpr float margin = 1.1f, tilt = 0.25f;  // the turntable's
        const Vector3 half = box.size() / 2.0f;
        // Moves the middle of the part to the axis, so that it does not swing about while it
        // turns.
        composer.object().transform.SetLocalPosition(-box.centre());
        const float radius = std::hypot(half.x, half.z);
        const Vector2 place = rectangle().size();
        // The part must fit at any angle, so its reach across is the radius of its box. With
        // halves of 0.3, 0.2 and 0.4 that is 0.5; a square picture then takes the larger of 0.325
        // and 0.5, times 1.1, which is 0.55.
        camera()->orthographicSize =
            std::max(half.y + tilt * radius, radius * place.y / std::max(place.x, 1.f)) * margin;
    });
}

void BikePartModel::Clear() {
    RemoveStage();
    texture = nullptr;
}

void BikePartModel::OnFrame() {
    constexpr float speed = 45;  // degrees per second
    if (!stage) return;
    Transform& turntable = stage->FindChild("Turntable")->transform;
    const auto time = static_cast<float>(Application::Current().clock.unscaledFrameTime);
    // Unscaled time keeps it turning when the game's time is slowed; a full turn takes 8 seconds.
    turntable.SetLocalRotation(turntable.localRotation() * AngleAxis(speed * time, {0, 1, 0}));
}
