/*
 * Checks how tables in CSV are split into lines and cells, how cells become typed values, and what
 * is reported when they cannot. CSVReader does the splitting; CSVReaderStreamingAssets adds a file
 * name for messages, a fixed number of cells and getters that move on by one cell per call.
 * ReadNextLine therefore has to come before the getters of a line. OnLine and ErrorOf feed it text
 * directly, while the last test loads real files through the application.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/data/FormatError.h"
#include "game/foundation/CSVReaderStreamingAssets.h"
#include "tests/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace {

using Posts = std::vector<std::string>;

// Runs `read` on the first line of a table with three cells a line.
template <class Read>
auto OnLine(std::string text, Read read) {
    // Read takes a callback and gives nothing back from it, so the value is kept out here. It
    // needs a type that can be created empty.
    decltype(read(std::declval<CSVReaderStreamingAssets&>())) result{};
    CSVReaderStreamingAssets table("Bikes.csv", 3);
    table.Read(std::move(text), [&] {
        table.ReadNextLine();
        result = read(table);
    });
    return result;
}

std::string ErrorOf(std::string text) {
    CSVReaderStreamingAssets table("Bikes.csv", 3);
    try {
        table.Read(std::move(text), [&] {
            while (table.ReadNextLine()) table.GetNextString(), table.GetNextInt(0), table.GetNextFloat(0);
        });
    } catch (const Engine::FormatError& error) {
        return error.what();
    }
    return "";
}

}  // namespace

TEST(CSVReaderTest, SplitsLinesIntoCells) {
    // Covers a byte order mark, commas within quotes, and lines ended by \r\n, \n or a lone \r,
    // which makes the third line empty. In the fourth, the x before the opening quote is dropped.
    CSVReader reader(
        "\xEF\xBB\xBF"
        "a,\"b,c\",,d\r\n,\n\rx\"y\",\"z\"\n1,2,3,4,5\n1,2,3,4,5,6");
    // Old contents must not shine through where a line has fewer cells than the list.
    Posts posts(4, "old");
    for (const Posts& expected : {Posts{"a", "b,c", "", "d"}, Posts{"", "", "", ""}, Posts{"", "", "", ""},
                                  Posts{"y", "z", "", ""}, Posts{"1", "2", "3", "4"}}) {
        ASSERT_TRUE(reader.ReadNextLine(posts));
        EXPECT_EQ(posts, expected);
    }
    // One cell too many was dropped without a word in the line before; with two too many the line
    // is refused.
    EXPECT_THROW(reader.ReadNextLine(posts), std::out_of_range);
    EXPECT_FALSE(CSVReader("").ReadNextLine(posts));
}

TEST(CSVReaderTest, GettersReadTypedCells) {
    const auto text = [](auto& table) { return table.GetNextString("none"); };
    EXPECT_EQ(OnLine("\"1,5\"", text), "1,5");
    EXPECT_EQ(OnLine(",", text), "none");

    const auto number = [](auto& table) { return table.GetNextInt(7); };
    EXPECT_EQ(OnLine("", number), 7);
    EXPECT_EQ(OnLine(" +12 ", number), 12);
    EXPECT_EQ(OnLine("-12", number), -12);

    EXPECT_EQ(OnLine("1.5e1", [](auto& table) { return table.GetNextFloat(0); }), 15.0f);
    // The decimal keeps its last zero, which a float would lose.
    EXPECT_EQ(OnLine("1.50", [](auto& table) { return table.GetNextDecimal(0).ToText(); }), "1.50");
    EXPECT_EQ(OnLine("25%", [](auto& table) { return table.GetNextPercentageInt(0); }), 25);
    EXPECT_EQ(OnLine("12.5%", [](auto& table) { return table.GetNextPercentageDouble(0); }), 12.5);
    // A sign without a number counts as an empty cell and gives the default.
    EXPECT_EQ(OnLine("%", [](auto& table) { return table.GetNextPercentageDouble(3); }), 3);

    const auto key = [](auto& table) { return table.GetNextLocalizationKey(); };
    EXPECT_EQ(OnLine("Title", key), "CSV/Title");
    EXPECT_EQ(OnLine(",", key), "");

    const auto flag = [](auto& table) { return table.GetNextBool(); };
    for (const char* yes : {"Yes", "Y", "TRUE"}) EXPECT_TRUE(OnLine(yes, flag)) << yes;
    for (const char* no : {"1", "no", ","}) EXPECT_FALSE(OnLine(no, flag)) << no;

    // Hours and minutes may be written in several ways: 2 * 60 + 30 = 150, or 60 + 45 = 105. Text
    // that is no time gives 0 and no error, unlike the numbers.
    const std::pair<const char*, int> spans[] = {
        {"2h 30m", 150}, {"90M", 90}, {"1:45", 105}, {"12 hours", 720}, {",", 0}, {"soon", 0},
    };
    for (const auto& [cell, minutes] : spans) {
        const auto span = OnLine(cell, [](auto& table) { return table.GetNextTimeSpan(); });
        EXPECT_EQ(span.totalMinutes(), minutes) << cell;
    }

    const auto isRange = [](auto& table) { return table.IsRangeInt(); };
    EXPECT_TRUE(OnLine("1-5", isRange));
    EXPECT_TRUE(OnLine("10 - 20", isRange));
    EXPECT_FALSE(OnLine("5", isRange));
    EXPECT_EQ(OnLine("10 - 20", [](auto& table) { return table.GetNextRangeInt(); }), glm::ivec2(10, 20));
}

TEST(CSVReaderTest, ErrorsNameFileLineAndCell) {
    // Empty cells and cells missing at the end of a line take their defaults.
    EXPECT_EQ(ErrorOf("bike,12,0.5\nother,,\nlast"), "");
    EXPECT_EQ(ErrorOf("bike,12,0.5\nother,x1,0.5"), "Bikes.csv, line 2, cell 2: \"x1\" is not an integer");
    // All digits, but too large for an int, so the message is the same as for text.
    EXPECT_EQ(ErrorOf("bike,99999999999,"), "Bikes.csv, line 1, cell 2: \"99999999999\" is not an integer");
    EXPECT_EQ(ErrorOf("bike,1,nan"), "Bikes.csv, line 1, cell 3: \"nan\" is not a number");
    // Five cells for three places. The index counts from 0, so 3 is the first that does not fit;
    // no cell is named because the line fails while it is being split.
    EXPECT_EQ(ErrorOf("a,1,1\nb,1,1,1,1"), "Bikes.csv, line 2: post index: 3 Post length: 3");
}

TEST(CSVReaderTest, ATableThatIsMissingOrBrokenRejectsItsLoad) {
    const TemporaryFolder assets;
    Engine::Application application({.assetsFolder = assets.path});
    Engine::ReplaceFile(assets.path / "data/Bikes.csv", "bike");
    CSVReaderStreamingAssets broken("Bikes.csv", 1), missing("Riders.csv", 1);
    const auto read = [&] { broken.ReadNextLine(), broken.GetNextInt(0); };
    // An exception thrown by the callback must end up in the promise, not in the frame that runs
    // it.
    const Engine::Promise<> loads[] = {broken.LoadFile(application.helper(), read),
                                       missing.LoadFile(application.helper(), read)};
    application.RunFrame();
    EXPECT_EQ(loads[0].failure().message, "Bikes.csv, line 1, cell 1: \"bike\" is not an integer");
    EXPECT_TRUE(loads[1].isRejected());
}
