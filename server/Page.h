#pragma once

#include <optional>
#include <string>
#include <vector>

namespace BackEnd {

/// A part of a list that clients fetch page by page. A cursor is the number of rows before a page.
class Page {
public:
    /// Refuses a cursor that is none of ours.
    Page(const std::optional<std::string>& cursor, int wantedRows, int mostRows = 100);

    int first = -1;  ///< the row that it begins with, from 0
    int rows;        ///< at most
    /// How many rows to read of a list that may go on: one more than the page has tells it.
    int limit() const { return rows + 1; }

    /// Takes the row of the next page away, and returns that page's cursor; none after the last one.
    template <class Row>
    std::optional<std::string> Cut(std::vector<Row>& read) const {
        if (read.size() <= static_cast<size_t>(rows)) return {};
        read.resize(static_cast<size_t>(rows));
        return std::to_string(first + rows);
    }
};

}  // namespace BackEnd
