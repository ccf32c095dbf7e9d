/*
 * Carries out web requests with one libcurl multi handle that the frame loop visits, so that no
 * thread is needed. Send hands a request to the Transfers service, which keeps a Transfer for it:
 * the curl handle, its buffers and the promise. Each Update drops transfers whose listener is
 * gone, lets curl work, takes out the finished ones and settles them, then reports the progress of
 * the others. While a substitute is set, Send asks it instead and starts no transfer.
 */
#include "engine/net/WebRequest.h"

#include "engine/core/Application.h"
#include "engine/core/PerRun.h"
#include "engine/data/Service.h"

#include <algorithm>
#include <array>
#include <memory>
#include <vector>

#include <curl/curl.h>

namespace Engine {
namespace {

// Turns a C cleanup function into a deleter for std::unique_ptr. As the function is part of the
// type, the pointer need not store it.
template <auto release>
struct Release {
    template <class T>
    void operator()(T* resource) const {
        release(resource);
    }
};

// Names and values are escaped one by one, so that their own '&' and '=' cannot be taken for
// separators: "a b" with "1&2" becomes "a%20b=1%262".
std::string UrlEncode(const std::map<std::string, std::string>& fields) {
    std::string text;
    const auto append = [&](const std::string& part) {
        const std::unique_ptr<char, Release<curl_free>> escaped(
            curl_easy_escape(nullptr, part.data(), static_cast<int>(part.size())));
        text += escaped.get();
    };
    for (const auto& [name, value] : fields) {
        if (!text.empty()) text += '&';
        append(name);
        text += '=';
        append(value);
    }
    return text;
}

// One request on its way.
class Transfer {
public:
    Transfer(const WebRequest& request, Component& component)
        : listener(component), mostBytes(request.mostBytes) {
        const std::string query = UrlEncode(request.query);
        // "/find" goes on with "?", "/find?a=1" with "&", and without a query nothing is added.
        const char* mark = query.empty() ? "" : request.url.find('?') == std::string::npos ? "?" : "&";
        // curl copies the strings it gets here, so temporaries will do.
        Set(CURLOPT_URL, (request.url + mark + query).c_str());
        Set(CURLOPT_PROTOCOLS_STR, "http,https");
        Set(CURLOPT_CONNECTTIMEOUT, static_cast<long>(request.patience));
        Set(CURLOPT_LOW_SPEED_TIME, static_cast<long>(request.patience));
        Set(CURLOPT_LOW_SPEED_LIMIT, 1000L);
        // In milliseconds, so that fractions count: 2.5 seconds become 2500.
        Set(CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeout * 1000));
        // Keeps curl from using signals for its time limits, which does not go well with several
        // threads.
        Set(CURLOPT_NOSIGNAL, 1L);
        Set(CURLOPT_ERRORBUFFER, error.data());
        // curl keeps this address, so a Transfer must not move in memory; that is why the list
        // holds pointers.
        Set(CURLOPT_WRITEDATA, this);
        Set(
            CURLOPT_WRITEFUNCTION, +[](const char* bytes, size_t, size_t count, Transfer* transfer) {
                std::string& body = transfer->answer.body;
                // The body never outgrows `mostBytes`, so the subtraction cannot wrap. With 90 of
                // 100 bytes there, a piece of 11 is refused. Taking less than was offered makes
                // curl stop with CURLE_WRITE_ERROR, which Describe puts into words.
                if (count > transfer->mostBytes - body.size()) return size_t{0};
                body.append(bytes, count);
                return count;
            });
        // A proxy that the machine is set up for cannot reach the machine itself.
        if (OriginOf(request.url).starts_with("http://127.0.0.1:")) Set(CURLOPT_NOPROXY, "*");
        if (!request.password.empty()) Set(CURLOPT_USERPWD, (":" + request.password).c_str());
        // Redirects are followed for a GET only; a form's sender gets the redirect itself as the
        // answer, with its status.
        request.form ? SetForm(*request.form) : Set(CURLOPT_FOLLOWLOCATION, 1L);
        Set(CURLOPT_MAXREDIRS, 5L);
    }

