#pragma once

#include "engine/math/Vector.h"
#include "game/foundation/ObjectSerializer.h"

/// One racer at one instant of race time: all that graphics, camera, sound, trick detection, the race modes
/// and replays see of the simulation. Positions are in metres, x counted from the start line, so that a
/// snapshot stays valid when the level around it is built anew. Velocities are in metres per second, angles
/// in degrees. The order in which the fields are passed is the layout of all stored replays.
struct PlayerSnapshot {
    struct Body {
        Engine::Vector2 position{0};
        Engine::Vector2 velocity{0};
        float angle = 0;
        float angularVelocity = 0;  ///< degrees turned in the last step

        static void Pass(auto& stream, auto& body) {
            stream.Pass(body.position);
            stream.Pass(body.velocity);
            stream.Pass(body.angle);
            stream.Pass(body.angularVelocity);
        }
    };

    struct Bike {
        using Frame = Body;
        struct Wheel {
            Engine::Vector2 position{0};  ///< its centre
            Engine::Vector2 velocity{0};
            float angularVelocity = 0;  ///< its spin as the physics has it
            float contactAngle = 0;     ///< the direction in which it touches the ground

            static void Pass(auto& stream, auto& wheel) {
                stream.Pass(wheel.position);
                stream.Pass(wheel.velocity);
                stream.Pass(wheel.angularVelocity);
                stream.Pass(wheel.contactAngle);
            }
        };

        Frame frame;
        Wheel rearWheel;
        Wheel frontWheel;
        float airborneForTime = 0;  ///< seconds; recordings leave it out

        static void Pass(auto& stream, auto& bike) {
            stream.Pass(bike.frame);
            stream.Pass(bike.rearWheel);
            stream.Pass(bike.frontWheel);
        }
    };

    /// Its position is the point where the rider sits.
    using Rider = Body;

    /// The controls in effect during the step.
    struct Input {
        bool throttle = false;
        bool brakes = false;
        bool leanLeft = false;
        bool leanRight = false;

        static void Pass(auto& stream, auto& input) {
            stream.Pass(input.throttle, input.brakes, input.leanLeft, input.leanRight);
        }
    };

    bool hasCrossedFinishLine = false;  ///< of the last lap
    bool isStuckInStartGate = false;
    bool isCrashing = false;
    bool dontInterpolate = false;  ///< the bike was just put here, so there is no way from the step before
    bool hasFrontWheelContact = false;
    bool hasRearWheelContact = false;
    float timestamp = 0;  ///< race time in seconds
    Bike bike;
    Rider rider;
    Input input;
    int32_t lap = 0;           ///< completed laps, -1 before the start line; not recorded after the finish
    float startGateAngle = 0;  ///< 0 to 90; recorded only while the gate holds the racer
    Engine::Vector2 centerOfMass{0};

    bool hasWheelContact() const { return hasFrontWheelContact || hasRearWheelContact; }
    float frameSpeed() const { return glm::length(bike.frame.velocity); }

    /// Becomes a blend of two snapshots, with the flags and controls of the nearer one: `from` at t = 0, `to`
    /// at t = 1. `airborneForTime` and `startGateAngle` stay as they are.
    void Interpolate(const PlayerSnapshot& from, const PlayerSnapshot& to, float t);

    static void Pass(auto& stream, auto& snapshot) {
        stream.Pass(snapshot.hasCrossedFinishLine, snapshot.isStuckInStartGate, snapshot.isCrashing,
                    snapshot.dontInterpolate, snapshot.hasFrontWheelContact, snapshot.hasRearWheelContact);
        stream.Pass(snapshot.timestamp);
        if (!snapshot.hasCrossedFinishLine) stream.Pass(snapshot.lap);
        if (snapshot.isStuckInStartGate) stream.Pass(snapshot.startGateAngle, 0.0f, 90.0f, 1);
        stream.Pass(snapshot.centerOfMass);
        stream.Pass(snapshot.bike);
        stream.Pass(snapshot.rider);
        stream.Pass(snapshot.input);
    }
};
