#pragma once

#include "engine/core/Clock.h"
#include "engine/data/Json.h"
#include "server/Call.h"
#include "server/Storage.h"

#include <functional>
#include <unordered_map>

namespace BackEnd {

/// All operations that the server answers, by path. Each is written against the class that the game sends it
/// with:
///
///     void FindUser(Call& call, const GetUser::Request& request, GetUser::Response& answer);
///     operations.Read<GetUser>(For::Everybody, FindUser);
///
/// The handler of a download returns the file instead. May be used from any thread.
class Operations {
public:
    enum class For { Everybody, Players, Moderators };

    /// Keeps everything in `storage`, and reports in `folder`. `trustsClients` is for development, where all
    /// clients are our own: an unknown account is taken over with the password that it comes with, so that a
    /// new database locks nobody out, and players may sign in with identities that nobody can check.
    Operations(Storage& storage, std::filesystem::path folder, bool trustsClients);

    /// Looks at the files of a request, or packs them, before anybody has to wait for it.
    using Prepare = void (*)(std::vector<ZarvoNet::ZNFile>& files);
    static void PackRuns(std::vector<ZarvoNet::ZNFile>& files);

    /// Adds an operation that changes nothing, neither in the database nor in files. Any number of them run
    /// at a time.
    template <class Operation, class Function>
    void Read(For whom, Function function) {
        handlers[Operation::servletPath] = {whom, false, MakeReader<Operation>(function)};
    }
    /// Adds an operation that may change something. One at a time does.
    template <class Operation, class Function>
    void Change(For whom, Function function, Prepare prepare = nullptr) {
        handlers[Operation::servletPath] = {whom, true, MakeReader<Operation>(function), prepare};
    }

    /// Answers a request. `envelope` is the JSON text that all requests have, `address` the server's own as
    /// the client knows it.
    std::string Answer(const std::string& path, std::string_view envelope, std::string address,
                       std::vector<ZarvoNet::ZNFile> files) const;
    /// What a client gets whose request failed.
    std::string Failure(ResponseStatus status, std::string_view message) const;

    const bool trustsClients;
    Engine::Clock clock;  ///< what all operations go by

private:
    using Work = std::function<std::string(Call& call)>;
    struct Handler {
        For whom = For::Everybody;
        bool canChange = false;
        /// Reads a request. What remains to be done needs the database.
        std::function<Work(const std::string& data)> read;
        Prepare prepare = nullptr;
    };

    template <class Operation, class Function>
    static auto MakeReader(Function function) {
        return [function](const std::string& data) -> Work {
            typename Operation::Request request;
            Engine::Json::Read(data, request);
            return [function, request = std::move(request)](Call& call) {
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
        };
    }

    int64_t now() const;

    Storage& storage;
    const std::filesystem::path folder;
    std::unordered_map<std::string_view, Handler> handlers;
};

/// Makes an account that nobody knows yet with the password that it comes with.
void AdoptAccount(Storage& storage, const std::string& userId, const std::string& password);
/// Checks the password of the account that a call names, and returns what it may do.
ZarvoNet::Authentication SignIn(Call& call, const std::string& password);

void AddAccountOperations(Operations& operations);
void AddTrackOperations(Operations& operations);
void AddPlayerDataOperations(Operations& operations);
void AddHighscoreOperations(Operations& operations);
void AddVersusOperations(Operations& operations);
void AddEventOperations(Operations& operations);
void AddServiceOperations(Operations& operations);

/// Lists the levels of the game beside those that players publish. Their files stay where the game has them.
void AddShippedLevels(Storage& storage);

}  // namespace BackEnd
