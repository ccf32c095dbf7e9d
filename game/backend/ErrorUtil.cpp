#include "game/backend/ErrorUtil.h"

#include "engine/core/Promise.h"
#include "engine/data/Enum.h"
#include "engine/data/Localisation.h"
#include "game/backend/ResponseBase.h"

using ZarvoNet::RequestFailure;

std::string ErrorUtil::GetUserMessage(const Engine::Failure& error) {
    const auto* request = error.As<RequestFailure>();
    if (request && request->status == Quorvex::Net::ResponseStatus::WEBREQUEST_ERROR)
        return Engine::Localisation::Text("Errors/NoConnectionDetails");
    const bool hasOnlyStatus = request && error.message.empty();
    return Engine::Localisation::Text("Errors/Other") + "\n" +
           (hasOnlyStatus ? Engine::NameOf(request->status) : error.message);
}

std::string ErrorUtil::GetDetailedMessage(const Engine::Failure& error) {
    const auto* request = error.As<RequestFailure>();
    return request ? Engine::NameOf(request->status) + ": " + error.message : error.message;
}
