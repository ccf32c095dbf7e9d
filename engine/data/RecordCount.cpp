/*
 * Compares a count with the bytes left by dividing, since multiplying a huge count could overflow.
 */
#include "engine/data/RecordCount.h"

void Engine::CheckRecordCount(const Stream& stream, int64_t count, int64_t leastBytes, int64_t most) {
    if (count < 0 || count > most) throw FormatError("The data tells an impossible number of records");
    if (count > stream.remaining() / leastBytes) throw EndOfStreamError();
}
