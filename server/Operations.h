#pragma once

#include "engine/core/Clock.h"
#include "engine/data/Json.h"
#include "server/Call.h"
#include "server/Storage.h"

#include <functional>
#include <ranges>
#include <unordered_map>

namespace BackEnd {

/// Who asks.
struct Client {
    std::string address;
    bool isOwner = false;   ///< it has shown the password of whoever runs the server
    bool mayChange = true;  ///< false where any page of the web could have made a browser ask
};

/// All operations that the server answers, by path. Each is written against the class that the game sends it
/// with:
///
///     void FindUser(Call& call, const GetUser::Request& request, GetUser::Response& answer);
///     operations.Read<GetUser>(For::Everybody, FindUser);
///
/// The handler of a download returns the file instead. May be used from any thread.
class Operations {
    struct NoPreparation {
        void operator()(const auto&...) const {}
    };

public:
    enum class For { Everybody, OwnClients, Players, Moderators };

    /// Keeps everything in `storage`, and reports in `folder`. Programs of whoever runs the server are
    /// believed: an unknown account is taken over with the password that it comes with, so that a new
    /// database locks nobody out, players may sign in with identities that nobody can check, and a fast run
    /// is ahead of the server's clock.
    Operations(Storage& storage, std::filesystem::path folder);

    /// Adds an operation that changes nothing, neither in the database nor in files. Any number of them run
    /// at a time.
    template <class Operation, class Function>
    void Read(For whom, Function function) {
        handlers[Operation::servletPath] = {whom, false, MakeReader<Operation>(function)};
    }
    /// Adds an operation that may change something. One at a time does. `prepare` looks at the files of a
    /// request, or packs them, before anybody has to wait for it. The handler gets what it returns, if it
    /// does:
    ///
    ///     UploadedRun Take(Storage& storage, const SetHighscore::Request& request,
    ///                      std::vector<ZarvoNet::ZNFile>& files);
    ///     void StoreScore(Call& call, const SetHighscore::Request& request, const UploadedRun& run,
    ///                     SetHighscore::Response& answer);
    template <class Operation, class Function, class Prepare = NoPreparation>
    void Change(For whom, Function function, Prepare prepare = {}) {
        handlers[Operation::servletPath] = {whom, true, MakeReader<Operation>(function, prepare)};
    }

    /// Answers a request. `envelope` is the JSON text that all requests have, `address` the server's own as
    /// the client knows it.
    std::string Answer(const std::string& path, std::string_view envelope, std::string address,
                       std::vector<ZarvoNet::ZNFile> files, const Client& client = {}) const;
    bool Knows(const std::string& path) const { return handlers.contains(path); }
    auto paths() const { return std::views::keys(handlers); }
    /// What a client gets whose request failed.
    std::string Failure(ResponseStatus status, std::string_view message) const;
    /// The same, and the log tells whoever runs the server who wanted what, and why not. Who has not signed
    /// in is known by his address alone.
    std::string Refuse(const Client& client, const std::string& path, const std::string& userId,
                       ResponseStatus status, const std::string& why) const;

    Engine::Clock clock;  ///< what all operations go by
    int64_t now() const;  ///< on it, in milliseconds since 1970 UTC

private:
    using Work = std::function<std::string(Call& call)>;
    struct Handler {
        For whom = For::Everybody;
        bool canChange = false;
        /// Reads a request. What remains to be done needs the database.
        std::function<Work(const std::string& data, std::vector<ZarvoNet::ZNFile>& files)> read;
    };

    template <class Operation, class Function, class Prepare = NoPreparation>
    auto MakeReader(Function function, Prepare prepare = {}) {
        return [function, prepare, &storage = storage](const std::string& data,
                                                       std::vector<ZarvoNet::ZNFile>& files) -> Work {
            typename Operation::Request request;
            Engine::Json::Read(data, request);
            const auto answerWith = [&](auto... prepared) -> Work {
                return [function, request = std::move(request), prepared...](Call& call) {
                    return AnswerWith<Operation>(call, function, request, prepared...);
                };
            };
            if constexpr (std::is_void_v<decltype(prepare(storage, request, files))>) {
                prepare(storage, request, files);
                return answerWith();
            } else {
                return answerWith(prepare(storage, request, files));
            }
        };
    }
    template <class Operation>
    static std::string AnswerWith(Call& call, const auto& function, const auto&... given) {
        if constexpr (requires { typename Operation::Response; }) {
            typename Operation::Response answer;
            function(call, given..., answer);
            answer.serverTime = call.now;
            answer.SetResult(ResponseStatus::SUCCESS);
            return Engine::Json::Write(answer, Engine::Json::Dialect::Wire);
        } else {
            return function(call, given...);
        }
    }

    Storage& storage;
    const std::filesystem::path folder;
    mutable AllAllowances allowances;
    std::unordered_map<std::string_view, Handler> handlers;
};

/// Makes an account that nobody knows yet with the password that it comes with.
void AdoptAccount(Storage& storage, const std::string& userId, const std::string& password);
/// Checks the password of an account, and returns what it may do.
ZarvoNet::Authentication SignIn(Database& database, const std::string& userId, const std::string& password);

/// The folder has what whoever runs the server tells it: where countries are, and values for all games.
void AddAccountOperations(Operations& operations, const std::filesystem::path& folder);
void AddTrackOperations(Operations& operations);
void AddPlayerDataOperations(Operations& operations);
void AddHighscoreOperations(Operations& operations);
void AddVersusOperations(Operations& operations);
void AddEventOperations(Operations& operations);
void AddServiceOperations(Operations& operations, const std::filesystem::path& folder);
void AddCommunityOperations(Operations& operations);
void AddFeedOperations(Operations& operations);
void AddLadderOperations(Operations& operations);
void AddTournamentOperations(Operations& operations);

/// Lists the levels of the game beside those that players publish. Their files stay where the game has them.
void AddShippedLevels(Storage& storage);

}  // namespace BackEnd
