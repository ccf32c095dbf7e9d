// ./tool server [--port N] [--data DIR] [--address A] [--proxy A]: runs the game's server until it is
// interrupted, and says when it is ready. Other machines reach it only at one of this machine's own
// addresses, or at 0.0.0.0, which stands for all of them, or ::, which stands for the newer ones as well.
// A proxy at an address A is believed for whom it asks; there can be several.
//
// ./tool server --install DIR puts it into a folder as DIR/qrux-server, with all that it reads. There any
// user can run it, with the same options.

#include "server/Server.h"

#include "engine/core/DataHome.h"
#include "engine/core/Files.h"
#include "engine/core/FolderLock.h"
#include "engine/core/Log.h"
#include "tools/Project.h"
#include "tools/Tool.h"

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <string_view>
#include <vector>

#include <ifaddrs.h>
#include <malloc.h>
#include <netdb.h>
#include <netinet/in.h>
#include <unistd.h>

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

// Where clients find a server that listens at an address: some stand for all that this machine has.
std::vector<std::string> FindUrls(const std::string& listening, const std::string& url) {
    ifaddrs* first = nullptr;
    if ((listening != "0.0.0.0" && listening != "::") || getifaddrs(&first) != 0) return {url};
    std::vector<std::string> urls;
    for (const ifaddrs* one = first; one; one = one->ifa_next) {
        const int family = one->ifa_addr ? one->ifa_addr->sa_family : AF_UNSPEC;
        const bool isNewer = family == AF_INET6 && listening == "::";
        if (family != AF_INET && !isNewer) continue;
        char text[NI_MAXHOST];
        if (getnameinfo(one->ifa_addr, isNewer ? sizeof(sockaddr_in6) : sizeof(sockaddr_in), text,
                        sizeof text, nullptr, 0, NI_NUMERICHOST) != 0)
            continue;
        const std::string address = text;
        if (address.find('%') != address.npos) continue;  // it is good on one cable alone
        urls.push_back("http://" + (isNewer ? "[" + address + "]" : address) + url.substr(url.rfind(':')));
    }
    freeifaddrs(first);
    return urls;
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

// What --help shows where there are no sources, and the program has another name.
std::string HelpElsewhere() {
    std::string help = Help();
    help.erase(std::min(help.find("\n\n"), help.size() - 1) + 1);
    return "qrux-server" + help.substr(help.find(" ["));
}

void CopyProgram(const std::filesystem::path& folder) {
    const std::filesystem::path assets = InProject("assets"), program = folder / "qrux-server";
    create_directories(folder / "assets");
    for (const auto& entry : std::filesystem::recursive_directory_iterator(assets)) {
        const auto copy = folder / "assets" / relative(entry, assets);
        entry.is_directory() ? void(create_directory(copy)) : Engine::CopyContent(entry, copy);
    }
    Engine::ReplaceFile(folder / "assets" / helpElsewhere, HelpElsewhere());
    Engine::CopyContent("/proc/self/exe", program);
    using std::filesystem::perms;
    permissions(folder, perms(0755));
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        permissions(entry, perms(entry.is_directory() || entry == program ? 0755 : 0644));
}

// The program is a link into one of two folders, each with all that it reads. An update replaces the other
// one, so there is a whole program at any moment, and a server that runs goes on with what it has.
void Install(const std::filesystem::path& folder) {
    const std::filesystem::path program = folder / "qrux-server", link = folder / "qrux-server.new";
    std::error_code isFirst;
    const bool isInA = read_symlink(program, isFirst).parent_path() == "qrux-server.a";
    const std::filesystem::path next = isInA ? "qrux-server.b" : "qrux-server.a",
                                files = folder / "qrux-server.half";
    remove_all(files);
    try {
        CopyProgram(files);
    } catch (...) {
        std::error_code isLeft;
        remove_all(files, isLeft);  // the players' files may need the room
        throw;
    }
    sync();  // or a power failure could leave the link without what it leads to
    remove_all(folder / next);  // at the last moment: after two updates a server may still run there
    rename(files, folder / next);
    remove_all(link);
    create_symlink(next / program.filename(), link);
    // Before there were links, the owner changed values among the files of the program.
    if (is_regular_file(symlink_status(program)))
        std::printf(
            "%s is no longer used once the server has started again. If you have changed "
            "data/RemoteConfiguration.json there, write your values into a file of that name in the "
            "server's data folder.\n",
            (folder / "assets").c_str());
    rename(link, program);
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
        } else if (name == "--proxy") {
            options.proxies.emplace_back(value);
        } else if (name == "--install" && count == 3) {
            Install(value);
            return 0;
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
    for (const std::string& url : FindUrls(options.address, server.url()))
        std::printf("The server is ready at %s\n", url.c_str());
    std::fflush(stdout);
    int signal;
    sigwait(&signals, &signal);
    return 0;
}
