/*
 * Keeps the data in one string and moves a cursor through it, which may stand beyond the end.
 */
#include "engine/data/Stream.h"

#include <algorithm>
#include <cstring>

namespace Engine {

size_t MemoryStream::Read(char* target, size_t count) {
    if (cursor >= content.size()) return 0;
    count = std::min(count, content.size() - cursor);
    std::memcpy(target, content.data() + cursor, count);
    cursor += count;
    return count;
}

void MemoryStream::Write(std::string_view bytes) {
    if (cursor > content.size()) content.resize(cursor);
    // Needs the cursor within the content, hence the resize before it. Writing 4 bytes at 8 of 10
    // replaces 2 and appends 2.
    const size_t overwritten = std::min(bytes.size(), content.size() - cursor);
    content.replace(cursor, overwritten, bytes);
    cursor += bytes.size();
}

void MemoryStream::Seek(int64_t position) {
    if (position < 0) throw FormatError("A position lies before the start of the data");
    cursor = static_cast<size_t>(position);
}

}  // namespace Engine
