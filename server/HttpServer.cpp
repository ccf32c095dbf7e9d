#include "server/HttpServer.h"

#include "engine/core/Log.h"
#include "server/Allowances.h"

#include <algorithm>
#include <charconv>
#include <future>
#include <list>
#include <map>
#include <ranges>
#include <set>
#include <sstream>

#include <boost/asio.hpp>
#include <boost/beast.hpp>
#include <openssl/evp.h>
#include <sys/resource.h>

namespace BackEnd {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::use_awaitable;
using asio::ip::tcp;
using namespace std::chrono_literals;

constexpr auto longestSilence = 15s;    // between two requests, and until a request's header has arrived
constexpr auto longestTransfer = 120s;  // of a body, or of an answer
constexpr auto longestFarewell = 500ms;
constexpr size_t longestHeader = 8 << 10;
constexpr size_t mostConnections = 1000;   // of one client
constexpr uint64_t mostBytes = 128 << 20;  // that are on their way from and to one client
constexpr uint64_t mostBytesOfAll = 256 << 20;
constexpr int answeringThreads = 32;   // whatever the machine: most of them wait for the disk
constexpr int threadsOfNetwork = 3;    // that it may keep busy, so that the others are answered meanwhile
constexpr size_t largeBody = 1 << 20;  // takes many times its size while it is read
constexpr int threadsForLargeBodies = 4;

// Each connection needs a file handle, and programs begin with about a thousand.
void AllowManyConnections() {
    rlimit files;
    if (getrlimit(RLIMIT_NOFILE, &files) != 0) return;
    files.rlim_cur = std::max(files.rlim_cur, std::min<rlim_t>(files.rlim_max, 8192));
    setrlimit(RLIMIT_NOFILE, &files);
}

asio::ip::address ReadAddress(const std::string& text) {
    boost::system::error_code isNoAddress;
    const auto address = asio::ip::make_address(text == "localhost" ? "127.0.0.1" : text, isNoAddress);
    if (isNoAddress) throw std::runtime_error(text + " is no address of a machine");
    return address;
}

// A server that listens for both kinds of addresses sees those of the older kind as part of the newer one.
asio::ip::address Plain(const asio::ip::address& address) {
    if (!address.is_v6() || !address.to_v6().is_v4_mapped()) return address;
    return asio::ip::make_address_v4(asio::ip::v4_mapped, address.to_v6());
}

// A proxy writes for whom it asks at the end of a list; what stands before that is its client's own word.
asio::ip::address ClientOf(const http::request_header<>& header, const asio::ip::address& sender,
                           const std::set<asio::ip::address>& proxies) {
    asio::ip::address client = sender;
    std::string names;
    for (auto [line, end] = header.equal_range("X-Forwarded-For"); line != end; ++line)
        names += ',' + std::string(line->value());
    while (proxies.contains(client) && !names.empty()) {
        const size_t last = names.find_last_of(", ") + 1;
        boost::system::error_code isNoAddress;
        const auto named = asio::ip::make_address(names.substr(last), isNoAddress);
        if (isNoAddress) break;
        client = Plain(named);
        names.resize(last);
        names.resize(names.find_last_not_of(", ") + 1);
    }
    return client;
}

// What comes with HTTP's simplest way to sign in, "Basic" and "NAME:PASSWORD" in base 64. Any name will do.
std::string PasswordOf(const http::request_header<>& header) {
    constexpr std::string_view kind = "Basic ";
    std::string_view text = header[http::field::authorization];
    if (!text.starts_with(kind)) return {};
    text.remove_prefix(kind.size());
    std::string decoded(text.size(), '\0');
    const int size =
        EVP_DecodeBlock(reinterpret_cast<unsigned char*>(decoded.data()),
                        reinterpret_cast<const unsigned char*>(text.data()), static_cast<int>(text.size()));
    decoded.resize(static_cast<size_t>(std::max(size, 0)));
    decoded.resize(decoded.find_last_not_of('\0') + 1);  // what fills up the last group
    return decoded.substr(decoded.find(':') + 1);
}

// A browser says for which page it sends something. The server's own ones come from the host that it asks.
bool IsFromForeignPage(const http::request_header<>& header) {
    const auto page = header.find(http::field::origin);
    if (page == header.end()) return false;
    const std::string host(header[http::field::host]);
    return page->value() != "http://" + host && page->value() != "https://" + host;
}

HttpServer::Request ReadHeader(const http::request_header<>& header, const asio::ip::address& client) {
    const std::string target(header.target());
    return {.method = std::string(header.method_string()),
            .path = target.substr(0, target.find('?')),
            .query = target.substr(std::min(target.find('?'), target.size() - 1) + 1),
            .host = std::string(header[http::field::host]),
            .contentType = std::string(header[http::field::content_type]),
            .client = client.to_string(),
            .password = PasswordOf(header),
            .isFromForeignPage = IsFromForeignPage(header)};
}

// Leaves the part of an answer that "bytes=FIRST-LAST" or "bytes=FIRST-" names, as players of videos ask for
// it when somebody jumps ahead. Whoever asks otherwise gets all, as HTTP allows.
void KeepPart(http::response<http::string_body>& response, std::string_view range) {
    constexpr std::string_view unit = "bytes=";
    if (response.result() != http::status::ok || !range.starts_with(unit)) return;
    const size_t size = response.body().size();
    size_t first = size, last = size;
    const char* const end = range.data() + range.size();
    const char* const dash = std::from_chars(range.data() + unit.size(), end, first).ptr;
    if (dash == end || *dash != '-' || first >= size) return;
    if (dash + 1 != end && std::from_chars(dash + 1, end, last).ptr != end) return;
    if (last < first) return;
    last = std::min(last, size - 1);
    response.result(http::status::partial_content);
    response.set(http::field::content_range,
                 "bytes " + std::to_string(first) + "-" + std::to_string(last) + "/" + std::to_string(size));
    response.body() = response.body().substr(first, last - first + 1);
}

}  // namespace

