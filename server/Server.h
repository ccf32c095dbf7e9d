#pragma once

#include "engine/core/DateTime.h"

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

namespace BackEnd {

/// The game's server. It runs on threads of its own from its making until its end, which waits for answers
/// that are under way, and up to a second for clients that keep their connections open.
class Server {
public:
    struct Options {
        /// Where the database lies.
        std::filesystem::path dataFolder;
        /// Only programs on this machine reach the usual one. With any other address the server trusts nobody
        /// but its own passwords: see Operations.
        std::string address = "127.0.0.1";
        int port = 0;  ///< 0 takes a free one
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
    /// Whether the database was damaged, so that a new one has taken its place.
    bool wasDamaged() const;

private:
    struct Implementation;
    std::unique_ptr<Implementation> implementation;
};

}  // namespace BackEnd
