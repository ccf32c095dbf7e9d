#pragma once

#include "engine/core/Promise.h"
#include "engine/core/TimeSpan.h"
#include "engine/data/Decimal.h"
#include "engine/math/Colour.h"
#include "game/foundation/CSVReader.h"

#include <functional>
#include <map>
#include <optional>

#include <glm/vec2.hpp>

/// Reads one design table, a comma-separated file exported from a spreadsheet. The owner of a table takes its
/// cells by their headings, or one after the other:
///     CSVReaderStreamingAssets table("Towns.csv", 4);
///     table.Read(text, [&] {
///         table.ReadHeadings(1);
///         while (table.ReadNextLine()) {
///             const std::string id = table.At("Id").GetNextString();
///             const int latitude = table.At("Place").GetNextInt(0), longitude = table.GetNextInt(0);
///             ...
/// The getters take the next cell. One that is not what it should be raises an Engine::FormatError.
class CSVReaderStreamingAssets {
public:
    /// `maxPostsPerline` is the number of cells that a line of the table has.
    CSVReaderStreamingAssets(std::string fileName, int maxPostsPerline);

    /// Loads the table from the read-only data that comes with the program and goes through it, for as long
    /// as the listener exists. The table must still be there then.
    Engine::Promise<> LoadFile(Engine::Component& listener, std::function<void()> afterLoading);

    /// Goes through a table: `afterLoading` reads its lines. Whatever it raises comes out as an
    /// Engine::FormatError that names the file, the line and the cell.
    void Read(std::string text, const std::function<void()>& afterLoading);

    /// Goes past the lines at the top that hold no data; the last of them names the columns.
    void ReadHeadings(int lines);
    /// Makes the cell below this heading the next one. A heading that the table lacks, or has twice, raises
    /// an Engine::FormatError.
    CSVReaderStreamingAssets& At(std::string_view heading);

    /// Goes to the next line; false at the end of the table.
    bool ReadNextLine();
    /// The index of the line, -1 before the first one.
    int currentLine() const { return line; }
    /// Where the cell that was taken last stands: "Nations.csv, line 3, cell 2".
    std::string place() const;
    /// Whether all cells are taken.
    bool EndOfRow() const { return currentPostIndex >= posts.size(); }
    /// Makes the cell at this index the next one.
    void MoveCurrentPostIndex(int index) { currentPostIndex = static_cast<size_t>(index); }

    // An empty cell gives the default value.
    std::string GetNextString(std::string_view defaultValue = {});
    int GetNextInt(int defaultValue);
    float GetNextFloat(float defaultValue);
    Engine::Decimal GetNextDecimal(const Engine::Decimal& defaultValue);
    /// The number before the percent sign: 50 for 50%.
    int GetNextPercentageInt(int defaultValue);
    double GetNextPercentageDouble(double defaultValue);
    /// The key of a translated text: the cell behind "CSV/", or the default value as it is.
    std::string GetNextLocalizationKey(std::string_view defaultValue = {});

    /// Red, green and blue in hexadecimal digits; missing ones at the left are zeros, so an empty cell is
    /// black.
    Engine::Colour GetNextColor();
    /// True for "true", "yes" and "y" in any case.
    bool GetNextBool();
    /// Hours and minutes as in "2h 30m", "90m" or "1:45"; zero for anything else.
    Engine::TimeSpan GetNextTimeSpan();
    /// Whether the next cell holds a range such as 10 - 20. Does not take the cell.
    bool IsRangeInt() const;
    /// Both ends of a range.
    glm::ivec2 GetNextRangeInt();

private:
    const std::string& NextPost(const char* errorPrefix = "");

    std::string fileName;
    std::vector<std::string> posts;
    /// Their indices by their headings; none for a heading that several have.
    std::map<std::string, std::optional<size_t>, std::less<>> columns;
    size_t currentPostIndex = 0;
    int line = -1;
    std::optional<CSVReader> reader;
};
