/*
 * Sends three kinds of deletion to the server and repeats each until it is heard or refused. Every
 * call gets a host of its own for the Repeat coroutine, which removes it at the end. Only the host
 * of CancelChallenge is remembered, so that Abort can reach it.
 */
#include "game/versus/VersusDeleter.h"

#include "engine/core/Application.h"
#include "engine/core/PerRun.h"
#include "game/backend/TimedRequest.h"
#include "game/backend/api/Versus.h"

using namespace Engine;
using namespace ZarvoNet::API::Qrux::Versus;

namespace {

PerRun<Ref<CancelableRequest>> canceling;

// An answer that carries isDeleted counts only when that is true; one without the field counts by
// having arrived.
bool IsHeard(const auto& answer) {
    if constexpr (requires { answer.isDeleted; })
        return answer.isDeleted;
    else
        return true;
}

// The request is a copy, since the coroutine goes on after its caller has returned.
template <class Operation>
Promise<> Repeat(CancelableRequest& host, typename Operation::Request request) {
    constexpr double patience = 10, pause = 1.5;  // seconds
    for (bool isOver = false; !isOver;) {
        const auto asked = ZarvoNet::AskWithin<Operation>(host, patience, request);
        const auto answer = co_await asked;
        // A refusal ends the loop as well; a mere lack of an answer leads to another try after the
        // pause.
        isOver = answer ? IsHeard(*answer.answer) : answer.isRefused();
        if (!isOver) co_await UnscaledSeconds(pause);
    }
    host.object().Remove();
}

CancelableRequest& MakeHost() {
    Ref<CancelableRequest> host;
    return CancelableRequest::Renew(Application::Current().helper(), host);
}

}  // namespace

void VersusDeleter::CancelChallenge() {
    Abort();
    *canceling = MakeHost();
    Repeat<::CancelChallenge>(**canceling, {});
}

void VersusDeleter::Abort() {
    if (*canceling) (*canceling)->CancelRequest();
}

void VersusDeleter::DeleteChallenge(const std::string& challengeId, const std::string& opponentChallengeId) {
    if (challengeId.empty() || opponentChallengeId.empty()) return;
    Repeat<::DeleteChallenge>(MakeHost(), {challengeId, opponentChallengeId});
}

void VersusDeleter::DeleteBotChallenge(const std::string& challengeId) {
    if (!challengeId.empty()) Repeat<::DeleteBotChallenge>(MakeHost(), {challengeId});
}
