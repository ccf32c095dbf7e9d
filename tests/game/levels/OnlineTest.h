#pragma once

#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "game/backend/GlobalSettings.h"
#include "server/Database.h"
#include "server/Server.h"
#include "tests/TemporaryFolder.h"
#include "tests/server/TestClient.h"

#include <optional>

#include <gtest/gtest.h>

/// Players with accounts and devices, and a server that comes and goes.
class OnlineTest : public testing::Test {
protected:
    TestClient SignUp() const { return TestClient(*server).SignIn(); }

    /// Starts the game anew, with the files of a device; an empty player is not signed in.
    void Start(const TemporaryFolder& device, const TestClient& player) {
        application.reset();
        application.emplace(Engine::Application::Options{.dataFolder = device.path});
        SignIn(player);
    }
    void SignIn(const TestClient& player) const {
        auto& settings = Engine::Service<ZarvoNet::GlobalSettings>();
        settings.serverUrl = player.url;
        if (server) settings.ownerPassword = server->ownerPassword();
        settings.credential.reset();
        if (!player.userId.empty())
            settings.credential = {.userId = player.userId, .username = "me", .password = player.password};
    }

    void StopServer() {
        port = std::stoi(server->url().substr(server->url().rfind(':') + 1));
        server.reset();
    }
    void StartServer() {
        server.emplace(BackEnd::Server::Options{.dataFolder = serverFolder.path, .port = port});
    }
    /// As its owner does it while it runs.
    void SaveDatabase() const { BackEnd::Database(database).Run("VACUUM INTO ?", savedDatabase.string()); }
    void PutDatabaseBack() {
        StopServer();
        copy_file(savedDatabase, database, std::filesystem::copy_options::overwrite_existing);
        BackEnd::Database(database).Find<int>("SELECT 1 FROM users");  // by a start that was broken off
        StartServer();
    }

    /// Runs frames until a promise is settled, or as many as it may take.
    template <class T>
    const Engine::Promise<T>& Settle(const Engine::Promise<T>& promise) {
        for (int i = 0; promise.isPending() && i < 200; ++i) application->RunFrame();
        return promise;
    }

    const TemporaryFolder serverFolder, phone, tablet;
    const std::filesystem::path database = serverFolder.path / "server.sqlite",
                                savedDatabase = serverFolder.path / "saved.sqlite";
    int port = 0;
    std::optional<BackEnd::Server> server{BackEnd::Server::Options{.dataFolder = serverFolder.path}};
    std::optional<Engine::Application> application;
};
