#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"
#include "engine/ui/Picture.h"
#include "game/editor/EditorPart.h"
#include "game/levels/TrackData.h"
#include "game/simulation/Replay.h"

/// A rider on the board of the track editor, as large as he is on the track.
class BoardBike : public Engine::Component, public LevelEditor::EditorPart {
public:
    Engine::Ref<Engine::Picture> picture;

    ENGINE_DESCRIBE(BoardBike, (Engine::Component), picture)

protected:
    struct Pose {
        Engine::Vector2 place{0, 0};  ///< on the track, below the middle between the axles
        float angle = 0;              ///< degrees, counter-clockwise
    };
    static Pose PoseOn(const TrackData& track, float x);
    static Pose PoseIn(Replay& run, float time);
    /// Whether the rider passes a place in a run.
    static bool PassesBy(const Replay& run, float x);
    /// From a time of a run on or back towards the one at which the rider is at a place, as far as he gets in
    /// this frame.
    static float RideTowards(Replay& run, float time, float x);

    /// How fast he can follow the player's finger or eye, in metres a second.
    float movementSpeed() const;
    static float frameTime();

    /// When he begins to follow a run, or no longer does, he glides there.
    void Show(const Pose& pose, bool isInRun);

    Pose shown;
    bool isFollowing = false;  ///< a run

private:
    Pose glideStart;
    float glideTime = 1;  ///< seconds since then
};
