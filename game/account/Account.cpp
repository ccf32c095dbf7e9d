#include "game/account/Account.h"

#include "engine/data/Service.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/Wallet.h"

using ZarvoNet::Qrux::Wallet;

Engine::Promise<> Account::Load(Engine::Component& listener) {
    UserDataManager::ClearMemoryCache();
    const auto records = UserDataManager::LoadAll(listener);
    co_await Wallet::Load(listener);
    const std::vector wallet{Engine::Service<Wallet>().Synchronize()};
    co_await records;
    UserDataManager::UploadUserData();
    co_await Engine::AllSettled(wallet);  // without an answer it does so later
}
