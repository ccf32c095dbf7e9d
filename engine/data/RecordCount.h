#pragma once

#include "engine/data/Stream.h"

#include <limits>

namespace Engine {

/// Looks at a number of records that data tells, each of which takes at least so many bytes, before anybody
/// makes room for them. Raises a FormatError when there cannot be so many, and an EndOfStreamError when the
/// rest of the stream does not hold them.
void CheckRecordCount(const Stream& stream, int64_t count, int64_t leastBytes,
                      int64_t most = std::numeric_limits<int64_t>::max());

}  // namespace Engine
