#include "server/HttpServer.h"

#include "server/Allowances.h"

#include <algorithm>
#include <charconv>
#include <future>
#include <list>
#include <map>
#include <ranges>

#include <boost/asio.hpp>
#include <boost/beast.hpp>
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
constexpr uint64_t mostBytesOfAll = 512 << 20;
constexpr int answeringThreads = 32;  // whatever the machine: most of them wait for the disk
constexpr int threadsOfNetwork = 3;   // that it may keep busy, so that the others are answered meanwhile

// Each connection needs a file handle, and programs begin with about a thousand.
void AllowManyConnections() {
    rlimit files;
    if (getrlimit(RLIMIT_NOFILE, &files) != 0) return;
    files.rlim_cur = std::max(files.rlim_cur, std::min<rlim_t>(files.rlim_max, 8192));
    setrlimit(RLIMIT_NOFILE, &files);
}

// A host's name may have a port behind it: "127.0.0.1:8080", "[::1]:8080".
bool NamesThisMachine(std::string_view host, const asio::ip::address& own) {
    const bool isBracketed = host.starts_with('[');
    if (isBracketed) host.remove_prefix(1);
    const std::string name(host.substr(0, host.find(isBracketed ? ']' : ':')));
    boost::system::error_code isNoAddress;
    const auto address = asio::ip::make_address(name, isNoAddress);
    return name == "localhost" || address.is_loopback() || address == own;
}

bool IsForwarded(const http::request_header<>& header) {
    constexpr std::string_view signs[] = {
        "Forwarded", "Via", "X-Forwarded-For", "X-Forwarded-Host", "X-Forwarded-Proto", "X-Real-IP"};
    return std::ranges::any_of(signs, [&](std::string_view sign) { return header.count(sign) > 0; });
}

// Whether an address is one of this machine's own network, as are those of its proxies.
bool IsNear(const asio::ip::address& address) {
    if (address.is_loopback()) return true;
    if (address.is_v6() && address.to_v6().is_v4_mapped())
        return IsNear(asio::ip::make_address_v4(asio::ip::v4_mapped, address.to_v6()));
    if (address.is_v6()) return (address.to_v6().to_bytes()[0] & 0xFE) == 0xFC;
    const uint32_t number = address.to_v4().to_uint();
    return number >> 24 == 10 || number >> 20 == 0xAC1 || number >> 16 == 0xC0A8;
}

// The one who asked the nearest proxy, or the sender itself: strangers could name anybody.
std::string ClientOf(const http::request_header<>& header, const asio::ip::address& sender) {
    const std::string names(header["X-Forwarded-For"]);
    const size_t last = names.find_last_of(", ");
    if (names.empty() || !IsNear(sender)) return sender.to_string();
    return names.substr(last == names.npos ? 0 : last + 1);
}

// The server's own address is the one at which the client has reached it.
HttpServer::Request ReadHeader(const http::request_header<>& header, const asio::ip::address& client,
                               const asio::ip::address& own, const std::string& usualHost) {
    const std::string target(header.target()), named(header[http::field::host]);
    const std::string host = named.empty() ? usualHost : named;
    // A proxy that adds encryption says so.
    const bool isEncrypted = header["X-Forwarded-Proto"] == "https";
    const std::string origin = (isEncrypted ? "https://" : "http://") + host;
    const auto page = header.find(http::field::origin);
    const bool isOwn =
        (client.is_loopback() || client == own) && !IsForwarded(header) && NamesThisMachine(host, own);
    return {.method = std::string(header.method_string()),
            .path = target.substr(0, target.find('?')),
            .query = target.substr(std::min(target.find('?'), target.size() - 1) + 1),
            .origin = origin,
            .contentType = std::string(header[http::field::content_type]),
            .client = isOwn ? "" : ClientOf(header, client),
            .isFromForeignPage = page != header.end() && page->value() != origin};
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
    Implementation(const std::string& address, int port, Answer function);
    ~Implementation();

    struct Connection;
    // One client.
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
        Connection(Implementation& owner, tcp::socket socket, const asio::ip::address& client);
        ~Connection();
        // Begins to wait until the client has sent or taken something.
        void Await(Stage newStage);
        // Tells how much memory it takes now.
        void Hold(uint64_t newBytes);
        void Close();

        Implementation& server;
        beast::tcp_stream stream;
        asio::ip::address address;
        Peer& peer;
        std::list<Connection*>::iterator place;
        Stage stage{};
        uint64_t bytes = 0;
        bool isClosed = false;
    };

    void MakeRoom(Peer& peer);
    static bool CloseOldest(Peer& peer, uint64_t leastBytes);
    asio::awaitable<void> Listen();
    asio::awaitable<void> Serve(tcp::socket socket);
    asio::awaitable<bool> ServeRequest(Connection& connection, beast::flat_buffer& buffer);
    asio::awaitable<Response> WorkOut(const Request& request);
    void Close();

    Answer answer;
    std::string host;  // with the port
    std::map<asio::ip::address, Peer> peers;
    uint64_t bytes = 0;  // that all of them hold
    bool isClosing = false;
    asio::thread_pool workers{answeringThreads};
    std::map<std::string, std::vector<Queue>> networks;  // that wait for answers
    asio::io_context context{1};
    tcp::acceptor acceptor{context};
    std::future<void> running;
};

