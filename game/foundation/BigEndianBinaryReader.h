#pragma once

#include "engine/data/BinaryReader.h"

#include <algorithm>

/// Reads files that some early tools wrote with their integers the other way round: the most significant byte
/// comes first, but only in the integers below and in blocks of bytes. Stored files rely on exactly this
/// mixture. Floats, texts and the other integers are read as always.
class BigEndianBinaryReader final : public Engine::BinaryReader {
public:
    using BinaryReader::BinaryReader;

    int16_t ReadInt16() override { return Reverse(BinaryReader::ReadInt16()); }
    int32_t ReadInt32() override { return Reverse(BinaryReader::ReadInt32()); }
    int64_t ReadInt64() override { return Reverse(BinaryReader::ReadInt64()); }
    uint32_t ReadUInt32() override { return Reverse(BinaryReader::ReadUInt32()); }
    std::string ReadBytes(size_t count) override {
        std::string bytes = BinaryReader::ReadBytes(count);
        std::reverse(bytes.begin(), bytes.end());
        return bytes;
    }

private:
    template <class T>
    static T Reverse(T value) {
        auto* const bytes = reinterpret_cast<char*>(&value);
        std::reverse(bytes, bytes + sizeof value);
        return value;
    }
};
