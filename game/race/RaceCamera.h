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
/// around him, and draws back once his start gate is open. Its object stands below the level's and looks a
/// little down, at the gate also back at the row of racers. The faster he is, the more of the way ahead is
/// seen.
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
    float turnAhead = 0;     ///< degrees by which it looks ahead of who rides at full speed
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
    /// Goes to the current player at once, so that the next picture shows him.
    void Settle();
    /// The racers are back at the start.
    void OnRestart() { Settle(); }
    void OnCreate() override;
    void OnFrame() override;

    /// The height of what is seen at a depth, in metres.
    float ViewHeightInWorld(float atDepth) const;
    /// The middle of what is seen at a depth; none when the camera looks away from it.
    std::optional<Engine::Vector3> ViewCenterInWorld(float atDepth) const;
    bool IsInsideViewfrustum(const Engine::Vector3& point) const;

    ENGINE_DESCRIBE(RaceCamera, (Engine::Component), offsetZoomedIn, offset, turnZoomedIn, turnAhead,
                    zoomOutAnimation)

private:
    void UpdateTarget();
    void Spectate(Racer* racer);
    void SpectateNeighbour(int step);
    Racer* NearestPlayer() const;
    Engine::Vector2 StartLine() const;
    /// Half the height that is seen at a distance.
    float HalfViewAt(float distance) const;
    /// At once when he was put somewhere else.
    void Follow(const Engine::Vector2& point, bool isElsewhere);
    /// The height to look at, so that the point and the ground below it are both in view.
    float FramedHeight(const Engine::Vector2& point);
    /// The faster and the higher somebody is, the farther away the camera is, so that the way of his next
    /// second and his landing are in view.
    void DrawBack(float height);
    void MeasureSpeed(float way);  ///< since the last step
    /// The mean height of the ground; what lies lower counts as the lowest.
    float GroundAround(const Engine::Vector2& point, float lowest) const;

    Engine::Ref<Level> level;
    std::vector<Engine::Ref<Racer>> players;
    Engine::Ref<Racer> target, spectated;
    Mode currentMode = Mode::Player;
    float timeSinceChoice = 0;                 ///< seconds
    float zoomOutTime = 0;                     ///< seconds that the target's gate has been open
    Engine::Quaternion direction{1, 0, 0, 0};  ///< of the camera that looks at those who ride
    float drawBack = 1;                        ///< distance of the camera, in shares of the usual one
    Engine::Vector2 followed{0};               ///< trails the target
    float lastX = 0;                           ///< of the target
    float speed = 0;                           ///< of the target, in m/s; changes smoothly
    /// Of the camera after a step; it is turned back by so many degrees.
    struct View {
        Engine::Vector3 position{0};
        float turn = 0;
    };
    View view, previous;  ///< after the last step, and after the one before
};
