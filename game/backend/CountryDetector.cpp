/*
 * Finds the player's country from the telephone, and asks the server only when that gives nothing.
 * A rejected request is logged and leaves the code empty, so the caller gets an answer either way
 * and has to handle an empty one.
 */
#include "game/backend/CountryDetector.h"

#include "engine/data/Service.h"
#include "game/backend/ErrorUtil.h"
#include "game/backend/Telephony.h"
#include "game/backend/api/Accounts.h"

#include <boost/algorithm/string/case_conv.hpp>

Engine::Promise<std::string> CountryDetector::FindCountryCode(Engine::Component& listener) {
    std::string code = Engine::Service<Telephony>().countryIso();
    try {
        if (code.empty()) {
            code = (co_await ZarvoNet::API::GetCountryCode::SendRequest(listener)).countryCode;
            if (code.empty()) Engine::Log::Warning("GetCountryCode returned null or empty");
        }
    } catch (const Engine::Rejection& rejection) {
        Engine::Log::Warning("The country is unknown: " + ErrorUtil::GetDetailedMessage(rejection.failure));
    }
    // Codes from both sources pass through here, so "se" becomes "SE" whichever gave it.
    boost::algorithm::to_upper(code);
    if (!code.empty()) Engine::Log::Info("Detected country code " + code);
    co_return code;
}
