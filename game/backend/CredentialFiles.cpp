#include "game/backend/CredentialFiles.h"

#include "engine/core/Log.h"
#include "engine/core/Seal.h"
#include "engine/data/Json.h"
#include "engine/data/Service.h"
#include "game/backend/GamePaths.h"
#include "game/backend/ServerName.h"

namespace ZarvoNet {

Utils::Path CredentialFiles::Key() {
    return GamePaths::credential().WithFileName("key");
}

Credential CredentialFiles::Read(const Utils::Path& file) {
    auto credential = Engine::Json::Read<Credential>(file.ReadData());
    Open(credential);
    return credential;
}

void CredentialFiles::Open(Credential& credential) {
    if (Engine::Seal::isSealed(credential.password))
        credential.password = Engine::Seal(Key().unsafePath()).Open(credential.password);
    if (credential.userId.empty()) throw std::runtime_error("The credential names no account");
}

std::vector<std::string> CredentialFiles::FindOtherPasswords(const Credential& account) {
    const bool isOwnServer = Engine::Service<ServerName>().text.empty();
    std::vector<std::string> passwords;
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(GamePaths::savePath().dir, error)) {
        const std::string name = entry.path().filename().string();
        if (!name.starts_with("credential") || !name.ends_with(".qrux")) continue;
        if (!isOwnServer && name != ServerName().credential().filename) continue;
        try {
            const Credential other = Read(Utils::Path::FromFilepath(entry.path()));
            if (other.userId == account.userId && !other.password.empty() &&
                other.password != account.password)
                passwords.push_back(other.password);
        } catch (const std::exception& failure) {
            Engine::Log::Warning(name + " cannot be read: " + failure.what());
        }
    }
    return passwords;
}

}  // namespace ZarvoNet
