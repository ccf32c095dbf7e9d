#pragma once

#include "engine/core/Promise.h"

#include <functional>
#include <map>
#include <optional>
#include <string>

namespace Engine {

/// What a web address answered.
struct WebAnswer {
    int status = 0;  ///< 200 when all is well, 404 when there is no such thing
    std::string body;
};

/// Asks a web address, one with http:// or https://, for something.
struct WebRequest {
    /// What is sent along, the way browsers send a form.
    struct Form {
        std::map<std::string, std::string> fields;  ///< texts by name
        std::map<std::string, std::string> files;   ///< bytes by name
    };

    std::string url;
    std::optional<Form> form;                  ///< without one the request is a GET, else a POST
    std::map<std::string, std::string> query;  ///< texts by name, behind the address
    std::string password;                      ///< for a server that asks browsers for one
    /// Seconds until there must be a connection, and for which less than a kilobyte a second may come and go.
    int patience = 8;
    double timeout = 600;  ///< seconds until the answer must be complete
    /// A larger answer is not read to its end, and rejects the promise.
    size_t mostBytes = 64 << 20;

    /// Starts the transfer. Whatever the server answers resolves the promise; without an answer it is
    /// rejected with a text. Half of its progress is what is sent, half what comes back. The transfer ends
    /// when the listener is removed, but not when the program does: what is on its way then gets two more
    /// seconds.
    Promise<WebAnswer> Send(Component& listener) const;

    /// Answers all requests of this run in the place of the network, as long as there is one: the other side
    /// in a test.
    static std::function<Promise<WebAnswer>(const WebRequest&)>& substitute();
};

/// The part of a web address that tells who is asked: "https://example.org:443". Empty when there is none.
std::string OriginOf(const std::string& url);

}  // namespace Engine
