#include "server/Server.h"

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "server/Database.h"
#include "server/Operations.h"
#include "server/Schema.h"

#include <condition_variable>
#include <deque>
#include <thread>

#include <httplib.h>

namespace BackEnd {
namespace {

constexpr size_t largestBody = 32 << 20;
constexpr size_t longestPath = 200;

// Gives each open connection a thread of its own, since one that stays open keeps its thread. A thread whose
// connection has ended takes the next one.
class ConnectionThreads : public httplib::TaskQueue {
public:
    void enqueue(std::function<void()> connection) override {
        std::lock_guard lock(mutex);
        waiting.push_back(std::move(connection));
        if (waiting.size() > idleThreads && threads.size() < maximumThreads)
            threads.emplace_back([this] { Run(); });
        else
            hasWork.notify_one();
    }

    void shutdown() override {
        {
            std::lock_guard lock(mutex);
            isEnding = true;
        }
        hasWork.notify_all();
        for (std::thread& thread : threads) thread.join();
    }

private:
    static constexpr size_t maximumThreads = 1000;

    void Run() {
        std::unique_lock lock(mutex);
        for (;;) {
            ++idleThreads;
            hasWork.wait(lock, [this] { return isEnding || !waiting.empty(); });
            --idleThreads;
            if (waiting.empty()) return;
            const auto connection = std::move(waiting.front());
            waiting.pop_front();
            lock.unlock();
            connection();
            lock.lock();
        }
    }

    std::mutex mutex;
    std::condition_variable hasWork;
    std::deque<std::function<void()>> waiting;
    std::vector<std::thread> threads;
    size_t idleThreads = 0;
    bool isEnding = false;
};

struct Form {
    std::string envelope;  // the field "json"
    std::vector<ZarvoNet::ZNFile> files;
};

// Reads the fields and files of a request, url-encoded or in parts. None when they are broken or too large.
// The request is always read to its end, else its rest would be taken for the next one.
std::optional<Form> ReadForm(const httplib::Request& request, const httplib::ContentReader& content) {
    // Without a length the library would wait for the end of the connection.
    if (!request.has_header("Content-Length") && !request.has_header("Transfer-Encoding")) return {};

    std::vector<ZarvoNet::ZNFile> parts;
    size_t size = 0;
    const auto read = [&](const char* data, size_t length) {
        size += length;
        if (size <= largestBody) parts.back().data.append(data, length);
        return true;
    };
    const auto beginPart = [&](const httplib::MultipartFormData& part) {
        size += 100;  // many empty parts are also too large
        if (size <= largestBody || parts.empty()) parts.push_back({part.name, {}});
        return true;
    };

    Form form;
    if (request.is_multipart_form_data()) {
        if (!content(beginPart, read) || size > largestBody) return {};
    } else {
        parts.emplace_back();
        if (!content(read) || size > largestBody) return {};
        const std::string body = std::exchange(parts, {}).front().data;
        httplib::Params fields;
        httplib::detail::parse_query_text(body, fields);
        for (auto& [name, value] : fields) parts.push_back({name, value});
    }
    for (ZarvoNet::ZNFile& part : parts) {
        if (part.name == "json")
            form.envelope = std::move(part.data);
        else
            form.files.push_back(std::move(part));
    }
    return form;
}

}  // namespace

struct Server::Implementation {
    explicit Implementation(const Options& options);
    ~Implementation();

    void Answer(const httplib::Request& request, httplib::Response& response,
                const httplib::ContentReader& content);
    void GivePicture(const httplib::Request& request, httplib::Response& response);

    std::string host;  // with the port
    Database database;
    Operations operations;
    httplib::Server http;
    std::thread listener;
};

Server::Implementation::Implementation(const Options& options)
    : database(options.dataFolder / "server.sqlite", schema),
      operations(database, options.address == Options().address) {
    AddShippedLevels(database);
    http.new_task_queue = [] { return new ConnectionThreads; };
    http.set_payload_max_length(largestBody);
    http.set_tcp_nodelay(true);
    http.set_keep_alive_timeout(1);
    http.set_keep_alive_max_count(1'000'000);
    http.set_pre_routing_handler([](const httplib::Request& request, httplib::Response& response) {
        if (request.path.size() <= longestPath) return httplib::Server::HandlerResponse::Unhandled;
        response.status = 404;
        return httplib::Server::HandlerResponse::Handled;
    });
    http.Post(".*", [this](const auto& request, auto& response, const auto& content) {
        Answer(request, response, content);
    });
    http.Get(".*", [this](const auto& request, auto& response) { GivePicture(request, response); });

    // The library would share the port with another server and let only five clients wait for their turn.
    int socket = -1;
    http.set_socket_options([&socket](int made) {
        socket = made;
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
    const int port = options.port == 0 ? http.bind_to_any_port(options.address)
                     : http.bind_to_port(options.address, options.port) ? options.port
                                                                        : -1;
    host = options.address + ":" + std::to_string(port == -1 ? options.port : port);
    if (port == -1 || listen(socket, SOMAXCONN) != 0)
        throw std::runtime_error("The server cannot listen at " + host);

    listener = std::thread([this] { http.listen_after_bind(); });
    // Until it runs it cannot be stopped.
    while (!http.is_running()) std::this_thread::yield();
}

Server::Implementation::~Implementation() {
    http.stop();
    listener.join();
}

void Server::Implementation::Answer(const httplib::Request& request, httplib::Response& response,
                                    const httplib::ContentReader& content) {
    auto form = ReadForm(request, content);
    const std::string client = request.get_header_value("Host");
    const std::string address = "http://" + (client.empty() ? host : client) + "/";
    // Clients look at the answer alone: never at HTTP's status, nor at the type, which is JSON or a file.
    response.status = 200;
    response.set_content(
        form ? operations.Answer(request.path.substr(1), form->envelope, address, std::move(form->files))
             : operations.Failure(ResponseStatus::WRONG_PARAMETERS, "The request is broken or too large"),
        "application/octet-stream");
}

// "flags/png250px/se.png" is a flag, "avatars/KEY=s300" the picture of a player.
void Server::Implementation::GivePicture(const httplib::Request& request, httplib::Response& response) {
    constexpr std::string_view flags = "flags/png250px/", avatars = "avatars/";
    std::string_view path = request.path;
    path.remove_prefix(std::min(path.find_first_not_of('/'), path.size()));
    std::optional<std::string> picture;
    if (path.starts_with(flags)) {
        const std::string_view name = path.substr(flags.size());
        const auto isLetter = [](char character) { return character >= 'a' && character <= 'z'; };
        if (name.size() == 6 && isLetter(name[0]) && isLetter(name[1]) && name.ends_with(".png")) {
            const auto file = Engine::Application::Options().assetsFolder / "flags" / name;
            if (std::filesystem::exists(file)) picture = Engine::ReadFile(file);
        }
    } else if (path.starts_with(avatars)) {
        const std::string_view name = path.substr(avatars.size());
        const Database::Transaction transaction(database);
        picture = database.Find<std::string>("SELECT data FROM blobs WHERE key = ?",
                                             name.substr(0, name.find('=')));
    }
    if (picture)
        response.set_content(*picture, "image/png");
    else
        response.status = 404;
}

Server::Server(const Options& options) : implementation(std::make_unique<Implementation>(options)) {}
Server::~Server() = default;

std::string Server::url() const {
    return "http://" + implementation->host + "/";
}

}  // namespace BackEnd
