/*
 * Keeps the signed-in account in a file with its password sealed. Save seals a copy, looks after
 * the former account's file through CredentialFiles and then writes. Load goes through the
 * versions of the file in turn, opens each and returns the first that can be read.
 */
#include "game/backend/Credential.h"

#include "engine/core/Application.h"
#include "engine/core/Seal.h"
#include "game/backend/CredentialFiles.h"
#include "game/backend/GamePaths.h"
#include "game/foundation/FileUtil.h"

using Engine::Promise;

namespace ZarvoNet {
namespace {

// Seals the password; a key that is damaged gives way to a new one.
std::string Protect(const std::string& password) {
    const Engine::Seal seal(CredentialFiles::Key().unsafePath());
    try {
        return seal.Close(password);
    } catch (const std::exception& error) {
        Engine::Log::Error("The key is set aside: " + std::string(error.what()));
        Utils::FileUtil::SetAside(CredentialFiles::Key());
        // Tried once more only: a second failure goes on to the caller, so no password is written
        // unsealed.
        return seal.Close(password);
    }
}

}  // namespace

std::string Credential::ToText() const {
    return "userId=" + userId + " username=" + username;
}

Promise<Credential> Credential::Load(Engine::Component& listener) {
    for (const Utils::Path& version : Utils::FileUtil::VersionsOf(GamePaths::credential())) {
        const auto loaded = Utils::FileUtil::LoadJsonFile<Credential>(listener, version);
        try {
            Credential credential = co_await loaded;
            CredentialFiles::Open(credential);
            co_return credential;
        } catch (const std::exception& error) {
            // A version that cannot be read or opened is set aside, and the loop goes on to the
            // next one; the rejection below comes when none is left.
            Utils::FileUtil::SetAsideDamaged(version, error);
        }
    }
    throw Engine::Rejection("There is no credential");
}

Promise<> Credential::Save() const {
    // Works on a copy, so the sealed password never gets into this object, and the object may be
    // gone before the file is written.
    return Promise<>::Resolved().Then([stored = *this]() mutable {
        stored.password = Protect(stored.password);
        // Has to come before SaveRecord, which replaces the file of the account that was there.
        CredentialFiles::KeepFormer(stored.userId);
        const auto saved = Utils::FileUtil::SaveRecord(GamePaths::credential(), stored);
        // Who has been told that he is not signed in is not signed in later either.
        saved.Fail([](const Engine::Failure&) {
            Utils::FileUtil::ForgetFailedSaves(GamePaths::credential().unsafePath());
        });
        // The handler above only cleans up; returning the same promise lets the caller learn of
        // the failure too.
        return saved;
    });
}

}  // namespace ZarvoNet
