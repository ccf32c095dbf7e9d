#pragma once

#include "engine/data/Describe.h"
#include "engine/math/Colour.h"
#include "engine/ui/CanvasGroup.h"

#include <string>

namespace Engine {
class Text;
}

/// A racer's name above his head. It is hidden until somebody shows it.
class NickCanvas : public Engine::Component {
public:
    Engine::Colour playerNameColor;
    Engine::Colour opponentNameColor;
    Engine::Vector3 positionOffset{0};  ///< metres from the rider's hips
    float raisedBy = 0;                 ///< metres more, so that it hides nobody else's

    Engine::Ref<Engine::Text> playerNameText;
    Engine::Ref<Engine::CanvasGroup> group;

    /// Shows a name, from now on in this colour.
    void Init(const std::string& name, bool isLocalPlayer);
    /// The same for another opponent in his place.
    void InitVersusOpponent(const std::string& name);
    void Show();
    /// After so many seconds in which it can be read, however lately it has come.
    void Hide(double delay);

    void Follow(const Engine::Vector3& riderPosition);

    ENGINE_DESCRIBE(NickCanvas, (Engine::Component), playerNameColor, opponentNameColor, positionOffset,
                    playerNameText, group)

private:
    bool isWanted = false;
};
