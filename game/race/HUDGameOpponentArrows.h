#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"

namespace Engine {
class Text;
}

/// Two arrows at the edges of the screen. One of them points at an opponent who is out of sight and tells how
/// far away he is.
class HUDGameOpponentArrows : public Engine::Component {
public:
    enum class ArrowSide { None, Left, Right };

    Engine::Ref<Engine::SceneObject> leftArrow, rightArrow;
    Engine::Ref<Engine::Text> leftText, rightText;

    void Hide() { side = ArrowSide::None; }
    /// Takes how many metres he is ahead, and the way from the middle of the view to him.
    void SetLeadArrows(ArrowSide newSide, int opponentAheadDistance,
                       const Engine::Vector2& viewCenterToOpponent);

    void OnFrame() override;

    ENGINE_DESCRIBE(HUDGameOpponentArrows, (Engine::Component), leftArrow, rightArrow, leftText, rightText)

private:
    ArrowSide side = ArrowSide::None;
    float arrowY = 0;        ///< from the middle of the screen, in canvas units
    float smoothArrowY = 0;  ///< where it is shown
};
