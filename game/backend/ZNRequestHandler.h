#pragma once

#include "engine/core/Promise.h"
#include "engine/data/Type.h"
#include "game/backend/RequestParameters.h"
#include "game/backend/ResponseBase.h"
#include "game/backend/ZNFile.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

/// Sends requests to the back end and reads its answers. A request belongs to its listener: when that is
/// removed, the transfer ends and the promise stays silent. A promise is only ever rejected with a
/// RequestFailure. Nothing is tried again.
namespace ZarvoNet::ZNRequestHandler {

/// Where the back end has an operation or a file. Answers also name whole addresses, which stay as they are.
std::string GetUrlFromServletPath(std::string_view servletPath);

/// Posts a described record to an operation and reads the answer as another one.
Engine::Promise<std::shared_ptr<void>> Post(Engine::Component& listener, std::string_view servletPath,
                                            const Engine::Type& requestType, const void* request,
                                            const Engine::Type& responseType,
                                            const std::vector<ZNFile>& files = {});
template <class TResponse, class TRequest>
Engine::Promise<TResponse> Post(Engine::Component& listener, std::string_view servletPath,
                                const TRequest& request) {
    return Post(listener, servletPath, Engine::TypeOf<TRequest>(), &request, Engine::TypeOf<TResponse>())
        .Then([](const std::shared_ptr<void>& response) { return *static_cast<TResponse*>(response.get()); });
}

/// Posts a described record to an operation that answers with the bytes of a file.
Engine::Promise<ZNFile> Download(Engine::Component& listener, std::string_view servletPath,
                                 const Engine::Type& requestType, const void* request);

}  // namespace ZarvoNet::ZNRequestHandler
