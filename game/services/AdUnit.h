#pragma once

#include "game/services/AdNetwork.h"

#include <optional>

/// One kind of place for advertisements. It keeps the next one at hand.
class AdUnit {
public:
    /// The owner hosts the promises, and the network must outlive the unit. Showing a rewarded one is only
    /// resolved when the player has earned his reward.
    AdUnit(Engine::Component& owner, AdNetwork& network, std::string adUnitId, bool isRewarded)
        : owner(owner), network(network), adUnitId(std::move(adUnitId)), isRewarded(isRewarded) {}

    /// Loads what is missing. What could not be loaded is tried again later and later.
    void Update(float seconds);
    bool isReady() const { return network.IsReady(adUnitId); }
    /// Needs one that is ready. Resolved when it has been closed, rejected when it could not be shown.
    Engine::Promise<> Show(const std::string& placement);
    /// Rejects the promise of one that is being shown.
    void GiveUp();

    /// For developers.
    std::string GetDebugString() const;

private:
    void Load();

    Engine::Component& owner;
    AdNetwork& network;
    const std::string adUnitId;
    const bool isRewarded;
    bool needsDownloading = true;
    bool isTryingToDownload = false;
    int retryAttempt = 0;  ///< failures since the last success
    float retryDelay = 0;  ///< seconds, as the next one
    float timeSinceLastRetry = 0;
    std::optional<Engine::Deferred<>> shown;
};
