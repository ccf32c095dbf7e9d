#pragma once

#include "engine/core/Promise.h"
#include "engine/data/OrderedMap.h"
#include "game/backend/IUserData.h"
#include "game/backend/UserDataField.h"
#include "game/backend/api/PlayerData.h"
#include "game/foundation/Path.h"

#include <memory>
#include <optional>

namespace ZarvoNet {

/// What MyUserData does for a record of any type.
class UserRecord {
public:
    /// How old an update may become, in seconds, before the next one is asked for.
    static constexpr float syncIntervalSeconds = 20;

    explicit UserRecord(const Engine::Type& recordType);
    UserRecord(const UserRecord&) = delete;
    virtual ~UserRecord() = default;

    const Engine::RecordType& type;

    /// Whether the record has been loaded and can be saved.
    bool isLoaded() const { return hasLoaded; }

    /// Whether this device has ever seen what the account holds. Until then nothing is sent.
    bool isAccountKnown() const;

    /// Loads the record, and brings it up to date with the server when that is due. The promise is always
    /// resolved: without a file or without the server the record does with what it has.
    Engine::Promise<> Download(Engine::Component& listener);
    /// Keeps what has changed, in the file and on the server. Call it right after each change.
    void Save();
    /// Sends what the server does not know yet.
    void UploadUserData();
    /// The server has lost the record: all of it goes there with the next upload.
    void TellAllAgain();
    /// Forgets the record, but not its file.
    void ClearMemoryCache();

protected:
    void* record() const { return object.get(); }
    /// Brings together what two devices have done. They give records of this type.
    virtual void Join(const void* one, const void* other) = 0;
    virtual bool changesAsOne() const = 0;
    virtual bool isOfAccount() const = 0;

private:
    // Times are milliseconds since 1970 UTC.
    struct State {
        UserDataField field;
        std::string savedValue;   ///< as JSON
        std::string loadedValue;  ///< what the field held then: another one if the text could not be read
        int64_t savedTime = 0;    ///< when the value last changed, 0 for never
        int64_t syncedTime = 0;   ///< of the value that the server has, 0 for none
    };

    IUserData& HooksOf(void* object) const;
    IUserData& hooks() const { return HooksOf(record()); }
    Utils::Path sharedPath() const;
    Utils::Path savePath() const;
    bool isUpdateDue() const;

    Engine::Promise<> Load(Engine::Component& helper);
    struct StoredField;
    using File = Engine::OrderedMap<std::string, StoredField>;
    void TakeFile(const File& fields);
    void Merge(const API::Qrux::GetUserDataUpdates::Response& update);
    bool Delete(int64_t time);
    void Take(State& state, const std::string& value, int64_t time);
    void FinishLoading();
    bool TakeChanges();
    void SaveToFile() const;

    std::shared_ptr<void> object;
    std::vector<State> states;
    bool hasLoaded = false;
    int64_t timestamp = 0;  ///< of the last update, by the server's clock; 0 for none in this run
    std::optional<Engine::Promise<>> loading;
};

}  // namespace ZarvoNet
