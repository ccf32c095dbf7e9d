#include "server/Operations.h"

#include "engine/core/Log.h"
#include "game/backend/RequestParameters.h"
#include "game/foundation/TimeUtil.h"

namespace BackEnd {

using namespace ZarvoNet;

Operations::Operations(Database& usedDatabase, bool trusts) : trustsClients(trusts), database(usedDatabase) {
    AddAccountOperations(*this);
    AddTrackOperations(*this);
    AddPlayerDataOperations(*this);
    AddHighscoreOperations(*this);
}

std::string Operations::Answer(const std::string& path, std::string_view envelope, std::string address,
                               std::vector<ZNFile> files) const {
    try {
        const auto found = handlers.find(path);
        if (found == handlers.end()) throw Refusal(ResponseStatus::FAILED, "Not supported");
        const auto& [whom, answer] = found->second;
        auto parameters = Engine::Json::Read<RequestParameters>(envelope);

        Database::Transaction transaction(database);
        Call call{.database = database,
                  .now = now(),
                  .address = std::move(address),
                  .path = path,
                  .data = std::move(parameters.data.text),
                  .files = std::move(files)};
        if (parameters.userId) {
            call.userId = *parameters.userId;
            call.level = SignIn(call, parameters.password.value_or(""), trustsClients);
        }
        if (whom != For::Everybody && call.userId.empty())
            throw Refusal(ResponseStatus::INVALID_CREDENTIALS, "Please sign in first");
        if (whom == For::Moderators && call.level == Authentication::User)
            throw Refusal(ResponseStatus::FAILED, "Only moderators may do this");
        std::string body = answer(call);
        transaction.Commit();
        return body;
    } catch (const Refusal& refusal) {
        return Failure(refusal.status, refusal.what());
    } catch (const Engine::FormatError& error) {
        return Failure(ResponseStatus::WRONG_PARAMETERS, error.what());
    } catch (const std::exception& error) {
        Engine::Log::Error("The server cannot answer " + path + ": " + error.what());
        return Failure(ResponseStatus::FAILED, "The server has a problem");
    }
}

std::string Operations::Failure(ResponseStatus status, std::string_view message) const {
    RequestFailure failure;
    failure.serverTime = now();
    failure.status = status;
    failure.errorMessage = message;
    return Engine::Json::Write(failure, Engine::Json::Dialect::Wire);
}

int64_t Operations::now() const {
    return Utils::TimeUtil::ToServerMillis(clock.utcNow());
}

}  // namespace BackEnd
