#pragma once

#include "engine/data/BinaryReader.h"
#include "engine/data/BinaryWriter.h"

#include <concepts>

/// A compact encoding for small records that nest. A record is a chunk: the length of its body as a 7-bit
/// encoded integer, then its fields in a fixed order, without names, count or version. A reader never reads
/// beyond the chunk: a field that lies there keeps its value, so that records of an older, shorter layout
/// still load; what a longer layout added at the end is skipped.
///
/// A record lists its fields once, for writing and reading alike:
///     static void Pass(auto& stream, auto& record) { stream.Pass(record.speed), stream.Pass(record.wheel); }
namespace ObjectSerializer {

class Writer;
class Reader;

template <class T>
concept IObjectSerializable = requires(T object, const T constant, Writer& writer, Reader& reader) {
    T::Pass(writer, constant);
    T::Pass(reader, object);
};

/// Appends a record to a stream.
template <IObjectSerializable T>
void Serialize(const T& object, Engine::BinaryWriter& writer);

/// Reads the next record of a stream. Raises a FormatError or an EndOfStreamError when a length is
/// impossible.
template <IObjectSerializable T>
void Deserialize(T& object, Engine::BinaryReader& reader);

template <int N>
using Vector = glm::vec<N, float>;

/// Takes the fields of a record.
class Writer {
public:
    /// Up to eight flags in one byte, the first in bit 0.
    template <std::same_as<bool>... Flags>
    requires(sizeof...(Flags) >= 1 && sizeof...(Flags) <= 8) void Pass(Flags... flags) {
        int byte = 0, bit = 0;
        ((byte |= flags << bit++), ...);
        bytes += static_cast<char>(byte);
    }
    /// 1 to 5 bytes; a negative number takes 5.
    void Pass(int32_t value);
    void Pass(float value) { bytes.append(reinterpret_cast<const char*>(&value), sizeof value); }
    /// A value between min and max in 1 to 7 bytes. What lies outside becomes the nearer end.
    void Pass(float value, float min, float max, int byteCount);
    template <int N>
    void Pass(const Vector<N>& vector) {
        for (int i = 0; i < N; ++i) Pass(vector[i]);
    }
    /// A vector with `byteCount` bytes for each component.
    template <int N>
    void Pass(const Vector<N>& vector, const Vector<N>& min, const Vector<N>& max, int byteCount) {
        for (int i = 0; i < N; ++i) Pass(vector[i], min[i], max[i], byteCount);
    }
    template <IObjectSerializable T>
    void Pass(const T& object) {
        const size_t start = bytes.size();
        bytes += '\0';
        T::Pass(*this, object);
        WriteLength(start);
    }

private:
    template <IObjectSerializable T>
    friend void Serialize(const T&, Engine::BinaryWriter&);

    // Puts the length of the body that follows the byte at `start` in that byte's place.
    void WriteLength(size_t start);

    std::string bytes;
};

/// Gives the fields of a record back.
class Reader {
public:
    template <std::same_as<bool>... Flags>
    requires(sizeof...(Flags) >= 1 && sizeof...(Flags) <= 8) void Pass(Flags&... flags) {
        if (rest.empty()) return;
        int byte = rest.front();
        ((flags = byte & 1, byte >>= 1), ...);
        rest.remove_prefix(1);
    }
    void Pass(int32_t& value);
    /// Infinities and what is not a number raise a FormatError: they would spread through whatever uses them.
    void Pass(float& value);
    void Pass(float& value, float min, float max, int byteCount);
    /// A vector is read whole or not at all.
    template <int N>
    void Pass(Vector<N>& vector) {
        if (rest.size() < N * sizeof(float)) return;
        for (int i = 0; i < N; ++i) Pass(vector[i]);
    }
    template <int N>
    void Pass(Vector<N>& vector, const Vector<N>& min, const Vector<N>& max, int byteCount) {
        if (rest.size() < static_cast<size_t>(N * byteCount)) return;
        for (int i = 0; i < N; ++i) Pass(vector[i], min[i], max[i], byteCount);
    }
    template <IObjectSerializable T>
    void Pass(T& object) {
        if (rest.empty()) return;
        Reader inner(TakeChunk());
        T::Pass(inner, object);
    }

private:
    template <IObjectSerializable T>
    friend void Deserialize(T&, Engine::BinaryReader&);

    explicit Reader(std::string_view body) : rest(body) {}

    std::string_view TakeChunk();
    // The body of the next chunk of a stream, valid until the next call.
    static std::string_view TakeChunk(Engine::BinaryReader& reader);

    std::string_view rest;
};

template <IObjectSerializable T>
void Serialize(const T& object, Engine::BinaryWriter& writer) {
    thread_local Writer root;  // keeps its memory from record to record
    root.bytes.clear();
    root.Pass(object);
    writer.WriteBytes(root.bytes);
}

template <IObjectSerializable T>
void Deserialize(T& object, Engine::BinaryReader& reader) {
    Reader root(Reader::TakeChunk(reader));
    T::Pass(root, object);
}

}  // namespace ObjectSerializer
