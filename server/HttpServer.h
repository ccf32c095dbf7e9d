#pragma once

#include <functional>
#include <memory>
#include <string>

namespace BackEnd {

/// Answers HTTP requests at one address. One thread looks after all connections, so that a client who sends
/// slowly, or nothing, costs a socket and no more. Others work out the answers, to whole requests alone. A
/// client may ask for a part of what GET brings.
class HttpServer {
public:
    struct Request {
        std::string method;  ///< "GET" or "POST"
        std::string path;    ///< begins with "/"
        std::string query;   ///< what follows a "?" behind the path
        std::string origin;  ///< where the client thinks that it is: "http://127.0.0.1:8080"
        std::string contentType;
        std::string body;  ///< empty when it is too large
        bool isTooLarge = false;
        /// The address that it comes from. Empty for a program of this machine that asks for itself: no proxy
        /// forwards it, and it names this machine.
        std::string client;
        bool isFromForeignPage = false;  ///< a browser sends it for a page of another server
    };
    struct Response {
        int status = 200;
        std::string contentType;
        std::string body;
    };
    /// Called by several threads at once.
    using Answer = std::function<Response(const Request& request)>;

    /// The largest body that is taken: a track with three runs of a quarter of an hour.
    static constexpr size_t largestBody = 16 << 20;

    /// Port 0 takes a free one. Raises a std::runtime_error when it cannot listen there.
    HttpServer(const std::string& address, int port, Answer answer);
    /// Closes all connections but those that are being answered, which have half a second.
    ~HttpServer();

    int port() const;

private:
    struct Implementation;
    std::unique_ptr<Implementation> implementation;
};

}  // namespace BackEnd
