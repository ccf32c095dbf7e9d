/*
 * Sends requests to the back end and turns what comes back into a typed answer, a file or a
 * rejection. Post, Get and Download all go through Transfer, which rejects failed transfers, empty
 * bodies and HTML pages; ReadAnswer or ReadFile then interprets the body. Failures raised here
 * carry a RequestFailure, so callers can tell causes apart by its status. Post and Download send a
 * form that may hold the player's credentials, while Get puts its parameters into the query
 * without them.
 */
#include "game/backend/ZNRequestHandler.h"

#include "engine/data/Json.h"
#include "engine/data/Service.h"
#include "engine/net/WebRequest.h"
#include "game/backend/AccountNews.h"
#include "game/backend/GetRequest.h"
#include "game/backend/GlobalSettings.h"
#include "game/foundation/BuildInfo.h"
#include "game/foundation/News.h"
#include "game/foundation/TimeUtil.h"

#include <algorithm>

using Engine::Component;
using Engine::Promise;
using Engine::Rejection;
using Engine::Type;
using Engine::WebAnswer;
using Engine::WebRequest;
using Quorvex::Net::ResponseStatus;

namespace Json = Engine::Json;

namespace ZarvoNet::ZNRequestHandler {
namespace {

// 24 << 20 is 24 * 1,048,576 = 25,165,824 bytes.
constexpr size_t mostBytes = 24 << 20;  // of an answer; the largest track takes two thirds of that

Rejection Refuse(ResponseStatus status, std::string message) {
    return Rejection(RequestFailure{{.status = status}, std::move(message)});
}

Rejection RefuseUnreadable(const std::exception& error) {
    Engine::Log::Exception(error);
    return Refuse(ResponseStatus::FAILED, error.what());
}

RequestParameters MakeParameters(const Type& type, const void* data) {
    using Settings = GlobalSettings;
    return {.version = std::string(Settings::protocolVersion),
            .game = std::string(Settings::game),
            .gameVersion = BuildInfo::version,
            .platform = std::string(Settings::platform),
            .data = {Json::Write(type, data, Json::Dialect::Wire)}};
}

WebRequest MakeRequest(std::string_view servletPath, const Type& type, const void* data,
                       const std::vector<ZNFile>& files) {
    const GlobalSettings& settings = Engine::Service<GlobalSettings>();
    WebRequest request{.url = GetUrlFromServletPath(servletPath), .mostBytes = mostBytes};
    RequestParameters parameters = MakeParameters(type, data);
    // Whatever address an answer names, nobody but the back end itself gets to know the passwords.
    if (Engine::OriginOf(request.url) == Engine::OriginOf(settings.serverUrl)) {
        request.password = settings.ownerPassword;
        if (settings.credential) {
            parameters.userId = settings.credential->userId;
            parameters.password = settings.credential->password;
        }
    }
    auto& form = request.form.emplace();
    form.fields["json"] = Json::Write(parameters, Json::Dialect::Wire);
    for (const ZNFile& file : files) form.files[file.name] = file.data;
    return request;
}

bool IsHtml(std::string_view body) {
    // Only the first 20 characters are looked at, in lower case and without leading white space: a
    // line break followed by <!DOCTYPE html> is recognised as <!doctype. If all of them are white
    // space, find_first_not_of gives npos, erase empties the string and the answer is false. The
    // lambda takes unsigned char because tolower is undefined for negative values.
    std::string start(body.substr(0, 20));
    std::ranges::transform(start, start.begin(), [](unsigned char c) { return std::tolower(c); });
    start.erase(0, start.find_first_not_of(" \t\r\n"));
    return start.starts_with("<html>") || start.starts_with("<!doctype");
}

// Gives what the back end said, if it was the back end that said something.
Promise<WebAnswer> Transfer(Component& listener, WebRequest request, std::string messageForHtml) {
    WebAnswer answer;
    try {
        answer = co_await request.Send(listener);
    } catch (const Rejection& rejection) {
        // Wrapped anew so that a failed transfer has a status like any refusal by the back end.
        throw Refuse(ResponseStatus::WEBREQUEST_ERROR, rejection.failure.message);
    }
    if (answer.body.empty())
        throw Refuse(ResponseStatus::INVALID_RESPONSE, "The server response was null or empty");
    if (IsHtml(answer.body)) throw Refuse(ResponseStatus::WEBREQUEST_ERROR, messageForHtml);
    co_return answer;
}

// Reads the body twice: first as a RequestFailure, for the status and the server's time, and only
// on success as the type that the caller expects. The server time is taken over last, so an answer
// that cannot be read does not touch it.
std::shared_ptr<void> ReadAnswer(const std::string& body, const Type& type) {
    RequestFailure answer;
    try {
        Json::Read(body, answer);
        if (answer.status == ResponseStatus::SUCCESS) {
            const auto response = type.New();
            Json::Read(body, type, response.get());
            Utils::TimeUtil::UpdateServerTime(Utils::TimeUtil::ServerMillisToDateTime(answer.serverTime));
            return response;
        }
    } catch (const std::exception& error) {
        throw RefuseUnreadable(error);
    }
    // Reached only when the status is not SUCCESS; what the back end said is passed on as the
    // rejection.
    throw Rejection(std::move(answer));
}

Promise<std::shared_ptr<void>> Ask(Component& listener, WebRequest request, const Type& responseType) {
    // The response type is captured by reference and used when the answer arrives, so it must
    // outlive the request.
    return Transfer(listener, std::move(request), "Got HTML but expected JSON")
        .Then([&responseType](const WebAnswer& answer) { return ReadAnswer(answer.body, responseType); });
}

ZNFile ReadFile(const WebAnswer& answer) {
    RequestFailure failure;
    // For a download, failing to parse is the good case. Bytes that are no JSON become the file
    // with status 200, but a rejection saying "502 from the server" with status 502. JSON that
    // does parse is thrown as the failure it describes.
    try {
        Json::Read(answer.body, failure);
    } catch (const Json::ParseError&) {
        // Only a failure is JSON, but something on the way may have failed, too.
        if (answer.status < 400) return {"blob", answer.body};
        throw Refuse(ResponseStatus::WEBREQUEST_ERROR, std::to_string(answer.status) + " from the server");
    } catch (const std::exception& error) {
        throw RefuseUnreadable(error);
    }
    throw Rejection(std::move(failure));
}

}  // namespace

std::string GetUrlFromServletPath(std::string_view servletPath) {
    std::string path(servletPath);
    // A path that has an origin is a full address already and is returned as it is; MakeRequest
    // then compares that origin with the back end's before it adds any password.
    if (!Engine::OriginOf(path).empty()) return path;
    const std::string& base = Engine::Service<GlobalSettings>().serverUrl;
    return base + (base.ends_with('/') ? "" : "/") + path;
}

Promise<std::shared_ptr<void>> Post(Component& listener, std::string_view servletPath,
                                    const Type& requestType, const void* request, const Type& responseType,
                                    const std::vector<ZNFile>& files) {
    const auto& account = Engine::Service<GlobalSettings>().credential;
    const auto answer = Ask(listener, MakeRequest(servletPath, requestType, request, files), responseType);
    // The user id is captured when the request is sent, because another account may be signed in
    // by the time the answer comes. If the request went out for A and B is signed in now, IsMe
    // does not match, and a refusal of A's credentials is not announced as one of B's.
    answer.Fail([userId = account ? account->userId : ""](const Engine::Failure& failure) {
        const auto& player = Engine::Service<GlobalSettings>().credential;
        const auto* refusal = failure.As<RequestFailure>();
        if (refusal && refusal->status == ResponseStatus::INVALID_CREDENTIALS && player &&
            player->IsMe(userId))
            News<AccountRefused>()({});
    });
    return answer;
}

Promise<std::shared_ptr<void>> Get(Component& listener, std::string_view servletPath, const Type& requestType,
                                   const void* request, const Type& responseType) {
    const std::string json = Json::Write(MakeParameters(requestType, request), Json::Dialect::Wire);
    return Ask(listener,
               {.url = GetUrlFromServletPath(servletPath), .query = {{"json", json}}, .mostBytes = mostBytes},
               responseType);
}

Promise<ZNFile> Download(Component& listener, std::string_view servletPath, const Type& requestType,
                         const void* request) {
    // The request is a form like that of Post, only without files; ReadFile decides whether the
    // body is the file or a failure.
    return Transfer(
               listener, MakeRequest(servletPath, requestType, request, {}),
               "The server encountered an error and could not complete your request. Please try again in "
               "30 seconds.")
        .Then(ReadFile);
}

}  // namespace ZarvoNet::ZNRequestHandler
