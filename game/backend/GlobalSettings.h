#pragma once

#include "engine/core/Veto.h"
#include "game/backend/Credential.h"

#include <memory>
#include <optional>
#include <string>

namespace ZarvoNet::Qrux {
struct UserNation;
struct UserRegion;
}  // namespace ZarvoNet::Qrux

namespace ZarvoNet {

/// What the client of the back end knows all over the program.
struct GlobalSettings {
    static constexpr std::string_view protocolVersion = "0.7";
    static constexpr std::string_view game = "qrux-release";
    static constexpr std::string_view platform = "android";

    std::string serverUrl;                 ///< the back end's address
    std::string ownerPassword;             ///< there, if the player runs it himself; never logged
    std::optional<Credential> credential;  ///< none until the player has signed in
    std::string sharedFolder;              ///< while he signs in anew: see Credential

    /// Whether to send and fetch what can wait.
    bool isSyncingAllowed() const { return !syncPause.isTaken(); }
    /// Holds that back for as long as somebody keeps what this gives.
    [[nodiscard]] std::shared_ptr<const void> PauseSyncing() { return syncPause.Take(); }

    bool isLoggedIn() const { return credential.has_value(); }
    /// As screens call the player: without an account "You", in his language.
    std::string playerUsername() const;
    /// Whom the player rides for, by his profile; none until he has chosen.
    const Qrux::UserNation* nation() const;
    const Qrux::UserRegion* region() const;
    bool hasRegion() const { return region(); }

private:
    Engine::Veto syncPause;
};

}  // namespace ZarvoNet
