#pragma once

#include "game/editor/BoardBike.h"
#include "game/editor/EditorHandle.h"
#include "game/editor/TestRide.h"

/// The bike that shows where the next test ride begins. The player drags it along the track by its pin;
/// pulled far up or down it goes back to the gate. With a flying start it follows the best ride, and the next
/// one goes on from there.
class EditorStartPosition : public BoardBike {
public:
    Engine::Ref<EditorHandle> pin;
    Engine::Ref<Engine::SceneObject> warning;  ///< nobody can stand there

    /// From the last place that was possible.
    LevelEditor::RideStart start() const;
    /// Back to the gate.
    void Reset();

    void OnCreate() override;
    void OnLateFrame() override;
    void OnHide() override { isDragged = isPulledAway = false; }

    void OnGrab() { isDragged = true; }
    void OnMove(Engine::Vector2 place);
    void OnRelease();

    ENGINE_DESCRIBE(EditorStartPosition, (BoardBike), pin, warning, OnGrab, OnMove, OnRelease)

private:
    void MoveAlong(const TrackData& track);
    std::shared_ptr<LevelEditor::TestRide> bestRide() const;
    /// Above the bike, in units of the board.
    float pinHeight() const;

    Engine::Vector2 wanted{0, 0};  ///< where the player has his finger
    float ground = 0;              ///< the x that the bike has come to on its way there
    float time = 0;                ///< in the best ride
    float lastPossible = 0;        ///< x
    bool isPossible = true;
    bool isDragged = false, isPulledAway = false;
};
