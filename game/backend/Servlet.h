#pragma once

#include "engine/data/TypeName.h"
#include "game/backend/CancelableRequest.h"
#include "game/backend/Upload.h"

#include <array>

/// An operation of the back end is a class that says where it lies and what it sends and receives:
///
///     struct GetUser : Servlet<GetUser> {
///         static constexpr std::string_view servletPath = "qrux/getuser";
///         struct Request {
///             std::string userId;
///             ENGINE_DESCRIBE(Request, (), userId)
///         };
///         struct Response : ResponseBase {
///             User user;
///             ENGINE_DESCRIBE(Response, (ResponseBase), user)
///         };
///     };
///
/// Without a Request it sends nothing, without a Response it answers only the status. To call it:
///
///     GetUser::SendRequest(*this, {.userId = id}).Done(*this, [this](const GetUser::Response& answer) {
///
/// The server reads the same classes.
namespace ZarvoNet {

template <class TServlet>
struct Servlet {
    using Request = EmptyParameter;
    using Response = EmptyResponse;

    template <class Operation = TServlet>
    static Engine::Promise<typename Operation::Response> SendRequest(
        Engine::Component& listener, const typename Operation::Request& request = {}) {
        return ZNRequestHandler::Post<typename Operation::Response>(listener, Operation::servletPath,
                                                                    request);
    }
    /// Cancels the request that the slot stands for, so that only the newest one is ever answered.
    template <class Operation = TServlet>
    static Engine::Promise<typename Operation::Response> SendRequest(
        Engine::Component& listener, Engine::Ref<CancelableRequest>& slot,
        const typename Operation::Request& request) {
        return SendRequest(CancelableRequest::Renew(listener, slot), request);
    }
};

/// An operation whose answer is the bytes of a file.
template <class TServlet>
struct DownloadServlet {
    using Request = EmptyParameter;

    template <class Operation = TServlet>
    static Engine::Promise<ZNFile> SendRequest(Engine::Component& listener,
                                               const typename Operation::Request& request = {}) {
        return ZNRequestHandler::Download(listener, Operation::servletPath,
                                          Engine::TypeOf<typename Operation::Request>(), &request);
    }
};

/// An operation that receives files: see Upload. It lists the names of those that it must get, and of those
/// that it may get:
///
///     static constexpr std::array<std::string_view, 1> requiredFiles{"blob"};
template <class TServlet>
struct UploadServlet {
    using Request = UploadRequest;
    using Response = UploadResponse;
    static constexpr std::array<std::string_view, 0> optionalFiles{};

    template <class Operation = TServlet>
    static Engine::Promise<typename Operation::Response> SendRequest(
        Engine::Component& listener, const typename Operation::Request& request,
        const std::vector<ZNFile>& files) {
        const auto loadFiles = [files] { return Engine::Promise<std::vector<ZNFile>>::Resolved(files); };
        return SendRequest(
            listener, request, [](const auto&) { return true; }, loadFiles);
    }
    /// `handleResponse` sees the first answer. When it returns false, nothing more is sent and the promise
    /// stays silent.
    template <class Operation = TServlet>
    static Engine::Promise<typename Operation::Response> SendRequest(
        Engine::Component& listener, const typename Operation::Request& request,
        std::function<bool(const typename Operation::Response&)> handleResponse,
        Upload::LoadFiles loadFiles) {
        using Request = typename Operation::Request;
        using Response = typename Operation::Response;
        return Upload::Send(listener, {.operation = Engine::ShortTypeName<Operation>(),
                                       .servletPath = Operation::servletPath,
                                       .requiredFiles = Operation::requiredFiles,
                                       .optionalFiles = Operation::optionalFiles,
                                       .requestType = Engine::TypeOf<Request>(),
                                       .responseType = Engine::TypeOf<Response>(),
                                       .request = std::make_shared<Request>(request),
                                       .handleResponse =
                                           [handle = std::move(handleResponse)](const void* response) {
                                               return handle(*static_cast<const Response*>(response));
                                           },
                                       .loadFiles = std::move(loadFiles)})
            .Then([](const Upload::Response& response) { return *static_cast<Response*>(response.get()); });
    }
};

}  // namespace ZarvoNet
