/*
 * Pins down the bytes that ObjectSerializer writes, and how it reads records of other layouts or
 * with impossible lengths. A test record lists its fields once, in a static Pass that serves both
 * directions; BytesOf runs it against a writer and Read against a reader, each on a MemoryStream.
 * Every record, also one inside another, begins with the length of its body, which lets a reader
 * skip what it does not know. The last test stands apart and covers the byte order of
 * BigEndianBinaryReader.
 */
#include "game/foundation/BigEndianBinaryReader.h"
#include "game/foundation/ObjectSerializer.h"

#include <array>
#include <cmath>
#include <numeric>

#include <gtest/gtest.h>

using namespace Engine;
using namespace std::string_literals;

namespace {

// A record of which older and newer layouts hold fewer and more fields.
template <int FieldCount>
struct Record {
    bool first = false, second = false, third = false;
    int32_t number = 0;
    float share = 0;

    // The record is a deduced type so that it can be const when written and changeable when read.
    // Fields are only added at the end, so a smaller FieldCount gives the beginning of a larger
    // one.
    static void Pass(auto& stream, auto& record) {
        stream.Pass(record.first, record.second, record.third);
        if (FieldCount > 1) stream.Pass(record.number);
        if (FieldCount > 2) stream.Pass(record.share);
    }
};

template <class Inner>
struct Outer {
    Inner inner;
    int32_t last = 0;

    static void Pass(auto& stream, auto& record) { stream.Pass(record.inner), stream.Pass(record.last); }
};

struct Long {
    // The values 0 to 127 take one byte each, so the body has exactly 128 bytes, the first length
    // that needs two.
    std::array<int32_t, 128> numbers{};

    static void Pass(auto& stream, auto& record) {
        for (auto& number : record.numbers) stream.Pass(number);
    }
};

// One value between 0 and 90 in any number of bytes.
struct Quantised {
    float value = 0;
    int byteCount = 1;
    float max = 90;

    // Only the value goes into the stream. The reader has to know byteCount and max beforehand.
    static void Pass(auto& stream, auto& record) {
        stream.Pass(record.value, 0, record.max, record.byteCount);
    }
};

template <class T>
std::string BytesOf(const T& object) {
    MemoryStream stream;
    BinaryWriter writer(stream);
    ObjectSerializer::Serialize(object, writer);
    return stream.content;
}

// Fields are read into the given object, so that a test can see which of them the bytes left
// alone.
template <class T>
T Read(std::string bytes, T object = {}) {
    MemoryStream stream(std::move(bytes));
    BinaryReader reader(stream);
    ObjectSerializer::Deserialize(object, reader);
    // Everything must be used up, even fields that the type does not know.
    EXPECT_EQ(stream.remaining(), 0);
    return object;
}

const Record<3> sample{true, false, true, 300, 1.0f};

}  // namespace

TEST(ObjectSerializerTest, ARecordIsItsLengthAndItsFields) {
    // Length 7, then the three flags as bits of one byte (1 + 4 = 5), then 300 in groups of 7
    // bits, lowest first (0x2C + 2 * 128), then the float with its lowest byte first.
    EXPECT_EQ(BytesOf(sample), "\x07\x05\xAC\x02\x00\x00\x80\x3F"s);

    Outer<Record<3>> outer{sample, -1};
    // The outer length is 13: 8 bytes for the inner record with its prefix, and 5 for -1, which
    // takes the full 32 bits.
    EXPECT_EQ(BytesOf(outer), "\x0D\x07\x05\xAC\x02\x00\x00\x80\x3F\xFF\xFF\xFF\xFF\x0F"s);
    outer = Read(BytesOf(outer), Outer<Record<3>>());
    EXPECT_EQ(outer.inner.number, 300);
    EXPECT_EQ(outer.last, -1);
}

TEST(ObjectSerializerTest, ABodyOf128BytesHasALongerPrefix) {
    Long sent;
    std::iota(sent.numbers.begin(), sent.numbers.end(), 0);
    const std::string bytes = BytesOf(sent);
    EXPECT_EQ(bytes.substr(0, 4), "\x80\x01\x00\x01"s);
    EXPECT_EQ(bytes.size(), 130u);
    EXPECT_EQ(Read<Long>(bytes).numbers, sent.numbers);
}

