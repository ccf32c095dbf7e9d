#pragma once

#include <cstdint>
#include <memory>
#include <stop_token>
#include <string>

namespace Engine {

/// The bytes behind a web address, one with http:// or https://, for a thread that reads them piece by piece.
/// No more is fetched than a little ahead of what has been read.
class WebStream {
public:
    /// Whoever waits for bytes stops waiting when the token says so.
    WebStream(std::string url, std::stop_token stop);
    ~WebStream();

    /// Waits until there are some bytes and gives up to so many of them; 0 at the end. Raises a
    /// std::runtime_error when there is no way to go on.
    size_t Read(uint8_t* target, size_t most);
    /// Goes on from another byte.
    void Seek(int64_t newPosition);
    int64_t position() const { return nextByte; }
    /// Of all there is, in bytes; 0 when the server does not tell, or nothing has been read yet.
    int64_t size() const { return wholeSize; }

private:
    struct Transfer;

    void Fetch();

    const std::string url;
    const std::stop_token stop;
    int64_t nextByte = 0;
    int64_t wholeSize = 0;
    std::unique_ptr<Transfer> transfer;  ///< none before the first byte is wanted
};

}  // namespace Engine
