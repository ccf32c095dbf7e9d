#pragma once

#include "game/backend/UploadRequest.h"
#include "game/backend/ZNRequestHandler.h"

#include <functional>
#include <span>

namespace ZarvoNet {

/// Sends a request that comes with files. The server is asked first, with the request alone; only when it
/// names an address are the files loaded and sent there.
struct Upload {
    using Response = std::shared_ptr<void>;
    using LoadFiles = std::function<Engine::Promise<std::vector<ZNFile>>()>;

    std::string operation;  ///< its name, for error texts
    std::string_view servletPath;
    std::span<const std::string_view> requiredFiles;
    std::span<const std::string_view> optionalFiles;
    const Engine::Type& requestType;
    const Engine::Type& responseType;
    std::shared_ptr<void> request;
    /// Sees the first answer and returns whether to go on. If not, the promise stays silent.
    std::function<bool(const void* response)> handleResponse;
    LoadFiles loadFiles;

    static Engine::Promise<Response> Send(Engine::Component& listener, Upload upload);
};

}  // namespace ZarvoNet