    CURL* handle() const { return curl.get(); }

    // A size that is unknown or 0 counts as no progress. A GET that has 50 of 100 bytes is thus at
    // 0.25, and reaches 0.5 at most.
    double progress() const {
        const auto share = [this](CURLINFO done, CURLINFO expected) {
            curl_off_t bytes = 0, allBytes = 0;
            curl_easy_getinfo(handle(), done, &bytes);
            curl_easy_getinfo(handle(), expected, &allBytes);
            return allBytes > 0 ? static_cast<double>(bytes) / static_cast<double>(allBytes) : 0;
        };
        return (share(CURLINFO_SIZE_UPLOAD_T, CURLINFO_CONTENT_LENGTH_UPLOAD_T) +
                share(CURLINFO_SIZE_DOWNLOAD_T, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T)) /
               2;
    }

    // An HTTP status such as 404 is still CURLE_OK and resolves the promise; only a failed
    // transfer rejects it. To be called once, as the answer is moved out.
    void Finish(CURLcode result) {
        if (!listener) return;
        if (result != CURLE_OK) return deferred.Reject(Describe(result));
        long status = 0;
        curl_easy_getinfo(handle(), CURLINFO_RESPONSE_CODE, &status);
        answer.status = static_cast<int>(status);
        deferred.Resolve(std::move(answer));
    }

    const Ref<Component> listener;
    const Deferred<WebAnswer> deferred;

private:
    template <class Value>
    void Set(CURLoption option, Value value) {
        curl_easy_setopt(handle(), option, value);
    }

    void SetForm(const WebRequest::Form& form) {
        Set(CURLOPT_FORBID_REUSE, 1L);
        if (form.files.empty()) {
            // Both this option and CURLOPT_MIMEPOST make the request a POST. This one copies the
            // text, which CURLOPT_POSTFIELDS would not do.
            Set(CURLOPT_COPYPOSTFIELDS, UrlEncode(form.fields).c_str());
            return;
        }
        multipart.reset(curl_mime_init(handle()));
        const auto add = [this](const std::string& name, const std::string& content) {
            curl_mimepart* part = curl_mime_addpart(multipart.get());
            curl_mime_name(part, name.c_str());
            // Copies the bytes, so the form need not outlive the constructor.
            curl_mime_data(part, content.data(), content.size());
            return part;
        };
        for (const auto& [name, content] : form.files) curl_mime_filename(add(name, content), name.c_str());
        for (const auto& [name, value] : form.fields) add(name, value);
        Set(CURLOPT_MIMEPOST, multipart.get());
    }

    std::string Describe(CURLcode result) const {
        if (result == CURLE_WRITE_ERROR) return "WebRequest: The answer is too large";
        if (result != CURLE_OPERATION_TIMEDOUT) return error[0] ? error.data() : curl_easy_strerror(result);
        // Several limits end in the same code. A connect time above 0 shows that the connection
        // stood and the rest took too long.
        curl_off_t connectTime = 0;
        curl_easy_getinfo(handle(), CURLINFO_CONNECT_TIME_T, &connectTime);
        return connectTime > 0 ? "WebRequest: Timed out" : "WebRequest: Connection timed out";
    }

    const size_t mostBytes;

    // The library uses the first three until the last one is gone.
    std::array<char, CURL_ERROR_SIZE> error{};
    WebAnswer answer;
    std::unique_ptr<curl_mime, Release<curl_mime_free>> multipart;
    // Members go in reverse order, so this one must stay the last.
    std::unique_ptr<CURL, Release<curl_easy_cleanup>> curl{curl_easy_init()};
};

// Everything that is on its way. All of it happens on the main thread, in short visits.
class Transfers : public Component {
public:
    Transfers() {
        Application::Current().loop.AddWork(FrameLoop::Phase::Network, [this] { Update(); });
    }

