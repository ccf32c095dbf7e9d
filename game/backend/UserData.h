#pragma once

#include "engine/data/Service.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"

namespace ZarvoNet {

namespace Detail {
Engine::Promise<std::shared_ptr<void>> DownloadPublicRecord(Engine::Component& listener,
                                                            const Engine::Type& type, std::string userId);
}

/// Gives the records that any player shows to others:
///     UserData<Profile>::Download(*this, opponent.userId)
template <class T>
struct UserData {
    using Record = std::shared_ptr<const T>;

    /// Asks the server again when what is known is older than 10 s. Without its answer the record holds what
    /// was last known, or defaults. For the player himself, whom an empty id also means, it is his own one.
    static Engine::Promise<Record> Download(Engine::Component& listener, const std::string& userId) {
        const auto& me = Engine::Service<GlobalSettings>().credential;
        if (userId.empty() || (me && me->IsMe(userId))) {
            auto& own = UserDataManager::Get<T>();
            return own.Download(listener).Then([&own] { return Record(Record(), &own.data); });
        }
        return Detail::DownloadPublicRecord(listener, Engine::TypeOf<T>(), userId)
            .Then([](const std::shared_ptr<void>& record) {
                return std::static_pointer_cast<const T>(record);
            });
    }
};

}  // namespace ZarvoNet
