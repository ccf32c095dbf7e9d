/*
 * Replaces and removes files as a group that a later start can complete. Make writes and verifies
 * each new file, notes the state of each target before and after, writes the journal and then
 * moves the files into place. FinishFormerRun reads a journal that was left behind, compares those
 * states with the disk and repeats the steps through the same Take. It has to run before leftover
 * temporary files are cleared, since the journal refers to them as sources.
 */
#include "game/foundation/FileJournal.h"

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/data/BinaryReader.h"
#include "engine/data/BinaryWriter.h"

#include <algorithm>

#include <zlib.h>

namespace fs = std::filesystem;

namespace Utils {
namespace {

constexpr const char* journalName = "changes";
constexpr const char* oldJournalName = "journal";  // until the new files had places of their own

uint32_t ChecksumOf(std::string_view bytes) {
    return static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

// None also for a file that the disk does not give any more: a new one can take its place.
std::optional<std::string> ReadIfThere(const fs::path& file) {
    try {
        if (fs::is_regular_file(file)) return Engine::ReadFile(file);
    } catch (const fs::filesystem_error& error) {
        Engine::Log::Exception(error);
    }
    return {};
}

// Tells the contents of a file apart; 0 for none.
uint64_t StateOf(const std::optional<std::string>& content) {
    // The size plus one fills the upper half, so an empty file differs from a missing one: size 0
    // gives 1 << 32, none gives 0. Five bytes give 6 << 32 with the checksum below.
    return content ? (static_cast<uint64_t>(content->size()) + 1) << 32 | ChecksumOf(*content) : 0;
}

std::string AddChecksum(std::string_view bytes) {
    Engine::MemoryStream stream;
    Engine::BinaryWriter(stream).Write(ChecksumOf(bytes));
    stream.Write(bytes);
    return stream.content;
}

// What stands behind it.
std::string TakeChecksum(const std::string& bytes) {
    Engine::MemoryStream stream(bytes);
    const uint32_t checksum = Engine::BinaryReader(stream).ReadUInt32();
    // The checksum takes the first four bytes. A journal shorter than that raises an exception
    // here at the latest.
    const std::string rest = bytes.substr(sizeof checksum);
    if (checksum != ChecksumOf(rest)) throw Engine::FormatError("It is not complete");
    return rest;
}

struct ChangedSince : std::runtime_error {
    ChangedSince() : runtime_error("The files have changed since") {}
};

// A folder goes with its last file.
void Remove(const fs::path& file, const fs::path& dataFolder) {
    // A file that is gone already is no error, so a deletion can be repeated after a break.
    if (!fs::is_regular_file(file)) return;
    Engine::RemovePath(file);
    std::error_code isNotEmpty;
    // Climbs from the file towards the data folder and stops at the first folder that cannot be
    // removed, usually because it still holds something. For a/b/c.txt it tries b, then a, but not
    // the data folder itself.
    for (fs::path folder = file.parent_path(); folder != dataFolder && LiesIn(folder, dataFolder);
         folder = folder.parent_path())
        if (!fs::remove(folder, isNotEmpty)) break;
}

}  // namespace

bool LiesIn(const fs::path& file, const fs::path& place) {
    // The added separator keeps a mere common beginning from counting: "data2/x" does not lie in
    // "data". Paths are compared as text, so both must be written the same way.
    return file == place || file.native().starts_with((place / "").native());
}

// --- Changes

void FileJournal::Make(const std::vector<FileChange*>& changes) const {
    std::vector<Step> steps;
    const auto giveUp = [](const Step& step) {
        std::error_code ignored;
        if (!step.source.empty()) fs::remove(step.source, ignored);
    };
    const bool hasJournal = changes.size() > 1;  // a single file is replaced as a whole anyway
    try {
        for (const FileChange* change : changes) {
            steps.push_back(Prepare(*change));
            if (hasJournal) steps.back().before = StateOf(ReadIfThere(change->path));
        }
        // This is the turning point. Until the journal stands, a failure throws away the new files
        // and leaves the old ones untouched; after it, each step succeeds or fails for itself.
        if (hasJournal) Engine::ReplaceFile(folder / journalName, Write(steps), temporaryFolder);
    } catch (...) {
        // Covers the steps that are complete. A file that fails in Prepare's verification is
        // removed there, as it never got into the list.
        std::ranges::for_each(steps, giveUp);
        throw;
    }
    for (size_t i = 0; i < steps.size(); ++i) {
        try {
            Take(steps[i]);
            changes[i]->isMade = true;
        } catch (const std::exception& error) {
            if (!changes[i]->isQuiet) Engine::Log::Exception(error);
            giveUp(steps[i]);
        }
    }
    // The journal goes even if a step has failed. The caller sees that by isMade, which stays
    // false, and can ask again.
    if (hasJournal) Engine::RemovePath(folder / journalName);
}

FileJournal::Step FileJournal::Prepare(const FileChange& change) const {
    Step step{.path = change.path, .after = StateOf(change.content), .isRecord = change.isRecord};
    if (!change.content) return step;
    const bool isOurs = LiesIn(change.path, folder);
    // For a place outside the data folder the new file is written right beside its target, so the
    // move stays within one folder.
    step.source = Engine::WriteTemporaryFile(change.path, *change.content,
                                             isOurs ? temporaryFolder : change.path.parent_path());
    const std::string written = Engine::ReadFile(step.source);
    if (written == *change.content) return step;
    std::error_code ignored;
    fs::remove(step.source, ignored);
    throw std::runtime_error(std::string("FileSaver: Verification failed. ") +
                             (written.size() == change.content->size() ? "Data" : "Lengths") +
                             " doesn't match. Path: " + change.path.string());
}

void FileJournal::Take(const Step& step) const {
    // An empty source means deletion. A file with empty content still has a source, so the two are
    // not confused.
    if (step.source.empty()) return Remove(step.path, folder);
    fs::create_directories(step.path.parent_path());  // the last file there may have gone before
    // When a former run is finished, the source may have been moved already. The step then goes on
    // to the copy, which the break may have prevented.
    if (fs::exists(step.source)) Engine::MovePath(step.source, step.path);
    if (step.isRecord) Engine::KeepCopy(step.path, Engine::CopyOf(step.path));
}

// --- The journal

void FileJournal::FinishFormerRun(const std::function<void(std::vector<FileChange>)>& make) const {
    const auto finish = [&](const char* name, const auto& read) {
        const fs::path journal = folder / name;
        if (!fs::exists(journal)) return;
        try {
            read(journal);
        } catch (const std::exception& error) {
            Engine::Log::Error("The last changes of the former run are lost: " + std::string(error.what()));
        }
        // A journal that could not be read or carried out goes as well, or each later start would
        // meet it again.
        Engine::RemovePath(journal);
    };
    finish(journalName, [&](const fs::path& journal) {
        // Read checks all steps before it returns, so nothing is touched when one of them does not
        // fit.
        for (const Step& step : Read(journal)) Take(step);
    });
    finish(oldJournalName, [&](const fs::path& journal) { make(ReadOld(journal)); });
}

std::string FileJournal::Write(const std::vector<Step>& steps) const {
    Engine::MemoryStream list;
    Engine::BinaryWriter writer(list);
    const auto writePath = [&](const fs::path& path) {
        // Paths are kept relative to the data folder, so the journal still fits when that folder
        // has moved as a whole.
        writer.Write(path.empty() ? "" : path.lexically_relative(folder).native());
    };
    for (const Step& step : steps) {
        if (!LiesIn(step.path, folder)) continue;  // such as a track that the player takes elsewhere
        writePath(step.path);
        writePath(step.source);
        // Read takes the fields in this same order; a change here needs the same change there.
        writer.Write(step.before);
        writer.Write(step.after);
        writer.Write(step.isRecord);
    }
    return AddChecksum(list.content);
}

std::vector<FileJournal::Step> FileJournal::Read(const fs::path& journal) const {
    Engine::MemoryStream list(TakeChecksum(Engine::ReadFile(journal)));
    Engine::BinaryReader reader(list);
    std::vector<Step> steps;
    while (list.remaining() > 0) {
        Step& step = steps.emplace_back();
        step.path = PlaceOf(reader.ReadString());
        if (const std::string source = reader.ReadString(); !source.empty()) step.source = PlaceOf(source);
        step.before = static_cast<uint64_t>(reader.ReadInt64());
        step.after = static_cast<uint64_t>(reader.ReadInt64());
        step.isRecord = reader.ReadBool();
        const uint64_t now = StateOf(ReadIfThere(step.path));
        const bool canBeMade = step.source.empty() || fs::exists(step.source);
        // A step fits if its file is already as it should become, or is still as it was and the
        // new content is at hand. With before A and after B, finding B or A is fine, but C gives
        // up the whole journal.
        if (now != step.after && !(now == step.before && canBeMade)) throw ChangedSince();
    }
    return steps;
}

fs::path FileJournal::PlaceOf(const std::string& name) const {
    // Normalising comes first, so that detours are seen through: "a/../b" is taken as "b", while
    // "a/../../b" becomes "../b" and is refused.
    const fs::path file = fs::path(name).lexically_normal();
    if (file.empty() || file.is_absolute() || *file.begin() == "..")
        throw Engine::FormatError("It leads out of the data folder");
    return folder / file;
}

// A file that the older game has made is as its journal says. Another one that is newer is somebody else's.
std::vector<FileChange> FileJournal::ReadOld(const fs::path& journal) const {
    Engine::MemoryStream list(TakeChecksum(Engine::ReadFile(journal)));
    Engine::BinaryReader reader(list);
    std::vector<FileChange> changes;
    while (list.remaining() > 0) {
        FileChange& change = changes.emplace_back(FileChange{PlaceOf(reader.ReadString())});
        change.isRecord = reader.ReadBool();
        if (reader.ReadBool()) change.content = reader.ReadString();
        const auto now = ReadIfThere(change.path);
        // A missing file, or one with the content from the journal, passes whatever its time. One
        // that differs passes if it is no newer than the journal, since it is then the old content
        // still to be replaced.
        if (now && now != change.content && fs::last_write_time(change.path) > fs::last_write_time(journal))
            throw ChangedSince();
    }
    return changes;
}

}  // namespace Utils
