/*
 * Holds one record object for each registered maker and passes loading, uploading and clearing on
 * to all of them. Makers are collected first; the records are made when something first asks for
 * the state. Requests for updates are kept by timestamp while they are under way, so records that
 * ask with the same one wait for the same answer.
 */
#include "game/backend/UserDataManager.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "game/backend/GlobalSettings.h"

#include <algorithm>
#include <map>

using Engine::Component;
using Engine::Promise;
using ZarvoNet::UserRecord;
using ZarvoNet::API::Qrux::GetUserDataUpdates;

namespace UserDataManager {
namespace {

// A local static is created by the first call, so Add works during static initialisation, in
// whatever order the .cpp files get their turn.
std::vector<Make>& makers() {
    static std::vector<Make> all;
    return all;
}

struct State {
    std::vector<std::unique_ptr<UserRecord>> records;
    bool didLoadAll = false;
    std::map<int64_t, Promise<GetUserDataUpdates::Response>> updates;  // under way, by their timestamp
};

State& state() {
    static Engine::PerRun<State> current;
    if (current->records.empty())
        for (const Make make : makers()) current->records.push_back(make());
    return *current;
}

}  // namespace

bool Add(Make make) {
    makers().push_back(make);
    return true;
}

UserRecord& Get(const std::type_info& type) {
    for (const auto& record : state().records)
        if (record->type.id == type) return *record;
    throw std::logic_error("This is no record of the player: " + Engine::TypeName(type));
}

Promise<> LoadAll(Component& listener) {
    std::vector<Promise<>> loads;
    for (const auto& record : state().records)
        loads.push_back(record->Download(Engine::Application::Current().helper()));
    // The flag goes up only after all downloads have resolved; UserRecord::Save refuses to write
    // until then.
    return Engine::All(loads).Done([] { state().didLoadAll = true; }).Then(listener, [] {});
}

bool didLoadAll() {
    return state().didLoadAll;
}

void ClearMemoryCache() {
    state().updates.clear();
    for (const auto& record : state().records) record->ClearMemoryCache();
}

bool isAccountKnown() {
    return std::ranges::all_of(state().records, [](const auto& record) { return record->isAccountKnown(); });
}

void UploadUserData() {
    for (const auto& record : state().records) record->UploadUserData();
}

void TellAllAgain() {
    for (const auto& record : state().records) record->TellAllAgain();
}

Promise<GetUserDataUpdates::Response> DownloadUpdates(int64_t timestamp) {
    auto& updates = state().updates;
    if (const auto found = updates.find(timestamp); found != updates.end()) return found->second;
    const auto update =
        GetUserDataUpdates::SendRequest(Engine::Application::Current().helper(), {.timestamp = timestamp});
    // The entry goes in before Finally is attached, so that its removal cannot come first and
    // leave a settled request behind.
    updates.emplace(timestamp, update);
    update.Fail([](const Engine::Failure& failure) {
        Engine::Log::Warning("There are no news of the player's records: " + failure.message);
    });
    // The entry goes whether the request succeeds or fails, so a later call with the same
    // timestamp asks the server again.
    return update.Finally([timestamp] { state().updates.erase(timestamp); });
}

}  // namespace UserDataManager
