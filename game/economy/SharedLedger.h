#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Promise.h"
#include "game/economy/Ledger.h"

namespace ZarvoNet::Qrux {

/// A ledger that all devices of the player share through the server. It counts the deeds of each, every one
/// of them once, so nothing is lost or doubled when several devices were used apart. Its counters are the
/// ones that hold; what this device has done since comes on top of them.
class SharedLedger : public Ledger {
public:
    /// Brings this ledger and the server's together; joins the synchronisation that is under way. Rejected
    /// when nobody is signed in or the server does not answer; then the changes wait for the next time.
    Engine::Promise<> Synchronize();
    /// The next synchronisation is with a server that has never heard of this ledger.
    void TellAllAgain();
    /// Whether a synchronisation is due that nobody asked for.
    bool isTimeToSynchronize() const;
    bool isSynchronizing() const { return synchronizing && synchronizing->isPending(); }

    /// Nothing is saved or sent before this holds.
    bool isLoaded() const { return hasLoaded; }
    virtual Engine::Promise<> Save() = 0;

    bool isUploadingData = false;  ///< the synchronisation under way sends changes
    Engine::DateTime lastSyncTime;
    std::vector<std::string> uploadItems;  ///< sent with it and not yet confirmed
    int64_t modificationDate = 0;          ///< by the server
    std::string serverRun;                 ///< that answered last; empty when the server is to be told all

protected:
    ~SharedLedger() = default;

    /// The server's counters have come. They are empty when the player has deleted all that he had.
    virtual void OnSynchronized(bool wasEmptied) = 0;

    /// What was on its way may not have arrived.
    void SendAgain();

    bool hasLoaded = false;

private:
    using SynchronizeWallet = API::Qrux::SynchronizeWallet;

    Engine::Promise<> Exchange(Engine::Component& helper);
    SynchronizeWallet::Request MakeRequest();
    void Take(const SynchronizeWallet::Response& answer, const std::vector<Deed>& sent);

    std::optional<Engine::Promise<>> synchronizing;
    Engine::DateTime lastRequestFailureTime;
    int failureCount = 0;
    std::optional<std::string> itemsCursor;
};

}  // namespace ZarvoNet::Qrux
