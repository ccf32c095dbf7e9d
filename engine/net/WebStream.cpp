/*
 * Lets a thread read a web address like a file, fetching only when asked. A Transfer is one
 * request from `nextByte` to the end; Read hands out its buffer and calls Fetch once that is used
 * up, which runs curl until something arrives. Seek only drops the transfer, and the next Read
 * starts another at the new place. A connection that breaks after it was of use is replaced in the
 * same way.
 */
#include "engine/net/WebStream.h"

#include "engine/net/WebRequest.h"

#include <algorithm>
#include <cstring>
#include <optional>
#include <stdexcept>

#include <curl/curl.h>

namespace Engine {
namespace {

constexpr int waitMilliseconds = 50;       // between two looks at the stop token
constexpr int longestSilence = 20 * 1000;  // in milliseconds

}  // namespace

// One request, for all from some byte on.
struct WebStream::Transfer {
    Transfer(const std::string& url, int64_t from) : bytesToSkip(from) {
        Set(CURLOPT_URL, url.c_str());
        Set(CURLOPT_PROTOCOLS_STR, "http,https");
        Set(CURLOPT_FOLLOWLOCATION, 1L);
        Set(CURLOPT_REDIR_PROTOCOLS_STR, "https");
        Set(CURLOPT_MAXREDIRS, 5L);
        // Makes a status of 400 or more a failure, so that an error page is not read as content.
        Set(CURLOPT_FAILONERROR, 1L);
        Set(CURLOPT_NOSIGNAL, 1L);
        Set(CURLOPT_QUICK_EXIT, 1L);  // or its end waits for the name of a host
        Set(CURLOPT_WRITEDATA, this);
        Set(
            CURLOPT_WRITEFUNCTION, +[](const char* bytes, size_t, size_t count, Transfer* transfer) {
                transfer->Take(bytes, count);
                return count;
            });
        // "500-" asks for everything from byte 500 on.
        if (from > 0) Set(CURLOPT_RANGE, (std::to_string(from) + "-").c_str());
        if (OriginOf(url).starts_with("http://127.0.0.1:")) Set(CURLOPT_NOPROXY, "*");
        curl_multi_add_handle(multi, easy);
    }
    ~Transfer() {
        // curl wants the easy handle out of the multi handle before either is cleaned up.
        curl_multi_remove_handle(multi, easy);
        curl_easy_cleanup(easy);
        curl_multi_cleanup(multi);
    }
    Transfer(const Transfer&) = delete;

    template <class Value>
    void Set(CURLoption option, Value value) {
        curl_easy_setopt(easy, option, value);
    }

    // A server that knows no parts of files sends all from the beginning.
    void Take(const char* bytes, size_t count) {
        long status = 0;
        if (bytesToSkip > 0) curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
        if (status == 206) bytesToSkip = 0;
        // Status 206 means that the range was granted and nothing is skipped. Otherwise, starting
        // from 1000 with pieces of 600, the first is skipped whole, and of the second 400 bytes,
        // which leaves 200.
        const auto skipped = static_cast<size_t>(std::min(bytesToSkip, static_cast<int64_t>(count)));
        bytesToSkip -= static_cast<int64_t>(skipped);
        received.append(bytes + skipped, count - skipped);
    }

    int64_t SizeFrom(int64_t from) const {
        curl_off_t length = 0;
        long status = 0;
        curl_easy_getinfo(easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
        curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
        // For a part the length is that of the rest: from 1000 with 500 to come makes 1500.
        return length <= 0 ? 0 : status == 206 ? from + length : length;
    }

    CURL* const easy = curl_easy_init();
    CURLM* const multi = curl_multi_init();
    int64_t bytesToSkip;
    std::string received;  ///< and not yet read, but for the first `read` bytes
    size_t read = 0;
    std::optional<CURLcode> result;  ///< none before it is over
    bool hasHelped = false;          ///< something came by it
};

WebStream::WebStream(std::string address, std::stop_token token)
    : url(std::move(address)), stop(std::move(token)) {}
WebStream::~WebStream() = default;

// Seeking to the present position keeps the connection and what is buffered.
void WebStream::Seek(int64_t newPosition) {
    if (newPosition != nextByte) transfer.reset();
    nextByte = newPosition;
}

size_t WebStream::Read(uint8_t* target, size_t most) {
    if (!transfer) transfer = std::make_unique<Transfer>(url, nextByte);
    // Fetch leaves the buffer empty only when the transfer is complete, which makes the count 0.
    if (transfer->read == transfer->received.size()) Fetch();
    const size_t count = std::min(most, transfer->received.size() - transfer->read);
    std::memcpy(target, transfer->received.data() + transfer->read, count);
    transfer->read += count;
    nextByte += static_cast<int64_t>(count);
    return count;
}

void WebStream::Fetch() {
    transfer->received.clear();
    transfer->read = 0;
    for (int silence = 0;;) {
        if (transfer->result && *transfer->result != CURLE_OK) {
            // A new transfer has not helped yet, so if it fails before bringing anything, this
            // throws instead of trying forever.
            if (!transfer->hasHelped) throw std::runtime_error(curl_easy_strerror(*transfer->result));
            transfer = std::make_unique<Transfer>(url, nextByte);  // servers close what has paused for long
        }
        int count = 0;
        curl_multi_perform(transfer->multi, &count);
        if (const CURLMsg* message = curl_multi_info_read(transfer->multi, &count))
            transfer->result = message->data.result;
        // Bytes that came along with a failure are handed out first; the kept result is dealt with
        // at the next Fetch.
        if (!transfer->received.empty() || transfer->result == CURLE_OK) break;
        if (transfer->result) continue;
        curl_multi_poll(transfer->multi, nullptr, 0, waitMilliseconds, &count);
        // Only waits in a row without any activity add up; the 401st of 50 ms exceeds the limit.
        silence = count > 0 ? 0 : silence + waitMilliseconds;
        if (stop.stop_requested()) throw std::runtime_error("Nobody waits any more");
        if (silence > longestSilence) throw std::runtime_error("The server is silent");
    }
    transfer->hasHelped = true;
    // In a transfer's first Fetch `nextByte` is still where it began, since Read moves it on only
    // afterwards.
    if (wholeSize == 0) wholeSize = transfer->SizeFrom(nextByte);
}

}  // namespace Engine
