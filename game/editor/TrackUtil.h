#pragma once

#include "game/levels/TrackData.h"

/// Places on a track that the editor shows with all its laps, and changes of its points that nobody sees.
///
/// A place in the world is one that the player sees. The same place on the lap is where the lap's points are:
/// each later lap lies behind the one before it, and as much higher as a lap rises.
namespace LevelEditor::TrackUtil {

float ToLocalLapX(const TrackData& track, float worldX, int lap);
float ToLocalLapX(const TrackData& track, float worldX);
float ToWorldX(const TrackData& track, float localX, int lap);
float ToLocalLapY(const TrackData& track, float worldY, int lap);
float ToWorldY(const TrackData& track, float localY, int lap);
/// The lap's left end lies in the lap that begins there. Behind the last lap it is the number of laps.
int GetLapFromPosition(const TrackData& track, float worldX);
/// From the first point of the lap to the last one: how far each lap lies from the one before it.
Engine::Vector3 LapStep(const TrackData& track);
/// How many places of the grid a stretch has, both of its ends included: 6 for 1 m.
int GetVertexCount(float width);

/// Puts a point on the curve at an x, without changing the curve. None when no curve passes there.
std::shared_ptr<TrackPoint> SplitCurve(TrackPoints& points, float x);

/// Takes out the points that the curve does not need: it moves by less than epsilon. Points between which the
/// surface changes stay, and so do those of which all neighbours lie outside of minX and maxX.
bool RemoveRedundantTrackPoints(TrackPoints& points, float minX, float maxX, float epsilon);
bool RemoveRedundantTrackPoints(TrackData& track, float epsilon);

}  // namespace LevelEditor::TrackUtil
