#pragma once

#include "game/editor/BoardBike.h"

/// Shows how large a bike is against the track, and how test rides went. The first one is always in the
/// middle of the view: where the best ride was there, or on the ground. The others show the next best rides
/// at the same moment.
class EditorReferenceBike : public BoardBike {
public:
    int ride = 0;                            ///< in the list of rides
    Engine::Ref<EditorReferenceBike> first;  ///< whom the others keep time with

    void OnCreate() override;
    void OnLateFrame() override;

    ENGINE_DESCRIBE(EditorReferenceBike, (BoardBike), ride, first)

private:
    void Fall(const TrackData& track, float x);

    Engine::Colour rideColour;
    float time = 0;  ///< in the ride
    Pose falling;
    float speedY = 0;  ///< m/s
};
