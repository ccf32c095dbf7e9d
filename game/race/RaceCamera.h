#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"
#include "engine/math/Curve.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"
#include "game/race/Racer.h"

#include <optional>
#include <vector>

class Level;

/// Moves the Camera beside it along the track: it follows one racer, smoothly and with an eye on the ground
/// around him, and draws back once his start gate is open. Its object stands below the level's and looks some
/// 3 degrees down, at the gate also back at the row of racers.
class RaceCamera : public Engine::Component {
public:
    /// Whom it follows.
    enum class Mode {
        Player,          ///< the current player
        SpectatePlayer,  ///< the one that somebody chose by NextPlayer and PreviousPlayer
        SpectateAction,  ///< the same as before, whatever happens
        SpectateLeader   ///< whoever is ahead
    };

    // From the followed point to the camera, in metres: waiting at the gate, and riding.
    Engine::Vector3 offsetZoomedIn{1.4f, 1.5f, -9};
    Engine::Vector3 offset{4, 2.3f, -12.5f};
    float turnZoomedIn = 0;  ///< degrees by which it looks back at those who wait
    /// The way from the one to the other, 0 to 1, over the seconds since the gate opened.
    Engine::Curve zoomOutAnimation{{{0, 0}, {2.5f, 1}}};

    Engine::Ref<Racer> currentPlayer;

    void Track(Racer& racer) { players.emplace_back(racer); }
    void Untrack(const Racer& racer) { std::erase(players, &racer); }

    Mode mode() const { return currentMode; }
    void SetMode(Mode mode);
    /// Whom it follows now.
    const Racer* watched() const { return target; }
    /// The racer that a spectator watches, and the one just behind or ahead of him.
    Racer* spectatePlayer() const { return spectated; }
    void PreviousPlayer() { SpectateNeighbour(-1); }
    void NextPlayer() { SpectateNeighbour(1); }

    /// Once in every fixed step, when all racers have moved.
    void FixedTick();
    /// Glides to the current player at once, so that the first picture of a race shows him.
    void Settle();
    /// The racers are back at the start. A camera that is far away jumps near them and glides on.
    void OnRestart();
    void OnCreate() override;
    void OnFrame() override;

    /// The middle of what is seen at a depth; none when the camera looks away from it.
    std::optional<Engine::Vector3> ViewCenterInWorld(float atDepth) const;
    bool IsInsideViewfrustum(const Engine::Vector3& point) const;

    ENGINE_DESCRIBE(RaceCamera, (Engine::Component), offsetZoomedIn, offset, turnZoomedIn, zoomOutAnimation)

private:
    void UpdateTarget();
    void Spectate(Racer* racer);
    void SpectateNeighbour(int step);
    Racer* NearestPlayer() const;
    Engine::Vector2 StartLine() const;
    void Follow(const Engine::Vector2& point);
    /// The height to look at, so that the point and the ground below it are both in view.
    float FramedHeight(const Engine::Vector2& point);
    /// The higher somebody flies, the farther away the camera is, so that his landing is in view.
    void DrawBack(float height);
    /// The mean height of the ground; what lies lower counts as the lowest.
    float GroundAround(const Engine::Vector2& point, float lowest) const;

    Engine::Ref<Level> level;
    std::vector<Engine::Ref<Racer>> players;
    Engine::Ref<Racer> target, spectated;
    Mode currentMode = Mode::Player;
    float timeSinceChoice = 0;                 ///< seconds
    float zoomOutTime = 0;                     ///< seconds that the target's gate has been open
    float glideTime = 0.5f;                    ///< seconds left of gliding to the target from afar
    Engine::Quaternion direction{1, 0, 0, 0};  ///< of the camera that looks at those who ride
    float drawBack = 1;                        ///< distance of the camera, in shares of the usual one
    Engine::Vector2 followed{0};               ///< trails the target
    Engine::Vector3 position{0};               ///< of the camera after the last step
    Engine::Vector3 previous{0};               ///< and after the one before
};
