#pragma once

#include "game/backend/ZNRequestHandler.h"

namespace ZarvoNet::ZNRequestHandler {

/// Asks an operation that changes nothing the way browsers do, by an address that says it all. Addresses are
/// kept in logs on their way, so it asks for nobody: the account and its password stay out.
Engine::Promise<std::shared_ptr<void>> Get(Engine::Component& listener, std::string_view servletPath,
                                           const Engine::Type& requestType, const void* request,
                                           const Engine::Type& responseType);
template <class TResponse, class TRequest = EmptyParameter>
Engine::Promise<TResponse> Get(Engine::Component& listener, std::string_view servletPath,
                               const TRequest& request = {}) {
    return Get(listener, servletPath, Engine::TypeOf<TRequest>(), &request, Engine::TypeOf<TResponse>())
        .Then([](const std::shared_ptr<void>& response) { return *static_cast<TResponse*>(response.get()); });
}

}  // namespace ZarvoNet::ZNRequestHandler
