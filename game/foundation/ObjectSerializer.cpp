/*
 * Encodes and decodes the fields of nested records. Writer collects bytes in one growing string
 * and fills in each length once the body behind it is complete; Reader moves a view forward over
 * the bytes as it takes fields. Both sides must pass the same fields in the same order and with
 * the same ranges and byte counts, since the bytes say nothing about them.
 */
#include "game/foundation/ObjectSerializer.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace ObjectSerializer {
namespace {

// The largest number that fits: 255 for one byte. Eight bytes would shift by the full width of the
// type, so seven is the limit.
int64_t MaximumOf(int byteCount) {
    return (int64_t{1} << (8 * byteCount)) - 1;
}

// Reads a 7-bit encoded integer from the front of `bytes`. Gives the number of bytes it took, 0 when it goes
// on beyond their end.
size_t Read7BitEncodedInt(std::string_view bytes, int32_t& value) {
    uint32_t number = 0;
    for (size_t i = 0; i < bytes.size(); ++i) {
        // The lowest seven bits come first: the bytes 172 and 2 give 44 + 2 * 128 = 300.
        number |= static_cast<uint32_t>(bytes[i] & 127) << (7 * i);
        if ((bytes[i] & 128) == 0) {
            value = static_cast<int32_t>(number);
            return i + 1;
        }
        if (i == 4)
            throw Engine::FormatError("Too many bytes in what should have been a 7 bit encoded Int32.");
    }
    return 0;
}

}  // namespace

void Writer::Pass(int32_t value) {
    char encoded[5];
    bytes.append(encoded, Engine::Encode7Bit(value, encoded));
}

void Writer::Pass(float value, float min, float max, int byteCount) {
    // An empty range would divide by zero; it is written as 0 and read back as min.
    const float share = min == max ? 0.0f : (value - min) / (max - min);
    const float clamped = share > 0 ? std::min(share, 1.0f) : 0.0f;  // not a number becomes 0
    const int64_t maximum = MaximumOf(byteCount);
    // From 4 bytes on the maximum rounds up as a float and would leave its bytes.
    int64_t raw = std::min(static_cast<int64_t>(clamped * static_cast<float>(maximum)), maximum);
    // The lowest byte goes first, as the Reader expects. The fraction was cut off before: 0.5
    // between 0 and 1 in one byte is stored as 127 and read as about 0.498.
    for (int i = 0; i < byteCount; ++i, raw >>= 8) bytes += static_cast<char>(raw);
}

void Writer::WriteLength(size_t start) {
    const size_t length = bytes.size() - start - 1;
    if (length < 128) {
        bytes[start] = static_cast<char>(length);
        return;
    }
    // A longer length does not fit the one byte kept free. It is appended behind the body, rotated
    // in front of it, and the spare byte is erased. Enclosing records keep their start, as only
    // bytes behind it move.
    const size_t end = bytes.size();
    Pass(static_cast<int32_t>(length));
    std::rotate(bytes.begin() + start + 1, bytes.begin() + end, bytes.end());
    bytes.erase(start, 1);
}

void Reader::Pass(int32_t& value) {
    rest.remove_prefix(Read7BitEncodedInt(rest, value));
}

void Reader::Pass(float& value) {
    // Read into a local first, so that the caller's value is unchanged when the number is refused.
    float read;
    if (rest.size() < sizeof read) return;
    std::memcpy(&read, rest.data(), sizeof read);
    if (!std::isfinite(read)) throw Engine::FormatError("A record holds a number that is none");
    value = read;
    rest.remove_prefix(sizeof read);
}

void Reader::Pass(float& value, float min, float max, int byteCount) {
    if (rest.size() < static_cast<size_t>(byteCount)) return;
    int64_t raw = 0;
    for (int i = 0; i < byteCount; ++i) raw |= int64_t{static_cast<uint8_t>(rest[i])} << (8 * i);
    rest.remove_prefix(byteCount);
    value = min + (max - min) * (static_cast<float>(raw) / static_cast<float>(MaximumOf(byteCount)));
}

std::string_view Reader::TakeChunk() {
    int32_t length = 0;
    const size_t prefix = Read7BitEncodedInt(rest, length);
    if (prefix == 0 || length < 0 || static_cast<size_t>(length) > rest.size() - prefix)
        throw Engine::FormatError("A record is longer than the one around it");
    // The body is a view into the same bytes, not a copy. The outer Reader moves past the whole
    // chunk, whatever the inner one leaves unread.
    const std::string_view body = rest.substr(prefix, length);
    rest.remove_prefix(prefix + length);
    return body;
}

std::string_view Reader::TakeChunk(Engine::BinaryReader& reader) {
    constexpr int32_t longest = 1 << 16;  // far more than any record has; each thread keeps the room
    const int32_t length = reader.Read7BitEncodedInt();
    // Both checks come before the resize, so a damaged length neither claims much memory nor
    // starts a read that the stream cannot fill.
    if (length < 0 || length > longest) throw Engine::FormatError("A record has an impossible length");
    if (length > reader.stream.remaining()) throw Engine::EndOfStreamError();
    thread_local std::string body;
    body.resize(length);
    reader.stream.Read(body.data(), body.size());
    return body;
}

}  // namespace ObjectSerializer
