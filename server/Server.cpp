#include "server/Server.h"

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "server/Form.h"
#include "server/HttpServer.h"
#include "server/Operations.h"

namespace BackEnd {

struct Server::Implementation {
    using Request = HttpServer::Request;
    using Response = HttpServer::Response;

    explicit Implementation(const Options& options)
        : storage(options.dataFolder / "server.sqlite"),
          operations(storage, options.address == Options().address),
          http(options.address, options.port,
               [this](const Request& request) {
                   return request.method == "POST" ? Answer(request) : GiveFile(request);
               }),
          url("http://" + options.address + ":" + std::to_string(http.port()) + "/") {}

    Response Answer(const Request& request);
    Response GiveFile(const Request& request);
    std::optional<std::string> FindPicture(std::string_view path);

    Storage storage;
    Operations operations;
    HttpServer http;
    const std::string url;
};

Server::Implementation::Response Server::Implementation::Answer(const Request& request) {
    auto form = request.isTooLarge ? std::nullopt : Form::Read(request.contentType, request.body);
    // Clients look at the answer alone: never at HTTP's status, nor at the type, which is JSON or a file.
    return {.contentType = "application/octet-stream",
            .body = form ? operations.Answer(request.path.substr(1), form->envelope, request.origin + "/",
                                             std::move(form->files))
                         : operations.Failure(ResponseStatus::WRONG_PARAMETERS,
                                              "The request is broken or too large")};
}

Server::Implementation::Response Server::Implementation::GiveFile(const Request& request) {
    std::string_view path = request.path;
    path.remove_prefix(std::min(path.find_first_not_of('/'), path.size()));
    if (auto picture = FindPicture(path)) return {.contentType = "image/png", .body = std::move(*picture)};
    return {.status = 404};
}

// "flags/png250px/se.png" is a flag, "avatars/KEY=s300" the picture of a player.
std::optional<std::string> Server::Implementation::FindPicture(std::string_view path) {
    constexpr std::string_view flags = "flags/png250px/", avatars = "avatars/";
    if (path.starts_with(flags)) {
        const std::string_view name = path.substr(flags.size());
        const auto isLetter = [](char character) { return character >= 'a' && character <= 'z'; };
        if (name.size() != 6 || !isLetter(name[0]) || !isLetter(name[1]) || !name.ends_with(".png"))
            return {};
        const auto file = Engine::Application::Options().assetsFolder / "flags" / name;
        if (!std::filesystem::exists(file)) return {};
        return Engine::ReadFile(file);
    }
    if (!path.starts_with(avatars)) return {};
    const std::string_view name = path.substr(avatars.size());
    return storage.Read([&](Database& database) {
        return database.Find<std::string>("SELECT data FROM blobs WHERE key = ?",
                                          name.substr(0, name.find('=')));
    });
}

Server::Server(const Options& options) : implementation(std::make_unique<Implementation>(options)) {}
Server::~Server() = default;

std::string Server::url() const {
    return implementation->url;
}

}  // namespace BackEnd
