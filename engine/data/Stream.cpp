#include "engine/data/Stream.h"

#include <algorithm>
#include <cerrno>
#include <cstring>

namespace Engine {
namespace {

void RequirePosition(int64_t position) {
    if (position < 0) throw FormatError("A position lies before the start of the data");
}

}  // namespace

size_t MemoryStream::Read(char* target, size_t count) {
    if (cursor >= content.size()) return 0;
    count = std::min(count, content.size() - cursor);
    std::memcpy(target, content.data() + cursor, count);
    cursor += count;
    return count;
}

void MemoryStream::Write(std::string_view bytes) {
    if (cursor > content.size()) content.resize(cursor);
    const size_t overwritten = std::min(bytes.size(), content.size() - cursor);
    content.replace(cursor, overwritten, bytes);
    cursor += bytes.size();
}

void MemoryStream::Seek(int64_t position) {
    RequirePosition(position);
    cursor = static_cast<size_t>(position);
}

FileStream::FileStream(const std::filesystem::path& filePath, Mode mode) : path(filePath) {
    file.reset(std::fopen(path.c_str(), mode == Mode::Read ? "rbe" : "wbe"));
    if (!file) Fail("Cannot open");
    if (mode == Mode::Read) size = static_cast<int64_t>(std::filesystem::file_size(path));
}

size_t FileStream::Read(char* target, size_t count) {
    const size_t read = std::fread(target, 1, count, file.get());
    if (read < count && std::ferror(file.get())) Fail("Cannot read");
    cursor += static_cast<int64_t>(read);
    return read;
}

void FileStream::Write(std::string_view bytes) {
    if (std::fwrite(bytes.data(), 1, bytes.size(), file.get()) != bytes.size()) Fail("Cannot write");
    cursor += static_cast<int64_t>(bytes.size());
    size = std::max(size, cursor);
}

void FileStream::Seek(int64_t position) {
    RequirePosition(position);
    if (fseeko(file.get(), position, SEEK_SET) != 0) Fail("Cannot read");
    cursor = position;
}

void FileStream::Close() {
    if (file && std::fclose(file.release()) != 0) Fail("Cannot write");
}

void FileStream::Fail(const char* what) const {
    throw std::filesystem::filesystem_error(what, path, std::error_code(errno, std::generic_category()));
}

}  // namespace Engine
