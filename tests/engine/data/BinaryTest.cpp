/*
 * Checks the binary reader and writer byte by byte against a stream in memory, along with the
 * errors for damaged data and the way the stream moves and grows.
 */
#include "engine/data/BinaryReader.h"
#include "engine/data/BinaryWriter.h"

#include <gtest/gtest.h>

using namespace Engine;
using namespace std::string_literals;

TEST(BinaryTest, NumbersTakeTheirDocumentedBytes) {
    // Seven bits go into each byte, lowest first, and the high bit says that more follow. 300 is 2
    // * 128 + 44, so it becomes 0x2C with the high bit set, 0xAC, and then 2. -1 is taken as 32
    // unsigned bits and needs five bytes.
    const std::pair<int32_t, std::string> cases[] = {
        {0, "\0"s},        {127, "\x7F"},           {128, "\x80\x01"},
        {300, "\xAC\x02"}, {16384, "\x80\x80\x01"}, {-1, "\xFF\xFF\xFF\xFF\x0F"},
    };
    for (const auto& [value, bytes] : cases) {
        MemoryStream stream;
        BinaryWriter(stream).Write7BitEncodedInt(value);
        EXPECT_EQ(stream.content, bytes) << value;
        stream.Seek(0);
        EXPECT_EQ(BinaryReader(stream).Read7BitEncodedInt(), value);
    }

    MemoryStream stream;
    BinaryWriter writer(stream);
    writer.Write(1.0f);
    writer.Write(1.0);
    writer.Write<int32_t>(-2);
    writer.Write(true);
    writer.Write("å");
    // Numbers are little-endian, true is a single 1, and a text follows its length in bytes: "å"
    // counts as 2.
    EXPECT_EQ(stream.content, "\0\0\x80\x3F\0\0\0\0\0\0\xF0\x3F\xFE\xFF\xFF\xFF\1\2\xC3\xA5"s);
}

TEST(BinaryTest, BrokenDataEndsInAnError) {
    const auto readNumber = [](std::string bytes) {
        MemoryStream stream(std::move(bytes));
        return BinaryReader(stream).Read7BitEncodedInt();
    };
    EXPECT_EQ(readNumber("\xFF\xFF\xFF\xFF\x7F"), -1);  // the last byte's high bits are dropped
    // Four bytes hold 28 bits, so a fifth ends the number. Here its high bit asks for a sixth,
    // which is refused.
    EXPECT_THROW(readNumber("\xFF\xFF\xFF\xFF\x8F\1"), FormatError);
    EXPECT_THROW(readNumber("\xFF"), EndOfStreamError);

    for (const char* text : {"\5four", "\xFF\xFF\xFF\xFF\x07", "\xFF\xFF\xFF\xFF\x0F"}) {
        MemoryStream stream(text);  // lengths of 5, 2 GB and -1
        EXPECT_THROW(BinaryReader(stream).ReadString(), std::runtime_error);
    }
    MemoryStream stream("abc");
    EXPECT_THROW(BinaryReader(stream).ReadInt32(), EndOfStreamError);
}

TEST(BinaryTest, StreamsWriteOverAndBeyondWhatIsThere) {
    MemoryStream stream;
    stream.Write("abcdef");
    stream.Seek(4);
    stream.Write("XYZ");
    EXPECT_EQ(stream.position(), 7);
    stream.Seek(9);
    // Seeking to 9 in a stream of 7 bytes is allowed; this write fills the gap with two zeros.
    stream.Write("!");
    EXPECT_EQ(stream.content, "abcdXYZ\0\0!"s);
    EXPECT_THROW(stream.Seek(-1), FormatError);

    stream.Seek(3);
    EXPECT_EQ(stream.remaining(), 7);
    // Asking for too many bytes gives the 7 that remain, whereas ReadInt32 throws when it runs
    // short.
    EXPECT_EQ(BinaryReader(stream).ReadBytes(100), "dXYZ\0\0!"s);
}
