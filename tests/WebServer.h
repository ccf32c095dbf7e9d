#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

/// A web server on this machine whose answers the test writes.
class WebServer {
public:
    struct Request {
        std::string path;
        std::map<std::string, std::string> fields;
        std::map<std::string, std::string> files;  ///< bytes by name
    };
    struct Answer {
        std::string body;
        int status = 200;  ///< 302 sends the client to the address in the body
    };

    /// The function runs on other threads.
    explicit WebServer(std::function<Answer(const Request&)> answer);
    ~WebServer();

    std::string address() const;            ///< "http://127.0.0.1:40000/"
    std::vector<Request> requests() const;  ///< all so far

private:
    struct Implementation;
    std::unique_ptr<Implementation> self;
};
