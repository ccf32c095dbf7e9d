#pragma once

#include "game/backend/ResponseStatus.h"

#include <cstdint>
#include <string>

namespace ZarvoNet {

/// What every answer of the back end holds.
struct ResponseBase {
    int64_t serverTime = 0;  ///< the server's clock when it answered, in milliseconds since 1970 UTC
    Quorvex::Net::ResponseStatus status{};

    /// The status travels as the number "result".
    int result() const { return static_cast<int>(status); }
    void SetResult(Quorvex::Net::ResponseStatus result) { status = result; }

    ENGINE_DESCRIBE(ResponseBase, (), serverTime, result, SetResult)
};

/// The answer of an operation that has nothing more to say.
struct EmptyResponse : ResponseBase {
    ENGINE_DESCRIBE(EmptyResponse, (ResponseBase))
};

/// What the promise of a failed request is rejected with, whatever the cause.
struct RequestFailure : ResponseBase {
    std::string errorMessage;

    /// The server has said no. Only it dates its answers, and one that has a problem has not answered.
    bool isRefusal() const {
        return serverTime > 0 && status != Quorvex::Net::ResponseStatus::INVALID_RESPONSE;
    }

    ENGINE_DESCRIBE(RequestFailure, (ResponseBase), errorMessage)
};

}  // namespace ZarvoNet
