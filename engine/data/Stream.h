#pragma once

#include "engine/data/FormatError.h"

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>

namespace Engine {

/// Data that ends before the value that is read from it.
struct EndOfStreamError : std::runtime_error {
    EndOfStreamError() : runtime_error("The data ends too early") {}
};

/// Bytes that are read and written at a position. What is read or written moves the position on.
class Stream {
public:
    virtual ~Stream() = default;

    /// Reads into `target` and gives the number of bytes read: less than `count` only at the end.
    virtual size_t Read(char* target, size_t count) = 0;
    /// Writes over what is there, and beyond the end.
    virtual void Write(std::string_view bytes) = 0;

    virtual int64_t position() const = 0;
    virtual int64_t length() const = 0;
    /// Moves to a position counted from the start. Nothing can be read beyond the end; a write there fills
    /// the gap with zeros. A negative position raises a FormatError.
    virtual void Seek(int64_t position) = 0;

    /// The number of bytes from the position to the end.
    int64_t remaining() const { return position() < length() ? length() - position() : 0; }
};

/// A stream in memory.
class MemoryStream final : public Stream {
public:
    MemoryStream() = default;
    explicit MemoryStream(std::string bytes) : content(std::move(bytes)) {}

    std::string content;

    size_t Read(char* target, size_t count) override;
    void Write(std::string_view bytes) override;
    int64_t position() const override { return static_cast<int64_t>(cursor); }
    int64_t length() const override { return static_cast<int64_t>(content.size()); }
    void Seek(int64_t position) override;

private:
    size_t cursor = 0;
};

}  // namespace Engine