TEST(ObjectSerializerTest, OtherLayoutsOfARecordStillLoad) {
    // What the record lacks keeps its value; what it has too much is skipped, also inside another record.
    const Record<3> before{false, false, false, 7, 0.5f};
    const Record<3> read = Read(BytesOf(Record<2>{true, false, true, 300}), before);
    EXPECT_EQ(read.number, 300);
    EXPECT_EQ(read.share, 0.5f);
    // The inner record has 7 bytes, of which Record<1> reads one. The other 6 must be skipped, or
    // last would be read from the middle of them.
    EXPECT_EQ(Read(BytesOf(Outer<Record<3>>{sample, 9}), Outer<Record<1>>()).last, 9);

    // A number that would go on beyond the end of the record is none.
    EXPECT_EQ(Read("\x02\x05\xAC"s, before).number, 7);
    EXPECT_FALSE(Read("\x00"s, before).first);
}

TEST(ObjectSerializerTest, ImpossibleLengthsAreRefused) {
    // The first three have a wrong outer length. In the others that one fits and the inner one
    // fails: in the fourth, 3 bytes follow, but the inner record claims 5.
    for (const std::string& bytes : {
             "\xFF\xFF\xFF\xFF\x07"s,              // 2 GB
             "\xFF\xFF\xFF\xFF\x0F"s,              // -1
             "\x05\x01"s,                          // beyond the stream
             "\x03\x05\x01\x02"s,                  // inside: beyond the record around it
             "\x06\xFF\xFF\xFF\xFF\x0F\x00"s,      // inside: -1
             "\x07\xFF\xFF\xFF\xFF\xFF\x0F\x00"s,  // inside: too many bytes
         })
        EXPECT_THROW(Read(bytes, Outer<Record<3>>()), std::runtime_error);
}

TEST(ObjectSerializerTest, QuantisedValuesKeepTheEndsOfTheirRange) {
    // 45 of 90 is 127.5 of 255 steps, which is cut down to 127. Read back, that gives about 44.8.
    EXPECT_EQ(BytesOf(Quantised{45}), "\x01\x7F");
    EXPECT_FLOAT_EQ(Read("\x01\x7F", Quantised()).value, 90.0f * 127 / 255);
    for (int byteCount = 1; byteCount <= 7; ++byteCount) {
        const auto throughFile = [&](float value) {
            // Starts from -1, so a value that was never read would show.
            return Read(BytesOf(Quantised{value, byteCount}), Quantised{-1, byteCount}).value;
        };
        EXPECT_EQ(throughFile(90), 90) << byteCount;
        // Values outside the range end at its nearer end, and NAN becomes 0.
        EXPECT_EQ(throughFile(1000), 90) << byteCount;
        EXPECT_EQ(throughFile(-1), 0) << byteCount;
        EXPECT_EQ(throughFile(NAN), 0) << byteCount;
        // The coarsest step, with one byte, is 90 / 255, about 0.35.
        EXPECT_NEAR(throughFile(30), 30, 0.5) << byteCount;
    }
    EXPECT_EQ(BytesOf(Quantised{5, 1, 0}), "\x01\x00"s);  // no range
}

// Signed integers, ReadUInt32 and ReadBytes come out reversed, whereas ReadUInt16, ReadFloat and
// ReadString keep the order of the plain reader. Data read this way depends on the difference.
TEST(BigEndianBinaryReaderTest, TurnsSomeIntegersRound) {
    const auto on = [](std::string bytes, auto read) {
        MemoryStream stream(std::move(bytes));
        BigEndianBinaryReader reader(stream);
        return read(reader);
    };
    EXPECT_EQ(on("\x0A\x55\xFA\xCE", [](auto& reader) { return reader.ReadInt32(); }), 0x0A55FACE);
    EXPECT_EQ(on("\xFF\xFF\xFF\xFE", [](auto& reader) { return reader.ReadUInt32(); }), 0xFFFFFFFE);
    EXPECT_EQ(on("\x01\x02", [](auto& reader) { return reader.ReadInt16(); }), 0x0102);
    EXPECT_EQ(on("\x01\x02", [](auto& reader) { return reader.ReadUInt16(); }), 0x0201);
    EXPECT_EQ(on("\x00\x00\x80\x3F"s, [](auto& reader) { return reader.ReadFloat(); }), 1.0f);
    EXPECT_EQ(on("\x01\x02\x03", [](auto& reader) { return reader.ReadBytes(3); }), "\x03\x02\x01");
    EXPECT_EQ(on("\x02ok", [](auto& reader) { return reader.ReadString(); }), "ok");
}
