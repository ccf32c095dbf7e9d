#include "game/backend/UserRecord.h"

#include "engine/core/Application.h"
#include "engine/core/PerRun.h"
#include "engine/data/Json.h"
#include "engine/data/JsonText.h"
#include "engine/data/Service.h"
#include "game/backend/GamePaths.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/ServerName.h"
#include "game/backend/UserDataManager.h"
#include "game/foundation/FileUtil.h"
#include "game/foundation/PathUtil.h"
#include "game/foundation/TimeUtil.h"

#include <algorithm>

using Engine::Promise;
using ZarvoNet::API::Qrux::GetUserDataUpdates;
using ZarvoNet::API::Qrux::SetUserData;

namespace ZarvoNet {
namespace {

// What is wrong with the first value of a record's file that is not as this program writes it; empty if all
// are.
std::string FindDamage(const Engine::RecordType& type, const auto& file) {
    namespace Json = Engine::Json;
    for (const Engine::Field& field : type.fields) {
        const auto stored = file.find(field.name);
        if (stored == file.end()) continue;
        const auto value = field.type().New();
        try {
            Json::Read(stored->second.savedValue, field.type(), value.get());
        } catch (const std::exception& error) {
            return field.name + ": " + error.what();
        }
        if (Json::Write(field.type(), value.get(), Json::Dialect::Typed) != stored->second.savedValue)
            return field.name + " has members that nobody knows";
    }
    return "";
}

// Changes that were made before anybody knew what the account holds get earlier times than this, so that
// they give way to everything that the server has.
constexpr int64_t firstRealTime = 946'684'800'000;  // 2000-01-01

// Counts those that the records were of in this run. What comes for an earlier one is too late.
Engine::PerRun<int> accounts;

Engine::Component& Helper() {
    return Engine::Application::Current().helper();
}

int64_t Now() {
    using namespace Utils::TimeUtil;
    return ToServerMillis(hasServerTime() ? serverTime() : Engine::Application::Current().clock.utcNow());
}

}  // namespace

struct UserRecord::StoredField {
    int64_t syncedTime = 0;
    int64_t savedTime = 0;
    std::string savedValue;
    ENGINE_DESCRIBE(StoredField, (), syncedTime, savedTime, savedValue)
};

UserRecord::UserRecord(const Engine::Type& recordType)
    : type(static_cast<const Engine::RecordType&>(recordType)), object(type.New()) {
    for (const UserDataField& field : UserDataField::Of(type)) states.push_back({field});
    ClearMemoryCache();
}

IUserData& UserRecord::HooksOf(void* object) const {
    return *static_cast<IUserData*>(type.Cast(object, typeid(IUserData)));
}

Utils::Path UserRecord::sharedPath() const {
    return GamePaths::userData().WithFileName("Unencrypted-" + type.shortName + ".qrux");
}

// Two servers may know the player by the same id.
Utils::Path UserRecord::savePath() const {
    const auto& account = Engine::Service<GlobalSettings>().credential;
    if (!isOfAccount() || !account) return sharedPath();
    const std::string name = Engine::Service<ServerName>().text + account->userId;
    return sharedPath().WithFileName("Unencrypted-" + type.shortName + '-' +
                                     Utils::PathUtil::FileNameOf(name) + ".qrux");
}

void UserRecord::ClearMemoryCache() {
    type.Replace(record(), [](void*) {});
    hasLoaded = false;
    timestamp = 0;
    loading.reset();
    ++*accounts;
    for (State& state : states) {
        state = {state.field};
        state.savedValue = state.loadedValue = state.field.ToJson(record());
    }
}

// --- Loading

Promise<> UserRecord::Download(Engine::Component& listener) {
    if (!loading || !loading->isPending()) loading = Load(Helper());
    return loading->Then(listener, [] {});
}

Promise<> UserRecord::Load(Engine::Component& helper) {
    const int current = *accounts;
    if (!hasLoaded) {
        // Older games had one for all accounts. That which has the folder as its own goes on with it.
        const auto& account = Engine::Service<GlobalSettings>().credential;
        const bool hasOwn =
            std::ranges::any_of(Utils::FileUtil::VersionsOf(savePath()), &Utils::Path::Exists);
        const bool isOld = account && account->sharedFolder.empty() && !hasOwn;
        const Utils::Path path = isOld ? sharedPath() : savePath();
        try {
            File file = co_await Utils::FileUtil::LoadRecord<File>(helper, path);
            if (const std::string damage = FindDamage(type, file); !damage.empty()) {
                const Utils::Path copy = Utils::FileUtil::VersionsOf(path)[1];
                const std::vector copies{Utils::FileUtil::LoadJsonFile<File>(helper, copy)};
                co_await Engine::AllSettled(copies);
                // What another version has written is strange in both.
                if (copies[0].isResolved() && FindDamage(type, copies[0].value()).empty()) {
                    Utils::FileUtil::SetAsideDamaged(path, std::runtime_error(damage));
                    file = copies[0].value();
                }
            }
            if (*accounts != current) co_return;
            TakeFile(file);
        } catch (const Engine::Rejection&) {
            // There is no file yet.
        }
    }
    if (isUpdateDue()) {
        // Who has his files here need not wait for a slow server: its news may come later.
        constexpr double patience = 3, patienceOnNewDevice = 10;  // seconds
        const Engine::Clock& clock = Engine::Application::Current().clock;
        const double latest = clock.unscaledTime + (isAccountKnown() ? patience : patienceOnNewDevice);
        const auto news = UserDataManager::DownloadUpdates(timestamp);
        news.Done([this, current](const GetUserDataUpdates::Response& update) {
            if (*accounts == current) Merge(update);
        });
        co_await Engine::Until([&] { return !news.isPending() || clock.unscaledTime > latest; });
    }
    if (*accounts == current && !hasLoaded) FinishLoading();
}

bool UserRecord::isUpdateDue() const {
    const GlobalSettings& settings = Engine::Service<GlobalSettings>();
    const int64_t age = Now() - timestamp;
    return settings.isLoggedIn() && settings.isSyncingAllowed() &&
           (timestamp == 0 || age < 0 || age > static_cast<int64_t>(syncIntervalSeconds * 1000));
}

void UserRecord::TakeFile(const File& fields) {
    for (State& state : states) {
        const auto found = fields.find(state.field.name());
        if (found == fields.end()) continue;
        const StoredField& stored = found->second;
        state.syncedTime = stored.syncedTime;
        Take(state, stored.savedValue, stored.savedTime);
    }
}

void UserRecord::Merge(const GetUserDataUpdates::Response& update) {
    const bool isWhole = timestamp == 0;
    timestamp = update.serverTime;
    const auto find = [&](std::string_view id) -> const GetUserDataUpdates::Field* {
        const auto found = update.fields.find(id);
        return found == update.fields.end() ? nullptr : &found->second;
    };
    const auto* deletion = find(GetUserDataUpdates::deletion);
    bool hasChanged = deletion && Delete(deletion->timestamp);

    // Where two devices changed a field in the same moment, what came to the server first counts for both.
    const auto isOlder = [](const State& state, const GetUserDataUpdates::Field& now) {
        const bool isSame = state.savedTime == now.timestamp && state.savedValue == now.value;
        return state.savedTime <= now.timestamp && !isSame;
    };
    const bool isNews = std::ranges::any_of(states, [&](const State& state) {
        const auto* now = find(state.field.id());
        return now && (now->timestamp != state.syncedTime || isOlder(state, *now));
    });
    const auto mine = type.New(), theirs = type.New();
    for (State& state : states) {
        const auto* now = find(state.field.id());
        if (!now && isWhole) state.syncedTime = 0;  // the server has lost it, or never had it
        if (isNews) {
            const std::string own = state.field.ToJson(record());
            state.field.Read(own, mine.get());
            if (now || state.syncedTime > 0) state.field.Read(now ? now->value : own, theirs.get());
        }
        if (!now) continue;
        state.syncedTime = now->timestamp;
        if (!isOlder(state, *now)) continue;
        Take(state, now->value, now->timestamp);
        hasChanged = true;
    }
    FinishLoading();
    bool hasJoined = false;
    if (isNews) {
        for (const auto& side : {mine, theirs}) HooksOf(side.get()).OnLoad();
        Join(mine.get(), theirs.get());
        hasJoined = TakeChanges();
    }
    if (hasChanged || hasJoined) SaveToFile();
    if (hasJoined) UploadUserData();
}

// Forgets what the player had done when he deleted everything. False when that is over and done with.
bool UserRecord::Delete(int64_t time) {
    const auto fresh = type.New();
    bool hasChanged = false;
    for (State& state : states) {
        if (state.savedTime == 0 || state.savedTime > time) continue;
        Take(state, state.field.ToJson(fresh.get()), 0);
        hasChanged = true;
    }
    return hasChanged;
}

void UserRecord::Take(State& state, const std::string& value, int64_t time) {
    state.savedValue = value;
    state.savedTime = time;
    state.field.Read(value, record());
    state.loadedValue.clear();
}

void UserRecord::FinishLoading() {
    hooks().OnLoad();
    for (State& state : states)
        if (state.loadedValue.empty()) state.loadedValue = state.field.ToJson(record());
    hasLoaded = true;
}

// --- Saving

bool UserRecord::isAccountKnown() const {
    const auto& account = Engine::Service<GlobalSettings>().credential;
    return !account || account->isNewAccount || timestamp > 0 ||
           std::ranges::any_of(states, [](const State& state) { return state.savedTime >= firstRealTime; });
}

void UserRecord::Save() {
    if (!hasLoaded || !UserDataManager::didLoadAll()) {
        Engine::Log::Error("Preventing save of " + type.name + " before " +
                           (hasLoaded ? "loading all data" : "it was loaded") + ". User data may be lost.");
        return;
    }
    hooks().BeforeSave();
    if (!TakeChanges()) return;
    SaveToFile();
    UploadUserData();
}

// Dates all values that have changed since they were loaded or saved. False when none has.
bool UserRecord::TakeChanges() {
    std::vector<State*> changed;
    for (State& state : states) {
        std::string value = state.field.ToJson(record());
        if (value == state.loadedValue) continue;
        state.savedValue = state.loadedValue = std::move(value);
        changed.push_back(&state);
    }
    if (changed.empty()) return false;
    int64_t time = 0;
    if (isAccountKnown()) {
        const auto since = hooks().since();
        time = since ? std::max(Utils::TimeUtil::ToServerMillis(*since), firstRealTime) : Now();
    }
    // A clock that was set back must not make a change look older than what it replaces.
    const auto date = [time](const State& state) {
        return std::max(time, std::max(state.savedTime, state.syncedTime) + 1);
    };
    if (changesAsOne()) {
        int64_t latest = 0;
        for (const State& state : states) latest = std::max(latest, date(state));
        for (State& state : states) state.savedTime = latest;
    } else {
        for (State* state : changed) state->savedTime = date(*state);
    }
    return true;
}

void UserRecord::SaveToFile() const {
    File fields;
    for (const State& state : states)
        fields[state.field.name()] = {state.syncedTime, state.savedTime, state.savedValue};
    Utils::FileUtil::SaveRecord(savePath(), fields);
}

// What the end of the game keeps from the server goes there at the next start.
void UserRecord::UploadUserData() {
    if (!Engine::Service<GlobalSettings>().isLoggedIn() || !isAccountKnown() ||
        Engine::Application::Current().isQuitting())
        return;
    SetUserData::Request request;
    for (const State& state : states)
        if (state.savedTime > state.syncedTime)
            request.fields.push_back({.id = state.field.id(),
                                      .value = state.savedValue,
                                      .isPublic = type.isA(typeid(IPublicUserData)),
                                      .timestamp = state.savedTime});
    if (request.fields.empty()) return;
    SetUserData::SendRequest(Helper(), request).Done([this, current = *accounts, sent = request.fields] {
        if (*accounts != current) return;
        for (State& state : states)
            for (const SetUserData::Field& field : sent)
                if (field.id == state.field.id())
                    state.syncedTime = std::max(state.syncedTime, field.timestamp);
        SaveToFile();
    });
}

void UserRecord::TellAllAgain() {
    if (!hasLoaded) return;
    for (State& state : states) state.syncedTime = 0;
    SaveToFile();
}

}  // namespace ZarvoNet
