#pragma once

#include "game/backend/UploadRequest.h"
#include "game/backend/ZNRequestHandler.h"

#include <functional>
#include <span>

namespace ZarvoNet {

/// Sends a request that comes with files. The server is asked first, with the request alone; only when it
/// names an address are the files loaded and sent there.
struct Upload {
    using LoadFiles = std::function<Engine::Promise<std::vector<ZNFile>>()>;

    std::string operation;  ///< its name, for error texts
    std::string_view servletPath;
    std::span<const std::string_view> requiredFiles;
    std::span<const std::string_view> optionalFiles;
    const Engine::RecordType& requestType;
    const Engine::RecordType& responseType;

    /// `handleResponse` sees the first answer and returns whether to go on; if not, the promise stays silent.
    Engine::Promise<std::shared_ptr<void>> Send(Engine::Component& listener, std::shared_ptr<void> request,
                                                std::function<bool(const void* response)> handleResponse,
                                                LoadFiles loadFiles) const;
};

}  // namespace ZarvoNet
