#pragma once

#include <string>
#include <vector>

/// Splits a comma-separated table into lines and cells. A comma between double quotes belongs to the cell;
/// the quotes do not, nor does what stands in a cell before them.
class CSVReader {
public:
    explicit CSVReader(std::string text);

    /// Puts the cells of the next line into `posts`, whose size stays; a cell that the line lacks becomes
    /// empty. False at the end of the table. A single cell beyond the last post is dropped; more raise
    /// std::out_of_range.
    bool ReadNextLine(std::vector<std::string>& posts);

private:
    std::string text;
    size_t position = 0;
};
