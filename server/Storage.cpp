#include "server/Storage.h"

#include "server/Schema.h"

namespace BackEnd {
namespace {

std::filesystem::path WithFolder(const std::filesystem::path& file) {
    std::filesystem::create_directories(file.parent_path());
    return file;
}

}  // namespace

Storage::Storage(const std::filesystem::path& path) : file(WithFolder(path)), writer(file) {
    MakeTables(writer);
}

std::shared_ptr<Database> Storage::TakeReader() {
    std::unique_ptr<Database> reader;
    {
        const std::lock_guard lock(choosingReader);
        if (!idleReaders.empty()) {
            reader = std::move(idleReaders.back());
            idleReaders.pop_back();
        }
    }
    if (!reader) reader = std::make_unique<Database>(file, Database::Use::Read);
    return {reader.release(), [this](Database* used) {
                const std::lock_guard lock(choosingReader);
                idleReaders.emplace_back(used);
            }};
}

}  // namespace BackEnd
