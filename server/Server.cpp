/*
 * Takes HTTP requests and hands each one either to the operations or to the web files. The handler
 * that is given to the HTTP server makes this choice, and Answer turns a request into a form,
 * calls the operation and wraps its result. Storage is shared by the operations, the files and a
 * thread that brings the riders in while requests are answered.
 */
#include "server/Server.h"

#include "engine/core/Log.h"
#include "server/Builders.h"
#include "server/Form.h"
#include "server/HttpServer.h"
#include "server/OldTimes.h"
#include "server/Operations.h"
#include "server/Riders.h"
#include "server/Secrets.h"
#include "server/WebFiles.h"

#include <thread>

namespace BackEnd {

// The order of the members matters: they are made from top to bottom and end in reverse. So the
// password, storage, operations and files are there before http can call the handler, and outlast
// it.
struct Server::Implementation {
    using Request = HttpServer::Request;
    using Response = HttpServer::Response;

    explicit Implementation(const Options& options)
        : storage(options.dataFolder / "server.sqlite"),
          operations(storage, options.dataFolder),
          files(storage, options.dataFolder),
          http(options.address, options.port, options.proxies, [this](const Request& request) -> Response {
              if (request.isFromForeignPage) return {.status = 403};
              const bool isPost = request.method == "POST";
              // A POST goes to the operations even when its name is unknown to them; any other
              // method does so only for a name they know, and otherwise asks for a file.
              return isPost || operations.Knows(request.path.substr(1))
                         ? Answer(request)
                         : files.Give(request, IsFromOwner(request));
          }) {
        // Comes before the thread starts, because BringRiders reads this clock.
        if (options.now) operations.clock.DriveByHand(*options.now);
        if (options.hasRiders) riders = std::jthread([this] { BringRiders(); });
    }

    // After an update that takes a second, and the game need not wait for it.
    void BringRiders() {
        // An exception that left the thread's function would end the whole program.
        try {
            Riders::Invite(storage);
            Builders::Publish(storage);
            OldTimes::Review(storage, operations.now());
        } catch (const std::exception& error) {
            Engine::Log::Error("The server is without its riders: " + std::string(error.what()));
        }
    }

    bool IsFromOwner(const Request& request) const {
        return Secrets::AreEqual(request.password, ownerPassword);
    }
    Response Answer(const Request& request);

    const std::string ownerPassword = Secrets::NewText(30);
    Storage storage;
    Operations operations;
    WebFiles files;
    HttpServer http;
    std::jthread riders;  ///< ends before what it works with
};

Server::Implementation::Response Server::Implementation::Answer(const Request& request) {
    const bool isPost = request.method == "POST";
    // Without a form there are two cases: a request that is too large is not even parsed and gets
    // 413, while one that cannot be read gets 200 with the refusal in its body.
    auto form = request.isTooLarge ? std::nullopt
                                   : Form::Read(request.contentType, isPost ? request.body : request.query);
    const std::string path = request.path.substr(1);
    const Client client{request.client, IsFromOwner(request), isPost};
    // Clients look at the answer alone: never at the type, which is JSON or a file, nor at HTTP's status. But
    // that tells one to stop sending.
    return {.status = request.isTooLarge ? 413 : 200,
            .contentType = "application/octet-stream",
            .body = form ? operations.Answer(path, form->envelope, "http://" + request.host + "/",
                                             std::move(form->files), client)
                         : operations.Refuse(client, path, "", ResponseStatus::WRONG_PARAMETERS,
                                             "The request is broken or too large")};
}

Server::Server(const Options& options) : implementation(std::make_unique<Implementation>(options)) {}
// Stands here because unique_ptr needs the complete Implementation to delete it.
Server::~Server() = default;

std::string Server::url() const {
    return implementation->http.url();
}

const std::string& Server::ownerPassword() const {
    return implementation->ownerPassword;
}

bool Server::wasDamaged() const {
    return implementation->storage.wasDamaged;
}

}  // namespace BackEnd
