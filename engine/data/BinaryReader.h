#pragma once

#include "engine/data/Stream.h"
#include "engine/math/Vector.h"

namespace Engine {

/// Reads values as BinaryWriter writes them. A value that the stream does not hold whole raises an
/// EndOfStreamError.
class BinaryReader {
public:
    explicit BinaryReader(Stream& source) : stream(source) {}
    virtual ~BinaryReader() = default;

    Stream& stream;

    uint8_t ReadByte() { return Read<uint8_t>(); }
    /// Every byte but 0 reads as true.
    bool ReadBool() { return ReadByte() != 0; }
    virtual int16_t ReadInt16() { return Read<int16_t>(); }
    virtual int32_t ReadInt32() { return Read<int32_t>(); }
    virtual int64_t ReadInt64() { return Read<int64_t>(); }
    uint16_t ReadUInt16() { return Read<uint16_t>(); }
    virtual uint32_t ReadUInt32() { return Read<uint32_t>(); }
    float ReadFloat() { return Read<float>(); }
    Vector2 ReadVector2() { return Read<Vector2>(); }
    Vector3 ReadVector3() { return Read<Vector3>(); }
    Vector4 ReadVector4() { return Read<Vector4>(); }
    std::string ReadString();
    /// The next bytes: fewer than `count` at the end of the stream.
    virtual std::string ReadBytes(size_t count);

    /// Raises a FormatError when the number has more than 5 bytes.
    int32_t Read7BitEncodedInt();

private:
    template <class T>
    T Read() {
        T value;
        if (stream.Read(reinterpret_cast<char*>(&value), sizeof value) != sizeof value)
            throw EndOfStreamError();
        return value;
    }
};

}  // namespace Engine
