// ./tool server [--port N] [--data DIR] [--address A]: runs the game's server until it is interrupted, and
// says when it is ready. Other machines reach it only at one of this machine's own addresses, or at 0.0.0.0.

#include "server/Server.h"

#include "tools/Project.h"
#include "tools/Tool.h"

#include <charconv>
#include <csignal>
#include <cstdio>
#include <string_view>

namespace {

int Misuse() {
    std::fputs("usage: ./tool server [--port N] [--data DIR] [--address A]\n", stderr);
    return 2;
}

}  // namespace

int Run(int count, char** arguments) {
    BackEnd::Server::Options options{
        .dataFolder = InProject("build/server"), .port = 8080, .hasRiders = true};
    for (int i = 1; i < count; i += 2) {
        const std::string_view name = arguments[i], value = i + 1 < count ? arguments[i + 1] : "";
        if (value.empty()) return Misuse();
        if (name == "--data") {
            options.dataFolder = value;
        } else if (name == "--address") {
            options.address = value;
        } else if (name == "--port") {
            const auto end = std::from_chars(value.data(), value.data() + value.size(), options.port).ptr;
            if (end != value.data() + value.size() || options.port < 0 || options.port > 65535)
                return Misuse();
        } else {
            return Misuse();
        }
    }

    // The server's threads inherit this, so that the signals wait for sigwait.
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGINT);
    sigaddset(&signals, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
    const BackEnd::Server server(options);
    std::printf("The server is ready at %s\n", server.url().c_str());
    std::fflush(stdout);
    int signal;
    sigwait(&signals, &signal);
    return 0;
}
