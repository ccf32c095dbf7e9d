/*
 * Reads texts, raw bytes and 7-bit encoded numbers from a stream, and checks lengths before memory
 * is taken for them.
 */
#include "engine/data/BinaryReader.h"

#include <algorithm>

namespace Engine {

std::string BinaryReader::ReadString() {
    const int32_t length = Read7BitEncodedInt();
    if (length < 0) throw FormatError("A text has a negative length");
    if (length > stream.remaining()) throw EndOfStreamError();
    // The qualified name bypasses overrides of the virtual ReadBytes.
    return BinaryReader::ReadBytes(static_cast<size_t>(length));
}

std::string BinaryReader::ReadBytes(size_t count) {
    std::string bytes(std::min(count, static_cast<size_t>(stream.remaining())), '\0');
    bytes.resize(stream.Read(bytes.data(), bytes.size()));
    return bytes;
}

int32_t BinaryReader::Read7BitEncodedInt() {
    uint32_t value = 0;
    for (int shift = 0; shift < 35; shift += 7) {
        const uint8_t byte = ReadByte();
        // Each byte adds 7 bits, the lowest first: 172 and 2 give 44 + 2 * 128 = 300.
        value |= static_cast<uint32_t>(byte & 127) << shift;
        if (byte < 128) return static_cast<int32_t>(value);
    }
    throw FormatError("Too many bytes in what should have been a 7 bit encoded Int32.");
}

}  // namespace Engine
