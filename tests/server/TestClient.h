#pragma once

#include "engine/data/Json.h"
#include "game/backend/RequestParameters.h"
#include "game/backend/ResponseBase.h"
#include "game/backend/ZNFile.h"
#include "game/backend/api/Versus.h"
#include "game/levels/LevelData.h"
#include "game/simulation/Replay.h"
#include "server/Operations.h"
#include "server/Server.h"

#include <vector>

/// A client of the server with an account of its own, or none. It can say what the game never would.
class TestClient {
public:
    explicit TestClient(std::string serverUrl) : url(std::move(serverUrl)) {}
    /// Belongs to whoever runs the server.
    explicit TestClient(const BackEnd::Server& server)
        : url(server.url()), ownerPassword(server.ownerPassword()) {}
    /// The same without a network: it talks to the operations themselves.
    explicit TestClient(const BackEnd::Operations& server)
        : url("http://server/"), ownerPassword("any"), operations(&server) {}

    std::string url;            ///< of the server
    std::string ownerPassword;  ///< there; empty for a stranger
    const BackEnd::Operations* operations = nullptr;
    std::string userId;  ///< empty: nobody is signed in
    std::string password;
    std::string address;  ///< that it comes from, if it talks to the operations themselves
    std::string range;    ///< of the bytes that Exchange asks for, such as "100-199"; empty: all

    /// Makes a guest's account.
    TestClient& SignIn();

    /// Sends an operation and reads the answer, whether it is a success or not.
    template <class Operation>
    typename Operation::Response Ask(const typename Operation::Request& request = {}) const {
        return Engine::Json::Read<typename Operation::Response>(Send<Operation>(request));
    }
    /// Uploads a file with the two requests that it takes, or only the first if the server does not want it.
    template <class Operation>
    typename Operation::Response Upload(typename Operation::Request request, const std::string& file) const {
        const auto answer = Ask<Operation>(request);
        if (answer.uploadUrl != Operation::servletPath) return answer;
        request.uploaded = true;
        return Engine::Json::Read<typename Operation::Response>(
            Send<Operation>(request, {{std::string(Operation::requiredFiles.front()), file}}));
    }
    /// Sends an operation and returns the answer as it is: of a download, the file.
    template <class Operation>
    std::string Send(const typename Operation::Request& request,
                     const std::vector<ZarvoNet::ZNFile>& files = {}) const {
        return Send(Operation::servletPath, Write(request), files);
    }

    std::string Send(std::string_view path, const std::string& data,
                     const std::vector<ZarvoNet::ZNFile>& files = {}) const;

    /// Sends any body to any path; with no body it asks by GET. Returns the answer, empty when HTTP's
    /// status says that there is none.
    std::string Exchange(std::string_view path, const std::string& body = {},
                         const std::string& contentType = "application/x-www-form-urlencoded") const;

    /// What Send puts into the field "json".
    std::string Envelope(const std::string& data) const;
    /// A form of several parts; its boundary is "part".
    static std::string Form(const std::vector<ZarvoNet::ZNFile>& parts);
    static std::string Escape(const std::string& text);

private:
    template <class T>
    static std::string Write(const T& value) {
        return Engine::Json::Write(value, Engine::Json::Dialect::Wire);
    }
};

/// A run that gains speed, keeps it along the track and crosses the finish at a time.
Replay MakeRun(double time, LevelData level);
/// The same on a level of the game.
Replay MakeRun(double time, const std::string& levelId = "zone1-01");

/// Lets two players find each other in versus and start. Gives the answer to the first one.
ZarvoNet::API::Qrux::Versus::StartChallenge::Response BeginMatch(const TestClient& player,
                                                                 const TestClient& opponent);

/// How a request ended.
Quorvex::Net::ResponseStatus StatusOf(const std::string& answer);
