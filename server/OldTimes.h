#pragma once

#include "server/Storage.h"

/// The times on the game's own tracks, which may get another shape with each version.
namespace BackEnd::OldTimes {

/// Keeps on the boards of each track that has changed only those times whose runs are still possible there.
/// Events that are over stay as they are. Players can race meanwhile.
void Review(Storage& storage, int64_t now);

}  // namespace BackEnd::OldTimes
