#include "server/Operations.h"

#include "engine/core/Log.h"
#include "engine/data/JsonText.h"
#include "game/backend/RequestParameters.h"
#include "game/foundation/Packing.h"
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
    : trustsClients(trusts), storage(usedStorage), folder(std::move(usedFolder)) {
    AddShippedLevels(storage);
    AddAccountOperations(*this);
    AddTrackOperations(*this);
    AddPlayerDataOperations(*this);
    AddHighscoreOperations(*this);
    AddVersusOperations(*this);
    AddEventOperations(*this);
    AddServiceOperations(*this);
}

std::string Operations::Answer(const std::string& path, std::string_view envelope, std::string address,
                               std::vector<ZNFile> files) const {
    try {
        const auto found = handlers.find(path);
        if (found == handlers.end()) throw Refusal(ResponseStatus::FAILED, "Not supported");
        const Handler& handler = found->second;
        const auto parameters = Engine::Json::Read<RequestParameters>(envelope);
        const Work work = handler.read(parameters.data.text);
        std::ranges::for_each(files, RefuseJson);
        if (handler.prepare) handler.prepare(files);
        const std::string password = parameters.password.value_or("");
        if (parameters.userId && trustsClients) AdoptAccount(storage, *parameters.userId, password);

        const auto answer = [&](Database& database) {
            Call call{.database = database,
                      .now = now(),
                      .address = address,
                      .path = path,
                      .folder = folder,
                      .files = files};
            if (parameters.userId) {
                call.userId = *parameters.userId;
                call.level = SignIn(call, password);
            }
            if (handler.whom != For::Everybody && call.userId.empty())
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
    } catch (const std::exception& error) {
        Engine::Log::Error("The server cannot answer " + path + ": " + error.what());
        return Failure(ResponseStatus::FAILED, "The server has a problem");
    }
}

void Operations::PackRuns(std::vector<ZNFile>& files) {
    constexpr size_t largestRun = 4'500'000;  // one of 15 minutes, in bytes
    for (ZNFile& file : files) {
        if (file.data.size() > largestRun)
            throw Refusal(ResponseStatus::WRONG_PARAMETERS, "The run is too long");
        if (!file.data.empty()) file.data = Utils::Packing::Pack(file.data);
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
