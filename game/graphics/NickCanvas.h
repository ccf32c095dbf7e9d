#pragma once

#include "engine/data/Describe.h"
#include "engine/math/Colour.h"
#include "engine/math/Rect.h"
#include "engine/ui/CanvasGroup.h"

#include <string>
#include <vector>

namespace Engine {
class Camera;
class Text;
}  // namespace Engine

/// A racer's name above his head. It is hidden until somebody shows it.
class NickCanvas : public Engine::Component {
public:
    Engine::Colour playerNameColor;
    Engine::Colour opponentNameColor;
    Engine::Vector3 positionOffset{0};  ///< metres from the rider's hips

    Engine::Ref<Engine::Text> playerNameText;
    Engine::Ref<Engine::CanvasGroup> group;

    /// Shows a name, from now on in this colour.
    void Init(const std::string& name, bool isLocalPlayer);
    /// The same for another opponent in his place.
    void InitVersusOpponent(const std::string& name);
    void Show();
    /// After so many seconds in which it can be read, however lately it has come.
    void Hide(double delay);

    /// Hangs above a rider, turned to the camera, and in its picture above all names that it would meet.
    /// Those are rectangles in metres at a distance of one metre; its own joins them.
    void Follow(const Engine::Vector3& riderPosition, const Engine::Camera& camera,
                std::vector<Engine::Rect>& names);

    ENGINE_DESCRIBE(NickCanvas, (Engine::Component), playerNameColor, opponentNameColor, positionOffset,
                    playerNameText, group)

private:
    bool isWanted = false;
};
