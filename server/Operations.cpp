#include "server/Operations.h"

#include "engine/core/Log.h"
#include "engine/data/JsonText.h"
#include "game/backend/RequestParameters.h"
#include "game/foundation/TimeUtil.h"

#include <algorithm>

namespace BackEnd {

using namespace ZarvoNet;

namespace {

// Clients take JSON for a failure when they download it.
void RefuseJson(const ZNFile& file) {
    try {
        Engine::Json::Read<std::optional<Engine::JsonText>>(file.data);
    } catch (const Engine::Json::ParseError&) {
        return;
    }
    throw Refusal(ResponseStatus::WRONG_PARAMETERS, "The file is of the wrong kind");
}

}  // namespace

Operations::Operations(Storage& usedStorage, std::filesystem::path usedFolder, bool trusts)
    : trustsOwnClients(trusts), storage(usedStorage), folder(std::move(usedFolder)) {
    try {
        AddShippedLevels(storage);
    } catch (const Database::NoRoom&) {
        // Those that it has will do, until there is room.
    }
    AddAccountOperations(*this, folder);
    AddTrackOperations(*this);
    AddPlayerDataOperations(*this);
    AddHighscoreOperations(*this);
    AddVersusOperations(*this);
    AddEventOperations(*this);
    AddServiceOperations(*this);
    AddCommunityOperations(*this);
    AddFeedOperations(*this);
    AddLadderOperations(*this);
    AddTournamentOperations(*this);
}

std::string Operations::Answer(const std::string& path, std::string_view envelope, std::string address,
                               std::vector<ZNFile> files, const Client& client) const {
    const bool isTrusted = trustsOwnClients && client.address.empty() && client.mayChange;
    try {
        const auto found = handlers.find(path);
        if (found == handlers.end() || (found->second.whom == For::OwnClients && !isTrusted))
            throw Refusal(ResponseStatus::FAILED, "Not supported");
        const Handler& handler = found->second;
        if (handler.canChange && !client.mayChange)
            throw Refusal(ResponseStatus::FAILED, "This takes a POST");
        const auto parameters = Engine::Json::Read<RequestParameters>(envelope);
        std::ranges::for_each(files, RefuseJson);
        const Work work = handler.read(parameters.data.text, files);
        if (handler.canChange) CheckAllowance(client, envelope, files);
        const std::string password = parameters.password.value_or("");
        if (parameters.userId && isTrusted) AdoptAccount(storage, *parameters.userId, password);

        const auto answer = [&](Database& database) {
            Call call{.database = database,
                      .now = now(),
                      .address = address,
                      .path = path,
                      .folder = folder,
                      .files = files,
                      .client = client.address,
                      .isTrusted = isTrusted};
            if (parameters.userId) {
                call.userId = *parameters.userId;
                call.level = SignIn(call, password);
            }
            if (handler.whom >= For::Players && call.userId.empty())
                throw Refusal(ResponseStatus::INVALID_CREDENTIALS, "Please sign in first");
            if (handler.whom == For::Moderators && call.level == Authentication::User)
                throw Refusal(ResponseStatus::FAILED, "Only moderators may do this");
            return work(call);
        };
        return handler.canChange ? storage.Change(answer) : storage.Read(answer);
    } catch (const Refusal& refusal) {
        return Failure(refusal.status, refusal.what());
    } catch (const Engine::FormatError& error) {
        return Failure(ResponseStatus::WRONG_PARAMETERS, error.what());
    } catch (const Database::NoRoom&) {
        return Failure(ResponseStatus::USER_MESSAGE, "The server has no room left. Please try again later.");
    } catch (const std::exception& error) {
        Engine::Log::Error("The server cannot answer " + path + ": " + error.what());
        return Failure(ResponseStatus::FAILED, "The server has a problem");
    }
}

void Operations::CheckAllowance(const Client& client, std::string_view envelope,
                                const std::vector<ZNFile>& files) const {
    constexpr size_t leastBytes = 1000;  // that a request may leave behind, however short it is
    size_t bytes = leastBytes + envelope.size();
    for (const ZNFile& file : files) bytes += file.data.size();
    if (!client.address.empty() && !allowances.Take(client.address, static_cast<double>(bytes), now()))
        throw Refusal(ResponseStatus::USER_MESSAGE,
                      "So much has come from your network that there must be a pause. Please try again in an "
                      "hour.");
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
