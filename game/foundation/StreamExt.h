#pragma once

#include "engine/data/Stream.h"

namespace StreamExt {

/// Writes what lies between the position of a stream and its end into another one, a few bytes at a time.
inline void CopyTo(Engine::Stream& source, Engine::Stream& target) {
    char piece[8192];
    while (const size_t count = source.Read(piece, sizeof piece)) target.Write({piece, count});
}

}  // namespace StreamExt
