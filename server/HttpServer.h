#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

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
        std::string host;    ///< by which the client knows the server: "127.0.0.1:8080"
        std::string contentType;
        std::string body;  ///< empty when it is too large
        bool isTooLarge = false;
        std::string client;              ///< the address that it comes from
        std::string password;            ///< that a browser asks for, or a program shows; mostly empty
        bool isFromForeignPage = false;  ///< a browser sends it for a page of another server
    };
    struct Response {
        int status = 200;  ///< 401 lets a browser ask for the password
        std::string contentType;
        std::string body;
    };
    /// Called by several threads at once.
    using Answer = std::function<Response(const Request& request)>;

    /// The largest body that is taken: a track with three runs of a quarter of an hour.
    static constexpr size_t largestBody = 16 << 20;

    /// Port 0 takes a free one. The proxies are believed for whom they ask. Raises a std::runtime_error when
    /// it cannot listen there.
    HttpServer(const std::string& address, int port, const std::vector<std::string>& proxies, Answer answer);
    /// Closes all connections but those that are being answered, which have half a second.
    ~HttpServer();

    /// Where programs of this machine reach it: "http://127.0.0.1:8080/".
    std::string url() const;

private:
    struct Implementation;
    std::unique_ptr<Implementation> implementation;
};

}  // namespace BackEnd
