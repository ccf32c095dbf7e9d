#include "game/foundation/Packing.h"

#include "engine/data/BinaryWriter.h"

#include <algorithm>
#include <optional>
#include <stdexcept>
#include <utility>
#include <vector>

#include <zlib.h>

namespace Utils::Packing {
namespace {

// A packed run begins with this and the size of what is compressed behind it.
constexpr std::string_view start("\0packed", 7);
constexpr const char* damaged = "The packed data is damaged";

void AppendNumber(std::string& bytes, size_t number) {
    char encoded[5];
    bytes.append(encoded, Engine::Encode7Bit(static_cast<int32_t>(number), encoded));
}

std::optional<size_t> TakeNumber(std::string_view& bytes) {
    size_t number = 0;
    for (size_t i = 0; i < std::min<size_t>(bytes.size(), 4); ++i) {
        number |= static_cast<size_t>(bytes[i] & 127) << (7 * i);
        if (bytes[i] & 128) continue;
        if (bytes[i] == 0 && i > 0) return {};  // nobody writes a number like this
        bytes.remove_prefix(i + 1);
        return number;
    }
    return {};
}

// A run is a row of records, each behind its length: the header, then the frames. Takes those in front that
// have the same length; none where the bytes are no record.
std::vector<std::string_view> TakeAlike(std::string_view& run) {
    std::vector<std::string_view> records;
    for (;;) {
        std::string_view rest = run;
        const size_t length = TakeNumber(rest).value_or(0);
        if (length == 0 || length > rest.size() || (!records.empty() && length != records[0].size()))
            return records;
        records.push_back(rest.substr(0, length));
        run = rest.substr(length);
    }
}

// Puts next to each other what changes little from frame to frame: how much the first byte of each differs
// from that of the frame before, then the same of the second byte, and so on.
std::string Arrange(std::string_view run) {
    std::string arranged;
    for (;;) {
        const auto records = TakeAlike(run);
        const size_t length = records.empty() ? 0 : records[0].size();
        AppendNumber(arranged, length);
        if (length == 0) return arranged.append(run);
        AppendNumber(arranged, records.size());
        for (size_t column = 0; column < length; ++column)
            for (char last = 0; const std::string_view record : records)
                arranged += static_cast<char>(record[column] - std::exchange(last, record[column]));
    }
}

std::string PutBack(std::string_view arranged) {
    std::string run;
    while (const size_t length = TakeNumber(arranged).value_or(0)) {
        const size_t count = TakeNumber(arranged).value_or(0);
        if (count == 0 || count * length > arranged.size()) throw std::runtime_error(damaged);
        std::string record(length, '\0');
        for (size_t i = 0; i < count; ++i) {
            for (size_t column = 0; column < length; ++column)
                record[column] = static_cast<char>(record[column] + arranged[column * count + i]);
            AppendNumber(run, length);
            run += record;
        }
        arranged.remove_prefix(count * length);
    }
    return run.append(arranged);
}

}  // namespace

std::string Pack(std::string_view run) {
    const std::string arranged = Arrange(run);
    std::string packed(start);
    AppendNumber(packed, arranged.size());
    const size_t header = packed.size();
    uLongf size = compressBound(arranged.size());
    packed.resize(header + size);
    if (compress2(reinterpret_cast<Bytef*>(&packed[header]), &size,
                  reinterpret_cast<const Bytef*>(arranged.data()), arranged.size(),
                  Z_BEST_COMPRESSION) != Z_OK)
        throw std::runtime_error("A run cannot be packed");
    packed.resize(header + size);
    return packed;
}

bool isPacked(std::string_view stored) {
    return stored.starts_with(start);
}

std::string Unpack(std::string_view stored) {
    if (!isPacked(stored)) return std::string(stored);
    stored.remove_prefix(start.size());
    constexpr size_t mostUnfolded = 1032;  // bytes that the format can make of one
    const size_t length = TakeNumber(stored).value_or(0);
    if (length > stored.size() * mostUnfolded) throw std::runtime_error(damaged);
    std::string arranged(length, '\0');
    uLongf size = arranged.size();
    if (uncompress(reinterpret_cast<Bytef*>(arranged.data()), &size,
                   reinterpret_cast<const Bytef*>(stored.data()), stored.size()) != Z_OK ||
        size != arranged.size())
        throw std::runtime_error(damaged);
    return PutBack(arranged);
}

}  // namespace Utils::Packing
