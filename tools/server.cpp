// ./tool server [--port N] [--data DIR] [--address A]: runs the game's server until it is interrupted, and
// says when it is ready. Other machines reach it only at one of this machine's own addresses, or at 0.0.0.0,
// which stands for all of them.

#include "server/Server.h"

#include "engine/core/DataHome.h"
#include "engine/core/Files.h"
#include "engine/core/FolderLock.h"
#include "engine/core/Log.h"
#include "tools/Project.h"
#include "tools/Tool.h"

#include <csignal>
#include <cstdio>
#include <string_view>
#include <vector>

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <malloc.h>

namespace {

// Servers of before kept their data where it went with all that was built.
std::filesystem::path UsualFolder() {
    const std::filesystem::path folder = Engine::DataHome("qrux-server"), before = InProject("build/server");
    if (exists(folder) || !exists(before)) return folder;
    create_directories(folder.parent_path());
    std::error_code isOnOtherDisk;
    rename(before, folder, isOnOtherDisk);
    return isOnOtherDisk ? before : folder;
}

std::unique_ptr<Engine::FolderLock> Claim(const std::filesystem::path& folder) {
    try {
        return std::make_unique<Engine::FolderLock>(folder);
    } catch (const std::filesystem::filesystem_error& error) {
        if (error.code() != std::errc::device_or_resource_busy) throw;
        throw std::runtime_error("A server or a game runs already with the files in " + folder.string());
    }
}

// Where clients find a server that listens at an address: 0.0.0.0 stands for all that this machine has.
std::vector<std::string> FindAddresses(const std::string& listening) {
    if (listening != "0.0.0.0") return {listening};
    std::vector<std::string> addresses;
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return {"127.0.0.1"};
    for (const ifaddrs* one = first; one; one = one->ifa_next) {
        if (!one->ifa_addr || one->ifa_addr->sa_family != AF_INET) continue;
        char text[INET_ADDRSTRLEN];
        inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(one->ifa_addr)->sin_addr, text, sizeof text);
        addresses.emplace_back(text);
    }
    freeifaddrs(first);
    return addresses;
}

// His games show the password by themselves, and he shows it in a browser.
void TellOwner(const std::filesystem::path& folder, const BackEnd::Server& server) {
    try {
        Engine::ReplaceFile(folder / BackEnd::Server::ownerFile,
                            server.url() + "\n" + server.ownerPassword() + "\n");
    } catch (const std::exception& error) {
        Engine::Log::Error("The server knows no owner: " + std::string(error.what()));
    }
}

}  // namespace

int Run(int count, char** arguments) {
    BackEnd::Server::Options options{.dataFolder = {}, .port = 8080, .hasRiders = true};
    for (int i = 1; i < count; i += 2) {
        const std::string_view name = arguments[i], value = i + 1 < count ? arguments[i + 1] : "";
        if (value.empty()) throw Misuse();
        if (name == "--data") {
            options.dataFolder = value;
        } else if (name == "--address") {
            options.address = value;
        } else if (name == "--port") {
            options.port = NumberOf<uint16_t>(value);
        } else {
            throw Misuse();
        }
    }

    // Else each thread would keep for ever what its largest request has needed.
    mallopt(M_MMAP_THRESHOLD, 256 << 10);
    // The server's threads inherit this, so that the signals wait for sigwait.
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGINT);
    sigaddset(&signals, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
    if (options.dataFolder.empty()) options.dataFolder = UsualFolder();
    const auto folder = Claim(options.dataFolder);
    const BackEnd::Server server(options);
    TellOwner(options.dataFolder, server);
    const std::string url = server.url(), port = url.substr(url.rfind(':'));
    for (const std::string& address : FindAddresses(options.address))
        std::printf("The server is ready at http://%s%s\n", address.c_str(), port.c_str());
    std::fflush(stdout);
    int signal;
    sigwait(&signals, &signal);
    return 0;
}
