#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/math/Colour.h"

#include <memory>
#include <optional>
#include <string>

namespace Engine {
class Picture;
class Rectangle;
class Text;
class Texture;
}  // namespace Engine

/// What lies over a race against one opponent: who he is, the best time of each with the faster one above,
/// and how long the player may try.
class HUDVersus : public Engine::Component {
public:
    Engine::Ref<Engine::Text> challengeTime;
    Engine::Ref<Engine::Rectangle> challengePlate;
    Engine::Ref<Engine::Rectangle> yourRow, opponentRow;  ///< yours stands above as long as nobody has a time
    Engine::Ref<Engine::Text> yourName, opponentName;
    Engine::Ref<Engine::Text> yourTime, opponentTime;
    Engine::Ref<Engine::Rectangle> introduction;  ///< his picture and his name, large
    Engine::Ref<Engine::Picture> introducedPicture;
    Engine::Ref<Engine::Text> introducedName;
    Engine::Colour aheadColour, behindColour;  ///< of your time

    /// The picture can be missing.
    void SetOpponent(const std::string& name, std::shared_ptr<Engine::Texture> picture);
    void ShowOpponent(bool isShown);
    /// None when he may take his time.
    void SetChallengeTime(std::optional<float> secondsLeft);

    // Seconds, or none. The first one keeps the better of your times.
    void SetYourBestTime(std::optional<double> time);
    void SetOpponentBestTime(std::optional<double> time);
    /// The opponent has a new best time.
    void AnimateNewLeader();

    void OnShow() override;

    ENGINE_DESCRIBE(HUDVersus, (Engine::Component), challengeTime, challengePlate, yourRow, opponentRow,
                    yourName, opponentName, yourTime, opponentTime, introduction, introducedPicture,
                    introducedName, aheadColour, behindColour)

private:
    void UpdateTimes();
    void MoveRow(Engine::Rectangle& row, float shift);

    std::optional<double> yourBestTime, opponentBestTime;
};
