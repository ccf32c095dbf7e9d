#pragma once

#include "engine/core/Application.h"
#include "engine/core/Promise.h"
#include "engine/core/SceneObject.h"
#include "game/backend/CancelableRequest.h"
#include "game/backend/ResponseBase.h"

#include <optional>

namespace ZarvoNet {

/// How a request ended that was given some time.
template <class T>
struct Outcome {
    std::optional<T> answer;  ///< none when it failed
    Engine::Failure failure;

    explicit operator bool() const { return answer.has_value(); }
    const T* operator->() const { return &*answer; }
    /// There was an answer, and it was no; else the connection is to blame.
    bool isRefused() const {
        const auto* reason = failure.As<RequestFailure>();
        return !answer && reason && reason->isRefusal();
    }
};

inline Engine::Failure NoAnswer() {
    return RequestFailure{{.status = Quorvex::Net::ResponseStatus::WEBREQUEST_ERROR}, "No answer in time"};
}

template <class T>
Engine::Promise<Outcome<T>> EndWithin(CancelableRequest& host, Engine::Promise<T> request, double seconds) {
    const Engine::Clock& clock = Engine::Application::Current().clock;
    const double end = clock.realTime() + seconds;
    co_await Engine::Until([&] { return !request.isPending() || clock.realTime() >= end; });
    Outcome<T> outcome;
    if (request.isResolved())
        outcome.answer = request.value();
    else
        outcome.failure = request.isRejected() ? request.failure() : NoAnswer();
    host.object().Remove();
    co_return outcome;
}

/// Waits for what an operation answers, but not longer than some seconds; then the request is cancelled. The
/// promise is never rejected. `send` gets the request's listener.
template <class Send>
auto WithinSeconds(Engine::Component& listener, double seconds, Send send) {
    Engine::Ref<CancelableRequest> slot;
    CancelableRequest& host = CancelableRequest::Renew(listener, slot);
    return EndWithin(host, send(host), seconds);
}

/// The same for an operation without files.
template <class Operation>
auto AskWithin(Engine::Component& listener, double seconds, const typename Operation::Request& request) {
    return WithinSeconds(listener, seconds,
                         [&](Engine::Component& host) { return Operation::SendRequest(host, request); });
}

}  // namespace ZarvoNet
