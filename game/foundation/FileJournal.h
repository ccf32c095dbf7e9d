#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Utils {

/// Whether a file is a place, or lies in that folder.
bool LiesIn(const std::filesystem::path& file, const std::filesystem::path& place);

/// What is to become of a file.
struct FileChange {
    std::filesystem::path path;
    std::optional<std::string> content;  ///< none: there is to be no such file
    bool isRecord = false;               ///< a copy stays beside it
    bool isQuiet = false;                ///< the log knows already that it fails
    bool isMade = false;
};

/// Changes files of the data folder together: wherever a power failure ends the program, the next start finds
/// all of it done, or nothing. First all new files are brought to the disk under other names. Then the
/// journal tells which of them takes which place, and it goes when they have. So what the disk has no room
/// for has changed nothing.
class FileJournal {
public:
    FileJournal(std::filesystem::path dataFolder, std::filesystem::path temporaryFolder)
        : folder(std::move(dataFolder)), temporaryFolder(std::move(temporaryFolder)) {}

    /// Raises an exception when not all can be brought to the disk. What cannot take its place after that, as
    /// when a folder has its name, holds up nothing else.
    void Make(const std::vector<FileChange*>& changes) const;

    /// Finishes what the former run has begun, unless the files have changed since: an older game may have
    /// run, or somebody has put back a copy of them. Older games wrote the new files themselves into their
    /// journal: what is left of such a one is given to `make`.
    void FinishFormerRun(const std::function<void(std::vector<FileChange>)>& make) const;

private:
    /// A change as the journal holds it.
    struct Step {
        std::filesystem::path path;
        std::filesystem::path source;    ///< the new file; none: there is to be none
        uint64_t before = 0, after = 0;  ///< see StateOf
        bool isRecord = false;
    };

    Step Prepare(const FileChange& change) const;
    void Take(const Step& step) const;
    std::string Write(const std::vector<Step>& steps) const;
    // Both raise an exception when the journal is damaged or does not belong to the files as they are.
    std::vector<Step> Read(const std::filesystem::path& journal) const;
    std::vector<FileChange> ReadOld(const std::filesystem::path& journal) const;
    std::filesystem::path PlaceOf(const std::string& name) const;

    std::filesystem::path folder, temporaryFolder;
};

}  // namespace Utils
