/*
 * Switches a list row between a track and a wheel. Whether getSpinnerFill is set decides if
 * OnFrame has a wheel to draw.
 */
#include "game/tracks/TrackRow.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "engine/math/Quaternion.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(TrackRow)

void TrackRow::ShowTrack(const std::string& name, LevelEnvironmentType environment,
                         std::string_view variation) {
    // Without this a row that showed the wheel before would go on drawing it in each frame.
    getSpinnerFill = nullptr;
    normalEntry->SetActive(true);
    spinnerEntry->SetActive(false);
    world->texture = LevelEnvironmentTypeMethods::LoadPicture(environment, variation);
    trackName->text = name;
}

void TrackRow::ShowSpinner(std::function<float()> fill) {
    getSpinnerFill = std::move(fill);
    normalEntry->SetActive(false);
    spinnerEntry->SetActive(true);
    // Draws the wheel at once, so that it does not show its former state until the next frame.
    OnFrame();
}

void TrackRow::OnFrame() {
    if (!getSpinnerFill) return;
    constexpr float turnsInSecond = -0.8f;
    const float fill = getSpinnerFill();
    const double time = Application::Current().clock.unscaledTime;
    // It appears in the second half of the pull, so that a short one means nothing.
    spinnerImage->amount = std::clamp(fill * 2 - 1, 0.f, 1.f);
    // At -0.8 turns a second, 1 second gives -288 degrees. The remainder is taken in double,
    // before the cast to float, to stay exact at large times.
    const float turn = fill < 1 ? 0 : static_cast<float>(std::fmod(time * turnsInSecond, 1)) * 360;
    spinnerImage->object().transform.SetLocalRotation(AngleAxis(turn, {0, 0, 1}));
}
