/*
 * Points an arrow at an opponent beyond the edge of the screen. SetLeadArrows stores the side and
 * target height and writes the distance, while OnFrame glides the arrow there and turns its icon.
 * Hide only changes the side, so the arrows disappear at the next OnFrame.
 */
#include "game/race/HUDGameOpponentArrows.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Scalar.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Text.h"

#include <algorithm>
#include <cmath>

#include <glm/trigonometric.hpp>

using namespace Engine;

ENGINE_TYPE(HUDGameOpponentArrows)

void HUDGameOpponentArrows::SetLeadArrows(ArrowSide newSide, int opponentAheadDistance,
                                          const Vector2& viewCenterToOpponent) {
    constexpr float margin = 40;  // above and below
    const Vector2 half = object().Find<Rectangle>()->size() / 2.f;
    // Where the line to him meets the edge of the screen.
    const float rise = viewCenterToOpponent.y / std::max(std::abs(viewCenterToOpponent.x), 0.001f);
    // With a half size of 960 by 540, an offset of (20, 5) rises 0.25 and gives 240; one of (10,
    // 20) would give 1920 and is held at 500.
    arrowY = std::clamp(half.x * rise, margin - half.y, half.y - margin);
    // On a new side, or after hiding, the arrow starts at its target and does not glide in from an
    // old height.
    if (newSide != side) smoothArrowY = arrowY;
    side = newSide;
    (side == ArrowSide::Left ? leftText : rightText)->text =
        std::to_string(std::abs(opponentAheadDistance)) + "m";
}

void HUDGameOpponentArrows::OnFrame() {
    leftArrow->SetActive(side == ArrowSide::Left);
    rightArrow->SetActive(side == ArrowSide::Right);
    if (side == ArrowSide::None) return;
    constexpr float glide = 5;  // of the way that is left, per second
    const auto time = static_cast<float>(Application::Current().clock.frameTime);
    // At 60 frames a second this covers a twelfth of the remaining way in each frame.
    smoothArrowY = Lerp(smoothArrowY, arrowY, time * glide);

    SceneObject& arrow = side == ArrowSide::Left ? *leftArrow : *rightArrow;
    Rectangle& place = *arrow.Find<Rectangle>();
    const float angle = glm::degrees(std::atan2(smoothArrowY, object().Find<Rectangle>()->size().x / 2));
    place.SetPosition({place.position().x, smoothArrowY});
    // The left icon turns the opposite way, so that both tilt upwards for an opponent above the
    // middle.
    arrow.FindChild("Icon")->transform.SetLocalRotation(
        FromEulerAngles({0, 0, side == ArrowSide::Left ? -angle : angle}));
}