struct HttpServer::Implementation {
    Implementation(const std::string& address, int port, const std::vector<std::string>& proxies,
                   Answer function);
    ~Implementation();

    struct Connection;
    // One client, or the proxy of those who have not yet said who they are.
    struct Peer {
        std::list<Connection*> connections;  // the one that has waited longest for him first
        uint64_t bytes = 0;                  // that they hold
    };

    // One after the other, what waits there is answered by whichever worker is free.
    struct Queue {
        asio::strand<asio::thread_pool::executor_type> strand;
        int length = 0;
    };

    enum class Stage { Receiving, Answering, Sending };

    struct Connection {
        Connection(Implementation& owner, tcp::socket socket, const asio::ip::address& from);
        ~Connection();
        // Counts for a client from now on: a proxy asks for many.
        void BelongTo(const std::string& client);
        // Begins to wait until the client has sent or taken something.
        void Await(Stage newStage);
        // Tells how much memory it takes now.
        void Hold(uint64_t newBytes);
        void Close();

        Implementation& server;
        beast::tcp_stream stream;
        const asio::ip::address sender;
        std::string network;  // of its client
        Peer* peer;
        std::list<Connection*>::iterator place;
        Stage stage{};
        uint64_t bytes = 0;
        bool isClosed = false;
    };

    void MakeRoom(Peer& peer);
    static bool CloseOldest(Peer& peer, uint64_t leastBytes);
    void Run();
    asio::awaitable<void> Listen();
    asio::awaitable<void> Serve(tcp::socket socket);
    asio::awaitable<bool> ServeRequest(Connection& connection, beast::flat_buffer& buffer);
    asio::awaitable<Response> WorkOut(const Request& request);
    void Close();

    Answer answer;
    std::set<asio::ip::address> believedProxies;
    std::map<std::string, Peer> peers;  // by their networks
    uint64_t bytes = 0;                 // that all of them hold
    bool isClosing = false;
    asio::thread_pool workers{answeringThreads}, workersForLargeBodies{threadsForLargeBodies};
    std::map<std::string, std::vector<Queue>> networks;  // that wait for answers
    asio::io_context context{1};
    tcp::acceptor acceptor{context};
    std::future<void> running;
};

HttpServer::Implementation::Connection::Connection(Implementation& owner, tcp::socket socket,
                                                   const asio::ip::address& from)
    : server(owner),
      stream(std::move(socket)),
      sender(from),
      network(Allowances::NetworkOf(from.to_string())),
      peer(&server.peers[network]),
      place(peer->connections.insert(peer->connections.end(), this)) {
    if (peer->connections.size() > mostConnections) CloseOldest(*peer, 0);
}

HttpServer::Implementation::Connection::~Connection() {
    Hold(0);
    peer->connections.erase(place);
    if (peer->connections.empty()) server.peers.erase(network);
}