HttpServer::Implementation::Connection::Connection(Implementation& owner, tcp::socket socket,
                                                   const asio::ip::address& client)
    : server(owner),
      stream(std::move(socket)),
      address(client),
      peer(server.peers[client]),
      place(peer.connections.insert(peer.connections.end(), this)) {
    if (peer.connections.size() > mostConnections) CloseOldest(peer, 0);
}

HttpServer::Implementation::Connection::~Connection() {
    Hold(0);
    peer.connections.erase(place);
    if (peer.connections.empty()) server.peers.erase(address);
}

void HttpServer::Implementation::Connection::Await(Stage newStage) {
    stage = newStage;
    peer.connections.splice(peer.connections.end(), peer.connections, place);
}

void HttpServer::Implementation::Connection::Hold(uint64_t newBytes) {
    const bool isMore = newBytes > bytes;
    peer.bytes += newBytes - bytes;
    server.bytes += newBytes - bytes;
    bytes = newBytes;
    if (isMore) server.MakeRoom(peer);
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

HttpServer::Implementation::Implementation(const std::string& address, int port, Answer function)
    : answer(std::move(function)) {
    AllowManyConnections();
    host = address + ":" + std::to_string(port);
    try {
        const tcp::endpoint endpoint(asio::ip::make_address(address), static_cast<uint16_t>(port));
        acceptor.open(endpoint.protocol());
        acceptor.set_option(tcp::acceptor::reuse_address(true));
        acceptor.bind(endpoint);
        acceptor.listen();
    } catch (const boost::system::system_error& error) {
        throw std::runtime_error("The server cannot listen at " + host + ": " + error.code().message());
    }
    host = address + ":" + std::to_string(acceptor.local_endpoint().port());
    asio::co_spawn(context, Listen(), asio::detached);
    running = std::async(std::launch::async, [this] { context.run(); });
}

HttpServer::Implementation::~Implementation() {
    asio::post(context, [this] { Close(); });
    if (running.wait_for(longestFarewell) == std::future_status::timeout) context.stop();
    running.wait();
    workers.join();
}

void HttpServer::Implementation::Close() {
    isClosing = true;
    acceptor.close();
    for (const auto& [address, peer] : peers)
        for (Connection* connection : peer.connections)
            if (connection->stage == Stage::Receiving) connection->stream.close();
}

asio::awaitable<void> HttpServer::Implementation::Listen() {
    while (acceptor.is_open()) {
        auto [error, socket] = co_await acceptor.async_accept(asio::as_tuple(use_awaitable));
        if (!error) {
            asio::co_spawn(context, Serve(std::move(socket)), asio::detached);
        } else if (acceptor.is_open()) {  // there are no file handles left
            asio::steady_timer pause(context, 100ms);
            co_await pause.async_wait(use_awaitable);
        }
    }
}

asio::awaitable<void> HttpServer::Implementation::Serve(tcp::socket socket) {
    boost::system::error_code error;
    socket.set_option(tcp::no_delay(true), error);
    const auto client = socket.remote_endpoint(error).address();
    if (error) co_return;  // it has left already
    Connection connection(*this, std::move(socket), client);
    beast::flat_buffer buffer;
    try {
        while (!isClosing && co_await ServeRequest(connection, buffer)) {
        }
    } catch (const boost::system::system_error&) {
        // The client has left, was too slow, or speaks another language.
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

    Request request =
        ReadHeader(parser.get(), connection.address, stream.socket().local_endpoint().address(), host);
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
    const auto network = networks.try_emplace(Allowances::NetworkOf(request.client)).first;
    auto& queues = network->second;
    while (queues.size() < threadsOfNetwork) queues.push_back({asio::make_strand(workers)});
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

HttpServer::HttpServer(const std::string& address, int port, Answer answer)
    : implementation(std::make_unique<Implementation>(address, port, std::move(answer))) {}
HttpServer::~HttpServer() = default;

int HttpServer::port() const {
    return implementation->acceptor.local_endpoint().port();
}

}  // namespace BackEnd
