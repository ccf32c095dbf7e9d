// ./tool tables FILE: prints a design table cell by cell with the typed values. A column has the type that
// most of its cells have; a cell that is something else ends the program with an error that names file, line
// and cell.

#include "engine/core/Files.h"
#include "engine/data/FormatError.h"
#include "game/foundation/CSVReaderStreamingAssets.h"

#include <algorithm>
#include <iostream>

#include <boost/regex.hpp>

namespace {

using Table = CSVReaderStreamingAssets;

struct ColumnType {
    const char* name;
    boost::regex pattern;
    void (*print)(Table& table);
};

const ColumnType types[] = {
    {"a flag", boost::regex("true|false|yes|no|y|n", boost::regex::icase),
     [](Table& table) { std::cout << (table.GetNextBool() ? "yes" : "no"); }},
    {"an integer", boost::regex("\\s*[+-]?\\d+\\s*"), [](Table& table) { std::cout << table.GetNextInt(0); }},
    {"a number", boost::regex("\\s*[+-]?(\\d+\\.?\\d*|\\.\\d+)(e[+-]?\\d+)?\\s*", boost::regex::icase),
     [](Table& table) { std::cout << table.GetNextFloat(0); }},
    {"a percentage", boost::regex("[+-]?\\d+(\\.\\d+)?\\s*%"),
     [](Table& table) { std::cout << table.GetNextPercentageDouble(0) << " %"; }},
    {"a range", boost::regex("\\d+(\\s*-\\s*\\d+)?"),
     [](Table& table) {
         if (!table.IsRangeInt()) {
             std::cout << table.GetNextInt(0);
             return;
         }
         const glm::ivec2 range = table.GetNextRangeInt();
         std::cout << range.x << " to " << range.y;
     }},
    {"a duration",
     boost::regex("\\d+\\s*h[a-z]*(\\s*\\d+\\s*m[a-z]*)?|\\d+\\s*m[a-z]*|\\d+:\\d+", boost::regex::icase),
     [](Table& table) { std::cout << table.GetNextTimeSpan().totalMinutes() << " minutes"; }},
    {"a text", boost::regex(".*"), [](Table& table) { std::cout << '"' << table.GetNextString() << '"'; }},
};
const ColumnType& text = types[std::size(types) - 1];

bool Fits(const std::string& cell, const ColumnType& type) {
    return cell.empty() || boost::regex_match(cell, type.pattern);
}

using Lines = std::vector<std::vector<std::string>>;

Lines ReadLines(const std::string& content) {
    Lines lines;
    CSVReader reader(content);
    for (std::vector<std::string> line(500); reader.ReadNextLine(line);) lines.push_back(line);
    return lines;
}

// The type that most cells of a column have; a text when that is less than half of them.
const ColumnType& TypeOf(const Lines& lines, size_t firstLine, size_t column) {
    const ColumnType* best = &text;
    size_t bestCount = 0, filledCount = 0;
    for (const ColumnType& type : types) {
        size_t count = 0;
        filledCount = 0;
        for (size_t i = firstLine; i < lines.size(); ++i) {
            const std::string& cell = lines[i][column];
            if (cell.empty()) continue;
            ++filledCount;
            if (&type != &text && Fits(cell, type)) ++count;
        }
        if (count > bestCount) best = &type, bestCount = count;
    }
    return bestCount * 2 >= filledCount ? *best : text;
}

// Headings are the lines at the top down to the last one whose cells mostly do not fit their columns.
size_t CountHeadings(const Lines& lines) {
    std::vector<const ColumnType*> columns;
    for (size_t i = 0; !lines.empty() && i < lines[0].size(); ++i) columns.push_back(&TypeOf(lines, 0, i));
    size_t count = 0;
    for (size_t line = 0; line < lines.size(); ++line) {
        int fitting = 0;
        for (size_t i = 0; i < columns.size(); ++i) {
            const std::string& cell = lines[line][i];
            if (!cell.empty() && columns[i] != &text) fitting += Fits(cell, *columns[i]) ? 1 : -1;
        }
        if (fitting > 0) break;
        if (fitting < 0) count = line + 1;
    }
    return count;
}

void Print(const std::string& path) {
    const std::string content = Engine::ReadFile(path);
    const Lines lines = ReadLines(content);
    const size_t headingCount = CountHeadings(lines);

    size_t width = 0;
    for (const auto& line : lines)
        for (size_t i = width; i < line.size(); ++i)
            if (!line[i].empty()) width = i + 1;
    std::vector<const ColumnType*> columns;
    for (size_t i = 0; i < width; ++i) columns.push_back(&TypeOf(lines, headingCount, i));

    Table table(std::filesystem::path(path).filename(), static_cast<int>(width));
    table.Read(content, [&] {
        while (table.ReadNextLine()) {
            const bool isHeading = table.currentLine() < static_cast<int>(headingCount);
            std::cout << "line " << table.currentLine() + 1 << (isHeading ? ", heading" : "") << '\n';
            for (size_t i = 0; i < width; ++i) {
                const ColumnType& type = isHeading ? text : *columns[i];
                const std::string cell = table.GetNextString();
                if (cell.empty()) continue;
                if (!Fits(cell, type)) throw Engine::FormatError('"' + cell + "\" is not " + type.name);
                table.MoveCurrentPostIndex(static_cast<int>(i));
                std::cout << "  cell " << i + 1 << ", " << type.name << ": ";
                type.print(table);
                std::cout << '\n';
            }
        }
    });
}

}  // namespace

int main(int argumentCount, char** arguments) {
    if (argumentCount != 2) {
        std::cerr << "usage: ./tool tables FILE\n";
        return 2;
    }
    try {
        Print(arguments[1]);
    } catch (const std::exception& error) {
        std::cout.flush();
        std::cerr << error.what() << '\n';
        return 1;
    }
}