    void OnRemove() override {
        // 200 waits of 10 ms are two seconds at most. The transfers are then dropped without
        // settling their promises.
        Work(200);
        while (!transfers.empty()) Take(transfers.back()->handle());
    }

    Promise<WebAnswer> Start(const WebRequest& request, Component& listener) {
        const auto& transfer = transfers.emplace_back(std::make_unique<Transfer>(request, listener));
        curl_multi_add_handle(multi.get(), transfer->handle());
        return transfer->deferred.promise();
    }

private:
    void Update() {
        // Backwards, because Take erases: only entries already looked at move up.
        for (size_t i = transfers.size(); i-- > 0;)
            if (!transfers[i]->listener) Take(transfers[i]->handle());
        if (transfers.empty()) return;
        // A fast run would be far ahead by the time an answer comes, so it waits a little.
        Work(Application::Current().options.isFast ? 10 : 0);

        std::vector<std::pair<std::unique_ptr<Transfer>, CURLcode>> finished;
        int left = 0;
        while (const CURLMsg* message = curl_multi_info_read(multi.get(), &left)) {
            // Read before Take, because removing the handle makes the message invalid.
            const CURLcode result = message->data.result;
            finished.emplace_back(Take(message->easy_handle), result);
        }
        // Only after all finished ones have left the list, since a listener may start another
        // request and so change it.
        for (const auto& [transfer, result] : finished) transfer->Finish(result);
        // Whoever hears of it may start another one.
        for (size_t i = 0; i < transfers.size(); ++i)
            if (transfers[i]->listener) transfers[i]->deferred.Notify(transfers[i]->progress());
    }

    // Does what can be done now, then waits for more as often as told, 10 ms at most each time.
    void Work(int waits) {
        int running = 0;
        curl_multi_perform(multi.get(), &running);
        for (; waits > 0 && running > 0; --waits) {
            curl_multi_poll(multi.get(), nullptr, 0, 10, nullptr);
            curl_multi_perform(multi.get(), &running);
        }
    }

    // The handle must belong to a transfer in the list. It leaves the multi handle first, as curl
    // requires before an easy handle is cleaned up.
    std::unique_ptr<Transfer> Take(CURL* handle) {
        curl_multi_remove_handle(multi.get(), handle);
        const auto found = std::ranges::find(transfers, handle, &Transfer::handle);
        auto transfer = std::move(*found);
        transfers.erase(found);
        return transfer;
    }

    std::unique_ptr<CURLM, Release<curl_multi_cleanup>> multi{curl_multi_init()};
    std::vector<std::unique_ptr<Transfer>> transfers;
};

}  // namespace

Promise<WebAnswer> WebRequest::Send(Component& listener) const {
    if (substitute())
        return substitute()(*this).Then(listener, [](const WebAnswer& answer) { return answer; });
    return Service<Transfers>().Start(*this, listener);
}

std::function<Promise<WebAnswer>(const WebRequest&)>& WebRequest::substitute() {
    static PerRun<std::function<Promise<WebAnswer>(const WebRequest&)>> current;
    return *current;
}

std::string OriginOf(const std::string& url) {
    const std::unique_ptr<CURLU, Release<curl_url_cleanup>> address(curl_url());
    if (curl_url_set(address.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK) return {};
    const auto part = [&](CURLUPart which) {
        char* text = nullptr;
        curl_url_get(address.get(), which, &text, CURLU_DEFAULT_PORT);
        const std::unique_ptr<char, Release<curl_free>> owner(text);
        return std::string(text ? text : "");
    };
    std::string host = part(CURLUPART_HOST);
    // As unsigned char, since std::tolower must not get a negative value.
    std::ranges::transform(host, host.begin(), [](unsigned char c) { return std::tolower(c); });
    return host.empty() ? host : part(CURLUPART_SCHEME) + "://" + host + ':' + part(CURLUPART_PORT);
}

}  // namespace Engine
