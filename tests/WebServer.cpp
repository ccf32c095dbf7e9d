/*
 * Runs an httplib server on a thread of its own and passes GET and POST requests to one handler.
 * The handler turns a request into plain maps, notes it and asks the test's function for the
 * answer. Handlers run on the library's threads while the test reads the list, so both sides take
 * the mutex.
 */
#include "tests/WebServer.h"

#include <mutex>
#include <thread>

#include <httplib.h>

struct WebServer::Implementation {
    httplib::Server server;
    std::mutex mutex;
    std::vector<Request> requests;
    int port = 0;
    std::thread thread;
};

WebServer::WebServer(std::function<Answer(const Request&)> answer) : self(new Implementation) {
    const auto handle = [this, answer = std::move(answer)](const httplib::Request& received,
                                                           httplib::Response& response) {
        Request request{received.path, {received.params.begin(), received.params.end()}, {}};
        for (const auto& [name, part] : received.files)
            (part.filename.empty() ? request.fields : request.files)[name] = part.content;
        {
            // The lock ends before the answer is made, so the test's function may call requests()
            // itself.
            const std::lock_guard lock(self->mutex);
            self->requests.push_back(request);
        }
        const Answer given = answer(request);
        if (given.status != 200) response.status = given.status;  // a part of a file has another one
        response.set_content(given.body, "text/plain");
        if (given.status == 302) response.set_redirect(given.body);
    };
    self->server.Get(".*", handle);
    self->server.Post(".*", handle);
    self->server.set_keep_alive_max_count(1);  // or the end waits for connections that may be used again
    // Bound before the thread starts, so address() knows the port as soon as the constructor
    // returns.
    self->port = self->server.bind_to_any_port("127.0.0.1");
    self->thread = std::thread([this] { self->server.listen_after_bind(); });
    while (!self->server.is_running()) std::this_thread::yield();
}

WebServer::~WebServer() {
    // Ends listen_after_bind; without it the join would wait forever.
    self->server.stop();
    self->thread.join();
}

std::string WebServer::address() const {
    return "http://127.0.0.1:" + std::to_string(self->port) + '/';
}

std::vector<WebServer::Request> WebServer::requests() const {
    const std::lock_guard lock(self->mutex);
    return self->requests;
}
