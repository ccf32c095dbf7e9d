/*
 * Reads, unseals and keeps the account files in the save folder. Read parses a file and passes it
 * through Open, which unseals the password with the key file and refuses an account without a user
 * id. KeepFormer copies the current account into a file named with FormerPrefix, and FindOthers
 * later picks such copies out by the same prefix, so the two depend on one naming.
 */
#include "game/backend/CredentialFiles.h"

#include "engine/core/Log.h"
#include "engine/core/Seal.h"
#include "engine/data/Json.h"
#include "engine/data/Service.h"
#include "game/backend/GamePaths.h"
#include "game/backend/ServerName.h"
#include "game/foundation/FileUtil.h"
#include "game/foundation/PathUtil.h"

namespace ZarvoNet {
namespace {

// With which the names of the files begin that hold replaced accounts of the server at hand.
std::string FormerPrefix() {
    // For "credential.qrux" this gives "credential " with a space, which "credential-..." files of
    // named servers do not begin with.
    return std::filesystem::path(*GamePaths::credential().filename).stem().string() + ' ';
}

}  // namespace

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

// Has to run while the old file is still in place. The record is read without Open, so its
// password is written back in the form it had. A failure is only logged and does not reach the
// caller.
void CredentialFiles::KeepFormer(const std::string& nextUserId) {
    const Utils::Path file = GamePaths::credential();
    if (!file.Exists()) return;
    try {
        const auto former = Engine::Json::Read<Credential>(file.ReadData());
        if (former.userId != nextUserId)
            Utils::FileUtil::SaveRecord(
                file.WithFileName(FormerPrefix() + Utils::PathUtil::FileNameOf(former.userId) + ".qrux"),
                former);
    } catch (const std::exception& error) {
        Engine::Log::Error("The last account cannot be kept: " + std::string(error.what()));
    }
}

std::vector<Credential> CredentialFiles::FindOthers(const Credential& account) {
    const bool isOwnServer = Engine::Service<ServerName>().text.empty();
    std::vector<Credential> others;
    std::error_code error;
    // With the error code, a folder that cannot be opened gives an empty loop instead of an
    // exception.
    for (const auto& entry : std::filesystem::directory_iterator(GamePaths::savePath().dir, error)) {
        const std::string name = entry.path().filename().string();
        if (!name.starts_with("credential") || !name.ends_with(".qrux")) continue;
        const bool isFormer = name.starts_with(FormerPrefix());
        if (!isOwnServer && !isFormer && name != ServerName().credential().filename) continue;
        try {
            const Credential other = Read(Utils::Path::FromFilepath(entry.path()));
            if (other.password.empty() || other.password == account.password) continue;
            if (other.userId == account.userId) {
                // Everything but the password comes from the account at hand, so older values in
                // the file are not brought back.
                others.push_back(account);
                others.back().password = other.password;
            } else if (isFormer && other.folderName() == account.folderName()) {
                others.push_back(other);
            }
        } catch (const std::exception& failure) {
            Engine::Log::Warning(name + " cannot be read: " + failure.what());
        }
    }
    return others;
}

}  // namespace ZarvoNet
