/*
 * Sorts a folder's matching files by their time of writing and hands the oldest to `collect` until
 * `limit` are left. A folder that can't be opened counts as empty.
 */
#include "game/foundation/Cached.h"

#include <algorithm>
#include <vector>

void LimitFiles(const Utils::Path& folder, std::string_view ending, size_t limit,
                const std::function<void(const Utils::Path& file)>& collect) {
    std::vector<std::pair<Engine::DateTime, Utils::Path>> files;
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(folder.dir, error)) {
        const auto file = Utils::Path::FromFilepath(entry.path());
        if (entry.is_regular_file(error) && file.filename->ends_with(ending))
            files.emplace_back(file.lastWriteTimeUtc(), file);
    }
    // Also keeps the unsigned subtraction below from wrapping. With 5 files and a limit of 3, the
    // first two go.
    if (files.size() <= limit) return;
    std::sort(files.begin(), files.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
    for (size_t i = 0; i < files.size() - limit; ++i) collect(files[i].second);
}
