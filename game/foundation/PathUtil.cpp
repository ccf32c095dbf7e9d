/*
 * Decides where the program keeps its files and turns foreign ids and paths into usable ones.
 * Saved data goes to the folder given in the options, or else to a temporary one made at the first
 * request, and TempPath lies within whichever applies.
 */
#include "game/foundation/PathUtil.h"

#include "engine/core/Application.h"
#include "engine/core/PerRun.h"
#include "game/foundation/StringExt.h"

#include <memory>
#include <stdexcept>

#include <boost/algorithm/string/replace.hpp>

namespace Utils::PathUtil {
namespace {

namespace fs = std::filesystem;

struct FolderOfThisRun {
    FolderOfThisRun() {
        // mkdtemp replaces the six X in place with a unique ending, so it needs a writable string,
        // and the path is taken from it afterwards.
        std::string name = fs::temp_directory_path() / "qrux-XXXXXX";
        if (!mkdtemp(name.data())) throw std::runtime_error("No temporary folder can be made");
        path = name;
    }
    // Everything saved in the temporary folder goes with it; an error code is used because a
    // destructor must not throw.
    ~FolderOfThisRun() {
        std::error_code ignored;
        fs::remove_all(path, ignored);
    }
    fs::path path;
};

}  // namespace

fs::path SavePath() {
    const fs::path& given = Engine::Application::Current().options.dataFolder;
    if (!given.empty()) return given;
    static Engine::PerRun<std::unique_ptr<FolderOfThisRun>> own;
    if (!*own) *own = std::make_unique<FolderOfThisRun>();
    return (*own)->path;
}

fs::path TempPath() {
    const fs::path folder = SavePath() / "QuorvexTemp";
    std::error_code ignored;  // whoever writes there hears of it
    fs::create_directories(folder, ignored);
    return folder;
}

fs::path StreamingAssetsPath() {
    return Engine::Application::Current().options.assetsFolder / "data";
}

std::string FileNameOf(std::string_view id) {
    constexpr std::string_view forbidden = "/\\|:*?\"<>";
    std::string name;
    for (const char c : id) {
        // Without the cast, bytes of UTF-8 letters could be negative and pass for control
        // characters.
        const bool isControl = static_cast<unsigned char>(c) < ' ';
        name += isControl || forbidden.find(c) != forbidden.npos ? '_' : c;
    }
    constexpr size_t longest = 200;  // with an ending still short enough for every file system
    if (name.empty() || name == "." || name == ".." || name.size() > longest)
        throw std::invalid_argument("An id cannot name a file: " + std::string(id.substr(0, longest)));
    return name;
}

std::string ToLinuxFriendlyPath(std::string path) {
    boost::replace_all(path, "\\", "/");
    // What precedes the first colon is taken as a drive: "C:\Data" becomes "/mnt/c//Data", and the
    // last replacement removes the doubled slash.
    if (const size_t colon = path.find(':'); colon != path.npos)
        path = "/mnt/" + StringExt::ToLower(path.substr(0, colon)) + "/" + path.substr(colon + 1);
    boost::replace_all(path, "//", "/");
    return path;
}

}  // namespace Utils::PathUtil
