/*
 * Makes a track from the evenly spaced heights of a ".trk" file. Each height becomes a point, and
 * the handles between two neighbours lie on the straight line that joins them.
 */
#include "game/levels/TrkLoader.h"

#include "game/levels/VeskTrack.h"

TrackData TrkLoader::Load(Engine::Stream& stream, const std::string& trackFilename) {
    const VeskTrack::TrkTrack file = VeskTrack::Import(stream, trackFilename);
    constexpr float metres = 0.4333f, stepX = 1.8f * metres, stepY = 0.025f * metres;

    TrackData track;
    track.laps = file.laps;
    track.points.clear();
    for (const int32_t height : file.heights) {
        const Engine::Vector3 position(stepX * static_cast<float>(track.points.size()),
                                       stepY * static_cast<float>(height), 0);
        // These handles last only on the outer sides of the first and last points, which have no
        // neighbour there.
        const auto point = std::make_shared<TrackPoint>(TrackPoint{position, {-1, 0, 0}, {1, 0, 0}});
        if (!track.points.empty()) {
            TrackPoint& previous = *track.points.back();
            point->controlLocalLeft = -0.3f * (position - previous.position);
            previous.controlLocalRight = -point->controlLocalLeft;
        }
        track.points.push_back(point);
    }
    return track;
}
