#pragma once

#include "game/backend/ResponseBase.h"

#include <string>

namespace ZarvoNet {

/// What the request of every upload holds. It is sent twice: first alone, then with the files.
struct UploadRequest {
    bool uploaded = false;  ///< the files come with this one

    ENGINE_DESCRIBE(UploadRequest, (), uploaded)
};

/// What the answer to an upload holds.
struct UploadResponse : ResponseBase {
    std::string uploadUrl;  ///< where to send the files; empty when the server wants none

    ENGINE_DESCRIBE(UploadResponse, (ResponseBase), uploadUrl)
};

}  // namespace ZarvoNet