void HttpServer::Implementation::Connection::BelongTo(const std::string& client) {
    const std::string next = Allowances::NetworkOf(client);
    if (next == network) return;
    Peer& before = *peer;
    peer = &server.peers[next];
    peer->connections.splice(peer->connections.end(), before.connections, place);
    peer->bytes += bytes;
    before.bytes -= bytes;
    if (before.connections.empty()) server.peers.erase(network);
    network = next;
    if (peer->connections.size() > mostConnections) CloseOldest(*peer, 0);
}

void HttpServer::Implementation::Connection::Await(Stage newStage) {
    stage = newStage;
    peer->connections.splice(peer->connections.end(), peer->connections, place);
}

void HttpServer::Implementation::Connection::Hold(uint64_t newBytes) {
    const bool isMore = newBytes > bytes;
    peer->bytes += newBytes - bytes;
    server.bytes += newBytes - bytes;
    bytes = newBytes;
    if (isMore) server.MakeRoom(*peer);
}

void HttpServer::Implementation::Connection::Close() {
    isClosed = true;
    stream.close();
    Hold(0);
}

// Clients who take too much lose what has waited longest: this one, and whoever has most of all.
void HttpServer::Implementation::MakeRoom(Peer& peer) {
    while (peer.bytes > mostBytes && CloseOldest(peer, 1)) {
    }
    const auto bytesOf = [](const auto& entry) { return entry.second.bytes; };
    while (bytes > mostBytesOfAll && CloseOldest(std::ranges::max_element(peers, {}, bytesOf)->second, 1)) {
    }
}

// False when it has none that holds so much, but those that are being answered.
bool HttpServer::Implementation::CloseOldest(Peer& peer, uint64_t leastBytes) {
    const auto oldest = std::ranges::find_if(peer.connections, [&](const Connection* connection) {
        return !connection->isClosed && connection->stage != Stage::Answering &&
               connection->bytes >= leastBytes;
    });
    if (oldest == peer.connections.end()) return false;
    (*oldest)->Close();
    return true;
}

HttpServer::Implementation::Implementation(const std::string& address, int port,
                                           const std::vector<std::string>& proxies, Answer function)
    : answer(std::move(function)) {
    AllowManyConnections();
    for (const std::string& proxy : proxies) believedProxies.insert(ReadAddress(proxy));
    try {
        const tcp::endpoint endpoint(ReadAddress(address), static_cast<uint16_t>(port));
        acceptor.open(endpoint.protocol());
        if (endpoint.address().is_v6()) acceptor.set_option(asio::ip::v6_only(false));
        acceptor.set_option(tcp::acceptor::reuse_address(true));
        acceptor.bind(endpoint);
        acceptor.listen();
    } catch (const boost::system::system_error& error) {
        throw std::runtime_error("The server cannot listen at " + address + ", port " + std::to_string(port) +
                                 ": " + error.code().message());
    }
    asio::co_spawn(context, Listen(), asio::detached);
    running = std::async(std::launch::async, [this] { Run(); });
}

HttpServer::Implementation::~Implementation() {
    asio::post(context, [this] { Close(); });
    if (running.wait_for(longestFarewell) == std::future_status::timeout) context.stop();
    running.wait();
    workers.join();
    workersForLargeBodies.join();
}

void HttpServer::Implementation::Close() {
    isClosing = true;
    acceptor.close();
    for (const auto& [network, peer] : peers)
        for (Connection* connection : peer.connections)
            if (connection->stage == Stage::Receiving) connection->stream.close();
}

// Else the program would live on and answer nobody.
void HttpServer::Implementation::Run() {
    try {
        context.run();
    } catch (const std::exception& error) {
        Engine::Log::Error("The server can answer nobody any more: " + std::string(error.what()));
        std::abort();
    }
}

asio::awaitable<void> HttpServer::Implementation::Listen() {
    while (acceptor.is_open()) {
        auto [error, socket] = co_await acceptor.async_accept(asio::as_tuple(use_awaitable));
        if (!error) {
            // The client may have left, be too slow, speak another language or want more memory than there
            // is.
            const auto forget = [](const std::exception_ptr&) {};
            asio::co_spawn(context, Serve(std::move(socket)), forget);
        } else if (acceptor.is_open()) {  // there are no file handles left
            asio::steady_timer pause(context, 100ms);
            co_await pause.async_wait(use_awaitable);
        }
    }
}

asio::awaitable<void> HttpServer::Implementation::Serve(tcp::socket socket) {
    boost::system::error_code error;
    socket.set_option(tcp::no_delay(true), error);
    const auto client = Plain(socket.remote_endpoint(error).address());
    if (error) co_return;  // it has left already
    Connection connection(*this, std::move(socket), client);
    beast::flat_buffer buffer;
    while (!isClosing && co_await ServeRequest(connection, buffer)) {
    }
}

