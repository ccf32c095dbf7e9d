/*
 * Shows a brand's picture, logo and texts, and counts down the seconds until it may be closed.
 * OnFrame adds up the time, and the close button and the back button both obey canClose().
 */
#include "game/shell/Poster.h"

#include "engine/core/Application.h"
#include "engine/data/Resources.h"
#include "engine/data/Type.h"

#include <algorithm>
#include <cmath>

using namespace Engine;

ENGINE_TYPE(Poster)

void Poster::Init(const std::string& brand) {
    picture->texture = Resources::Load<Texture>("Posters/" + brand);
    logo->texture = Resources::Load<Texture>("Brands/" + brand);
    title->SetTerm("Poster/" + brand);
    line->SetTerm("Poster/" + brand + "_line");
}

void Poster::OnFrame() {
    // Unscaled time lets the countdown go on when the game's time is slowed or stopped.
    timeShown += Application::Current().clock.unscaledFrameTime;
    // Rounds up, so 0.2 seconds left still show as 1, and never goes below 0.
    secondsLeft->text = std::to_string(std::lround(std::ceil(std::max(secondsToLook - timeShown, 0.0))));
    waiting->SetActive(!canClose());
    closeButton->SetActive(canClose());
}

void Poster::OnClickBack() {
    if (canClose()) Close();
}
