#include "game/backend/ErrorUtil.h"

#include "engine/data/Enum.h"
#include "engine/data/Localisation.h"
#include "game/backend/ResponseBase.h"

using Quorvex::Net::ResponseStatus;
using ZarvoNet::RequestFailure;

bool ErrorUtil::IsNoConnection(const Engine::Failure& error) {
    const auto* request = error.As<RequestFailure>();
    return request && request->status == ResponseStatus::WEBREQUEST_ERROR;
}

Engine::Failure ErrorUtil::ForPlayer(std::string text) {
    return RequestFailure{{.status = ResponseStatus::USER_MESSAGE}, std::move(text)};
}

Engine::Failure ErrorUtil::NoTrack() {
    return ForPlayer(Engine::Localisation::Text("Errors/NoTrack"));
}

std::string ErrorUtil::GetUserMessage(const Engine::Failure& error) {
    const auto* request = error.As<RequestFailure>();
    if (IsNoConnection(error)) return Engine::Localisation::Text("Errors/NoConnectionDetails");
    if (request && request->status == ResponseStatus::USER_MESSAGE) {
        const std::string text = Engine::Localisation::Text("Server/" + error.message);
        return text.empty() ? error.message : text;
    }
    if (request && request->status == ResponseStatus::INVALID_CREDENTIALS)
        return Engine::Localisation::Text("Errors/UnknownAccount");
    const bool hasOnlyStatus = request && error.message.empty();
    return Engine::Localisation::Text("Errors/Other") + "\n" +
           (hasOnlyStatus ? Engine::NameOf(request->status) : error.message);
}

std::string ErrorUtil::GetDetailedMessage(const Engine::Failure& error) {
    const auto* request = error.As<RequestFailure>();
    return request ? Engine::NameOf(request->status) + ": " + error.message : error.message;
}
