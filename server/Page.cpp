/*
 * Turns a request's cursor and page size into a range of rows, between 1 and mostRows long.
 */
#include "server/Page.h"

#include "server/Call.h"

#include <algorithm>
#include <charconv>

namespace BackEnd {

Page::Page(const std::optional<std::string>& cursor, int wantedRows, int mostRows)
    : rows(std::clamp(wantedRows, 1, mostRows)) {
    const std::string text = cursor.value_or("0");
    const char* const end = text.data() + text.size();
    // Nine characters cannot overflow an int; empty text leaves first at -1.
    if (text.size() > 9 || std::from_chars(text.data(), end, first).ptr != end || first < 0)
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "The cursor is none of ours");
}

}  // namespace BackEnd
