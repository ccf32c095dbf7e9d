/*
 * Chooses the words that a player or the log gets for a failure. GetUserMessage logs the detailed
 * message first and then tries its cases in order, from a text made for the player down to a
 * general apology. ForPlayer wraps a text in Advice, and that type is how GetUserMessage
 * recognises it later.
 */
#include "game/backend/ErrorUtil.h"

#include "engine/core/Log.h"
#include "engine/data/Enum.h"
#include "engine/data/Localisation.h"
#include "game/backend/ResponseBase.h"
#include "game/foundation/FileUtil.h"

#include <utility>

using Quorvex::Net::ResponseStatus;
using ZarvoNet::RequestFailure;

namespace {

struct Advice {
    std::string errorMessage;
};

// What the server and its rules say stands in their code, in English. Its text has the same words as its
// term, with "{[0]}" in the place of the first figure.
std::string TextOf(std::string_view saying) {
    // "Wait 30 of 60" becomes the term "Server/Wait {[0]} of {[1]}" with the figures "30" and
    // "60". Only digits belong to a figure, so "1.5" makes two of them.
    std::string term = "Server/";
    Engine::Localisation::Parameters figures;
    bool isFigure = false;
    for (const char letter : saying) {
        // The exchange yields whether the letter before was a digit, so only the first digit of a
        // run opens a new figure and the rest are appended to it.
        const bool wasFigure = std::exchange(isFigure, letter >= '0' && letter <= '9');
        if (isFigure && !wasFigure) {
            const std::string number = std::to_string(figures.size());
            term += "{[" + number + "]}";
            figures.emplace_back(number, "");
        }
        (isFigure ? figures.back().second : term) += letter;
    }
    return Engine::Localisation::Text(term, figures);
}

}  // namespace

bool ErrorUtil::IsNoConnection(const Engine::Failure& error) {
    const auto* request = error.As<RequestFailure>();
    return request && request->status == ResponseStatus::WEBREQUEST_ERROR;
}

Engine::Failure ErrorUtil::ForPlayer(std::string text) {
    return Advice{std::move(text)};
}

std::string ErrorUtil::GetUserMessage(const Engine::Failure& error) {
    Engine::Log::Warning("The player is told of a failure: " + GetDetailedMessage(error));
    const auto* request = error.As<RequestFailure>();
    if (error.As<Advice>()) return error.message;
    if (IsNoConnection(error)) return Engine::Localisation::Text("Errors/NoConnectionDetails");
    if (error.As<Utils::FileUtil::NotSaved>()) return Engine::Localisation::Text("Errors/NotSaved");
    // An empty result counts as no known text for this saying, and the cases below take over.
    if (const std::string text = TextOf(error.message); !text.empty()) return text;
    if (request && request->status == ResponseStatus::USER_MESSAGE) return error.message;
    if (request && request->status == ResponseStatus::INVALID_CREDENTIALS)
        return Engine::Localisation::Text("Errors/UnknownAccount");
    const std::string sorry = Engine::Localisation::Text("Errors/Other");
    if (!request) return sorry;  // what the program says to itself names files
    // A request that failed without a message still shows the name of its status.
    return sorry + "\n" + (error.message.empty() ? Engine::NameOf(request->status) : error.message);
}

std::string ErrorUtil::GetDetailedMessage(const Engine::Failure& error) {
    const auto* request = error.As<RequestFailure>();
    return request ? Engine::NameOf(request->status) + ": " + error.message : error.message;
}
