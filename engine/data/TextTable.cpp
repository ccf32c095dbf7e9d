/*
 * Reads named texts from the lines of a file and finds them by name.
 */
#include "engine/data/TextTable.h"

#include "engine/core/Files.h"
#include "engine/data/FormatError.h"

#include <algorithm>

namespace Engine {

std::shared_ptr<TextTable> TextTable::LoadAsset(const std::string& file) {
    auto table = std::make_shared<TextTable>();
    const std::string content = ReadFile(file);
    std::string_view rest = content;
    for (int number = 1; !rest.empty(); ++number) {
        const std::string_view line = rest.substr(0, rest.find('\n'));
        rest.remove_prefix(std::min(line.size() + 1, rest.size()));
        if (line.empty() || line.starts_with('#')) continue;

        // The first " = " divides the line, so "a = b = c" gives "a" the text "b = c". Without one
        // the text stays empty, which raises below.
        const size_t sign = line.find(" = ");
        std::string text(sign == line.npos ? "" : line.substr(sign + 3));
        for (size_t at = text.find("\\n"); at != text.npos; at = text.find("\\n", at))
            text.replace(at, 2, "\n");
        // emplace refuses a name that is there already. The number in the message counts blank and
        // comment lines too.
        if (text.empty() || !table->byName.emplace(line.substr(0, sign), text).second)
            throw FormatError(file + ":" + std::to_string(number) +
                              ": neither \"name = text\" nor a new name");
    }
    return table;
}

const std::string* TextTable::Find(std::string_view name) const {
    const auto found = byName.find(std::string(name));
    return found == byName.end() ? nullptr : &found->second;
}

}  // namespace Engine
