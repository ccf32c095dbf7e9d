/*
 * Turns exceptions into failures and enters promise coroutines into the current application's
 * frame loop.
 */
#include "engine/core/Promise.h"

#include "engine/core/Application.h"

namespace Engine {

Failure Failure::From(std::exception_ptr error) {
    try {
        std::rethrow_exception(error);
    } catch (const Rejection& rejection) {
        return rejection.failure;
    } catch (const std::exception& exception) {
        return Failure(exception.what());
    }
}

std::shared_ptr<RoutineState> Detail::BeginSequence(std::coroutine_handle<> coroutine, Component* owner) {
    Application& application = Application::Current();
    // With false, hiding the owner does not end the sequence.
    return application.loop.Begin(coroutine, owner ? *owner : application.helper(), false);
}

}  // namespace Engine
