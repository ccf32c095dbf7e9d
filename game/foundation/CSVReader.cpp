/*
 * Walks once through the text with `position`, which a finished line leaves at the start of the
 * next, and hands out one line of cells per call.
 */
#include "game/foundation/CSVReader.h"

#include "engine/core/Log.h"

#include <stdexcept>
#include <utility>

CSVReader::CSVReader(std::string table) : text(std::move(table)) {
    if (text.starts_with("\xEF\xBB\xBF")) position = 3;  // byte-order mark
}

bool CSVReader::ReadNextLine(std::vector<std::string>& posts) {
    for (std::string& post : posts) post.clear();
    if (position >= text.size()) return false;

    std::string cell;
    size_t index = 0;
    for (bool isQuoted = false;; ++position) {
        // The end of the text counts as a line break, so a last line without one still comes out.
        const char next = position < text.size() ? text[position] : '\n';
        if (next == '\n' || next == '\r') break;
        if (next == '"') {
            isQuoted = !isQuoted;
            if (isQuoted) cell.clear();
        } else if (next == ',' && !isQuoted) {
            // Checked only at a comma: with two posts, "a,b,c" fills both and drops c, while the
            // third comma of "a,b,c,d" raises.
            if (index >= posts.size()) {
                const std::string message =
                    "post index: " + std::to_string(index) + " Post length: " + std::to_string(posts.size());
                Engine::Log::Info(message);
                throw std::out_of_range(message);
            }
            posts[index++] = std::exchange(cell, {});
        } else {
            cell += next;
        }
    }
    if (index < posts.size()) posts[index] = std::move(cell);
    position += text.compare(position, 2, "\r\n") == 0 ? 2 : 1;
    return true;
}
