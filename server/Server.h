#pragma once

#include "engine/core/DateTime.h"

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace BackEnd {

/// The game's server. It runs on threads of its own from its making until its end, which waits for answers
/// that are under way, and up to a second for clients that keep their connections open.
class Server {
public:
    /// Where ./tool server writes its address and the owner's password, in the data folder.
    static constexpr std::string_view ownerFile = "owner.txt";

    struct Options {
        /// Where the database lies.
        std::filesystem::path dataFolder;
        std::string address = "127.0.0.1";  ///< only programs on this machine reach this one
        int port = 0;                       ///< 0 takes a free one
        /// The addresses of those that ask for others, such as a web server that adds encryption.
        std::vector<std::string> proxies;
        /// Whether it brings riders along, so that nobody plays alone.
        bool hasRiders = false;
        /// Where its clock stands, in UTC; without one it goes by the machine's.
        std::optional<Engine::DateTime> now;
    };

    /// Raises a std::runtime_error when the port is taken or the database cannot be opened.
    explicit Server(const Options& options);
    ~Server();

    /// What the game needs to know to reach it: "http://127.0.0.1:8080/".
    std::string url() const;
    /// The password of whoever runs the server, a new one each time. Programs that show it are believed: see
    /// Operations. It is not for logs, nor for other servers.
    const std::string& ownerPassword() const;
    /// Whether the database was damaged, so that a new one has taken its place.
    bool wasDamaged() const;

private:
    struct Implementation;
    std::unique_ptr<Implementation> implementation;
};

}  // namespace BackEnd
