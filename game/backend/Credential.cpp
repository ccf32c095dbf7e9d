#include "game/backend/Credential.h"

#include "engine/core/Application.h"
#include "engine/core/Seal.h"
#include "game/backend/GamePaths.h"
#include "game/foundation/FileUtil.h"

using Engine::Promise;

namespace ZarvoNet {
namespace {

Engine::Seal Protection() {
    return Engine::Seal(GamePaths::credential().dir / "key");
}

Promise<> SaveFile(Engine::Component& /*helper*/, Credential stored) {
    for (int attemptsLeft = 10;; --attemptsLeft) {
        const Promise<> saved = Utils::FileUtil::SaveJsonFile(GamePaths::credential(), stored);
        try {
            co_await saved;
            co_return;
        } catch (const Engine::Rejection&) {
            if (attemptsLeft == 1) throw;
        }
        co_await Engine::UnscaledSeconds(1);
    }
}

}  // namespace

std::string Credential::ToText() const {
    return "userId=" + userId + " username=" + username;
}

Promise<Credential> Credential::Load(Engine::Component& listener) {
    const Utils::Path file = GamePaths::credential();
    try {
        auto credential = co_await Utils::FileUtil::LoadJsonFile<Credential>(listener, file);
        if (Engine::Seal::isSealed(credential.password))
            credential.password = Protection().Open(credential.password);
        if (credential.userId.empty()) throw std::runtime_error("The credential names no account");
        co_return credential;
    } catch (const std::exception& error) {
        if (file.Exists()) {
            Engine::Log::Error("The credential cannot be read and is set aside: " +
                               std::string(error.what()));
            Utils::FileUtil::SetAside(file);
        }
        throw;
    }
}

Promise<> Credential::Save() const {
    Credential stored = *this;
    stored.password = Protection().Close(password);
    return SaveFile(Engine::Application::Current().helper(), std::move(stored));
}

}  // namespace ZarvoNet
