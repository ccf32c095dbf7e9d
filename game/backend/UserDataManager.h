#pragma once

#include "game/backend/MyUserData.h"

/// All records of the player's progress. A record type joins them by a line in its .cpp:
///
///     [[maybe_unused]] static const bool isUserData = UserDataManager::Add<Career>();
namespace UserDataManager {

using Make = std::unique_ptr<ZarvoNet::UserRecord> (*)();
bool Add(Make make);
template <class T>
bool Add() {
    return Add([]() -> std::unique_ptr<ZarvoNet::UserRecord> {
        return std::make_unique<ZarvoNet::MyUserData<T>>();
    });
}

ZarvoNet::UserRecord& Get(const std::type_info& type);
template <class T>
ZarvoNet::MyUserData<T>& Get() {
    return static_cast<ZarvoNet::MyUserData<T>&>(Get(typeid(T)));
}

/// Loads all records, or brings those that are loaded up to date. Always resolves.
Engine::Promise<> LoadAll(Engine::Component& listener);
/// Whether LoadAll has come to its end in this run. Nothing is saved before, so that nothing can replace the
/// player's progress by its beginning.
bool didLoadAll();

/// Forgets what is in memory, so that the next LoadAll brings the records of who is signed in now.
void ClearMemoryCache();

/// Whether this device has seen what the player's account holds. Until then nothing of it can be replaced.
bool isAccountKnown();

/// Sends all that the server does not know yet.
void UploadUserData();
/// The next upload is for a server that has lost the records.
void TellAllAgain();

/// Asks for what has reached the server since an earlier answer. All who name the same moment share one
/// request.
Engine::Promise<ZarvoNet::API::Qrux::GetUserDataUpdates::Response> DownloadUpdates(int64_t timestamp);

}  // namespace UserDataManager
