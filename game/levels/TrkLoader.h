#pragma once

#include "engine/data/Stream.h"
#include "game/levels/TrackData.h"

/// Turns a ".trk" file back into a track.
namespace TrkLoader {

/// A signature in the file must name `trackFilename`. Raises an Engine::FormatError or an
/// Engine::EndOfStreamError.
TrackData Load(Engine::Stream& stream, const std::string& trackFilename);

}  // namespace TrkLoader
