#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "game/levels/StartGate.h"

#include <vector>

/// The row of start gates behind which a race begins, one behind the other as the camera sees them. It stands
/// at the start line's place on the ground.
class StartLine : public Engine::Component {
public:
    static constexpr size_t gateCount = 8;

    /// Whether the arms block the wheels. Set it before racers come.
    bool hasPhysicalStartGate = false;

    /// Takes in a racer's object, and out. The racers are then spread over the gates anew, those with
    /// PlayerPhysics first; once the race has begun, `adjustPlacements` should be false. More racers than
    /// gates: the last ones get none.
    void AddPlayer(Engine::SceneObject& racer);
    void RemovePlayer(const Engine::SceneObject& racer, bool adjustPlacements);
    /// The gate that a racer stands in, or none.
    StartGate* FindGate(const Engine::SceneObject& racer);

    /// Once in every fixed step, before the racers move.
    void FixedTick();
    /// Drops all arms.
    void Open(bool shouldPlaySound);
    void Close();
    /// Closes all gates at once and holds the racers again, who are back at their places.
    void Restart();
    bool isOpen() const { return open; }

    const std::vector<StartGate>& gates() const { return row; }  ///< from near to far

    void OnCreate() override;

    ENGINE_DESCRIBE(StartLine, (Engine::Component), hasPhysicalStartGate)

private:
    void PlaceRacers();

    std::vector<StartGate> row;
    std::vector<Engine::Ref<Engine::SceneObject>> racers;
    bool open = false;
    bool hasLateRacers = false;  ///< some came while it was open
};