// Returns whether the connection stays open.
asio::awaitable<bool> HttpServer::Implementation::ServeRequest(Connection& connection,
                                                               beast::flat_buffer& buffer) {
    beast::tcp_stream& stream = connection.stream;
    http::request_parser<http::string_body> parser;
    parser.header_limit(longestHeader);
    parser.body_limit(largestBody);
    stream.expires_after(longestSilence);
    auto [error, size] =
        co_await http::async_read_header(stream, buffer, parser, asio::as_tuple(use_awaitable));
    const bool isTooLarge = error == http::error::body_limit;
    if (error && !isTooLarge) throw boost::system::system_error(error);

    Request request = ReadHeader(parser.get(), ClientOf(parser.get(), connection.sender, believedProxies));
    connection.BelongTo(request.client);
    request.isTooLarge = isTooLarge;
    stream.expires_after(longestTransfer);
    if (!isTooLarge) {
        connection.Await(Stage::Receiving);
        if (beast::iequals(parser.get()[http::field::expect], "100-continue")) {
            http::response<http::empty_body> goOn(http::status::continue_, parser.get().version());
            co_await http::async_write(stream, goOn, use_awaitable);
        }
        while (!parser.is_done()) {
            co_await http::async_read_some(stream, buffer, parser, use_awaitable);
            connection.Hold(parser.get().body().size());
        }
        request.body = std::move(parser.get().body());
    }

    connection.stage = Stage::Answering;
    Response answered = co_await WorkOut(request);
    request.body = {};
    http::response<http::string_body> response(static_cast<http::status>(answered.status),
                                               parser.get().version(), std::move(answered.body));
    if (!answered.contentType.empty()) response.set(http::field::content_type, answered.contentType);
    if (answered.status == 401) response.set(http::field::www_authenticate, "Basic realm=\"Qrux\"");
    if (request.method == "GET") KeepPart(response, parser.get()[http::field::range]);
    response.keep_alive(!isTooLarge && parser.get().keep_alive());
    response.prepare_payload();
    stream.expires_after(longestTransfer);
    connection.Await(Stage::Sending);
    connection.Hold(response.body().size());
    co_await http::async_write(stream, response, use_awaitable);
    connection.Await(Stage::Receiving);
    connection.Hold(0);
    if (isTooLarge) {
        // It is still sending. Were the connection closed now, the answer would get lost.
        stream.expires_after(longestSilence);
        for (;;) co_await stream.async_read_some(buffer.prepare(longestHeader), use_awaitable);
    }
    co_return response.keep_alive();
}

// Moves to a worker and back. Where asio spawns a coroutine on other threads, its result waits there until
// all that has been asked for later is done, too.
asio::awaitable<HttpServer::Response> HttpServer::Implementation::WorkOut(const Request& request) {
    const auto unfinished = asio::make_work_guard(context);
    const bool isLarge = request.body.size() > largeBody;
    const auto network =
        networks.try_emplace(Allowances::NetworkOf(request.client) + (isLarge ? " large" : "")).first;
    auto& queues = network->second;
    while (queues.size() < threadsOfNetwork)
        queues.push_back({asio::make_strand(isLarge ? workersForLargeBodies : workers)});
    Queue& shortest = *std::ranges::min_element(queues, {}, &Queue::length);
    ++shortest.length;
    Response response;
    std::exception_ptr error;
    co_await asio::post(asio::bind_executor(shortest.strand, use_awaitable));
    try {
        response = answer(request);
    } catch (...) {
        error = std::current_exception();
    }
    co_await asio::post(asio::bind_executor(context, use_awaitable));
    --shortest.length;
    if (std::ranges::none_of(queues, &Queue::length)) networks.erase(network);
    if (error) std::rethrow_exception(error);
    co_return response;
}

HttpServer::HttpServer(const std::string& address, int port, const std::vector<std::string>& proxies,
                       Answer answer)
    : implementation(std::make_unique<Implementation>(address, port, proxies, std::move(answer))) {}
HttpServer::~HttpServer() = default;

std::string HttpServer::url() const {
    tcp::endpoint endpoint = implementation->acceptor.local_endpoint();
    if (endpoint.address().is_unspecified()) endpoint.address(asio::ip::address_v4::loopback());
    std::ostringstream url;
    url << "http://" << endpoint << '/';  // with brackets around an address that has colons
    return url.str();
}

}  // namespace BackEnd
