#include "server/Server.h"

#include "engine/core/Log.h"
#include "server/Builders.h"
#include "server/Form.h"
#include "server/HttpServer.h"
#include "server/OldTimes.h"
#include "server/Operations.h"
#include "server/Riders.h"
#include "server/WebFiles.h"

#include <thread>

namespace BackEnd {

struct Server::Implementation {
    using Request = HttpServer::Request;
    using Response = HttpServer::Response;

    explicit Implementation(const Options& options)
        : storage(options.dataFolder / "server.sqlite"),
          operations(storage, options.dataFolder, options.address == Options().address),
          files(storage, options.dataFolder),
          http(options.address, options.port,
               [this](const Request& request) -> Response {
                   if (request.isFromForeignPage) return {.status = 403};
                   const bool isPost = request.method == "POST";
                   return isPost || operations.Knows(request.path.substr(1)) ? Answer(request)
                                                                             : files.Give(request);
               }),
          url("http://" + options.address + ":" + std::to_string(http.port()) + "/") {
        if (options.now) operations.clock.DriveByHand(*options.now);
        if (options.hasRiders) riders = std::jthread([this] { BringRiders(); });
    }

    // After an update that takes a second, and the game need not wait for it.
    void BringRiders() {
        try {
            Riders::Invite(storage);
            Builders::Publish(storage);
            OldTimes::Review(storage, operations.now());
        } catch (const std::exception& error) {
            Engine::Log::Error("The server is without its riders: " + std::string(error.what()));
        }
    }

    Response Answer(const Request& request);
    Storage storage;
    Operations operations;
    WebFiles files;
    HttpServer http;
    const std::string url;
    std::jthread riders;  ///< ends before what it works with
};

Server::Implementation::Response Server::Implementation::Answer(const Request& request) {
    const bool isPost = request.method == "POST";
    auto form = request.isTooLarge ? std::nullopt
                                   : Form::Read(request.contentType, isPost ? request.body : request.query);
    // Clients look at the answer alone: never at the type, which is JSON or a file, nor at HTTP's status. But
    // that tells one to stop sending.
    return {.status = request.isTooLarge ? 413 : 200,
            .contentType = "application/octet-stream",
            .body = form ? operations.Answer(request.path.substr(1), form->envelope, request.origin + "/",
                                             std::move(form->files), {request.client, isPost})
                         : operations.Failure(ResponseStatus::WRONG_PARAMETERS,
                                              "The request is broken or too large")};
}

Server::Server(const Options& options) : implementation(std::make_unique<Implementation>(options)) {}
Server::~Server() = default;

std::string Server::url() const {
    return implementation->url;
}

bool Server::wasDamaged() const {
    return implementation->storage.wasDamaged;
}

}  // namespace BackEnd
