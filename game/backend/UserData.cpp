/*
 * Gives out the records of other players from memory, backed by one file for each player and
 * record type. DownloadPublicRecord finds or creates the entry and starts a refresh unless one is
 * running. The refresh reads the file the first time, then asks the server if the last question is
 * old enough, and saves what it learns. Failures are logged rather than passed on, so the caller
 * gets the record with whatever it holds.
 */
#include "game/backend/UserData.h"

#include "engine/core/Application.h"
#include "engine/core/PerRun.h"
#include "engine/data/Service.h"
#include "game/backend/GamePaths.h"
#include "game/foundation/FileUtil.h"
#include "game/foundation/PathUtil.h"
#include "game/foundation/TimeUtil.h"

#include <map>

using Engine::Component;
using Engine::Promise;
using ZarvoNet::API::Qrux::GetUserData;

namespace ZarvoNet {
namespace {

constexpr float syncIntervalSeconds = 10;

struct StoredRecord {
    int64_t timestamp = 0;                                // when the server was last asked, in ticks
    Engine::OrderedMap<std::string, std::string> fields;  // values as JSON by the field's id
    ENGINE_DESCRIBE(StoredRecord, (), timestamp, fields)
};

// A record of another player.
struct PublicRecord {
    PublicRecord(const Engine::RecordType& recordType, std::string id, Utils::Path path)
        : type(recordType),
          data(type.New()),
          fields(UserDataField::Of(type)),
          userId(std::move(id)),
          file(std::move(path)) {}

    // Must be declared before `data` and `fields`, which are built from it: members are
    // initialised in the order of declaration.
    const Engine::RecordType& type;
    // Handed out to callers and updated in place, so a later refresh also changes the record that
    // earlier callers hold.
    const std::shared_ptr<void> data;
    const std::vector<UserDataField> fields;
    const std::string userId;
    const Utils::Path file;
    Engine::DateTime askedAt;  // by the device's clock
    std::optional<Promise<>> refreshing;

    // A field without a value keeps what it had. OnLoad comes last, when all fields have been
    // read.
    void Take(const Engine::OrderedMap<std::string, std::string>& values) {
        for (const UserDataField& field : fields)
            if (const auto found = values.find(field.id()); found != values.end())
                field.Read(found->second, data.get());
        static_cast<IUserData*>(type.Cast(data.get(), typeid(IUserData)))->OnLoad();
    }

    void Save() const {
        StoredRecord stored{.timestamp = askedAt.ticks};
        for (const UserDataField& field : fields) stored.fields[field.id()] = field.ToJson(data.get());
        Utils::FileUtil::SaveJsonFile(file, stored);
    }

    // A missing file is normal and leaves the defaults. One that exists but cannot be read is
    // deleted, so that it doesn't fail again in the next run.
    Promise<> LoadFile(Component& helper) {
        try {
            const auto stored = co_await Utils::FileUtil::LoadJsonFile<StoredRecord>(helper, file);
            askedAt.ticks = stored.timestamp;
            Take(stored.fields);
        } catch (const Engine::Rejection& rejection) {
            if (!file.Exists()) co_return;
            Engine::Log::Error("Deleting file at \"" + file.unsafePath().string() +
                               "\" because it was corrupt: " + rejection.failure.message);
            Utils::FileUtil::SafeDeleteFile(file);
        }
    }

    Promise<> Refresh(Component& helper) {
        // `refreshing` is empty until the first call has returned its promise, so the file is read
        // just once; later calls go by what is in memory.
        if (!refreshing) co_await LoadFile(helper);
        // With a question 4 s ago the record is left as it is; after 12 s the server is asked
        // again.
        if (!Engine::Service<GlobalSettings>().isSyncingAllowed() ||
            !Utils::TimeUtil::IsOlderThanSeconds(askedAt, syncIntervalSeconds))
            co_return;
        // Noted before the answer comes, so a failed request also counts and the server isn't
        // asked again at once.
        askedAt = Engine::Application::Current().clock.utcNow();
        GetUserData::Request request{.userId = userId};
        for (const UserDataField& field : fields) request.keys.push_back(field.id());
        try {
            Take((co_await GetUserData::SendRequest(helper, request)).fields);
            Save();
        } catch (const Engine::Rejection& rejection) {
            Engine::Log::Error("There are no news of another player: " + rejection.failure.message);
        }
    }
};

}  // namespace

Promise<std::shared_ptr<void>> Detail::DownloadPublicRecord(Component& listener, const Engine::Type& type,
                                                            std::string userId) {
    // Running refreshes refer to their PublicRecord, which therefore must not move or be removed;
    // the pointer in the map keeps its address fixed when other entries are added.
    static Engine::PerRun<std::map<std::filesystem::path, std::unique_ptr<PublicRecord>>> records;
    const auto& recordType = static_cast<const Engine::RecordType&>(type);
    const Utils::Path file = GamePaths::otherPlayersData().WithFileName(Utils::PathUtil::FileNameOf(userId) +
                                                                        '-' + recordType.shortName + ".qrux");
    auto& record = (*records)[file.unsafePath()];
    if (!record) record = std::make_unique<PublicRecord>(recordType, userId, file);
    // Callers that come during a refresh share it, so they cause one request. It runs on the
    // application's helper, not on the listener of the caller who happened to start it.
    if (!record->refreshing || !record->refreshing->isPending())
        record->refreshing = record->Refresh(Engine::Application::Current().helper());
    return record->refreshing->Then(listener, [data = record->data] { return data; });
}

}  // namespace ZarvoNet
