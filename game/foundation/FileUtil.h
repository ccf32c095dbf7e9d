#pragma once

#include "engine/core/Promise.h"
#include "engine/data/Json.h"
#include "game/foundation/Path.h"

#include <array>
#include <optional>
#include <string>
#include <vector>

/// Loads and saves files without holding up the frame that asks.
namespace Utils::FileUtil {

/// Why a promise to save something is rejected; its text is for the log.
struct NotSaved {
    std::string errorMessage;
};

namespace Detail {
void ReadJson(std::string_view text, const Engine::Type& type, void* value);
}

/// The bytes of a file, in a later frame; rejected with a text. Silent when the listener is removed before.
Engine::Promise<std::string> LoadFile(Engine::Component& listener, Path path);
/// The same for a file of the read-only data that comes with the program.
Engine::Promise<std::string> LoadStreamingAsset(Engine::Component& listener, std::string filename);

/// The bytes that a web address leads to; rejected with a text, which begins with the status when the server
/// answers with a failure: "404 ...".
Engine::Promise<std::string> LoadURL(Engine::Component& listener, std::string url);

// Whatever is asked for in one frame comes to the disk together: when the power fails, the next start finds
// all of it or nothing. So what belongs together is saved in one frame, in any order.

/// Saves a file on another thread. The file is replaced as a whole and read back before the promise resolves;
/// what fails is tried again after a second, 3 times in all, then rejected with a text. It stays in memory
/// all the same, and is saved as soon as that can be, as when a disk has room again. Whoever loads a file in
/// the meantime gets the new content; of several, only the last one is written. Whatever waits is saved at
/// once when the program is paused or ends, and so is what is asked for then.
Engine::Promise<> SaveFile(const Path& path, std::string data);
/// The same for what nobody else could give back: a copy stays beside it. See LoadRecord.
Engine::Promise<> SaveRecord(const Path& path, std::string data);
/// What a file will hold as soon as that is saved, or nothing when it will be gone; none when nothing waits
/// for it.
const std::optional<std::string>* FindUnsaved(const std::filesystem::path& file);
/// The files in a folder and in those below it, as they will be when all is saved.
std::vector<Path> FilesIn(const std::filesystem::path& folder);
/// Whether anything is only in memory because it could not be saved.
bool hasFailedSaves();
/// That of a file or a folder is given up.
void ForgetFailedSaves(const std::filesystem::path& place);
/// Does at once what waits, and waits for it.
void FinishSaves();

/// A described value from a JSON file. Members that the file lacks keep the defaults of a new value.
template <class T>
Engine::Promise<T> LoadJsonFile(Engine::Component& listener, const Path& path) {
    return LoadFile(listener, path).Then([](const std::string& text) {
        T value{};
        Detail::ReadJson(text, Engine::TypeOf<T>(), &value);
        return value;
    });
}
/// The value is written down now and saved like any file.
template <class T>
Engine::Promise<> SaveJsonFile(const Path& path, const T& value) {
    return SaveFile(path, Engine::Json::Write(value, Engine::Json::Dialect::File));
}

template <class T>
Engine::Promise<> SaveRecord(const Path& path, const T& value) {
    return SaveRecord(path, Engine::Json::Write(value, Engine::Json::Dialect::File));
}

/// The files that can hold a record, the best one first.
std::array<Path, 2> VersionsOf(const Path& record);
/// Keeps such a file under another name if it is there, so that it is not written over. The player is told.
void SetAsideDamaged(const Path& record, const std::exception& error);
/// How many there have been in this run.
int damagedRecordCount();

/// What SaveRecord has saved last, from the copy if the file is damaged. Rejected without any.
template <class T>
Engine::Promise<T> LoadRecord(Engine::Component& listener, Path path) {
    for (const Path& version : VersionsOf(path)) {
        const Engine::Promise<T> loaded = LoadJsonFile<T>(listener, version);
        try {
            co_return co_await loaded;
        } catch (const Engine::Rejection& rejection) {
            SetAsideDamaged(version, rejection);
        }
    }
    throw Engine::Rejection("There is no " + path.unsafePath().string());
}

// These are saved like the content of files. They log what goes wrong and go on.
void SafeMoveFile(const Path& source, const Path& destination);
void SafeDeleteFile(const Path& path);
void SafeDeleteDirectory(const Path& path, bool recursive);

/// Renames a file that cannot be read, at once, so that it is not written over: "a.txt" to "a broken
/// TIME.txt".
void SetAside(const Path& path);

}  // namespace Utils::FileUtil
