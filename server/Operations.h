#pragma once

#include "engine/core/Clock.h"
#include "engine/data/Json.h"
#include "server/Call.h"

#include <functional>
#include <unordered_map>

namespace BackEnd {

/// All operations that the server answers, by path. Each is written against the class that the game sends it
/// with:
///
///     operations.Add<GetUser>(For::Everybody, [](Call& call, const auto& request, auto& answer) {...});
///
/// The handler of a download returns the file instead. May be used from any thread.
class Operations {
public:
    enum class For { Everybody, Players, Moderators };

    /// Keeps everything in `database`. `trustsClients` is for development, where all clients are our own: an
    /// unknown account is taken over with the password that it comes with, so that a new database locks
    /// nobody out, and players may sign in with identities that nobody can check.
    Operations(Database& database, bool trustsClients);

    template <class Operation, class Function>
    void Add(For whom, Function function) {
        const auto answerCall = [function](Call& call) {
            typename Operation::Request request;
            Engine::Json::Read(call.data, request);
            if constexpr (requires { typename Operation::Response; }) {
                typename Operation::Response answer;
                function(call, request, answer);
                answer.serverTime = call.now;
                answer.status = ResponseStatus::SUCCESS;
                return Engine::Json::Write(answer, Engine::Json::Dialect::Wire);
            } else {
                return function(call, request);
            }
        };
        handlers[Operation::servletPath] = {whom, answerCall};
    }

    /// Answers a request. `envelope` is the JSON text that all requests have, `address` the server's own as
    /// the client knows it.
    std::string Answer(const std::string& path, std::string_view envelope, std::string address,
                       std::vector<ZarvoNet::ZNFile> files) const;
    /// What a client gets whose request failed.
    std::string Failure(ResponseStatus status, std::string_view message) const;

    const bool trustsClients;

private:
    struct Handler {
        For whom;
        std::function<std::string(Call& call)> answer;
    };

    int64_t now() const;

    Database& database;
    Engine::Clock clock;
    std::unordered_map<std::string_view, Handler> handlers;
};

/// Checks the password of the account that a call names, and returns what it may do.
ZarvoNet::Authentication SignIn(Call& call, const std::string& password, bool adoptsUnknownAccounts);

void AddAccountOperations(Operations& operations);
void AddTrackOperations(Operations& operations);
void AddPlayerDataOperations(Operations& operations);
void AddHighscoreOperations(Operations& operations);

/// Lists the levels of the game beside those that players publish. Their files stay where the game has them.
void AddShippedLevels(Database& database);

}  // namespace BackEnd
