/*
 * Writes texts behind their length, and integers in groups of 7 bits.
 */
#include "engine/data/BinaryWriter.h"

namespace Engine {

size_t Encode7Bit(int32_t value, char (&bytes)[5]) {
    size_t count = 0;
    // Unsigned, so that shifting brings in zeros and the loop ends for negative numbers too: -1
    // becomes four bytes of 255 and one of 15.
    auto rest = static_cast<uint32_t>(value);
    for (; rest >= 128; rest >>= 7) bytes[count++] = static_cast<char>(rest | 128);
    bytes[count++] = static_cast<char>(rest);
    return count;
}

void BinaryWriter::Write(std::string_view text) {
    if (text.size() > INT32_MAX) throw FormatError("A text is too long");
    Write7BitEncodedInt(static_cast<int32_t>(text.size()));
    WriteBytes(text);
}

void BinaryWriter::Write7BitEncodedInt(int32_t value) {
    char bytes[5];
    WriteBytes({bytes, Encode7Bit(value, bytes)});
}

}  // namespace Engine
