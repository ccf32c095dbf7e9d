#pragma once

#include "engine/data/Stream.h"
#include "engine/math/Vector.h"

#include <bit>
#include <type_traits>

namespace Engine {

/// Puts a 7-bit encoded integer into `bytes` and gives the number of bytes it takes: groups of 7 bits, the
/// lowest first, one in each byte, whose bit 7 says that another byte follows. A negative number takes all 5
/// bytes.
size_t Encode7Bit(int32_t value, char (&bytes)[5]);

/// Writes values in the binary form of all our files. Numbers take as many bytes as their type, the lowest
/// byte first; a text is its length in bytes as a 7-bit encoded integer, then its UTF-8 bytes.
class BinaryWriter {
public:
    explicit BinaryWriter(Stream& target) : stream(target) {}

    Stream& stream;

    /// A number, a bool (1 byte) or a vector (its components in order). Name the type where it is fixed by a
    /// file format: Write<int32_t>(points.size()).
    template <class T>
    requires(std::is_arithmetic_v<T> || std::is_same_v<T, Vector2> || std::is_same_v<T, Vector3> ||
             std::is_same_v<T, Vector4>) void Write(T value) {
        static_assert(std::endian::native == std::endian::little);
        stream.Write({reinterpret_cast<const char*>(&value), sizeof value});
    }
    void Write(std::string_view text);
    void WriteBytes(std::string_view bytes) { stream.Write(bytes); }

    void Write7BitEncodedInt(int32_t value);
};

}  // namespace Engine
